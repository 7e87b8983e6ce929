#pragma once

#include <functional>
#include <list>
#include <map>

#include "core/lifetime.h"
#include "player/player.h"

namespace qv::ui {

// Skill upgrades on their way to the server. Each tap counts at once, and the taps of a moment travel as one
// request. What was sent and not answered yet goes on counting, so no screen shows old levels or spends a
// point twice. One for each player: it outlives the hero window.
class SkillBatch {
 public:
  // Takes one more upgrade, whose gold the caller has taken from the player. False when upgrades of another
  // hero were still gathered: those are given up, and this one is not taken.
  bool doSkillLvup(int hero, int slot, int gold);

  // Sends what was gathered; false when that is nothing. The function hears whether the server agreed. If it
  // did not, the gold is back by then.
  bool sendSkillLvup(std::function<void(bool success)> callback);

  // The points that the player has left to spend.
  int getCacheSkillPoint() const;
  // The stored level of a skill with all upgrades that are under way, and the same as players read it.
  int getCacheSkillLevel(const Hero& hero, int slot) const;
  int getCacheSkillLevelDisplay(const Hero& hero, int slot) const;

  // Gives up what was gathered and not sent.
  void initSkilllvupData();

 private:
  struct Order {
    int hero = 0;
    std::map<int, int> upgrades;  // by slot
    int points = 0;
    int gold = 0;
  };
  using Orders = std::list<Order>;

  void book(Orders::iterator order, int gs);
  void takeBack(Orders::iterator order);
  void giveBack(int gold);

  Order open;
  Orders sent;
  Lifetime lifetime;
};
SkillBatch& skillBatch();

}  // namespace qv::ui
