#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/datatable.h"
#include "player/player.h"

// The rules of the arena, a ladder on which the players fight for each other's places.
namespace qv::arena {

inline constexpr int stage = -1;
inline constexpr int fightsADay = 5;
inline constexpr int coolDown = 600;  // seconds after a fight
inline constexpr int coolDownPrice = 50;

// What a player has done there today.
struct Day {
  int fights = 0;     // left
  int purchases = 0;  // of new ones
  std::int64_t lastFight = 0;
};

// Seconds until the next fight may begin.
std::int64_t restOf(const Day& day, std::int64_t now);

// What the player may ask of the server beside a fight.
struct Offer {
  enum class Kind { opponents, clearCoolDown, fights } kind = Kind::opponents;
  int price = 0;
};
Offer offerOf(const Player& player, const Day& day, std::int64_t now);

// The row of `PVPRankReward` that pays a rank; nullptr below the last.
const DataRow* rewardOf(int rank);
// Whom the row pays: "Rank 3" or "Ranks 4 to 10".
std::string bracketOf(const DataRow& reward);

}  // namespace qv::arena
