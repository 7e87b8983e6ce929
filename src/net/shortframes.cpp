/*
 * Puts a message behind its two-byte length, and cuts such messages back out of a buffer that may
 * hold part of one or several.
 */
#include "net/shortframes.h"

#include <stdexcept>

namespace qv {

std::string packShortFrame(const std::string& message) {
  if (message.size() > shortFrameRoom)
    throw std::length_error("a message of " + std::to_string(message.size()) + " bytes");
  std::string frame = {static_cast<char>(message.size() >> 8), static_cast<char>(message.size() & 0xff)};
  return frame + message;
}

std::optional<std::string> takeShortFrame(std::string& incoming) {
  if (incoming.size() < 2) return std::nullopt;
  // Without the casts a byte above 127 could turn negative; bytes 1 and 44 give 300.
  size_t length = static_cast<unsigned char>(incoming[0]) << 8 | static_cast<unsigned char>(incoming[1]);
  if (incoming.size() < 2 + length) return std::nullopt;
  std::string message = incoming.substr(2, length);
  incoming.erase(0, 2 + length);
  return message;
}

}  // namespace qv
