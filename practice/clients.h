#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "host/device.h"
#include "host/protect.h"
#include "host/socket.h"

// Whoever is connected to a local server.
namespace practice {

constexpr size_t mostClients = 64;

// Lets in those who wait, serves each of them, and forgets those who have gone. A client has a `socket`, and
// `lastHeard` says when it came.
template <typename Client, typename Serve>
void serveClients(host::TcpListener& listener, std::vector<std::unique_ptr<Client>>& clients, Serve serve) {
  for (host::TcpSocket socket = listener.accept(); socket.state() == host::TcpSocket::State::Open;
       socket = listener.accept()) {
    if (clients.size() >= mostClients) continue;
    clients.push_back(std::make_unique<Client>());
    clients.back()->socket = std::move(socket);
    clients.back()->lastHeard = host::KorvaxTime().million;
  }
  for (const std::unique_ptr<Client>& client : clients) {
    if (!host::protect([&] { serve(*client); })) client->socket.close();
  }
  std::erase_if(clients, [](const std::unique_ptr<Client>& client) {
    return client->socket.state() != host::TcpSocket::State::Open;
  });
}

}  // namespace practice
