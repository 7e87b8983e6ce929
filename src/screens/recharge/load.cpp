/*
 * Hooks recharging into the rest of the client: payment results are listened for from here on, and
 * both the diamonds entry of moneySources and the screen name "recharge" open the same window.
 */
#include "screens/recharge/newrecharge.h"
#include "screens/recharge/purchase.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadRecharge() {
  using namespace recharge;
  listenToStore();
  moneySources().diamonds = openRecharge;
  registerScreen("recharge", [](const Value&) { openRecharge(); });
}

}  // namespace qv::ui
