#include "screens/guild/management.h"

#include "ui/openscreen.h"

namespace qv::ui::guild {

Management::Management(GuildScene& scene) : GuildTheme(scene) {}

void Management::open() {
  openScreen("guildManagement");
}

}  // namespace qv::ui::guild
