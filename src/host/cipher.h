#pragma once

#include <optional>
#include <string>
#include <string_view>

// The cipher of the game's messages. Client and servers share it.
//
// A message is 12 random bytes, the enciphered text and 16 bytes that prove it, so the same text never looks
// the same twice, and a changed message or a wrong key is noticed.
namespace host::mycrypto {

std::string encrypt(std::string_view bytes, std::string_view key);

// The text of the message, or nothing when it was not made with this key or was changed on its way.
std::optional<std::string> decrypt(std::string_view message, std::string_view key);

}  // namespace host::mycrypto
