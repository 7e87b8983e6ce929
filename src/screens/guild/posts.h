#pragma once

#include "player/guilds.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The members as officers see them: how faithful each one is, and the posts that can be given and taken.
class Posts : public GuildTheme {
 public:
  explicit Posts(GuildScene& scene);

  // From the management menu.
  void open();
  void showGuild(const Message& query) override;
  // Somebody has joined or left, or has another post.
  void memberChanged(std::int64_t uid);

 private:
  enum class Order { lastLogin, active, raids };

  PanelLogic logic();
  void rank(Order order);
  void scaleMember(int index, double scale);
  void onMemberManager(int index);
  // Asks first, and tells a player whose post does not allow it.
  void changePost(guilds::Post post, const char* question);
  void OnDischarge();

  guilds::Member selected;
};

// What the list says of a member who was last there at that time.
std::string lastLoginText(std::int64_t lastLogin, std::int64_t now);

}  // namespace qv::ui::guild
