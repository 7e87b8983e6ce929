#include "game/game.h"

#include "activity/activitywindow.h"
#include "net/load.h"
#include "ui/campaign/load.h"
#include "ui/debugerror.h"
#include "ui/login/load.h"
#include "ui/login/platformlogo.h"
#include "ui/login/serverlogin.h"
#include "ui/main/load.h"
#include "ui/widget/load.h"
#include "view/app.h"
#include "view/resources.h"

namespace qv {

void chooseLoadFiles() {
  needLoadFiles() = {
      debugError::load,        //
      resource_manager::load,  //
      exitgame::load,          //
      network::load,           //
      ui::widget::load,        //
      ui::mainui::load,        //
      ui::campaign::load,      //
      ui::login::load,         //
      activitys::load,
  };
}

void startGame() {
  chooseLoadFiles();
  start({[] { return std::make_shared<ui::ServerLogin>(); },
         [] { return std::make_shared<ui::PlatformLogo>(); }});
}

}  // namespace qv
