#pragma once

#include <optional>

#include "player/player.h"

// Turning fragments into the thing they belong to: an item or, from soul stones, a hero. Universal fragments
// may stand in for some that are missing.
namespace qv {

// Why a composition can't be made, in the order in which the player is told.
enum class ComposeObstacle { none, fragments, money, heroOwned };

// One composition, with what the player held when it was looked up.
struct ComposePlan {
  int id = 0;      // the fragment
  int makeId = 0;  // what it makes: an item, or a hero below 100
  int cost = 0;    // gold
  int needAmount = 0;
  int universalNeedAmount = 0;  // so many may be universal fragments
  int fragmentAmount = 0;       // held
  int universalAmount = 0;      // held

  // Own fragments that are missing, as far as universal ones may stand in for them. The player is warned of
  // them.
  int lackAmount() const;
  // What the composition takes of either kind.
  int fragmentsUsed() const;
  int universalUsed() const;

  // Gold and heroes are those that the player has now.
  ComposeObstacle check(const Player& player) const;
};
// Nothing for an item that makes nothing.
std::optional<ComposePlan> composePlan(const Player& player, int fragment);

}  // namespace qv
