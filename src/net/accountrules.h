#pragma once

#include <string_view>

// What the client and the account server agree on.
namespace qv {

// The `error_code` of a reply.
enum class AccountError : int {
  none = 0,
  wrongPassword = 1,
  unknownAddress = 2,
  taken = 3,  // the address, or the name of a guest
  tooManyTries = 4,
  tokenExpired = 5,
  tokenUnknown = 6,
  weakPassword = 7,
  unfit = 8,  // no address, or no password for it
  unavailable = 10,
};

// What a new password has at least, in bytes.
constexpr size_t shortestPassword = 6;

// Whether the text looks like an address that accounts can have.
bool isRightEmail(std::string_view text);
// Whether letters can arrive there, as far as its look tells. Asked of new accounts alone.
bool canGetMail(std::string_view address);

}  // namespace qv
