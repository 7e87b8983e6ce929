#include "screens/mines/load.h"

#include "screens/mines/entry.h"
#include "screens/mines/map.h"
#include "ui/openscreen.h"

namespace qv::ui::mines {

void load() {
  registerScreen("excavatemap", [](const Value& arguments) {
    pushScene(std::make_shared<ExcavateMap>(ExcavateMapInfo::of(arguments)));
  });
  registerScreen("excavatesearch", [](const Value&) { pushScene(std::make_shared<ExcavateSearch>()); });
}

}  // namespace qv::ui::mines
