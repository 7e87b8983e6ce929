/*
 * Wraps one skill's effect so that whoever it lands on has no cooldown left to wait for.
 */
#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Whomever she charms strikes at once.
void Ench(Unit& unit) {
  Skill* charm = unit.skill("Ench_atk3");
  if (!charm) return;
  charm->operations().takeEffectOn.replace([](const auto& base, Unit& target, Entity* source) {
    // The base effect runs first, so a cooldown set there is cleared too.
    HitResult result = base(target, source);
    if (target.basic_skill) target.basic_skill->cd_remaining = 0;
    target.global_cd = 0;
    return result;
  });
}

}  // namespace qv::battle::heroes
