#pragma once

#include "player/guilds.h"
#include "player/worship.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// Members bow to stronger ones: it gives them vitality, and the other one gold.
class Worship : public GuildTheme {
 public:
  explicit Worship(GuildScene& scene);

  void showGuild(const Message& query) override;
  // The button of the page.
  void open();
  // The button of a member.
  void worship(const guilds::Member& member);

 private:
  PanelLogic logic();
  void showTimes();
  void markRewards(bool wait);
  void reqWorshReward();
  void takeRewards(const Message& reply);

  void showKinds();
  void rmbWorship();
  void pay(guilds::WorshipKind kind);
  void ask(guilds::WorshipKind kind, std::int64_t uid);

  int timesToday = 0;
  bool rewardsWait = false;
  std::int64_t chosen = 0;  // whom the player is about to worship
};

}  // namespace qv::ui::guild
