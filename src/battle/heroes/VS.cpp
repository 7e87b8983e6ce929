#include <utility>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

void tradePlaces(Unit& unit, Unit& target, Skill* bolt) {
  std::swap(unit.position, target.position);
  if (!bolt) return;
  bolt->target = &target;
  Projectile* missile = bolt->createProjectile();
  missile->enableTrack(target);
  unit.engine.addProjectile(missile);
}

}  // namespace

// Her ultimate trades places with its target, if that one is not too strong, and sends a bolt after it.
void VS(Unit& unit) {
  Skill* ultimate = unit.skill("VS_ult");
  if (!ultimate) return;
  Skill* bolt = unit.skill("VS_atk2");
  ultimate->operations().takeEffectOn.replace(
      [&unit, ultimate, bolt](const auto& base, Unit& target, Entity* /*source*/) {
        constexpr double dice = 20;
        HitResult result = base(target, &unit);
        bool moves = Buff::passesLevelCheck(dice, ultimate->level, target);
        if (moves && !target.has(ControlEffect::stable)) {
          tradePlaces(unit, target, bolt);
        } else {
          target.popupWord("miss", true);
        }
        return result;
      });
}

}  // namespace qv::battle::heroes
