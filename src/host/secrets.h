#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Passwords, tokens, and how both are kept.
namespace host {

// 32 random bytes as 64 hexadecimal digits: nobody guesses them.
std::string randomSecret();
// A password for a letter: ten letters and digits that nobody mixes up.
std::string randomPassword();
// The same as a number above 0, where a text does not fit. A double holds it exactly.
std::int64_t randomNumber();

// A secret that lies in a file of the writable folder, and is made when somebody first asks for it. Programs
// that know it run for the same user.
std::string sharedSecret(std::string_view file);
// Whether both are the same, in a time that tells nothing of where they differ.
bool isSameSecret(std::string_view one, std::string_view other);

// What is kept of such a secret; it tells whether another one is the same, and not what it was.
std::string digestOf(std::string_view secret);

// What is kept of a password that a person made up. People choose guessable ones, so every guess is made
// slow: each step of `cost` doubles its time and memory.
constexpr int passwordCost = 17;
std::string hashPassword(std::string_view password, int cost = passwordCost);
bool isPassword(std::string_view password, std::string_view kept);

// A secret as it may lie in a file of this device: no other device reads it.
std::string sealForDevice(std::string_view secret);
// Gives it back; nothing when it was not sealed here.
std::optional<std::string> unsealForDevice(std::string_view sealed);

}  // namespace host
