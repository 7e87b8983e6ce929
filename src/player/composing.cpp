/*
 * Looks up what a fragment makes and splits the need into own and universal fragments. Own ones
 * are used first, and universal ones fill the rest up to the composition's limit.
 */
#include "player/composing.h"

#include <algorithm>

#include "player/stages.h"
#include "tables/items.h"
#include "tables/parameter.h"

namespace qv {

int ComposePlan::lackAmount() const {
  return std::min(universalUsed(), universalNeedAmount);
}

int ComposePlan::fragmentsUsed() const {
  return std::min(fragmentAmount, needAmount);
}

int ComposePlan::universalUsed() const {
  return needAmount - fragmentsUsed();
}

ComposeObstacle ComposePlan::check(const Player& player) const {
  // With 20 needed, 17 held and 5 universal allowed, 3 universal ones must be held. With 12 held
  // the gap is 8, which no stock of universal ones can close.
  if (universalUsed() > std::min(universalAmount, universalNeedAmount)) return ComposeObstacle::fragments;
  if (cost > player.money()) return ComposeObstacle::money;
  // Items skip this test; a hero can be made just once.
  if (itemType(makeId) == "hero" && player.getHero(makeId)) return ComposeObstacle::heroOwned;
  return ComposeObstacle::none;
}

std::optional<ComposePlan> composePlan(const Player& player, int fragment) {
  auto composition = compositionWith(fragment);
  if (!composition) return std::nullopt;
  return ComposePlan{.id = fragment,
                     .makeId = composition->product,
                     .cost = composition->expense,
                     .needAmount = composition->count,
                     .universalNeedAmount = composition->universalCount,
                     .fragmentAmount = player.getEquipAmount(fragment),
                     .universalAmount = player.getEquipAmount(parameter::universal_fragment_id)};
}

}  // namespace qv
