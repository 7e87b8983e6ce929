#include "ui/main/load.h"

#include "ui/main/mainscene.h"
#include "ui/openscreen.h"

namespace qv::ui::mainui {

void load() {
  registerScreen("main", [](const Value& arguments) {
    replaceScene(createMainScene({.from5v5 = arguments["ps"].text() == "5v5"}));
  });
}

}  // namespace qv::ui::mainui
