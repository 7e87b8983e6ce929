#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "host/proxypackets.h"

// The frames that carry the game's messages between client and server. All numbers are little-endian; every
// frame begins with its total length and a command (`host::ProxyCommand`), four bytes each.
namespace qv::frames {

// No frame is longer; a head that says otherwise is not one.
inline constexpr std::uint32_t longestFrame = 4 << 20;

struct ClientData {
  bool login = false;  // carries the login request
  std::string puid;    // the user's name on the platform
  std::string body;
};

struct ServerData {
  int error = 0;
  std::string body;
};

std::string pack(const ClientData& data);
std::string pack(const ServerData& data);
// A frame without content.
std::string packPlain(host::ProxyCommand command);

// The content of a frame read back, or nothing when it does not hold together.
std::optional<ClientData> readClientData(std::string_view content);
std::optional<ServerData> readServerData(std::string_view content);

// Puts frames together from bytes that arrive in any portions.
class FrameBuffer {
 public:
  struct Frame {
    std::uint8_t command = 0;
    std::string packet;  // the whole frame, head included
    std::string_view content() const;
  };

  // Where the connection puts its bytes, behind those that wait.
  std::string& bytes();
  // The next whole frame, or nothing yet.
  std::optional<Frame> next(std::uint32_t longest = longestFrame);
  // Lets the frame that was just taken be the next one again.
  void putBack(const Frame& frame) { taken -= frame.packet.size(); }
  // True once a length was no length: nothing that follows can be read.
  bool broken() const { return isBroken; }
  void clear();

 private:
  std::string arrived;
  size_t taken = 0;  // of these bytes
  bool isBroken = false;
};

}  // namespace qv::frames
