#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "player/player.h"
#include "tables/items.h"

// What screens ask about items beyond their records in `tables/items.h`: the lines that describe them,
// fragments and what they make, the enchantment of worn items, and the lists of the bag, the enchanting
// screen and the handbook. Every answer is worked out from the tables and the player at the moment of the
// call.
//
// An id below 100 is a hero, from 100 on an item.
namespace qv::readequip {

// False for an item that the server has taken out of the lists.
bool isEquipOpen(const Player& player, int id);
// Players can reach the team level from which the item is shown.
bool canDisplay(int displayLevel = 1);

// Descriptions.

using AttributeMap = std::map<Attribute, double>;
AttributeMap getAttList(int id);
// What an enchant level adds.
AttributeMap getAddAttList(int id, int level);

// A line of an item: what it gives, what its enchantment adds, and the unit behind both.
struct AttributeLine {
  std::string text;
  std::string bonus;
  std::string suffix;
};
// Equal strength, intelligence and agility share a line, which comes first.
std::vector<AttributeLine> getDescription(int id, int level = 0);
// One text an attribute, without enchantment.
std::vector<std::string> getAttDesc(int id);

// Fragments and soul stones.

// It may stand in for missing fragments of any kind.
bool isUniversalFragment(int id);
// What a fragment or a soul stone makes; 0 for nothing.
int getComposedID(int id);
struct FragmentAmount {
  bool isFragment = false;
  int need = 0;
  int ufneed = 0;   // universal fragments that may be used at most
  int uftotal = 0;  // held
  int ufcan = 0;    // that can be used now
};
FragmentAmount getFragmentAmount(const Player& player, int id);
// The player holds all the pieces of the product, and it is no hero that he has already.
bool canCompose(const Player& player, int product);
// The same for the product of a fragment. A fragment that makes nothing counts as enough.
bool isFragmentEnough(const Player& player, int id);  // dormant

// The enchantment of worn items. Nobody, and an empty slot, have the level 0 of 0.

struct EnchantLevel {
  int level = 0;
  int exp = 0;  // into the next level
  int maxLevel = 0;
  int next = 0;  // what the next level takes; of the last one at the top
  bool full() const { return level == maxLevel && exp == next; }
};
EnchantLevel enchantLevel(int item, int exp);
// With an experience that is not the item's own to see where it would lead.
EnchantLevel getEquipLevel(const HeroPtr& hero, int slot, std::optional<int> exp = std::nullopt);
bool checkMaxLevel(const HeroPtr& hero, int slot, std::optional<int> exp = std::nullopt);
int getMaxLevel(int item);
// Something that the hero wears is enchanted.
bool checkEquipEnchant(const HeroPtr& hero);  // dormant
// The hero wears something that is worth enchanting.
bool canHeroItemsEnhance(const HeroPtr& hero);

// Lists.

// Heroes whose rank plan needs the item, or what it makes, in a slot that is empty now.
std::vector<HeroPtr> getEquipableHeroList(const Player& player, int id);
// Who wears the item at which rank. Told only of heroes whose soul stones the player has come by.
std::vector<HeroRank> getHeroRanks(const Player& player, int id);

struct Material {
  int id = 0;
  int amount = 0;
  int ehc = 0;  // the enchant experience that one gives
  ItemCategory category = ItemCategory::SPECIAL;
  ConsumeType ct = ConsumeType::NONE;
};
// What can be fed to an enchantment, the materials made for it first, then the cheapest first.
std::vector<Material> getMaterialList(const Player& player);

struct BagEntry {
  int id = 0;
  int makeId = 0;  // the product of a fragment, else the item itself
  int amount = 0;
  int needAmount = 0;  // fragments of one composition
  bool isFragment = false;
};
// The newest first.
struct BagLists {
  struct {
    std::vector<BagEntry> all, equip, scroll, stone, consume;
  } items;
  struct {
    std::vector<BagEntry> all, equip, scroll, hero;
  } fragments;
};
BagLists classify(const Player& player);

struct HandbookEntry {
  int id = 0;
  std::string name;  // text key
  int lr = 0;        // the team level from which it is open
};
// What heroes can wear, under "ALL" and under each of the attributes that players look for: "STR", "AGI",
// "INT", "HP", "AD", "AP", "ARM", "CRIT", "HPS", "MPS" and "HEAL".
std::map<std::string, std::vector<HandbookEntry>, std::less<>> classifyEquip(const Player& player);

}  // namespace qv::readequip
