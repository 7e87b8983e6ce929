#pragma once

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// The frost of the ice dragons builds up: whoever is frozen when it strikes again is hit by breaking ice, may
// lose all buffs, and freezes anew. A dragon that has nearly been killed before strikes half as hard.
struct FrostKind {
  std::string_view name;  // of the skills, before "_atk_ice"
  std::function<bool(const Unit& target)>
      strips;        // whether the breaking ice takes the buffs of a frozen unit
  int onSlowed = 0;  // a buff in place of the attack's own for the slowed; 0: none
};

void breatheFrost(Unit& unit, const FrostKind& kind);

}  // namespace qv::battle::heroes
