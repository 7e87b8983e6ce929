#pragma once

#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The mercenary camp, where members lend each other heroes.
class Camp : public GuildTheme {
 public:
  explicit Camp(GuildScene& scene);

  // The button of the page.
  void open();
};

}  // namespace qv::ui::guild
