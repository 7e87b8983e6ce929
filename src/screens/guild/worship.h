#pragma once

#include "player/guilds.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// Members bow to stronger ones: it gives them vitality, and the other one gold.
class Worship : public GuildTheme {
 public:
  explicit Worship(GuildScene& scene);

  // The button of the page.
  void open();
  // The button of a member.
  void worship(const guilds::Member& member);
};

}  // namespace qv::ui::guild
