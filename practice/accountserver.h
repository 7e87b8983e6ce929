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
#include "practice/pace.h"

namespace practice {

// The account server of this machine. A connection carries one request and its reply. It lives in the program
// of the game server, which asks its book who has signed in.
//
// Guessing a password is made slow, and so is looking at one. That happens beside the thread that serves
// everybody, a few at a time.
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

 private:
  struct Client : Connection {
    std::string incoming;
    std::optional<qv::Message> request;
    std::future<qv::Message> reply;  // while it is made
  };
  void serve(Client& client);
  void hear(Client& client);
  void work(Client& client);
  bool isTooFast(const std::string& address, const qv::Message& request);
  qv::Message answer(const qv::Message& request);

  std::launch passwords;
  Pace newAccounts{30, 10}, newGuests{100, 5}, guesses{60, 5};
  host::TcpListener listener;
  std::vector<std::unique_ptr<Client>> connections;
};

}  // namespace practice
