#pragma once

#include <functional>
#include <string>

// Who plays, and on which servers. The servers are those of the setting "servers", by default the local one.
namespace host {

// The port of the local game server.
constexpr int localGamePort = 17035;
constexpr int mostPort = 65535;
// The port of the checking server: the setting check_server_port, or the usual one. Throws std::runtime_error
// when the setting is no port, and so does the account server's.
int checkServerPort();
// Another game may have the usual one. So the local server tells the workers of this writable folder where it
// is, and they look there.
void keepCheckServerPort(int port);
int keptCheckServerPort();
// The account server: the settings account_server_ip and account_server_port, or the local one.
std::string accountServerAddress();
int accountServerPort();

// The platform's account.
class Platform {
 public:
  struct User {
    std::string name;   // for the game servers
    std::string nick;   // for people
    std::string token;  // proves to a game server that it is this user
  };

  // True while somebody is signed in.
  bool getLogined() const { return logined; }
  // The user's name; empty while nobody is signed in.
  std::string loginUin() const { return logined ? user.name : ""; }
  std::string nickName() const { return logined ? user.nick : ""; }
  std::string loginToken() const { return logined ? user.token : ""; }

  // Signs the player in; the event "SDKLogin" follows, as soon as it is known who that is.
  void login();
  // Asks who plays now.
  void switchUsers();
  // Signs the player out and another one in, who has proved to the account server to be it.
  void switchUsers(User other);
  // Signs the player out; the event "SDKLogOut" follows.
  void logout();
  // The next `login` asks the account server again.
  void forget();

  // A phone's account is joined with one of its store.
  bool isGoogleLinked = false;

  // A desktop has no account service of its own. The client hands in how to ask the account server who plays
  // on this device, and a window that asks the player. Both end in `switchUsers(user)`.
  std::function<void()> accountService;
  std::function<void()> accountWindow;

 private:
  User user;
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
