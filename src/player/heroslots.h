#pragma once

#include "player/player.h"

// The six equipment slots of a hero, as the player sees them. Slots count from 1.
namespace qv {

enum class SlotState {
  ignore,      // the rank plan names no item
  isEquiped,   // an item is worn
  canWear,     // the item is in the bag
  cannotwear,  // it is, but the hero's level is too low
  canCraft,    // it can be made of what is in the bag
  notHave,
};

struct HeroSlot {
  int item = 0;  // the worn one, else the one that the rank plan names
  SlotState state = SlotState::ignore;
  bool levelEnough = false;  // for the planned item

  bool operator==(const HeroSlot&) const = default;
};
HeroSlot getHeroEquipState(const Player& player, const Hero& hero, int slot);

// He is ready for the next rank, and players may reach it.
bool canAdvance(const Hero& hero);

}  // namespace qv
