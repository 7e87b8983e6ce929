/*
 * Registers "dailylogin" as a screen name that opens a DailyLoginWindow.
 */
#include "screens/dailylogin/dailylogin.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadDailylogin() {
  registerScreen("dailylogin", [](const Value&) { openWindow<DailyLoginWindow>(); });
}

}  // namespace qv::ui
