/*
 * Answers what screens ask about heroes, owned or not: their attributes, the soul stones and
 * prices for summoning and for more stars, ordered lists, and whether something can be improved.
 * Attributes come from a unit that the battle engine creates for the purpose. Stone questions rest
 * on getStoneNeed and getStoneAmount, and the lists and summon checks build on these. Missing
 * heroes are known by id alone, so their list entries have no Hero behind them.
 */
#include "player/readhero.h"

#include <algorithm>
#include <cmath>

#include "battle/engine.h"
#include "player/gamerules.h"
#include "player/playerlimit.h"
#include "player/readequip.h"
#include "tables/battletables.h"
#include "tables/parameter.h"
#include "tables/units.h"

namespace qv::readhero {

namespace {

// The row of the star count to be reached, not of the present one. A null row means that there is
// no such step, and callers must test for it.
const DataRow* starRow(int stars) {
  return getDataTable("HeroStars")->row(stars);
}

int initialStars(int tid) {
  auto profile = unitProfile(tid);
  return profile ? profile->initialStars : 0;
}

// The sum over all worn items of what each level of their enchantment gives.
template <typename Gain>
double sumOverEnchantment(const Hero& hero, Gain gain) {
  double sum = 0;
  for (int slot = 1; slot <= equipSlots; ++slot) {
    int id = hero.getEquipid(slot);
    auto item = itemProfile(id);
    // Experience is turned into levels first: a gain of 2 at level 3 and a gain of 1 at level 2
    // add up to 8. Slots without a known item add nothing.
    if (item) sum += gain(*item) * readequip::enchantLevel(id, hero.getEquipExp(slot)).level;
  }
  return sum;
}

bool canWearSomething(const Player& player, const Hero& hero) {
  for (int slot = 1; slot <= equipSlots; ++slot) {
    // A filled slot yields no item, so only empty ones are weighed. The planned item must suit the
    // hero's level and be craftable.
    auto item = hero.hasEquipment(slot) ? nullptr : itemProfile(hero.plannedItem(slot));
    if (item && item->levelRequirement <= hero.level() && isEquipCraftable(player, item->id)) return true;
  }
  return false;
}

}  // namespace

// Attributes

HeroAttributes heroAttributes(const Hero& hero) {
  // An engine is set up for each call, so a caller that needs several attributes should ask once
  // and keep the result.
  battle::BattleEngine workshop;
  const battle::Unit& unit = workshop.UnitCreate(battleHero(hero), battle::emCampPlayer);
  return {unit.attribs, unit.orig_attribs};
}

AttributeInfo getHeroAttByHero(const Hero& hero) {
  const HeroAttributes values = heroAttributes(hero);
  AttributeInfo info;
  for (size_t i = 0; i < attributeCount; ++i) {
    double all = values.attribs.values[i];
    if (all == 0) continue;
    int base = static_cast<int>(std::floor(values.orig_attribs.values[i] + 0.5));
    // The bonus is the rounded total less the rounded base, so that the two add up to what is
    // shown. A base of 10.4 in a total of 15.6 gives 10 and 6; rounding the difference of 5.2
    // would give 5 and fall one short.
    info[static_cast<Attribute>(i)] = {base, static_cast<int>(std::floor(all + 0.5)) - base, all};
  }
  return info;
}

double getHeroEquipgs(const Hero& hero) {
  return sumOverEnchantment(hero, [](const ItemProfile& item) { return item.gainedScore; });
}

double getHeroEquiphp(const Hero& hero) {
  return sumOverEnchantment(hero, [](const ItemProfile& item) {
    // Strength also brings health, so its gain is converted by the ratio and added to the direct
    // one.
    return parameter::stren_health_ratio * item.gains[Attribute::STR] + item.gains[Attribute::HP];
  });
}

UpgradeInfo getHeroUpgradeInfo(const Hero& hero) {
  double health = heroAttributes(hero).attribs[Attribute::HP];
  // Takes the share of the enchantment out of score and health. The share is rounded down before
  // it is subtracted: health of 1000.5 with a share of 20.7 leaves 980.5, shown as 980.
  return {hero.rank(), hero.gs() - static_cast<int>(std::floor(getHeroEquipgs(hero))),
          static_cast<int>(std::floor(health - std::floor(getHeroEquiphp(hero))))};
}

std::optional<Growth> getGrowth(int tid, int stars) {
  auto profile = unitProfile(tid);
  // The star count is used as an index into the growth table below, so it must be checked first. A
  // preview beyond the highest star therefore gets nothing.
  if (!profile || stars <= 0 || stars > parameter::hero_max_star) return std::nullopt;
  const auto of = [&](Attribute attribute) { return profile->growth[static_cast<size_t>(attribute)][stars]; };
  return Growth{of(Attribute::STR), of(Attribute::AGI), of(Attribute::INT)};
}

std::optional<Growth> getGrowth(const Hero& hero, int moreStars) {
  return getGrowth(hero.tid(), hero.stars() + moreStars);
}

// Soul stones

int getStoneid(int tid) {
  auto composition = compositionOf(tid);
  // A hero without a composition falls back to the universal fragment, and getStoneAmount then
  // counts those.
  return composition ? composition->piece : parameter::universal_fragment_id;
}

int getStoneAmount(const Player& player, int tid) {
  return player.getEquipAmount(getStoneid(tid));
}

std::optional<int> getStoneNeed(const Player& player, int tid) {
  HeroPtr hero = player.getHero(tid);
  // An owned hero asks for the next star, a missing one for the stars it starts with. A hero of 2
  // stars reads "Upgrade Fragments" in row 3. Without such a row there is no need to tell, which
  // isn't the same as a need of 0.
  const DataRow* step = starRow(hero ? hero->stars() + 1 : initialStars(tid));
  if (!step) return std::nullopt;
  return step->integer(hero ? ColumnName("Upgrade Fragments") : "Summon Fragments");
}

int getStoneLack(const Player& player, int tid) {
  return std::max(0, getStoneNeed(player, tid).value_or(0) - getStoneAmount(player, tid));
}

bool checkStoneEnough(const Player& player, int tid) {
  std::optional<int> need = getStoneNeed(player, tid);
  // No known need means false here, although getStoneLack reports 0 for the same hero.
  return need && getStoneAmount(player, tid) >= *need;
}

int getSummonCost(int tid) {
  const DataRow* step = starRow(initialStars(tid));
  return step ? step->integer("Summon Price") : 0;
}

int getEvolveCost(const Hero& hero) {
  const DataRow* step = starRow(hero.stars() + 1);
  return step ? step->integer("Upgrade Price") : 0;
}

// Lists

std::vector<int> getMissList(const Player& player) {
  std::vector<int> missing;
  for (int tid : heroIds()) {
    if (player.getHero(tid)) continue;
    // A hero that isn't enabled is still listed once the player holds stones for it.
    if (lookupDataTable("Unit", "Enable", tid).flag() || getStoneAmount(player, tid) > 0)
      missing.push_back(tid);
  }
  return missing;
}

void orderMissListByLack(const Player& player, std::vector<int>& missing) {
  std::map<int, double> progress;
  for (int tid : missing) {
    int need = getStoneNeed(player, tid).value_or(0);
    // The share of the need decides, not the number lacking: 30 of 80 is 0.375 and comes before 10
    // of 50 at 0.2. Without a need the share is 0.
    progress[tid] = need > 0 ? double(getStoneAmount(player, tid)) / need : 0;
  }
  std::stable_sort(missing.begin(), missing.end(), [&](int a, int b) { return progress[a] > progress[b]; });
}

HeroList getAllList(const Player& player) {
  HeroList list;
  for (const HeroPtr& hero : orderHeroes(player)) list.push_back({hero->tid(), hero});
  return list;
}

HeroList getAllListWithMiss(const Player& player) {
  std::vector<int> missing = getMissList(player);
  orderMissListByLack(player, missing);
  // Heroes that can be summoned come first, then the owned ones, then the rest. The partition is
  // stable, so both groups of missing heroes keep the order by progress.
  auto rest = std::stable_partition(missing.begin(), missing.end(),
                                    [&](int tid) { return checkStoneEnough(player, tid); });
  HeroList list;
  for (auto tid = missing.begin(); tid != rest; ++tid) list.push_back({*tid, nullptr});
  HeroList own = getAllList(player);
  list.insert(list.end(), own.begin(), own.end());
  for (auto tid = rest; tid != missing.end(); ++tid) list.push_back({*tid, nullptr});
  return list;
}

bool meetsLimit(const Hero& hero, const HeroLimit& limit) {
  if (limit.type.empty()) return true;
  if (limit.type == "level") return hero.level() >= limit.detail.number();
  // Any type other than "level" is taken as a column of the Unit table, whose value must equal the
  // detail.
  return lookupDataTable("Unit", limit.type, hero.tid()) == limit.detail;
}

HeroList getAllListWithLimit(const Player& player, const HeroLimit& limit) {
  HeroList list = getAllList(player);
  // The entry's hero is dereferenced, so the list must come from getAllList; entries of missing
  // heroes hold nullptr.
  std::erase_if(list, [&](const HeroEntry& entry) { return !meetsLimit(*entry.hero, limit); });
  return list;
}

double getHeroMaxRange(int tid) {
  auto profile = unitProfile(tid);
  return profile ? lookupDataTable("Skill", "Max Range", profile->basicSkill, 0).number() : 0;
}

HeroGroups classifyByPos(const HeroList& heroes) {
  HeroGroups groups;
  for (const HeroEntry& entry : heroes) {
    const auto profile = unitProfile(entry.tid);
    // Groups count from the front row as 0. A hero without a profile gets -1 and is left out.
    const int group = profile ? static_cast<int>(profile->row) - static_cast<int>(FormationRow::Front) : -1;
    if (group >= 0) groups[group].push_back(entry);
  }
  return groups;
}

// Improvements

bool canHeroWearEquip(const Player& player, const std::vector<HeroPtr>& heroes) {
  return std::any_of(heroes.begin(), heroes.end(),
                     [&](const HeroPtr& hero) { return hero && canWearSomething(player, *hero); });
}

bool canSummonHero(const Player& player) {
  const std::vector<int> missing = getMissList(player);
  return std::any_of(missing.begin(), missing.end(), [&](int tid) { return checkStoneEnough(player, tid); });
}

bool canPaySummon(const Player& player, int tid) {
  return checkStoneEnough(player, tid) && getSummonCost(tid) <= player.money();
}

bool canPaySummon(const Player& player) {
  const std::vector<int> missing = getMissList(player);
  return std::any_of(missing.begin(), missing.end(), [&](int tid) { return canPaySummon(player, tid); });
}

bool canEvolve(const Player& player, const Hero& hero) {
  const DataRow* step = starRow(hero.stars() + 1);
  // Tells only whether there is a next star and stones enough for it; the price from getEvolveCost
  // isn't compared.
  return step && getStoneAmount(player, hero.tid()) >= step->integer("Upgrade Fragments");
}

bool canSkillLevelup(const Player& player, const Hero& hero) {
  if (!playerlimit::checkAreaUnlock(player, "SkillUpgrade")) return false;
  const std::vector<std::int64_t> levels = hero.skillLevels();
  // A skill can rise only while it is below the hero's own level.
  return std::any_of(levels.begin(), levels.end(), [&](std::int64_t level) { return level < hero.level(); });
}

bool canHeroEnhanceEquip(const std::vector<HeroPtr>& heroes) {
  // Null heroes may be in the list, as canHeroItemsEnhance answers false for them.
  return std::any_of(heroes.begin(), heroes.end(), readequip::canHeroItemsEnhance);
}

}  // namespace qv::readhero
