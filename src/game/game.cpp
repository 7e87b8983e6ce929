#include "game/game.h"

#include "game/developers.h"
#include "net/load.h"
#include "screens/arena/load.h"
#include "screens/campaign/load.h"
#include "screens/chat/load.h"
#include "screens/crusade/load.h"
#include "screens/events/activitywindow.h"
#include "screens/guild/load.h"
#include "screens/heroes/load.h"
#include "screens/hub/load.h"
#include "screens/items/load.h"
#include "screens/login/load.h"
#include "screens/login/platformlogo.h"
#include "screens/login/serverlogin.h"
#include "screens/mail/load.h"
#include "screens/mines/load.h"
#include "screens/raids/load.h"
#include "screens/rankings/load.h"
#include "screens/recharge/load.h"
#include "screens/result/load.h"
#include "screens/shop/load.h"
#include "screens/story/storylayer.h"
#include "screens/tasks/taskwindows.h"
#include "screens/tavern/load.h"
#include "screens/trials/load.h"
#include "screens/tutorial/openingbattle.h"
#include "screens/tutorial/tutorial.h"
#include "screens/tutorial/unlocks.h"
#include "ui/debugerror.h"
#include "ui/widget/load.h"
#include "view/app.h"
#include "view/resources.h"

namespace qv {

void chooseLoadFiles() {
  // clang-format off
  needLoadFiles() = {
      debugError::load,
      resource_manager::load,
      exitgame::load,
      network::load,
      ui::widget::load,
      ui::mainui::load,
      ui::campaign::load,
      ui::heroes::load,
      ui::items::load,
      ui::tasks::load,
      ui::shop::load,
      ui::tavern::load,
      ui::recharge::load,
      ui::chat::load,
      ui::mail::load,
      ui::crusade::load,
      ui::trials::load,
      ui::mines::load,
      ui::ladder::load,
      ui::result::load,
      ui::rankings::load,
      ui::guild::load,
      ui::raidwindows::load,
      ui::login::load,
      ui::story::load,
      tutorial::load,
      openingbattle::load,
      activitys::load,
      unlocks::load,
      developers::load,
  };
  // clang-format on
}

void startGame() {
  chooseLoadFiles();
  start({[] { return std::make_shared<ui::ServerLogin>(); },
         [] { return std::make_shared<ui::PlatformLogo>(); }});
}

}  // namespace qv
