/*
 * Scripts one ultimate by wrapping two of its operations: one decides when it may be cast, the
 * other strengthens the blow on a weak target and pays for a kill.
 */
#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

double healthLeft(const Unit& unit) {
  return unit.hp / unit.attribs[Attribute::HP];
}

void showCulling(const Skill& ultimate, const Unit& target) {
  const Unit& unit = ultimate.caster;
  playFacing(unit, "eff_point_Axe_ult.cha", target.position, ultimate.info->pointZorder);
  target.popupWord("culling", false);
}

}  // namespace

// His ultimate waits for a wounded enemy, strikes it three times as hard, and gives energy back if it kills.
void Axe(Unit& unit) {
  Skill* ultimate = unit.skill("Axe_ult");
  if (!ultimate) return;
  ultimate->operations().takeEffectOn.replace(
      [&unit, ultimate](const auto& base, Unit& target, Entity* source) {
        constexpr double weak = 0.32;
        constexpr double reward = 300;
        // Declared outside the if so that the change still lives while base() strikes.
        std::optional<InfoChange> change;
        // With a maximum of 1000, a target at 319 is struck three times as hard, one at 320 is
        // not.
        if (healthLeft(target) < weak) {
          showCulling(*ultimate, target);
          InfoChange& blow = change.emplace(*ultimate);
          blow->knockUp = 1;
          blow->noDodge = true;
          blow->basicNum *= 3;
          blow->plusRatio *= 3;
        }
        HitResult result = base(target, source);
        if (result && !target.isAlive() && !target.config.is_summoned) {
          unit.takeHeal(reward, DamageField::mp, &unit);
        }
        return result;
      });
  ultimate->operations().willCast.replace([ultimate](const auto& base) {
    // Slightly below the 0.32 of the blow, so a target healed a little between cast and blow still
    // counts as weak.
    constexpr double surelyWeak = 0.31;
    return base() && (!ultimate->target || healthLeft(*ultimate->target) <= surelyWeak);
  });
}

}  // namespace qv::battle::heroes
