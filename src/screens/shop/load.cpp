#include "screens/shop/midas.h"
#include "screens/shop/shop.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// Its number, as a number or a text, or "starshop"; the common shop without one.
int shopNumber(const Value& id) {
  if (id.isNil()) return commonShop;
  if (id.text() == "starshop") return starShop;
  return id.text().empty() ? id.integer() : std::stoi(id.text());
}

}  // namespace

void loadShop() {
  moneySources().gold = [](const HandyInfo& info) { openMidas(info.callback); };
  registerScreen("shop", [](const Value& arguments) {
    auto shop = std::make_shared<Shop>(shopNumber(arguments["id"]));
    arguments["replace"].flag() ? replaceScene(shop) : pushScene(shop);
  });
}

}  // namespace qv::ui
