#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Her second skill brings those who fly down to the ground.
void Sorceress(Unit& unit) {
  Skill* spell = unit.skill("Sorceress_atk2");
  if (!spell) return;
  spell->operations().createBuff.replace([&unit](const auto& base, Unit& target) {
    constexpr int grounded = 110;
    return target.info.canFly ? &unit.engine.BuffCreate(buffRow(unit, grounded), target, unit) : base(target);
  });
}

}  // namespace qv::battle::heroes
