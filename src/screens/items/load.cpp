#include "screens/items/equipstrengthen.h"
#include "screens/items/handbook.h"
#include "screens/items/package.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

void registerBag(const char* name, BagSide side) {
  registerScreen(name, [side](const Value& arguments) {
    auto bag = std::make_shared<Package>(side);
    arguments["replace"].flag() ? replaceScene(bag) : pushScene(bag);
  });
}

}  // namespace

void loadItems() {
  registerBag("package", BagSide::items);
  registerBag("fragment", BagSide::fragments);
  registerScreen("handbook", [](const Value&) { pushScene(std::make_shared<Handbook>()); });
  registerScreen("equipstrengthen", [](const Value&) {
    if (!comeBackTo<EquipStrengthen>("equipStrengthen")) pushScene(std::make_shared<EquipStrengthen>());
  });
}

}  // namespace qv::ui
