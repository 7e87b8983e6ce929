#include "screens/arena/arena.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// One arena is enough: the player goes back to the one that lies below already.
std::weak_ptr<Arena> opened;

void openArena(const Value& reply) {
  Message panel = downmsg("ladder_panel");
  panel.set(reply);
  if (auto arena = opened.lock(); arena && arena->comeBack()) return arena->initPanel(panel);
  auto arena = std::make_shared<Arena>(panel);
  opened = arena;
  pushScene(arena);
}

}  // namespace

void loadArena() {
  registerScreen("pvp", openArena);
}

}  // namespace qv::ui
