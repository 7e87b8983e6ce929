#include "screens/tavern/load.h"

#include "screens/tavern/tavern.h"
#include "ui/openscreen.h"

namespace qv::ui::tavern {

void load() {
  registerScreen("tavern", [](const Value&) { pushScene(std::make_shared<Tavern>()); });
}

}  // namespace qv::ui::tavern
