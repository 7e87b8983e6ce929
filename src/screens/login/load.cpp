/*
 * Runs the load functions that install the listeners, hooks and update handlers of the login
 * screens, then registers three screens by name. A registered screen is built only when it is
 * opened, so serverListData() is read at that time too.
 */
#include "screens/login/debuglogin.h"
#include "screens/login/devicenews.h"
#include "screens/login/networkscreens.h"
#include "screens/login/newbie.h"
#include "screens/login/selectserverwin.h"
#include "screens/login/serverlist.h"
#include "screens/login/serverlogin.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadLogin() {
  devicenews::load();
  newbie::load();
  serverlogin::load();
  networkscreens::load();
  registerScreen("selectserverwin", [](const Value&) { pushScene(std::make_shared<SelectServerWin>()); });
  // No screen leads to these; developers open them by name.
  registerScreen("debuglogin", [](const Value&) { pushScene(std::make_shared<DebugLogin>()); });
  registerScreen("serverlist", [](const Value&) { serverlist::create(serverListData()); });
}

}  // namespace qv::ui
