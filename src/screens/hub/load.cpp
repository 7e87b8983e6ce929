#include "screens/hub/load.h"

#include "screens/dailylogin/dailylogin.h"
#include "screens/hub/mainscene.h"
#include "screens/offers/activities.h"
#include "screens/settings/announcementboard.h"
#include "screens/settings/appremark.h"
#include "screens/settings/bename.h"
#include "screens/settings/cdkeywindow.h"
#include "screens/settings/configure.h"
#include "screens/settings/languagechange.h"
#include "screens/settings/languagereport.h"
#include "screens/settings/notification.h"
#include "ui/openscreen.h"

namespace qv::ui::mainui {

namespace {

// Windows lie over the frame of the screen that opened them.
template <typename Window>
void registerWindow(const std::string& name) {
  registerScreen(name, [](const Value&) { openWindow<Window>(); });
}

}  // namespace

void load() {
  languagereport::load();
  activities::load();
  registerWindow<Configure>("configure");
  registerWindow<AppRemark>("appremark");
  registerScreen("announcement", [](const Value& document) { openWindow<AnnouncementBoard>(document); });
  registerWindow<Notification>("notification");
  registerWindow<LanguageChange>("languagechange");
  registerWindow<CdkeyWindow>("cdkeywindow");
  registerWindow<DailyLoginWindow>("dailylogin");
  registerScreen("bename", [](const Value&) { openNaming(); });
  registerScreen("main", [](const Value& arguments) {
    replaceScene(createMainScene({.from5v5 = arguments["ps"].text() == "5v5"}));
  });
}

}  // namespace qv::ui::mainui
