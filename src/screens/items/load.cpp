#include "screens/items/load.h"

#include "screens/items/equipstrengthen.h"
#include "ui/openscreen.h"

namespace qv::ui::items {

void load() {
  registerScreen("equipstrengthen", [](const Value&) { pushScene(std::make_shared<EquipStrengthen>()); });
}

}  // namespace qv::ui::items
