#include "screens/recharge/load.h"

#include "screens/recharge/newrecharge.h"
#include "screens/recharge/purchase.h"
#include "ui/openscreen.h"

namespace qv::ui::recharge {

void load() {
  listenToStore();
  registerScreen("recharge", [](const Value&) { openRecharge(); });
}

}  // namespace qv::ui::recharge
