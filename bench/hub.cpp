#include "screens.h"
#include "screens/hub/mainscene.h"

namespace bench {

// The hub of a new player: how long it takes to come, and a frame while everything on it moves.
void hub() {
  qv::Message user = qv::downmsg("user");
  user["_level"] = 1;
  user["_vitality"]["_current"] = 60;
  qv::player.setup(user);
  qv::player.initialized = true;
  measureScreen("hub", 600, [] { return qv::ui::createMainScene(); });
}

}  // namespace bench
