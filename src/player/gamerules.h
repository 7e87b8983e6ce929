#pragma once

#include <string_view>
#include <vector>

#include "core/message.h"
#include "player/player.h"

// Small rules of the game that many screens need.
namespace qv {

// The player holds the item, or everything that its recipe comes down to.
bool isEquipCraftable(const Player& player, int id);
// The player holds everything that its recipe comes down to, whether he has one or not.
bool canMakeEquip(const Player& player, int id);

// One of the player's heroes can put the item into an empty slot now.
bool isPropEquipable(const Player& player, int id);

struct WearCheck {
  bool can = false;
  int level = 0;     // of the hero
  int required = 0;  // by the item
};
WearCheck canWearEquip(const Player& player, int hero, int item);

// The enchantment level from 0 to 5 that so much experience gives an item.
int equipLvFromExp(int item, double exp);

// By level, then stars, then rank, the highest first; equals keep their order.
void orderHeroFunction(std::vector<HeroPtr>& heroes);
std::vector<HeroPtr> orderHeroes(const Player& player);

// The rank that a monster's level stands for, 1 to 10.
int heroLevel2Rank(int level);

// The points of a kind that a mail carries.
std::int64_t getMailPoint(const Message& mail, std::string_view type);

}  // namespace qv
