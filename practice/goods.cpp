/*
 * Draws items for a player in two steps, a filtered list of ids and then a random pick from it,
 * and turns a hero he already has into soul stones.
 */
#include "practice/goods.h"

#include <algorithm>

#include "core/datatable.h"

namespace practice {

std::vector<int> findable(const Visit& visit, int quality,
                          std::initializer_list<qv::ItemCategory> categories) {
  std::vector<int> ids;
  for (qv::ItemCategory category : categories) {
    for (int id : qv::itemsOf(category)) {
      auto item = qv::itemProfile(id);
      bool known = item->buyPrice > 0 && !item->hide && !item->invisible;
      // The level limit leaves ten levels of room: at level 30 an item that needs 40 passes, one
      // that needs 41 does not.
      bool near = item->quality <= quality && item->levelRequirement <= visit.player.getLevel() + 10;
      if (known && near && item->isOfUse()) ids.push_back(id);
    }
  }
  return ids;
}

int pick(Visit& visit, const std::vector<int>& ids) {
  visit.need(!ids.empty());
  return ids[static_cast<size_t>(visit.roll(0, static_cast<int>(ids.size()) - 1))];
}

int stoneOf(int hero) {
  auto composition = qv::compositionOf(hero);
  return composition ? composition->piece : 0;
}

std::optional<ItemAmount> welcomeHero(Visit& visit, int tid) {
  if (!visit.player.getHero(tid)) {
    visit.player.addHero(tid);
    return std::nullopt;
  }
  const ItemAmount stones = stonesFor(tid);
  visit.player.addEquip(stones.id, stones.amount);
  return stones;
}

ItemAmount stonesFor(int tid) {
  const int stars = qv::lookupDataTable("Unit", "Initial Stars", tid).integer();
  // At least one stone comes out, even where the table gives 0 for these stars.
  return {stoneOf(tid), std::max(qv::lookupDataTable("HeroStars", "Convert Fragments", stars).integer(), 1)};
}

}  // namespace practice
