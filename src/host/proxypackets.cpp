/*
 * Builds the login and ping packets and reads a login back. Numbers are laid out byte by byte, so
 * the result does not depend on the machine's byte order.
 */
#include "host/proxypackets.h"

namespace host {

namespace {

constexpr size_t headSize = 8;

// The lowest byte goes first: 33 in four bytes is 33, 0, 0, 0.
void addNumber(std::string& packet, std::uint64_t number, int size) {
  for (int i = 0; i < size; ++i) packet += static_cast<char>(number >> (8 * i));
}

std::uint64_t readNumber(std::string_view packet, size_t from, int size) {
  std::uint64_t number = 0;
  for (int i = 0; i < size; ++i) {
    // Without the cast to unsigned, a byte from 128 up could turn negative and spill ones into the
    // higher places.
    number |= std::uint64_t{static_cast<unsigned char>(packet[from + static_cast<size_t>(i)])} << (8 * i);
  }
  return number;
}

std::string withHead(ProxyCommand command, const std::string& content) {
  std::string packet;
  // The length counts the head too: 20 for a login, 16 for a ping.
  addNumber(packet, headSize + content.size(), 4);
  addNumber(packet, command, 4);
  return packet + content;
}

}  // namespace

std::string XPACKET_DoLogin(std::uint64_t userId, std::uint32_t serverId) {
  std::string content;
  addNumber(content, userId, 8);
  addNumber(content, serverId, 4);
  return withHead(ProxyLogin, content);
}

std::string XPACKET_SendPing(std::uint64_t timeMs) {
  std::string content;
  addNumber(content, timeMs, 8);
  return withHead(ProxyPing, content);
}

std::optional<ProxyLoginRequest> readProxyLogin(std::string_view packet) {
  // The size is checked first, which keeps the reads below within the packet.
  if (packet.size() != headSize + 12 || readNumber(packet, 4, 4) != ProxyLogin) return std::nullopt;
  return ProxyLoginRequest{readNumber(packet, 8, 8), static_cast<std::uint32_t>(readNumber(packet, 16, 4))};
}

}  // namespace host
