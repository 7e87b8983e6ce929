/*
 * Works out what a mine yields, how a robber and an owner split it, and how many searches and
 * treasures a player may have. Prices, limits and guards are looked up in data tables on each
 * call, and nothing is kept between calls. writeReward and takeReward are the two ends of one
 * format, so its type words and parameters have to change in both.
 */
#include "player/excavationrules.h"

#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/localstring.h"
#include "player/dailycounts.h"

namespace qv::excavation {

namespace {

// The gold for the n-th search of a day; 0 when there is none.
int searchPrice(int n) {
  return gradientPrice("Excavate Search", n).value_or(0);
}

}  // namespace

double producedIn(std::int64_t seconds, double speed) {
  // A negative time counts as zero. For 90 seconds at speed 4 this gives 90 * 4 / 60 = 6.
  return static_cast<double>(std::max<std::int64_t>(seconds, 0)) * speed / 60;
}

int robbersShare(const TreasureProfile& kind, double produced) {
  return static_cast<int>(std::floor(produced * kind.lootRatio));
}
int ownersShare(const TreasureProfile& kind, double produced) {
  // Both shares are rounded down separately, so they can add up to less than was produced: 7 at a
  // ratio of 0.5 gives 3 and 3.
  return static_cast<int>(std::floor(produced * (1 - kind.lootRatio)));
}

void writeReward(const TreasureProfile& kind, int amount, Message reward) {
  const std::string& type = kind.yield;
  reward["_type"] = type == "Gold" ? "gold" : type == "Diamond" ? "diamond" : "item";
  reward["_param1"] = type == "Item" ? kind.item : amount;
  if (type == "Item") reward["_param2"] = amount;
}

void takeReward(Player& player, const Message& reward) {
  const int first = reward["_param1"].int32();
  if (reward["_type"] == "gold") player.addMoney(first);
  if (reward["_type"] == "diamond") player.addrmb(first);
  if (reward["_type"] == "item") player.addEquip(first, reward["_param2"].int32());
}

int getMaxSearchTime() {
  int times = 0;
  while (searchPrice(times + 1) > 0) ++times;
  return times;
}

int searchCost(int searchesToday) {
  const int price = searchPrice(searchesToday + 1);
  // With prices for three searches, a count of 3 finds no fourth price and gets the third.
  return price > 0 ? price : searchPrice(getMaxSearchTime());
}

std::optional<int> getMineExcavateLimit(int vip) {
  const Value limit = lookupDataTable("VIP", "Excavate Treasure Amount", vip);
  if (limit.isNil()) return std::nullopt;
  return limit.integer();
}

int getMineExcavateMaxAmount() {
  int most = 0;
  // Ends at the first level without an entry, so the levels have to run on from 0 without a gap.
  for (int vip = 0; const auto limit = getMineExcavateLimit(vip); ++vip) most = std::max(most, *limit);
  return most;
}

Guards wildGuards(std::int64_t team) {
  const DataRow* guards = getDataTable("ExcavateWildEnemy")->row(team);
  if (!guards) return {};
  return {LSTR(guards->text("Player Name")), std::max(guards->integer("Avatar ID"), 1),
          guards->integer("Player Level", 1)};
}

bool mayHoldAnother(const Player& player, int held) {
  return held < getMineExcavateLimit(player.vipLevel()).value_or(0);
}

}  // namespace qv::excavation
