#include "screens/guild/camp.h"

#include "ui/openscreen.h"

namespace qv::ui::guild {

Camp::Camp(GuildScene& scene) : GuildTheme(scene) {}

void Camp::open() {
  openScreen("guildCamp");
}

}  // namespace qv::ui::guild
