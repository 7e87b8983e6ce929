#include "screens/recharge/newrecharge.h"
#include "screens/recharge/purchase.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadRecharge() {
  using namespace recharge;
  listenToStore();
  registerScreen("recharge", [](const Value&) { openRecharge(); });
}

}  // namespace qv::ui
