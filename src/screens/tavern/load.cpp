/*
 * Makes "tavern" a screen that pushes a new Tavern scene.
 */
#include "screens/tavern/tavern.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadTavern() {
  registerScreen("tavern", [](const Value&) { pushScene(std::make_shared<Tavern>()); });
}

}  // namespace qv::ui
