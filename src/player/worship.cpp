/*
 * Answers the rules of guild worship from the tables: prices, daily number, and who may see or use
 * the diamond kind.
 */
#include "player/worship.h"

#include <algorithm>
#include <limits>

#include "core/datatable.h"
#include "tables/parameter.h"

namespace qv::guilds {

WorshipOffer worshipOffer(WorshipKind kind) {
  // A kind without a row offers 0 for 0.
  const DataRow* row = getDataTable("GuildWorship")->row(static_cast<int>(kind));
  return row ? WorshipOffer{row->integer("Price Amount"), row->integer("Get Vitality")} : WorshipOffer{};
}

bool looksUpTo(int level, int other) {
  constexpr int gap = 5;
  // With a highest level of 90, level 88 looks up to 90, not 93.
  return other >= std::min(level + gap, parameter::team_level_max);
}

int worshipsADay(const Player& player) {
  return lookupDataTable("VIP", "Worship Times", player.vipLevel()).integer();
}

int diamondWorshipLevel() {
  const auto levels = getDataTable("VIP");
  // Stops at the first missing level, so the rows must be contiguous from 1.
  for (int level = 1; const DataRow* row = levels->row(level); ++level) {
    if (row->flag("Diamond Worship")) return level;
  }
  // No level qualifies, and taking two off still leaves it out of reach.
  return std::numeric_limits<int>::max();
}

bool seesDiamondWorship(const Player& player) {
  constexpr int levelsAhead = 2;
  return player.vipLevel() >= diamondWorshipLevel() - levelsAhead;
}

}  // namespace qv::guilds
