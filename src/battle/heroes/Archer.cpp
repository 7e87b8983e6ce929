#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Shoots high arrows that come down on their target.
void Archer(Unit& unit) {
  if (Skill* shot = unit.skill("Archer_atk2")) lobAtTarget(*shot);
}

}  // namespace qv::battle::heroes
