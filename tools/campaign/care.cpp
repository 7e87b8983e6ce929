/*
 * Spends what a player owns on heroes and picks the stage to fight for what is still lacking.
 * Changes go out as messages through the Visitor while decisions read visitor.player(), so the
 * code relies on a successful message showing up in the player's stock. improve tells whether
 * anything was done, so it can be called again until it returns false. whereToSearch follows the
 * same gear plans down to the missing parts and looks for a stage that drops them.
 */
#include "tools/campaign/care.h"

#include <algorithm>
#include <map>

#include "core/datatable.h"
#include "core/packing.h"
#include "player/gamerules.h"
#include "player/itemsources.h"
#include "player/playerlimit.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "tables/items.h"
#include "tables/skillgroups.h"
#include "tables/stages.h"

namespace campaign {

using qv::HeroPtr;
using qv::Message;
using qv::Player;
using qv::upmsg;

namespace {

constexpr size_t teamSize = 5;

// Gear

// Crafts one, and first the parts that are missing.
bool craft(Visitor& visitor, int item) {
  const auto recipe = qv::recipeOf(item);
  if (!recipe || recipe->components.empty()) return false;
  if (recipe->ofFragments) {
    Message compose = upmsg("fragment_compose");
    compose["_fragment"] = item;
    compose["_frag_amount"] = qv::compositionOf(item)->count;
    return visitor.does(compose);
  }
  // A recipe may list a part twice, so the counts are summed first: 1 and 2 of the same part ask
  // for 3 in stock.
  std::map<int, int> needed;
  for (const auto& part : recipe->components) needed[part.id] += part.count;
  for (const auto& [part, count] : needed) {
    // Each pass must add to the stock or fail, otherwise this would not end.
    while (visitor.player().getEquipAmount(part) < count) {
      if (!craft(visitor, part)) return false;
    }
  }
  Message craft = upmsg("equip_synthesis");
  craft["_equip_id"] = item;
  return visitor.does(craft);
}

// Stock goes first. The check with isEquipCraftable matters because craft doesn't count the
// fragments before it asks.
bool obtain(Visitor& visitor, int item) {
  return visitor.player().getEquipAmount(item) > 0 ||
         (qv::isEquipCraftable(visitor.player(), item) && craft(visitor, item));
}

bool wear(Visitor& visitor, const HeroPtr& hero) {
  bool worn = false;
  for (int slot = 1; slot <= qv::equipSlots; ++slot) {
    const int item = hero->plannedItem(slot);
    if (item == 0 || hero->hasEquipment(slot)) continue;
    // Wearability is checked before obtain, so that no parts are spent on an item the hero can't
    // put on.
    if (!qv::canWearEquip(visitor.player(), hero->tid(), item).can || !obtain(visitor, item)) continue;
    Message wear = upmsg("wear_equip");
    wear["_hero_id"] = hero->tid();
    wear["_item_pos"] = slot;
    // The message stands first in the condition, since the other order would send nothing more
    // after the first item worn.
    worn = visitor.does(wear) || worn;
  }
  return worn;
}

bool advance(Visitor& visitor, const HeroPtr& hero) {
  if (!hero->canUpgrade()) return false;
  Message upgrade = upmsg("hero_upgrade");
  upgrade["_hero_id"] = hero->tid();
  return visitor.does(upgrade);
}

// What the hero could wear, had he the parts.
void addMissingParts(const Player& player, int item, std::map<int, int>& spare, std::vector<int>& missing) {
  // The stock is read once per item and then counted down across calls: with one in stock, the
  // first taker gets it and the second goes on to the components. Duplicates in missing are
  // meaningful, as richestStage counts them.
  auto [left, isNew] = spare.try_emplace(item, player.getEquipAmount(item));
  if (left->second-- > 0) return;
  const auto recipe = qv::recipeOf(item);
  if (!recipe || recipe->components.empty()) return missing.push_back(item);
  for (const auto& component : recipe->components) {
    for (int i = 0; i < component.count; ++i) addMissingParts(player, component.id, spare, missing);
  }
}

// Skills

// The slot of the skill that is furthest behind the hero, or 0.
int skillBehind(const qv::Hero& hero) {
  const std::vector<std::int64_t> levels = hero.skillLevels();
  int chosen = 0;
  // Starting from the hero's level leaves out skills that have caught up, and ties go to the
  // earlier slot: at level 20, unlocked skills at 20, 15 and 15 give slot 2.
  std::int64_t lowest = hero.level();
  for (int slot = 1; slot <= static_cast<int>(levels.size()); ++slot) {
    const auto skill = qv::skillSlot(hero.tid(), slot);
    if (!skill || hero.rank() < skill->unlock || levels[slot - 1] >= lowest) continue;
    chosen = slot;
    lowest = levels[slot - 1];
  }
  return chosen;
}

bool trainSkill(Visitor& visitor, const HeroPtr& hero) {
  const Player& player = visitor.player();
  const int slot = skillBehind(*hero);
  if (slot == 0 || !qv::playerlimit::checkAreaUnlock(player, "SkillUpgrade")) return false;
  const std::int64_t level = hero->skillLevels()[slot - 1];
  if (qv::lookupDataTable("SkillLevels", "Price", level).integer() > player.money()) return false;
  Message train = upmsg("skill_levelup");
  train["_heroid"] = hero->tid();
  train["_order"].add(qv::makebits(11, 1, 4, slot));
  return visitor.does(train);
}

// Potions

std::vector<int> potions() {
  std::vector<int> found = qv::itemsOf(qv::ItemCategory::CONSUMABLES);
  // This also keeps feed from dividing by zero.
  std::erase_if(found, [](int id) { return qv::itemProfile(id)->exp <= 0; });
  return found;
}

// One level, as far as the potions reach.
bool feed(Visitor& visitor, const HeroPtr& hero) {
  const Player& player = visitor.player();
  if (hero->level() >= qv::playerlimit::heroLevelLimit(player)) return false;
  for (int potion : potions()) {
    const int each = qv::itemProfile(potion)->exp;
    const int needed = qv::lookupDataTable("Levels", "Exp", hero->level()).integer() - hero->exp();
    // Rounded up, so 250 missing points at 60 each take 5 potions, or fewer if fewer are owned.
    // One call uses only one kind.
    const int amount = std::min(player.getEquipAmount(potion), (needed + each - 1) / each);
    if (amount <= 0) continue;
    Message feed = upmsg("consume_item");
    feed["_hero_id"] = hero->tid();
    feed["_item_id"] = qv::packItem(potion, amount);
    return visitor.does(feed);
  }
  return false;
}

bool evolve(Visitor& visitor, const HeroPtr& hero) {
  const Player& player = visitor.player();
  if (!qv::readhero::canEvolve(player, *hero) || qv::readhero::getEvolveCost(*hero) > player.money())
    return false;
  Message evolve = upmsg("hero_evolve");
  evolve["_heroid"] = hero->tid();
  return visitor.does(evolve);
}

// Where most of these items drop, of the stages that may be fought again; 0 for nowhere.
int richestStage(const Player& player, const std::vector<int>& items) {
  // A stage gets one point for each wanted entry it drops. With equal points the lowest stage
  // number wins, because the map is sorted and max_element keeps the first.
  std::map<int, int> worth;
  for (int item : items) {
    for (int stage : qv::getItemSources(item)) {
      if (qv::getStageStar(player, stage) > 0 && mayEnter(player, stage)) ++worth[stage];
    }
  }
  const auto best = std::max_element(worth.begin(), worth.end(),
                                     [](const auto& a, const auto& b) { return a.second < b.second; });
  return best == worth.end() ? 0 : best->first;
}

}  // namespace

std::vector<HeroPtr> bestTeam(const Player& player) {
  std::vector<HeroPtr> heroes = qv::orderHeroes(player);
  std::stable_sort(heroes.begin(), heroes.end(),
                   [](const HeroPtr& a, const HeroPtr& b) { return a->gs() > b->gs(); });
  // A plain resize to teamSize would pad a smaller roster with null heroes.
  heroes.resize(std::min(heroes.size(), teamSize));
  return heroes;
}

int powerOf(const std::vector<HeroPtr>& team) {
  int power = 0;
  for (const HeroPtr& hero : team) power += hero->gs();
  return power;
}

// Stops at the first kind of step that works. Potions come before skills, which are trained only
// up to the hero's own level.
bool improve(Visitor& visitor, const HeroPtr& hero) {
  return wear(visitor, hero) || advance(visitor, hero) || evolve(visitor, hero) || feed(visitor, hero) ||
         trainSkill(visitor, hero);
}

void summonHeroes(Visitor& visitor) {
  const Player& player = visitor.player();
  for (int tid : qv::readhero::getMissList(player)) {
    if (!qv::readhero::checkStoneEnough(player, tid) || qv::readhero::getSummonCost(tid) > player.money())
      continue;
    Message summon = upmsg("hero_evolve");
    summon["_heroid"] = tid;
    // The answer is not looked at, so one refusal doesn't keep the other heroes from being
    // summoned.
    visitor.ask(summon);
  }
}

bool mayEnter(const Player& player, int stage) {
  const auto profile = qv::stageProfile(stage);
  if (player.getVitality() < profile->vitalityCost) return false;
  if (player.getLevel() < profile->unlockLevel) return false;
  if (qv::stageType(stage) != "elite") return true;
  // An elite stage also needs stars on the stage of its group and on the one numbered before it,
  // which 10001 is excused from, and a count for the day below its limit.
  return qv::playerlimit::checkAreaUnlock(player, "Elite") && qv::getStageStar(player, profile->group) > 0 &&
         (stage == 10001 || qv::getStageStar(player, stage - 1) > 0) &&
         qv::getStageLimit(player, stage) < profile->dailyLimit;
}

Search whereToSearch(const Player& player, const std::vector<HeroPtr>& team) {
  // Shared by the whole team, so that one spare part isn't promised to two heroes.
  std::map<int, int> spare;
  std::vector<int> gear, stones;
  bool canLearn = false;
  for (const HeroPtr& hero : team) {
    for (int slot = 1; slot <= qv::equipSlots; ++slot) {
      const int item = hero->plannedItem(slot);
      if (item > 0 && !hero->hasEquipment(slot) && qv::canWearEquip(player, hero->tid(), item).can)
        addMissingParts(player, item, spare, gear);
    }
    if (qv::readhero::getEvolveCost(*hero) > 0) stones.push_back(qv::readhero::getStoneid(hero->tid()));
    canLearn = canLearn || hero->level() < qv::playerlimit::heroLevelLimit(player) || skillBehind(*hero) > 0;
  }
  // Stones are looked at only when no stage that may be fought again drops a missing part.
  for (const std::vector<int>& wanted : {gear, stones}) {
    if (const int stage = richestStage(player, wanted)) return {stage};
  }
  // The fallback is the stage before the current progress, named without asking mayEnter. canLearn
  // tells whether a hero is below the level limit or has a skill lagging behind.
  return {qv::getStageProgress(player) - 1, canLearn};
}

int potionExperience(const Player& player) {
  int experience = 0;
  for (int potion : potions()) experience += qv::itemProfile(potion)->exp * player.getEquipAmount(potion);
  return experience;
}

}  // namespace campaign
