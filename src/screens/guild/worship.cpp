#include "screens/guild/worship.h"

#include "ui/openscreen.h"

namespace qv::ui::guild {

Worship::Worship(GuildScene& scene) : GuildTheme(scene) {}

void Worship::open() {
  openScreen("guildWorship");
}

void Worship::worship(const guilds::Member&) {
  openScreen("guildWorship");
}

}  // namespace qv::ui::guild
