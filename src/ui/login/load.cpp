#include "ui/login/load.h"

#include "ui/login/announcement.h"
#include "ui/login/logo.h"
#include "ui/login/networkscreens.h"
#include "ui/login/selectserverwin.h"
#include "ui/login/serverlogin.h"
#include "ui/openscreen.h"

namespace qv::ui::login {

void load() {
  announcement::load();
  serverlogin::load();
  logo::load();
  networkscreens::load();
  registerScreen("selectserverwin", [](const Value&) { pushScene(std::make_shared<SelectServerWin>()); });
}

}  // namespace qv::ui::login
