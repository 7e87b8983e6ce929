/*
 * Registers the hub as "main"; opening it replaces the current scene.
 */
#include "screens/hub/mainscene.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadHub() {
  registerScreen("main", [](const Value& arguments) {
    replaceScene(createMainScene({.from5v5 = arguments["ps"].text() == "5v5"}));
  });
}

}  // namespace qv::ui
