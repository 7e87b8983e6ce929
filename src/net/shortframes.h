#pragma once

#include <optional>
#include <string>

// How messages travel to the checking server and to the account server, and back: the length in two bytes,
// the higher first, and the bytes of the message.
namespace qv {

// The most bytes that a message can have.
inline constexpr size_t shortFrameRoom = 0xffff;
// A message behind its length in two bytes.
std::string packShortFrame(const std::string& message);
// Takes the next whole message off the front of what arrived, or nothing.
std::optional<std::string> takeShortFrame(std::string& incoming);

}  // namespace qv
