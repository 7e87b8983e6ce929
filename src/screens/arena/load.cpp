/*
 * Registers the opener of the "pvp" screen, which refills an open `Arena` if there is one and
 * otherwise pushes a new one.
 */
#include "screens/arena/arena.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

void openArena(const Value& reply) {
  Message panel = downmsg("ladder_panel");
  panel.set(reply);
  if (const auto open = comeBackTo<Arena>("pvp")) return open->initPanel(panel);
  pushScene(std::make_shared<Arena>(panel));
}

}  // namespace

void loadArena() {
  registerScreen("pvp", openArena);
}

}  // namespace qv::ui
