#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/message.h"
#include "host/socket.h"
#include "practice/accountbook.h"

namespace practice {

// The account server of this machine. A connection carries one request and its reply. It lives in the program
// of the game server, which asks its book who has signed in.
class AccountServer {
 public:
  explicit AccountServer(AccountBook::Options options) : book(std::move(options)) {}

  // Opens the door; port 0 takes any that is free. False when the port is taken.
  bool start(int port) { return listener.listen(port); }
  int port() const { return listener.port(); }
  // Serves whoever has something to say. Waits for nobody.
  void poll();

  AccountBook book;

 private:
  struct Client {
    host::TcpSocket socket;
    std::string incoming, outgoing;
    double lastHeard = 0;
    bool answered = false;
  };
  void serve(Client& client);
  void answer(const qv::Message& request, qv::Message& reply);

  host::TcpListener listener;
  std::vector<std::unique_ptr<Client>> connections;
};

}  // namespace practice
