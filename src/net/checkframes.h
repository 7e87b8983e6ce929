#pragma once

#include <optional>
#include <string>

// How messages travel between the checking server and its workers: the length in two bytes, the higher first,
// and the bytes of the message.
namespace qv {

// The most bytes that a message can have.
inline constexpr size_t checkFrameRoom = 0xffff;
// A message behind its length in two bytes.
std::string packCheckFrame(const std::string& message);
// Takes the next whole message off the front of what arrived, or nothing.
std::optional<std::string> takeCheckFrame(std::string& incoming);

}  // namespace qv
