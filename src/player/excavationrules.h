#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/message.h"
#include "player/player.h"
#include "tables/treasures.h"

// The numbers of the mines, which the client estimates and the server settles by the same rules.
namespace qv::excavation {

// What is dug up in that time, at a speed a minute. Before the work begins it is nothing.
double producedIn(std::int64_t seconds, double speed);
// Records tell a speed in such parts of one.
constexpr double speedParts = 10000;

// A robber takes a part of what was dug up. An owner who gives the treasure up keeps the rest.
int robbersShare(const TreasureProfile& kind, double produced);
int ownersShare(const TreasureProfile& kind, double produced);

// So much of what the kind yields, as a `reward`, and what a reward gives to a player.
void writeReward(const TreasureProfile& kind, int amount, Message reward);
void takeReward(Player& player, const Message& reward);

// Searches that a game day allows, and the gold for the next one after so many; past the last it stays at the
// last price. Without any price there is no search.
int getMaxSearchTime();
int searchCost(int searchesToday);

// Treasures that a player of that VIP level may hold, and the most that any level allows.
std::optional<int> getMineExcavateLimit(int vip);
int getMineExcavateMaxAmount();
// Whoever holds so many treasures may hold another one.
bool mayHoldAnother(const Player& player, int held);

// Who guards a treasure in the wild, by the number of the team; without a name when nobody does.
struct Guards {
  std::string name;
  int avatar = 1, level = 1;
};
Guards wildGuards(std::int64_t team);

}  // namespace qv::excavation
