#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// The attack that his third skill takes from an enemy becomes his own.
void Razor(Unit& unit) {
  Skill* thread = unit.skill("Razor_atk3");
  if (!thread) return;
  thread->operations().takeEffectOn.replace([&unit, thread](const auto& base, Unit& target, Entity*) {
    HitResult result = base(target, &unit);
    BuffInfo gain = buffRow(unit, static_cast<int>(thread->info->scriptArg[1]));
    if (thread->info->buff_info) {
      gain.attributes[Attribute::AD] = -thread->info->buff_info->attributes[Attribute::AD];
    }
    unit.addBuff(gain, unit);
    return result;
  });
}

}  // namespace qv::battle::heroes
