/*
 * Prices the next gold purchase of the day and works out how many can be made in one go, counting
 * on from the uses already made today.
 */
#include "player/goldenhand.h"

#include <cmath>

#include "core/datatable.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"

namespace qv::goldenhand {

std::optional<int> getCost(const Player& player) {
  return gradientPrice("Midas", getMidasTimes(player) + 1);
}

std::optional<std::int64_t> getAcquire(const Player& player) {
  const Value yield = lookupDataTable("Midas", "Yield 1", getMidasTimes(player) + 1);
  const DataRow* level = playerlimit::row(player);
  if (yield.isNil() || !level) return std::nullopt;
  return static_cast<std::int64_t>(std::floor(level->integer("Midas Money") * yield.number()));
}

Batch getMultiCost(const Player& player) {
  Batch batch{.cost = getCost(player).value_or(0)};
  // With 3 uses made and prices of 20, 20 and 40 to come, the count stops at 2. Without a next
  // price it stays 0, because a missing price does not equal the cost of 0.
  const int used = getMidasTimes(player), left = getMidasMaxTimes(player) - used;
  while (batch.count < left && gradientPrice("Midas", used + batch.count + 1) == batch.cost) ++batch.count;
  batch.acquire = batch.count * getAcquire(player).value_or(0);
  return batch;
}

}  // namespace qv::goldenhand
