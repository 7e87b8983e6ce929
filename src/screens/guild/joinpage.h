#pragma once

#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// For a player without a guild: a list of those that take members, a search by number, and the founding of
// his own.
class JoinPage : public GuildTheme {
 public:
  explicit JoinPage(GuildScene& scene);

  // From a `guild_list`.
  void showList(const Message& list);

 private:
  struct Tab;
  static const Tab tabs[];

  PanelLogic logic();
  void selectTab(const char* button);
  void showIcon(int icon);
  void OnJoinListClick(const ListRow& row, Point point);
  void reqGuildById();
  void showSearchInfo(const Message& found);
  void createGuild();
  // Asks for a guild, found or founded for so many diamonds, and shows it when the player belongs to it.
  void askToEnter(FieldName part, const Value& fields, const std::function<void(const Reply&)>& entered,
                  int cost = 0);

  int currentIcon = 1;
};

}  // namespace qv::ui::guild
