#pragma once

#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The raids that the guild fights together.
class Raids : public GuildTheme {
 public:
  explicit Raids(GuildScene& scene);

  // The button of the page.
  void open();
  // The button in the management menu: officers hand out what a raid has brought.
  void distributeReward();
};

}  // namespace qv::ui::guild
