#pragma once

#include <array>

#include "screens/guild/camp.h"
#include "screens/guild/guildpage.h"
#include "screens/guild/handout.h"
#include "screens/guild/iconpicker.h"
#include "screens/guild/joinpage.h"
#include "screens/guild/management.h"
#include "screens/guild/posts.h"
#include "screens/guild/raids.h"
#include "screens/guild/worship.h"
#include "ui/basescene.h"

namespace qv::ui::guild {

// The guild. A player without one sees those that he may join, and can found his own; a member sees his
// guild. How its layers are made is told in `guildtheme.h`.
class GuildScene : public BaseScene {
 public:
  GuildScene();

  // The guilds to join, from a `guild_list`.
  void showList(const Message& list);
  // The player's own guild, from a `guild_query`.
  void showGuild(const Message& query);
  // Draws anew what the lists say of somebody who has joined or left, or has another post.
  void memberChanged(std::int64_t uid);

  JoinPage join{*this};
  GuildPage page{*this};
  Management management{*this};
  Posts posts{*this};
  Worship worship{*this};
  Camp camp{*this};
  Raids raids{*this};
  HandOut handOut{*this};
  IconPicker icons{*this};

  std::array<GuildTheme*, 9> themes() {
    return {&join, &page, &management, &posts, &worship, &camp, &raids, &handOut, &icons};
  }

 private:
  void tellThemes(const Message& query);
};

}  // namespace qv::ui::guild
