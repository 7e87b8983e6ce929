#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// What the shield takes up heals its bearer.
void healThroughBlows(Skill& ultimate) {
  prepareBuffs(ultimate, [](Buff& shield) {
    shield.operations().onDamaged.replace([&shield](const auto& base, double damage, DamageType type) {
      double rest = base(damage, type);
      if (damage > rest) {
        shield.owner.takeHeal(damage - rest);
        if (shield.owner.actor) shield.owner.actor->addEffect("eff_impact_heal.cha", 0);
      }
      return rest;
    });
  });
}

// The shield bursts when it breaks or has lasted its time.
void burstAtTheEnd(Skill& skill) {
  prepareBuffs(skill, [&skill](Buff& shield) {
    shield.operations().onRemoved.replace([&skill, &shield](const auto& base) {
      bool takenAway = shield.timer.value_or(0) >= 0 && shield.shield.value_or(0) > 0;
      if (!takenAway) burst(shield, skill, AreaShape::Circle);
      base();
    });
  });
}

}  // namespace

// Shields that heal or burst, and a touch that mends friends and harms enemies.
void LOA(Unit& unit) {
  if (Skill* ultimate = unit.skill("LOA_ult")) healThroughBlows(*ultimate);
  if (Skill* shield = unit.skill("LOA_atk3")) burstAtTheEnd(*shield);
  if (Skill* touch = unit.skill("LOA_atk2")) {
    touch->operations().takeEffectOn.replace([&unit, touch](const auto& base, Unit& target, Entity* source) {
      if (target.camp == unit.camp) return base(target, source);
      InfoChange change(*touch);
      change->damageType = DamageType::AP;
      change->basicNum *= 3;
      change->plusRatio *= 3;
      return base(target, source);
    });
  }
}

}  // namespace qv::battle::heroes
