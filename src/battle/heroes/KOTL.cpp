#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Gathers light for its ultimate: the longer, the stronger.
void KOTL(Unit& unit) {
  if (Skill* ultimate = unit.skill("KOTL_ult")) channel(*ultimate, [](double charge) { return charge; });
}

}  // namespace qv::battle::heroes
