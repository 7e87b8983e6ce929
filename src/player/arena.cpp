/*
 * Works out the arena's waiting time, the one thing to ask for beside a fight, and the reward for
 * a rank. Both reward functions walk `PVPRankReward` from its first row and rely on floor ranks
 * that rise from row to row.
 */
#include "player/arena.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/dailycounts.h"

namespace qv::arena {

std::int64_t restOf(const Day& day, std::int64_t now) {
  return std::max<std::int64_t>(day.lastFight + coolDown - now, 0);
}

Offer offerOf(const Player& player, const Day& day, std::int64_t now) {
  const auto allowed = [&](ColumnName column) { return lookupDataTable("VIP", column, player.vipLevel()); };
  // With fights left, only the wait can be bought off, if the VIP level allows it. With none left,
  // new ones are on offer until the day's purchases reach the VIP limit.
  if (day.fights > 0) {
    if (restOf(day, now) > 0 && allowed("PVP CD Reset").flag()) {
      return {Offer::Kind::clearCoolDown, coolDownPrice};
    }
  } else if (day.purchases < allowed("PVP Buy").integer()) {
    if (const auto price = gradientPrice("PVP Buy", day.purchases + 1)) return {Offer::Kind::fights, *price};
  }
  return {};
}

const DataRow* rewardOf(int rank) {
  for (const DataRow* row : getDataTable("PVPRankReward")->rows()) {
    if (row->integer("Floor Rank") >= rank) return row;
  }
  return nullptr;
}

std::string bracketOf(const DataRow& reward) {
  const int last = reward.integer("Floor Rank");
  int first = 1;
  for (const DataRow* row : getDataTable("PVPRankReward")->rows()) {
    // With floors 3 and 10, the row of 10 starts at 4.
    if (row->integer("Floor Rank") < last) first = row->integer("Floor Rank") + 1;
  }
  // The best bracket is that of its last rank alone.
  if (first == 1 || first == last) return T(LSTR("PVP.THE_D"), last);
  return T(LSTR("PVP.THE_FIRST_D_TO_THE_D"), first, last);
}

}  // namespace qv::arena
