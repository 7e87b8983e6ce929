#include "screens/settings/announcementboard.h"
#include "screens/settings/appremark.h"
#include "screens/settings/bename.h"
#include "screens/settings/cdkeywindow.h"
#include "screens/settings/configure.h"
#include "screens/settings/languagechange.h"
#include "screens/settings/languagereport.h"
#include "screens/settings/notification.h"
#include "ui/closedarea.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// Windows lie over the frame of the screen that opened them.
template <typename Window>
void registerWindow(const std::string& name) {
  registerScreen(name, [](const Value&) { openWindow<Window>(); });
}

}  // namespace

void loadSettings() {
  languagereport::load();
  registerWindow<Configure>("configure");
  registerWindow<AppRemark>("appremark");
  registerScreen("announcement", [](const Value& document) { openWindow<AnnouncementBoard>(document); });
  registerWindow<Notification>("notification");
  registerWindow<LanguageChange>("languagechange");
  // Nobody gives out codes so far, and no button leads there.
  registerScreen("cdkeywindow", [](const Value&) {
    if (tellWhyClosed("CDKey")) return;
    openWindow<CdkeyWindow>();
  });
  registerScreen("bename", [](const Value&) { openNaming(); });
}

}  // namespace qv::ui
