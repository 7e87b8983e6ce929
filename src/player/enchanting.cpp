/*
 * Adds up what a player has picked to feed to an item and prices it in gold, or prices all the
 * missing experience in diamonds. An EnchantBatch holds the item, its experience and a pack of
 * entries; picks change the count of an entry, and target, cost and obstacle are worked out from
 * these counts at each call. Nothing here pays: the caller does that, then tells spend what was
 * used.
 */
#include "player/enchanting.h"

#include <algorithm>
#include <numeric>

#include "player/playerlimit.h"

namespace qv {

namespace {

// The experience of the top level; 0 for an item that can't be enchanted.
int topExp(int item) {
  auto enchantment = enchantmentOf(item);
  if (!enchantment) return 0;
  return std::accumulate(enchantment->prices.begin(), enchantment->prices.end(), 0);
}

}  // namespace

int getFastStrenCost(int item, int exp) {
  auto enchantment = enchantmentOf(item);
  const int missing = std::max(topExp(item) - exp, 0);
  return enchantment ? static_cast<int>(enchantment->oneClickUnitPrice * missing) : 0;
}

EnchantObstacle checkFastStren(const Player& player, int item, int exp) {
  // An item that can't be enchanted has a top of 0, so it ends here as topLevel, before lock and
  // price are looked at.
  if (exp >= topExp(item)) return EnchantObstacle::topLevel;
  if (!playerlimit::checkAreaUnlock(player, "Item One-Click-Upgrade")) return EnchantObstacle::locked;
  return player.rmb() < getFastStrenCost(item, exp) ? EnchantObstacle::rmb : EnchantObstacle::none;
}

void EnchantBatch::setItem(int item, int exp) {
  this->item = item;
  this->exp = exp;
  initMaterialData();
}

void EnchantBatch::initMaterialData() {
  for (Entry& entry : entries) {
    entry.add = 0;
    entry.touched = false;
  }
}

void EnchantBatch::openPack(const Player& player) {
  entries.clear();
  for (const readequip::Material& material : readequip::getMaterialList(player))
    entries.push_back({material});
}

EnchantBatch::Added EnchantBatch::addMaterial(size_t entry) {
  // With a top of 100, an item at 90 and materials of 30 each, the first is taken and brings the
  // target to 100; a second is refused.
  if (targetExp() >= topExp(item)) return Added::maxedOut;
  Entry& chosen = entries.at(entry);
  if (chosen.add >= chosen.material.amount) return Added::usedUp;
  ++chosen.add;
  chosen.touched = true;
  return Added::yes;
}

bool EnchantBatch::deleteMaterial(size_t entry) {
  Entry& chosen = entries.at(entry);
  if (chosen.add == 0) return false;
  --chosen.add;
  return true;
}

void EnchantBatch::spend(const std::vector<ItemAmount>& used) {
  for (const ItemAmount& material : used) {
    for (Entry& entry : entries) {
      if (entry.material.id != material.id) continue;
      entry.material.amount -= material.amount;
      // With 5 owned, 4 chosen and 3 used, 2 remain and the choice drops to 2. The inner max keeps
      // the upper bound from falling below 0, which std::clamp doesn't allow.
      entry.add = std::clamp(entry.add, 0, std::max(entry.material.amount, 0));
    }
  }
  std::erase_if(entries, [](const Entry& entry) { return entry.material.amount <= 0; });
}

int EnchantBatch::targetExp() const {
  int target = exp;
  for (const Entry& entry : entries) target += entry.add * entry.material.ehc;
  // Experience that is already above the top is not pulled down, so moneyCost has no negative gain
  // to charge.
  return std::min(target, std::max(topExp(item), exp));
}

bool EnchantBatch::hasMaterial() const {
  return std::any_of(entries.begin(), entries.end(), [](const Entry& entry) { return entry.add > 0; });
}

int EnchantBatch::moneyCost() const {
  auto enchantment = enchantmentOf(item);
  return enchantment ? static_cast<int>(enchantment->unitPrice * (targetExp() - exp)) : 0;
}

EnchantObstacle EnchantBatch::check(const Player& player) const {
  if (exp >= topExp(item)) return EnchantObstacle::topLevel;
  const int cost = moneyCost();
  if (cost <= 0) return EnchantObstacle::noMaterial;
  return cost > player.money() ? EnchantObstacle::money : EnchantObstacle::none;
}

std::vector<ItemAmount> EnchantBatch::mts() const {
  std::vector<ItemAmount> materials;
  for (const Entry& entry : entries) {
    if (entry.touched) materials.push_back({entry.material.id, entry.add});
  }
  return materials;
}

}  // namespace qv
