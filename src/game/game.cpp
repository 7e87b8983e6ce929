/*
 * Fills the list of loaders and starts the client with two functions that make its screens on
 * demand.
 */
#include "game/game.h"

#include "game/developers.h"
#include "net/load.h"
#include "screens/load.h"
#include "screens/login/platformlogo.h"
#include "screens/login/serverlogin.h"
#include "ui/debugerror.h"
#include "ui/widget/load.h"
#include "view/app.h"
#include "view/resources.h"

namespace qv {

void chooseLoadFiles() {
  std::vector<LoadFunction>& files = needLoadFiles();
  // Assigning replaces the whole list, so a second call files nothing twice. The screens' loaders
  // follow these, and the tools come last.
  files = {debugError::load, resource_manager::load, exitgame::load, network::load, ui::widget::load};
  for (const LoadFunction load : ui::screenLoads()) files.push_back(load);
  files.push_back(developers::load);
}

void startGame() {
  chooseLoadFiles();
  start({[] { return std::make_shared<ui::ServerLogin>(); },
         [] { return std::make_shared<ui::PlatformLogo>(); }});
}

}  // namespace qv
