#pragma once

#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// What the officers do: decide applications, write the announcement, set who may join, and give out posts.
class Management : public GuildTheme {
 public:
  explicit Management(GuildScene& scene);

  // The button of the page.
  void open();
};

}  // namespace qv::ui::guild
