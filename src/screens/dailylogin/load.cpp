#include "screens/dailylogin/dailylogin.h"
#include "screens/frame/framework.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadDailylogin() {
  registerScreen("dailylogin", [](const Value&) {
    openWindow<DailyLoginWindow>([] {
      if (auto frame = currentFramework()) frame->sbRefreshDailyloginTag();
    });
  });
}

}  // namespace qv::ui
