#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Leaps at his target, and pays for every blow with health that turns into attack.
void Huskar(Unit& unit) {
  Skill* ultimate = unit.skill("Huskar_ult");
  if (!ultimate) return;
  leapAndStrike(*ultimate, [&unit, ultimate] {
    constexpr int burningSpirit = 65;
    BuffInfo spirit = buffRow(unit, burningSpirit);
    spirit.attributes[Attribute::AD] = ultimate->info->scriptArg[2];
    unit.addBuff(spirit, unit);
    unit.setHP(unit.hp * (100 - ultimate->info->scriptArg[1]) / 100);
  });
}

}  // namespace qv::battle::heroes
