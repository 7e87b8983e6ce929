/*
 * Files the opening functions under the names by which openScreen finds them, so that a caller
 * needs no window class. Nothing is built here: each function makes its window or scene anew
 * whenever its name is opened. Of those filed directly here, only "announcement" and "main" use
 * the arguments they get.
 */
#include "ui/main/load.h"

#include "ui/activities/activities.h"
#include "ui/dailylogin/dailylogin.h"
#include "ui/main/mainscene.h"
#include "ui/openscreen.h"
#include "ui/settings/announcementboard.h"
#include "ui/settings/appremark.h"
#include "ui/settings/bename.h"
#include "ui/settings/cdkeywindow.h"
#include "ui/settings/configure.h"
#include "ui/settings/languagechange.h"
#include "ui/settings/notification.h"
#include "ui/settings/systemsetting.h"

namespace qv::ui::mainui {

namespace {

// Windows lie over the frame of the screen that opened them.
template <typename Window>
void registerWindow(const std::string& name) {
  registerScreen(name, [](const Value&) {
    // makeWindow files the window by weak pointer only, so this local keeps it alive until it lies
    // on the screen.
    auto window = makeWindow<Window>();
    window->popWindow(200);
    window->show();
  });
}

}  // namespace

void load() {
  systemsetting::load();
  activities::load();
  registerWindow<Configure>("configure");
  registerWindow<AppRemark>("appremark");
  registerScreen("announcement",
                 [](const Value& document) { makeWindow<AnnouncementBoard>(document)->popWindow(); });
  registerWindow<Notification>("notification");
  registerWindow<LanguageChange>("languagechange");
  registerWindow<CdkeyWindow>("cdkeywindow");
  registerScreen("dailylogin", [](const Value&) {
    makeWindow<DailyLoginWindow>([] {
      // Looked up when the callback runs, as there may be no framework by then.
      if (auto frame = currentFramework()) frame->sbRefreshDailyloginTag();
    })->popWindow(200);
  });
  registerScreen("bename", [](const Value&) { openNaming(); });
  registerScreen("main", [](const Value& arguments) {
    // Only the exact text "5v5" sets the flag; "3v3" would leave it false.
    replaceScene(createMainScene({.from5v5 = arguments["ps"].text() == "5v5"}));
  });
}

}  // namespace qv::ui::mainui
