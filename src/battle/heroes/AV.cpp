#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Runs at the far end of the field with the gun going, and is back where it began at the last shot.
void strafe(Unit& unit, Skill& charge) {
  Point& start = unit.engine.keep(Point{});
  charge.operations().onAttackFrame.replace([&unit, &charge, &start](const auto& base) {
    constexpr double runTime = 2.3;
    constexpr int lastShot = 11;
    if (charge.attack_counter == 0) {
      double way = unit.direction == 1 ? 800 - unit.position.x : unit.position.x;
      unit.walk_v = {unit.direction * way / runTime, 0};
      start = unit.position;
      addBuffRow(unit, static_cast<int>(charge.info->scriptArg[1]), unit);
    } else if (charge.attack_counter == lastShot) {
      unit.walk_v = qvpZero;
      unit.position = start;
      return;
    }
    base();
  });
}

// Drops its bombs on the spot where the target stood when they were called.
void bomb(Unit& unit, Skill& ultimate) {
  Point& spot = unit.engine.keep(Point{});
  ultimate.operations().start.replace([&unit, &ultimate, &spot](const auto& base, Unit* target) {
    const Unit* marked = ultimate.target;  // by the test whether it may be cast
    base(target);
    if (!marked) marked = ultimate.target;
    spot = marked ? marked->position : unit.position;
    if (unit.engine.view) {
      unit.engine.view->playEffectOnScene("eff_point_AV_mark.cha", spot, {1, 1}, 0, layerBackground);
    }
  });
  prepareMissiles(ultimate, [&spot](Projectile& bomb) {
    constexpr double dropHeight = 300;
    bomb.height = dropHeight;
    bomb.position = spot;
  });
}

}  // namespace

// Attacks from the air: diving rockets, a run across the field, and bombs.
void AV(Unit& unit) {
  if (Skill* rockets = unit.skill("AV_atk2")) diveAtTarget(*rockets, 1200);
  Skill* charge = unit.skill("AV_atk3");
  if (charge) strafe(unit, *charge);
  if (Skill* ultimate = unit.skill("AV_ult")) {
    bomb(unit, *ultimate);
    ultimate->operations().willCast.replace(
        [&unit, charge](const auto& base) { return base() && !(charge && unit.current_skill == charge); });
  }
}

}  // namespace qv::battle::heroes
