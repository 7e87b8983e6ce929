/*
 * Answers questions about items, heroes and mail from what the player holds now, without changing
 * the player. Whether an item can be made is settled by a walk down its recipe, which first
 * gathers the needs and then compares them with the holdings. The rest are short lookups,
 * comparisons and a sort.
 */
#include "player/gamerules.h"

#include <algorithm>
#include <map>
#include <set>

#include "player/readequip.h"
#include "tables/items.h"

namespace qv {

namespace {

// Works a recipe out down to the materials that nothing makes.
class RecipeWalk {
 public:
  explicit RecipeWalk(const Player& player) : player(player) {}

  // The item must have a recipe, since the result is used unchecked. canMakeEquip and the branches
  // below see to that before they call.
  void expand(int id) {
    // A recipe that leads back to itself can never be made.
    if (!open.insert(id).second) {
      endless = true;
      return;
    }
    for (const Recipe::Component& component : recipeOf(id)->components) {
      auto recipe = recipeOf(component.id);
      if (!recipe) {
        materials[component.id] += component.count;
      } else if (recipe->components.empty()) {
        continue;
      } else if (reserved[component.id] >= player.getEquipAmount(component.id)) {
        expand(component.id);
      } else {
        reserved[component.id] += component.count;
      }
    }
    // Only the path down to the present item counts as open. Without this, an item used in two
    // separate branches would look like a loop.
    open.erase(id);
  }

  bool affordable() const {
    // Needs are summed over the whole walk first: 2 in one branch and 3 in another ask for 5 held.
    return !endless && std::all_of(materials.begin(), materials.end(), [&](const auto& material) {
      return material.second <= player.getEquipAmount(material.first);
    });
  }

 private:
  const Player& player;
  std::map<int, int> reserved, materials;
  std::set<int> open;
  bool endless = false;
};

int requiredLevel(int item) {
  auto profile = itemProfile(item);
  return profile ? profile->levelRequirement : 0;
}

}  // namespace

bool isEquipCraftable(const Player& player, int id) {
  return player.getEquipAmount(id) > 0 || canMakeEquip(player, id);
}

bool canMakeEquip(const Player& player, int id) {
  auto recipe = recipeOf(id);
  if (!recipe || recipe->components.empty()) return false;
  RecipeWalk walk(player);
  walk.expand(id);
  return walk.affordable();
}

bool isPropEquipable(const Player& player, int id) {
  auto item = itemProfile(id);
  if (!item || !item->isGear()) return false;
  return std::any_of(player.heroes.begin(), player.heroes.end(), [&](const auto& entry) {
    const Hero& hero = *entry.second;
    return hero.level() >= item->levelRequirement && hero.hasPlaceFor(id);
  });
}

WearCheck canWearEquip(const Player& player, int tid, int item) {
  HeroPtr hero = player.getHero(tid);
  // A hero the player lacks counts as level 0, and an item without a profile requires 0.
  int level = hero ? hero->level() : 0;
  int required = requiredLevel(item);
  return {level >= required, level, required};
}

int equipLvFromExp(int item, double exp) {
  return readequip::enchantLevel(item, static_cast<int>(exp)).level;
}

void orderHeroFunction(std::vector<HeroPtr>& heroes) {
  std::stable_sort(heroes.begin(), heroes.end(), [](const HeroPtr& a, const HeroPtr& b) {
    return std::tuple(a->level(), a->stars(), a->rank()) > std::tuple(b->level(), b->stars(), b->rank());
  });
}

std::vector<HeroPtr> orderHeroes(const Player& player) {
  std::vector<HeroPtr> heroes;
  for (const auto& [tid, hero] : player.heroes) heroes.push_back(hero);
  orderHeroFunction(heroes);
  return heroes;
}

int heroLevel2Rank(int level) {
  // Ten levels go to a rank: 1 to 10 give 1, 11 gives (11 + 9) / 10 = 2, and from 91 on it stays
  // 10.
  return std::min((std::max(level, 1) + 9) / 10, 10);
}

std::int64_t getMailPoint(const Message& mail, std::string_view type) {
  // The first entry of the kind decides; later ones are not added.
  for (const Message& point : mail["_points"].records()) {
    if (point["_type"] == type) return point["_value"].integer();
  }
  return 0;
}

}  // namespace qv
