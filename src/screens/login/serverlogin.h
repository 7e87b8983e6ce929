#pragma once

#include <memory>
#include <string>

#include "screens/login/entrance.h"
#include "screens/login/newbie.h"
#include "screens/login/serverrows.h"
#include "screens/login/servers.h"
#include "ui/basescene.h"

namespace qv::ui {

// The first screen of a normal start: it signs the player in through the platform, shows the game server that
// the enter button leads to, and lets the player pick another one.
class ServerLogin : public BaseScene {
 public:
  ServerLogin();

  // Makes the server of that name the current one, for the connection too; nothing when the newest screen of
  // this kind does not list it, or when there is no such screen.
  static void refreshCurrentServerInfo(const std::string& name);

  // The accounts of the device; on this screen alone.
  static std::shared_ptr<Newbie> currentNewbie();

  // What the buttons do.
  void selectServer();
  void selectLastServer();
  void selectUsername();
  void enterGame();

 private:
  bool ready() const { return !serverName.empty(); }
  void createPanels();
  void registerButtons();
  void showPanel(bool enter);

  // The choice of servers, and what happens while there is none.
  void doInitServer();
  void waitForServers();
  void endWait();
  void showServers();
  void pick(const std::string& name);

  void createAccountScreen();
  void refreshAccount();

  Entrance entrance;
  std::shared_ptr<Layer> enterContainer;
  std::shared_ptr<Layer> selectServerContainer;
  std::unique_ptr<ServerRows> rows;
  ServerList servers;
  std::vector<std::string> rowNames;  // servers without a name have no row
  std::string serverName;
  std::shared_ptr<Newbie> newbie;
  bool wantsToEnter = false;  // as soon as the player is signed in
  EventScope waitScope;
};

namespace serverlogin {
// Signs the player in whenever the screen opens, and forgets what an earlier start knew.
void load();
}  // namespace serverlogin

}  // namespace qv::ui
