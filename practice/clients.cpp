/*
 * Names the address of a connection and decides who must leave when room is needed.
 */
#include "practice/clients.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace practice {

std::string addressOf(const host::TcpSocket& socket) {
  const std::string address = socket.peer();
  return address.starts_with("127.") ? "this machine" : address;
}

bool makeRoom(const std::vector<Connection*>& present) {
  std::map<std::string, int> ofAddress;
  for (const Connection* one : present) ++ofAddress[one->address];
  // The smallest goes first: strangers before known ones, then whoever shares his address with the
  // most others, then the longest silent. Busy ranks last, so meeting it means that all are busy.
  const auto rank = [&](const Connection* one) {
    return std::tuple(one->standing, -ofAddress[one->address], one->lastHeard);
  };
  const auto first = std::ranges::min_element(present, {}, rank);
  if (first == present.end() || (*first)->standing == Connection::Standing::Busy) return false;
  (*first)->socket.close();
  return true;
}

}  // namespace practice
