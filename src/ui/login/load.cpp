/*
 * Sets up the login screens: it runs the load functions of four parts, then registers three more
 * screens by name, each built only when its function is called.
 */
#include "ui/login/load.h"

#include "ui/login/announcement.h"
#include "ui/login/debuglogin.h"
#include "ui/login/logo.h"
#include "ui/login/networkscreens.h"
#include "ui/login/selectserverwin.h"
#include "ui/login/serverlist.h"
#include "ui/login/serverlogin.h"
#include "ui/openscreen.h"

namespace qv::ui::login {

void load() {
  announcement::load();
  serverlogin::load();
  logo::load();
  networkscreens::load();
  registerScreen("selectserverwin", [](const Value&) { pushScene(std::make_shared<SelectServerWin>()); });
  // No screen leads to these; developers open them by name.
  registerScreen("debuglogin", [](const Value&) { pushScene(std::make_shared<DebugLogin>()); });
  // serverListData() is read inside the function, at opening and not at registration.
  registerScreen("serverlist", [](const Value&) { serverlist::create(serverListData()); });
}

}  // namespace qv::ui::login
