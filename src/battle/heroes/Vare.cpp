#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// His ghost ship comes from far behind him.
void Vare(Unit& unit) {
  if (Skill* ship = unit.skill("Vare_ult")) launchFromBehind(*ship);
}

}  // namespace qv::battle::heroes
