#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "player/player.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// The mercenary camp, where members lend each other heroes: the player's own on one page, on the other all.
class Camp : public GuildTheme {
 public:
  explicit Camp(GuildScene& scene);

  // The button of the page.
  void open();
  // From a `query_hires`.
  void showCamp(const Message& reply);
  // 1 for the player's own heroes, 2 for everybody's.
  void showHeroPage(int page);
  void showRule();

 private:
  // A row of the player's own page; without a hero it is free.
  struct Slot {
    int tid = 0;
    std::int64_t since = 0;
  };

  PanelLogic logic();
  int stationed() const;
  void showCount();
  void followPlaces();
  void addSlot();
  void fillSlot(const HeroPtr& hero, std::int64_t since, int income);
  void emptySlot(int tid);
  void addMercenary(const Message& hero, const Value& owner);

  void OnSelfMercenaryClick(const ListRow& row, Point point);
  void sendHero();
  void confirmSending(int tid);
  void station(int tid);
  void recall(const Slot& slot);
  void showIncome(const Message& reply);
  void OnMercenaryListClick(const ListRow& row);

  std::vector<Slot> slots;  // as many as there are rows
  std::set<int> moving;     // heroes whose way there or back the server has not confirmed yet
};

}  // namespace qv::ui::guild
