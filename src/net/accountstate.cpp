/*
 * Keeps the sign-in and the guest secret in the files "token" and "guest" of the writable folder.
 * Both secrets are sealed before they are written; on reading, text that cannot be unsealed is
 * taken as it stands. `deviceSecret` is derived from the guest secret, so it stays the same as
 * long as that file does.
 */
#include "net/accountstate.h"

#include <cstdlib>
#include <filesystem>
#include <sstream>
#include <stdexcept>

#include "host/files.h"
#include "host/log.h"
#include "host/secrets.h"

namespace qv {

namespace {
std::filesystem::path tokenFile() {
  return host::writableFolder() / "token";
}
}  // namespace

bool AccountState::save() const {
  if (!isComplete()) return false;
  host::KorvaxLog("path:" + tokenFile().string());
  // `load` reads these three lines in the same order, so the sealed token has to fit on one line.
  return host::writeFile(tokenFile(),
                         username + "\n" + std::to_string(uin) + "\n" + host::sealForDevice(token) + "\n");
}

AccountState AccountState::load() {
  AccountState state;
  const auto content = host::readFile(tokenFile());
  if (!content) return state;
  host::KorvaxLog("path:" + tokenFile().string());
  std::istringstream lines(*content);
  std::string number, sealed;
  std::getline(lines, state.username);
  std::getline(lines, number);
  std::getline(lines, sealed);
  // A missing or unreadable number becomes 0, which `isComplete` refuses.
  state.uin = std::atoll(number.c_str());
  state.token = host::unsealForDevice(sealed).value_or(sealed);
  return state;
}

void AccountState::resetTokenFile() {
  std::error_code ignored;
  const bool removed = std::filesystem::remove(tokenFile(), ignored);
  host::KorvaxLog((removed ? "TokenRemoved:" : "TokenNotExist:") + tokenFile().string());
}

std::string guestSecret() {
  const auto file = host::writableFolder() / "guest";
  const auto sealed = host::readFile(file);
  if (sealed) return host::unsealForDevice(*sealed).value_or(*sealed);
  const std::string secret = host::randomSecret();
  // A secret that was not stored would be a different one at the next call, so failing is better
  // than returning it.
  if (!host::writeFile(file, host::sealForDevice(secret))) throw std::runtime_error("guests cannot be kept");
  return secret;
}

std::string deviceSecret() {
  try {
    return host::digestOf("device " + guestSecret());
  } catch (const std::runtime_error&) {
    return "";  // a member needs no file to sign in
  }
}

}  // namespace qv
