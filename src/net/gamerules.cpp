/*
 * Answers questions about heroes, items and mails from the data tables and the player's records,
 * and reports dots to the server. The functions stand alone except for the recipe check:
 * `isEquipCraftable` lets a `RecipeWalk` gather the materials of the whole recipe tree and then
 * compares the sums with the bag. The checks leave the player unchanged; `orderHeroFunction` sorts
 * the list it is given in place.
 */
#include "net/gamerules.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>

#include "core/datatable.h"
#include "event/event.h"
#include "net/readequip.h"
#include "net/request.h"
#include "net/stages.h"

namespace qv {

namespace {

constexpr int slots = 6;

// Works a recipe out down to the materials that nothing makes.
class RecipeWalk {
 public:
  explicit RecipeWalk(const Player& player) : player(player), recipes(getDataTable("equipcraft")) {}

  bool isRecipe(int id) const {
    const DataRow* recipe = recipes->row(id);
    return recipe && recipe->integer("Components") >= 1;
  }

  void expand(int id) {
    // A recipe that leads back to itself can never be made.
    if (!open.insert(id).second) {
      endless = true;
      return;
    }
    const DataRow* recipe = recipes->row(id);
    for (int i = 1; i <= recipe->integer("Components"); ++i) {
      std::string column = "Component" + std::to_string(i);
      int component = recipe->integer(column);
      // A count that is missing or 0 is taken as 1.
      int needed = std::max(recipe->integer(column + " Count"), 1);
      if (!recipes->row(component)) {
        materials[component] += needed;
      } else if (isRecipe(component)) {
        if (reserved[component] >= player.getEquipAmount(component)) {
          expand(component);
        } else {
          reserved[component] += needed;
        }
      }
    }
    // Only recipes on the way from the root down to here stay in `open`. The same recipe may
    // therefore appear on two branches, but not inside itself.
    open.erase(id);
  }

  bool affordable() const {
    // The needs of all branches are summed before this comparison: branches that want 2 and 3 of a
    // material need 5 in the bag together.
    return !endless && std::all_of(materials.begin(), materials.end(), [&](const auto& material) {
      return material.second <= player.getEquipAmount(material.first);
    });
  }

 private:
  const Player& player;
  std::shared_ptr<const DataTable> recipes;
  std::map<int, int> reserved, materials;
  std::set<int> open;
  bool endless = false;
};

int requiredLevel(int item) {
  return lookupDataTable("equip", "Level Requirement", item).integer();
}

}  // namespace

bool isEquipCraftable(const Player& player, int id) {
  // An item that is already in the bag counts as craftable, with or without a recipe.
  if (player.getEquipAmount(id) > 0) return true;
  RecipeWalk walk(player);
  if (!walk.isRecipe(id)) return false;
  walk.expand(id);
  return walk.affordable();
}

// Looks for one hero whose plan at his present rank names the item for a slot that is still empty,
// and whose level is high enough for it.
bool isPropEquipable(const Player& player, int id) {
  const std::string category = lookupDataTable("equip", "Category", id).text();
  if (category != "EQUIP.PARTS" && category != "EQUIP.SYNTHETICS") return false;
  for (const auto& [tid, hero] : player.heroes) {
    for (int slot = 1; slot <= slots; ++slot) {
      int planned =
          lookupDataTable("hero_equip", "Equip" + std::to_string(slot) + " ID", tid, hero->rank()).integer();
      if (planned == id && !hero->hasEquipment(slot) && hero->level() >= requiredLevel(id)) return true;
    }
  }
  return false;
}

WearCheck canWearEquip(const Player& player, int tid, int item) {
  HeroPtr hero = player.getHero(tid);
  // A hero whom the player does not have counts as level 0.
  int level = hero ? hero->level() : 0;
  int required = requiredLevel(item);
  return {level >= required, level, required};
}

int equipLvFromExp(int item, double exp) {
  // The cast drops the fraction, so 99.9 counts as 99 and does not yet reach a step at 100.
  return readequip::enchantLevel(item, static_cast<int>(exp)).level;
}

void orderHeroFunction(std::vector<HeroPtr>& heroes) {
  // Highest first by level, then stars, then rank. Heroes equal in all three keep the order they
  // came in.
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
  // Ten levels make a rank: 1 to 10 give 1, 11 gives 20 / 10 = 2, and from 91 on it stays at 10.
  // Levels below 1 count as 1.
  return std::min((std::max(level, 1) + 9) / 10, 10);
}

std::int64_t getMailPoint(const Message& mail, std::string_view type) {
  // The first point of the type decides; later ones are not added to it.
  for (const Message& point : mail["_points"].records()) {
    if (point["_type"] == type) return point["_value"].integer();
  }
  return 0;
}

void sendDotInfoToServer(int dot) {
  Message message = upmsg("dot_info");
  message["_dot_id"] = dot;
  send(std::move(message), "dot_info");
  // The event follows the call of `send` directly and does not depend on a reply.
  FireEvent("dotInfoSent");
}

}  // namespace qv
