#pragma once

#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/message.h"
#include "host/socket.h"
#include "practice/accountbook.h"
#include "practice/clients.h"

namespace practice {

// The account server of this machine. A connection carries one request and its reply. It lives in the program
// of the game server, which asks its book who has signed in.
//
// All clients are of one machine, so nobody can tell a player from a program that floods the server. Whoever
// makes work waits in line, and hardly anybody is refused. Passwords, which are slow to look at, have their
// turn a few at a time beside the thread that serves everybody; only whoever brings one when very many do is
// sent away.
class AccountServer {
 public:
  // With `deferred`, passwords are looked at by whoever polls: time in a test passes by itself.
  explicit AccountServer(AccountBook::Options options, std::launch passwords = std::launch::async)
      : book(std::move(options)), passwords(passwords) {}

  // Opens the door; port 0 takes any that is free. False when the port is taken.
  bool start(int port) { return listener.listen(port); }
  int port() const { return listener.port(); }
  // Serves whoever has something to say. Waits for nobody.
  void poll();
  // Says what the next call of it waits for.
  void expect(host::Waiting& waiting) const;

  AccountBook book;

  // Hears who has a new password: whoever plays with the old one must sign in again. Nobody needs to.
  std::function<void(const std::string& name)> passwordChanged;
  // Whether the game server has a player of that name. Without an answer no account is ever forgotten.
  std::function<bool(const std::string& name)> isPlaying;

 private:
  struct Client : Connection {
    std::string incoming;
    std::optional<qv::Message> request;
    std::int64_t account = 0;        // to which the request brings a password
    std::future<qv::Message> reply;  // while it is made
  };
  void serve(Client& client);
  void hear(Client& client);
  void work(Client& client);
  bool findsPlace(const Client& client) const;
  std::int64_t accountOf(const qv::Message& request);
  bool hasTurn(const Client& client);
  qv::Message answer(const qv::Message& request);

  std::launch passwords;
  host::TcpListener listener;
  std::vector<std::unique_ptr<Client>> connections;
};

}  // namespace practice
