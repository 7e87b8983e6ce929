#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Throws rocks that come down just before their target and roll into it.
void Gorilla(Unit& unit) {
  constexpr double shortOfTarget = 60;
  if (Skill* rock = unit.skill("Gorilla_atk2")) lobAtTarget(*rock, shortOfTarget);
}

}  // namespace qv::battle::heroes
