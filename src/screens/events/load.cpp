/*
 * Makes the event pages and the activity screen known under their names. The pages are given as
 * factories, because their constructors send a request at once: nothing is asked until a page is
 * really made, and each call makes a new one.
 */
#include "screens/events/activitywindow.h"
#include "screens/events/bigpackage.h"
#include "screens/events/cardexchange.h"
#include "screens/events/dailyrecharge.h"
#include "screens/events/lotto.h"
#include "screens/events/rechargerebate.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadEvents() {
  using namespace activitys;
  registerPage("ContinueCharge", [] { return std::make_shared<ContinueCharge>(); });
  registerPage("EveryDayHappyPage", [] { return std::make_shared<EveryDayHappyPage>(); });
  registerPage("BigPackagePage", [] { return std::make_shared<BigPackagePage>(); });
  registerPage("LottoPage", [] { return std::make_shared<LottoPage>(); });
  registerPage("ActiveRechargeRebatePage", [] { return std::make_shared<ActiveRechargeRebatePage>(); });
  registerScreen("activity", [](const Value&) { showActivity(); });
}

}  // namespace qv::ui
