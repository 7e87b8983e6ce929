#include "screens/guild/raids.h"

#include "ui/openscreen.h"

namespace qv::ui::guild {

Raids::Raids(GuildScene& scene) : GuildTheme(scene) {}

void Raids::open() {
  openScreen("guildRaids");
}

void Raids::distributeReward() {
  openScreen("guildRaids");
}

}  // namespace qv::ui::guild
