#include "screens/mines/load.h"

#include "screens/mines/explain.h"
#include "screens/mines/history.h"
#include "screens/mines/map.h"
#include "ui/openscreen.h"

namespace qv::ui::mines {

void load() {
  registerScreen("excavatemap", [](const Value& arguments) {
    pushScene(std::make_shared<ExcavateMap>(ExcavateMapInfo::of(arguments)));
  });
  registerScreen("excavatehistory", [](const Value&) { openHistory(); });
  registerScreen("excavateexplain", [](const Value&) {
    auto rules = makeWindow<ExcavateExplain>();
    rules->popWindow();
    rules->show({}, true);
  });
}

}  // namespace qv::ui::mines
