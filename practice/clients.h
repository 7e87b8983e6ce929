#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/device.h"
#include "host/protect.h"
#include "host/socket.h"

// Whoever is connected to a local server.
namespace practice {

struct Connection {
  host::TcpSocket socket;
  std::string address;
  std::string outgoing;
  double readyAt = 0;    // when the outgoing bytes may go
  double lastHeard = 0;  // or when it came
  // A stranger has said nothing yet that makes sense; somebody busy waits for an answer that is being made.
  enum class Standing { Stranger, Known, Busy } standing = Standing::Stranger;

  bool isOpen() const { return socket.state() == host::TcpSocket::State::Open; }
  bool isSilentFor(double seconds) const { return host::KorvaxTime().million - lastHeard > seconds; }
};

// Where it comes from. A program of this machine may call itself by any of 16 million addresses.
std::string addressOf(const host::TcpSocket& socket);

// Closes a connection of a full server, so that somebody else can come: a stranger before others, one of the
// address that has the most, and of those the one that was silent longest. So nobody keeps others out, and
// yet any number may come from one address while there is room. False when all are busy.
bool makeRoom(const std::vector<Connection*>& present);

// Lets in those who wait; the server has room for so many.
template <typename Client>
void letIn(host::TcpListener& listener, std::vector<std::unique_ptr<Client>>& clients, size_t room) {
  // The others come next time: each is heard before somebody can take his place.
  constexpr int mostAtOnce = 32;
  for (int count = 0; count < mostAtOnce; ++count) {
    host::TcpSocket socket = listener.accept();
    if (socket.state() != host::TcpSocket::State::Open) return;
    std::vector<Connection*> present;
    for (const auto& client : clients) {
      if (client->isOpen()) present.push_back(client.get());
    }
    if (present.size() >= room && !makeRoom(present)) continue;
    clients.push_back(std::make_unique<Client>());
    clients.back()->address = addressOf(socket);
    clients.back()->socket = std::move(socket);
    clients.back()->lastHeard = host::KorvaxTime().million;
  }
}

// Serves each of them, and forgets those who have gone, once `leave` has seen them.
template <typename Client, typename Serve, typename Leave>
void serveClients(std::vector<std::unique_ptr<Client>>& clients, Serve serve, Leave leave) {
  for (const std::unique_ptr<Client>& client : clients) {
    if (client->isOpen() && !host::protect([&] { serve(*client); })) client->socket.close();
  }
  std::erase_if(clients, [&](const std::unique_ptr<Client>& client) {
    if (client->isOpen()) return false;
    leave(*client);
    return true;
  });
}
template <typename Client, typename Serve>
void serveClients(std::vector<std::unique_ptr<Client>>& clients, Serve serve) {
  serveClients(clients, serve, [](Client&) {});
}

// Says what the next round waits for. A client that is not listened to has asked, and its answer is being
// made.
template <typename Client, typename Listens>
void expect(const host::TcpListener& listener, const std::vector<std::unique_ptr<Client>>& clients,
            host::Waiting& waiting, Listens listens) {
  constexpr double whileAnswering = 0.002;
  const double now = host::KorvaxTime().million;
  waiting.forClients(listener);
  for (const std::unique_ptr<Client>& client : clients) {
    if (client->outgoing.empty()) {
      listens(*client) ? waiting.forBytes(client->socket) : waiting.noLongerThan(whileAnswering);
    } else {
      client->readyAt > now ? waiting.noLongerThan(client->readyAt - now) : waiting.forRoom(client->socket);
    }
  }
}
template <typename Client>
void expect(const host::TcpListener& listener, const std::vector<std::unique_ptr<Client>>& clients,
            host::Waiting& waiting) {
  expect(listener, clients, waiting, [](const Client&) { return true; });
}

}  // namespace practice
