#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// A channel that is not broken off pays extra.
double lightOf(double charge) {
  return 0.3 + charge * (charge == 1 ? 1.5 : 1);
}

// Leaves whoever it hits with two points of health. Only shields help.
void strikeDown(Unit& unit, Skill& skill) {
  skill.operations().takeEffectOn.replace([&unit, &skill](const auto& /*base*/, Unit& target, Entity*) {
    constexpr double spared = 2;
    if (!target.isAlive()) return HitResult();
    // The blow is multiplied by the boss's own factor once more.
    target.takeDamage({.amount = (target.hp - spared) / unit.attribs[Attribute::PDM],
                       .damage_type = DamageType::Holy,
                       .source = &unit});
    if (target.actor && !skill.info->impactEffect.empty()) {
      target.actor->addEffect(skill.info->impactEffect, skill.info->impactZorder);
    }
    return HitResult();
  });
}

}  // namespace

// Gathers light as its smaller likeness does, and cuts down the healthiest. In its rage it hits nearly twice
// as hard.
void BossKOTL(Unit& unit) {
  if (Skill* second = unit.skill("BossKOTL_atk2")) strikeDown(unit, *second);
  if (Skill* light = unit.skill("BossKOTL_atk4")) channel(*light, lightOf);
  if (Skill* rage = unit.skill("BossKOTL_atk6")) {
    growWhileEnraged(*rage);
    enrage(*rage, [&unit] {
      unit.config.dps_mod *= 1.8;
      unit.enterActionStageFromOneStage(2);
    });
  }
}

}  // namespace qv::battle::heroes
