/*
 * Picks out what the bag holds merely for sale, prices it from the item table and bounds the
 * amount to sell.
 */
#include "player/selling.h"

#include <algorithm>

#include "tables/items.h"

namespace qv {

namespace {

int sellPriceOf(int item) {
  auto profile = itemProfile(item);
  // An item without a profile adds nothing to the income.
  return profile ? profile->sellPrice : 0;
}

}  // namespace

int boundSellAmount(const Player& player, int item, int wanted) {
  // Holding 5, a wish for 9 gives 5 and one for 0 gives 1.
  return std::max(1, std::min(player.getEquipAmount(item), wanted));
}

std::vector<ItemAmount> getGarbageData(const Player& player) {
  std::vector<ItemAmount> garbage;
  for (const auto& [id, amount] : player.equip_qunty()) {
    if (amount > 0 && consumeTypeOf(id) == ConsumeType::GARBAGE) garbage.push_back({id, amount});
  }
  // Stable, so items of equal price keep their order from the bag.
  std::stable_sort(garbage.begin(), garbage.end(), [](const ItemAmount& a, const ItemAmount& b) {
    return sellPriceOf(a.id) > sellPriceOf(b.id);
  });
  return garbage;
}

std::int64_t getIncome(const std::vector<ItemAmount>& items) {
  std::int64_t income = 0;
  for (const ItemAmount& item : items)
    income += static_cast<std::int64_t>(sellPriceOf(item.id)) * item.amount;
  return income;
}

}  // namespace qv
