#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// His shield bursts towards those in front however it ends, and he needs a moment after it.
void Footman(Unit& unit) {
  Skill* block = unit.skill("Footman_atk2");
  if (!block) return;
  prepareBuffs(*block, [&unit, block](Buff& shield) {
    shield.operations().onRemoved.replace([&unit, block, &shield](const auto& base) {
      unit.global_cd = 3;
      burst(shield, *block, AreaShape::HalfCircle);
      base();
    });
  });
}

}  // namespace qv::battle::heroes
