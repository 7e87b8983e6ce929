#pragma once

#include <optional>
#include <vector>

#include "player/player.h"
#include "tables/items.h"

// What a craft takes, against what the player has.
namespace qv {

struct CraftPart {
  int id = 0;
  int need = 0;
  // What the player has of it. A part that the recipe names twice shows 0 the second time, unless there are
  // enough for both.
  int owned = 0;

  bool isShort() const { return owned < need; }
};

struct CraftPlan {
  int product = 0;
  bool ofFragments = false;
  std::vector<CraftPart> parts;
  int expense = 0;  // gold

  bool isShort() const;
};
// Nothing for an item that is not made of others.
std::optional<CraftPlan> craftPlan(const Player& player, int item);

// The place in `parts` of one that is missing, but could be crafted first.
std::optional<size_t> craftableFirst(const Player& player, const CraftPlan& plan);

}  // namespace qv
