#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Nobody can step between its ultimate and the target.
void Viper(Unit& unit) {
  if (Skill* ultimate = unit.skill("Viper_ult")) followTarget(*ultimate);
}

}  // namespace qv::battle::heroes
