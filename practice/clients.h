#pragma once

#include <algorithm>
#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "host/device.h"
#include "host/protect.h"
#include "host/socket.h"

// Whoever is connected to a local server.
namespace practice {

// The clock may have been ahead, and be right again: then that was just now.
inline double secondsSince(double& moment) {
  const double now = host::KorvaxTime().million;
  moment = std::min(moment, now);
  return now - moment;
}

struct Connection {
  host::TcpSocket socket;
  std::string outgoing;
  double readyAt = 0;    // when the outgoing bytes may go
  double lastHeard = 0;  // or when it came
  // A stranger has said nothing yet that makes sense; somebody busy waits for an answer that is being made.
  enum class Standing { Stranger, Known, Busy } standing = Standing::Stranger;

  bool isOpen() const { return socket.state() == host::TcpSocket::State::Open; }
  bool isSilentFor(double seconds) { return secondsSince(lastHeard) > seconds; }
  // Had time to say something that makes sense.
  bool mayGo() {
    constexpr double timeToSpeak = 0.25;
    return standing == Standing::Stranger && isSilentFor(timeToSpeak);
  }
};

// Lets in those who wait; the server has room for so many. When it is full, whoever is still a stranger makes
// room, whatever he sends, and the others wait at the door in the order in which they came. To be called once
// those who are here were heard: they may have spoken while the server was busy.
template <typename Client>
void letIn(host::TcpListener& listener, std::vector<std::unique_ptr<Client>>& clients, size_t room) {
  std::vector<Client*> strangers;
  if (clients.size() >= room) {
    for (const std::unique_ptr<Client>& client : clients) {
      if (client->isOpen() && client->mayGo()) strangers.push_back(client.get());
    }
  }
  while (clients.size() < room + strangers.size()) {
    host::TcpSocket socket = listener.accept();
    if (socket.state() != host::TcpSocket::State::Open) return;
    clients.push_back(std::make_unique<Client>());
    clients.back()->socket = std::move(socket);
    clients.back()->lastHeard = host::KorvaxTime().million;
    if (clients.size() > room) strangers[clients.size() - room - 1]->socket.close();
  }
}

// Unlike the device's clock, it never jumps.
inline double steadySeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Serves them one after the other while there is time, since other servers share the thread; false when there
// was none for the last ones. Then forgets those who have gone, once `leave` has seen them.
template <typename Client, typename Serve, typename Leave>
bool serveClients(std::vector<std::unique_ptr<Client>>& clients, Serve serve, Leave leave) {
  constexpr double longestRound = 0.01;
  const double end = steadySeconds() + longestRound;
  bool hasTime = true;
  for (const std::unique_ptr<Client>& client : clients) {
    hasTime = steadySeconds() < end;
    if (!hasTime) break;
    if (client->isOpen() && !host::protect([&] { serve(*client); })) client->socket.close();
  }
  std::erase_if(clients, [&](const std::unique_ptr<Client>& client) {
    if (client->isOpen()) return false;
    leave(*client);
    return true;
  });
  return hasTime;
}
template <typename Client, typename Serve>
bool serveClients(std::vector<std::unique_ptr<Client>>& clients, Serve serve) {
  return serveClients(clients, serve, [](Client&) {});
}

// Says what the next round of a server with that room waits for. A client that is not listened to has asked,
// and its answer is being made.
template <typename Client, typename Listens>
void expect(const host::TcpListener& listener, const std::vector<std::unique_ptr<Client>>& clients,
            size_t room, host::Waiting& waiting, Listens listens) {
  constexpr double whileAnswering = 0.002, whileFull = 0.02;
  const double now = host::KorvaxTime().million;
  clients.size() < room ? waiting.forClients(listener) : waiting.noLongerThan(whileFull);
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
            size_t room, host::Waiting& waiting) {
  expect(listener, clients, room, waiting, [](const Client&) { return true; });
}

}  // namespace practice
