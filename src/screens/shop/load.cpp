#include "screens/shop/load.h"

#include "screens/shop/midas.h"
#include "ui/handydialog.h"

namespace qv::ui::shop {

void load() {
  goldenHand() = [](const GoldenHandInfo& info) { openMidas(info.refreshHandler, info.callback); };
}

}  // namespace qv::ui::shop
