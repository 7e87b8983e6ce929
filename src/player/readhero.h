#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/value.h"
#include "player/player.h"
#include "tables/battletables.h"

// What screens ask about heroes: what they are worth and how they grow, the soul stones that summon them and
// raise their stars, whether anything could be improved right now, and the lists that the roster, the
// handbook and the team preparation show. Every answer is worked out from the tables and the player at the
// moment of the call.
namespace qv::readhero {

// Attributes.

// The values that a battle would start with, and the same without equipment and skills.
struct HeroAttributes {
  AttributeValues attribs;
  AttributeValues orig_attribs;
};
HeroAttributes heroAttributes(const Hero& hero);

struct AttributeShare {
  int base = 0;
  int add = 0;  // by equipment and skills
  double all = 0;
};
// Without the attributes that are 0.
using AttributeInfo = std::map<Attribute, AttributeShare>;
AttributeInfo getHeroAttByHero(const Hero& hero);

// The power and the health that come from the enchantment of what the hero wears.
double getHeroEquipgs(const Hero& hero);
double getHeroEquiphp(const Hero& hero);

// A hero just before a rank advance, for the notice that follows it. Power and health are counted without
// enchantment, which the advance gives back.
struct UpgradeInfo {
  int rank = 0;
  int gs = 0;
  int hp = 0;
};
UpgradeInfo getHeroUpgradeInfo(const Hero& hero);

// What a level adds to each main attribute at a number of stars; nothing below one star.
struct Growth {
  double STR = 0, AGI = 0, INT = 0;
};
std::optional<Growth> getGrowth(int tid, int stars);
// At the hero's own stars, or so many above or below.
std::optional<Growth> getGrowth(const Hero& hero, int moreStars = 0);

// Soul stones.

int getStoneid(int tid);
int getStoneAmount(const Player& player, int tid);
// For the next step, which is the summons or the next star; nothing at the highest star.
std::optional<int> getStoneNeed(const Player& player, int tid);
int getStoneLack(const Player& player, int tid);
bool checkStoneEnough(const Player& player, int tid);
int getSummonCost(int tid);  // gold
// Gold for the next star; 0 at the highest.
int getEvolveCost(const Hero& hero);

// Lists.

// A hero of the player, or the kind of one that he lacks.
struct HeroEntry {
  int tid = 0;
  HeroPtr hero;

  bool operator==(const HeroEntry&) const = default;
};
using HeroList = std::vector<HeroEntry>;

// The heroes that the player lacks and may know of, by kind.
std::vector<int> getMissList(const Player& player);
// Those that are nearest to being summoned first.
void orderMissListByLack(const Player& player, std::vector<int>& missing);

// By level, stars and rank, the highest first.
HeroList getAllList(const Player& player);
// What the handbook shows: heroes that can be summoned now, then the player's own, then the missing.
HeroList getAllListWithMiss(const Player& player);
// Whom a stage admits: those whose column of `Unit` has the value, or with the type "level" those who have
// reached it. Without a type everybody.
struct HeroLimit {
  std::string type;
  Value detail;
};
bool meetsLimit(const Hero& hero, const HeroLimit& limit);
HeroList getAllListWithLimit(const Player& player, const HeroLimit& limit);
// The reach of a hero's basic attack; teams stand in its order.
double getHeroMaxRange(int tid);

// The list cut in three: front, middle and rear. Each keeps the order.
using HeroGroups = std::array<HeroList, 3>;
HeroGroups classifyByPos(const HeroList& heroes);

// Improvements: whether a hero, or one of several, could be improved right now.

// He can put on an item that the player holds or can craft.
bool canHeroWearEquip(const Player& player, const std::vector<HeroPtr>& heroes);
bool canSummonHero(const Player& player);
// The same, and there is gold enough for it.
bool canPaySummon(const Player& player, int tid);
bool canPaySummon(const Player& player);
bool canEvolve(const Player& player, const Hero& hero);
bool canSkillLevelup(const Player& player, const Hero& hero);
bool canHeroEnhanceEquip(const std::vector<HeroPtr>& heroes);

}  // namespace qv::readhero
