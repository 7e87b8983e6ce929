#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// His ultimate drinks all the life that it takes.
void Pugna(Unit& unit) {
  Skill* ultimate = unit.skill("Pugna_ult");
  if (!ultimate) return;
  ultimate->operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity*) {
    PassingBuff drain(unit, lifeDrain);
    showThread(target, unit, "eff_chain_life.cha");
    return base(target, &unit);
  });
}

}  // namespace qv::battle::heroes
