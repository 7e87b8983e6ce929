#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Its shells come down on their target.
void Mortar(Unit& unit) {
  if (Skill* shell = unit.skill("Mortar_atk")) lobAtTarget(*shell);
}

}  // namespace qv::battle::heroes
