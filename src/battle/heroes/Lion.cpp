#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// A spike breaks out of the ground under everyone whom his second skill strikes.
void Lion(Unit& unit) {
  Skill* spikes = unit.skill("Lion_atk2");
  if (!spikes) return;
  spikes->operations().takeEffectOn.replace([&unit, spikes](const auto& base, Unit& target, Entity* source) {
    HitResult result = base(target, source);
    playFacing(unit, "eff_point_spike.cha", target.position, spikes->info->pointZorder);
    return result;
  });
}

}  // namespace qv::battle::heroes
