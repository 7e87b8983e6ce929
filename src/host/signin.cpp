/*
 * Keeps who is signed in, and finds the servers through settings with local defaults. `login`
 * without a known user only starts `accountService`; that ends in `switchUsers(user)`, which
 * stores the user and calls `login` again, and this time the event is posted.
 */
#include "host/signin.h"

#include <cstdlib>

#include "host/files.h"
#include "host/hostevents.h"
#include "host/record.h"
#include "host/settings.h"
#include "host/typed.h"

namespace host {

void Platform::login() {
  if (user.name.empty()) {
    if (accountService) accountService();
    return;
  }
  logined = true;
  postEvent("SDKLogin", 1.0);
}

void Platform::switchUsers() {
  if (accountWindow) accountWindow();
}

void Platform::switchUsers(User other) {
  // Goes first, so that "SDKLogOut" is posted before the "SDKLogin" of the next user. The new user
  // needs a name, or `login` would ask the account service again.
  logout();
  user = std::move(other);
  login();
}

void Platform::logout() {
  if (!logined) return;
  // The user stays stored, so the next `login` signs the same one in without asking; `forget`
  // clears it.
  logined = false;
  postEvent("SDKLogOut");
}

void Platform::forget() {
  user = {};
  logined = false;
  isGoogleLinked = false;
}

Platform& getPlatform() {
  static Platform platform;
  return platform;
}

void KorvaxSDKLogin() {
  getPlatform().login();
}

void KorvaxEnableSDKUI(int enabled) {
  recordCall("KorvaxEnableSDKUI", {std::to_string(enabled)});
}

std::string KorvaxGetLoginPwd() {
  return "";
}

void KorvaxRefreshServerInfo(int, const std::string& game, const std::string& userName, int) {
  recordCall("KorvaxRefreshServerInfo", {game, userName});
}

void KorvaxUpdateSvr(const PlayerNews& news) {
  recordCall("KorvaxUpdateSvr",
             {std::to_string(news.serverId), news.playerName, news.userId, std::to_string(news.level),
              std::to_string(news.vipLevel), std::to_string(news.gold), std::to_string(news.diamonds)});
}

namespace {

std::filesystem::path checkServerPortFile() {
  return writableFolder() / "worker.port";
}

int portSetting(const std::string& name, int byDefault) {
  const auto typed = setting(name);
  return typed ? typedNumber<int>("the setting " + name, *typed, 1, mostPort) : byDefault;
}

}  // namespace

int checkServerPort() {
  return portSetting("check_server_port", 17036);
}

int keptCheckServerPort() {
  const bool isNamed = setting("check_server_ip") || setting("check_server_port");
  // A setting for either the address or the port makes the file count for nothing. A missing file
  // or a text that is no number becomes 0, which leads to `checkServerPort`.
  const int kept = isNamed ? 0 : std::atoi(readFile(checkServerPortFile()).value_or("").c_str());
  return kept > 0 ? kept : checkServerPort();
}

void keepCheckServerPort(int port) {
  writeFile(checkServerPortFile(), std::to_string(port));
}

std::string accountServerAddress() {
  return setting("account_server_ip").value_or("127.0.0.1");
}

int accountServerPort() {
  return portSetting("account_server_port", 20000);
}

std::string SeverConsts::getServerString() {
  return setting("servers").value_or("1_Local_127.0.0.1_" + std::to_string(localGamePort) + "_1_1");
}

std::string SeverConsts::getSeverDefaultID() {
  return setting("default_server").value_or("");
}

std::string SeverConsts::getBaseVersion() {
  return "1.0.0";
}

}  // namespace host
