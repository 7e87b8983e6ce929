#include "screens/mines/load.h"

#include "screens/mines/map.h"
#include "ui/openscreen.h"

namespace qv::ui::mines {

void load() {
  registerScreen("excavatemap", [](const Value& arguments) {
    pushScene(std::make_shared<ExcavateMap>(ExcavateMapInfo::of(arguments)));
  });
}

}  // namespace qv::ui::mines
