#pragma once

#include <functional>
#include <string>

// Who plays, and on which servers. A desktop has no account service: the player is the user of the setting
// "user", else whom the player named last on this device. The servers are those of the setting "servers", by
// default the local one.
namespace host {

// The port of the local game server.
constexpr int localGamePort = 17035;
// The port of the checking server: the setting check_server_port, or that of the local one.
int checkServerPort();

// The platform's account.
class Platform {
 public:
  // True while somebody is signed in.
  bool getLogined() const { return logined; }
  // The user's name; empty while nobody is signed in.
  std::string loginUin() const { return logined ? name : ""; }
  std::string nickName() const { return loginUin(); }

  // Signs the player in; the event "SDKLogin" follows.
  void login();
  // Asks who plays now.
  void switchUsers();
  // Signs the player out and another one in.
  void switchUsers(const std::string& other);
  // Signs the player out; the event "SDKLogOut" follows.
  void logout();

  // A desktop has no window of its own for accounts; the client hands in one that ends in
  // `switchUsers(name)`.
  std::function<void()> accountWindow;

 private:
  std::string name;
  bool logined = false;
};
Platform& getPlatform();

void KorvaxSDKLogin();
void KorvaxEnableSDKUI(int enabled);
std::string KorvaxGetLoginPwd();
void KorvaxRefreshServerInfo(int, const std::string& game, const std::string& userName, int);

// Tells the platform who the player is now.
struct PlayerNews {
  int serverId = 0;
  std::string playerName;
  std::string userId;
  int level = 0;
  int vipLevel = 0;
  long long gold = 0;
  long long diamonds = 0;
};
void KorvaxUpdateSvr(const PlayerNews& news);

// What the host knows of the servers.
namespace SeverConsts {
// The servers as "id_name_ip_port_state_order", joined by ":". The state is 0 busy, 1 recommended, 2 full.
std::string getServerString();
// The server to begin with, or "".
std::string getSeverDefaultID();
std::string getBaseVersion();
}  // namespace SeverConsts

}  // namespace host
