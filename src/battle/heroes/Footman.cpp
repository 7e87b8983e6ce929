#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// His shield bursts towards those in front however it ends, and he needs a moment after it.
void Footman(Unit& unit) {
  Skill* block = unit.skill("Footman_atk2");
  if (!block) return;
  block->operations().createBuff.replace([&unit, block](const auto& base, Unit& target) {
    Buff* shield = base(target);
    if (!shield) return shield;
    shield->operations().onRemoved.replace([&unit, block, shield](const auto& base) {
      unit.global_cd = 3;
      burst(*shield, *block, AreaShape::HalfCircle);
      base();
    });
    return shield;
  });
}

}  // namespace qv::battle::heroes
