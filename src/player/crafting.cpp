/*
 * Compares a recipe's components with the player's stock and finds a missing part that could
 * itself be crafted first. The plan is a snapshot, so it must be made anew after the stock
 * changes.
 */
#include "player/crafting.h"

#include <algorithm>
#include <map>

#include "player/gamerules.h"

namespace qv {

bool CraftPlan::isShort() const {
  return std::any_of(parts.begin(), parts.end(), [](const CraftPart& part) { return part.isShort(); });
}

std::optional<CraftPlan> craftPlan(const Player& player, int item) {
  auto recipe = recipeOf(item);
  if (!recipe || recipe->components.empty()) return std::nullopt;
  CraftPlan plan{item, recipe->ofFragments, {}, recipe->expense};
  // What earlier parts of the recipe need, by id. With one held and two parts needing one each,
  // the second finds 1 claimed and shows 0.
  std::map<int, int> claimed;
  for (const Recipe::Component& component : recipe->components) {
    // A component with no count in its row still takes one.
    const int need = std::max(component.count, 1);
    const int held = player.getEquipAmount(component.id);
    plan.parts.push_back({component.id, need, held > claimed[component.id] ? held : 0});
    claimed[component.id] += need;
  }
  return plan;
}

std::optional<size_t> craftableFirst(const Player& player, const CraftPlan& plan) {
  if (plan.ofFragments) return std::nullopt;
  auto found = std::find_if(plan.parts.begin(), plan.parts.end(), [&](const CraftPart& part) {
    return part.isShort() && isEquipCraftable(player, part.id);
  });
  if (found == plan.parts.end()) return std::nullopt;
  return found - plan.parts.begin();
}

}  // namespace qv
