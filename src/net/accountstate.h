#pragma once

#include <cstdint>
#include <string>

namespace qv {

// Who is signed in at the account server, kept on this device from one start to the next. The token opens the
// account, so it is never logged and lies sealed in a file for the owner alone.
struct AccountState {
  std::string username;  // the address; "" for a guest
  std::int64_t uin = 0;
  std::string token;

  bool isComplete() const { return !username.empty() && uin != 0 && !token.empty(); }
  // Writes the file "token"; false while anything is missing.
  bool save() const;
  // What the file holds; empty without one.
  static AccountState load();
  // Deletes the file.
  static void resetTokenFile();
};

// What this device shows for its guests, made at the first call.
std::string guestSecret();
// How it lets the account server know it again, which tells nothing of its guests.
std::string deviceSecret();

}  // namespace qv
