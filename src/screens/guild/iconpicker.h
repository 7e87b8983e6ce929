#pragma once

#include <functional>

#include "event/event.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The icons that a guild can have, to choose one from.
class IconPicker : public GuildTheme {
 public:
  explicit IconPicker(GuildScene& scene);

  void choose(std::function<void(int icon)> chosen);

 private:
  void addIcon();

  std::function<void(int)> chosen;
  EventScope guildScope;
};

}  // namespace qv::ui::guild
