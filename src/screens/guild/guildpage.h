#pragma once

#include "player/guilds.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The main page of the player's guild: what it is, who belongs to it, and the ways to everything else.
class GuildPage : public GuildTheme {
 public:
  explicit GuildPage(GuildScene& scene);

  void showGuild(const Message& query) override;

  // Draws anew what `guilds::own` has changed to.
  void refreshVitality();
  void refreshSummary();
  void memberChanged(std::int64_t uid);
  // The marks on the buttons: something waits there.
  void markWorship(bool waits) { part("worshipTag")->setVisible(waits); }
  void markManagement(bool waits) { part("managerTag")->setVisible(waits); }

 private:
  PanelLogic logic();
  Named<Node> part(const char* name) { return layer("mainLayer").ui[name]; }
  void fixExplain();
  void addMember(const guilds::Member& member);
  void refreshCount();
  void openShop();
  void OnMemberClick(const ListRow& row, Point point);
  void showMember(const guilds::Member& member);

  std::int64_t selectMemberId = 0;  // whose card is open
};

}  // namespace qv::ui::guild
