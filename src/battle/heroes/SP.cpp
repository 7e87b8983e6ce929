#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// What of a blow passes a shield that gives way to everything but the part that would kill.
double stopDeath(Buff& grave, double damage) {
  double fatal = damage - (grave.owner.hp - 1);
  if (fatal <= 0) return damage;
  double strength = grave.shield.value_or(0);
  if (fatal < strength) {
    grave.shield = strength - fatal;
    grave.owner.popupWord("funeral", true);
    return damage - fatal;
  }
  grave.shield = 0;
  takeOff(grave);
  return damage - strength;
}

}  // namespace

// His third skill keeps an ally alive, though not well. Shadows carry the healing of his ultimate to each
// ally.
void SP(Unit& unit) {
  if (Skill* mending = unit.skill("SP_ult")) {
    mending->operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity* source) {
      if (&target != &unit) showThread(unit, target, "eff_chain_mending.cha");
      return base(target, source);
    });
  }
  Skill* dig = unit.skill("SP_atk3");
  if (!dig) return;
  prepareBuffs(*dig, [](Buff& grave) {
    grave.operations().onDamaged.replace(
        [&grave](const auto& /*base*/, double damage, DamageType) { return stopDeath(grave, damage); });
  });
}

}  // namespace qv::battle::heroes
