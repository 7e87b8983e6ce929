#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The packets that the client sends to the proxy in front of the game servers. Every packet begins with its
// whole length and its command, four bytes each, the lowest first.
namespace host {

enum ProxyCommand : std::uint32_t {
  ProxyTimeout = 1,
  ProxyLogin = 33,
  ProxyPing = 34,
  ClientData = 35,
  ProxyPong = 46,
  ServerData = 47,
};

// The first packet of a connection: which player wants which server.
std::string XPACKET_DoLogin(std::uint64_t userId, std::uint32_t serverId);

// The heartbeat, with the client's clock in milliseconds.
std::string XPACKET_SendPing(std::uint64_t timeMs);

// What the proxy reads from the login packet; nothing when it is none.
struct ProxyLoginRequest {
  std::uint64_t userId = 0;
  std::uint32_t serverId = 0;
};
std::optional<ProxyLoginRequest> readProxyLogin(std::string_view packet);

}  // namespace host
