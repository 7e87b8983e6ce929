#include <limits>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// The enemy nearest to the one that the ball of frost has just struck. It may go back to an earlier one.
Unit* nearestTo(const Unit& struck, const Skill& ultimate) {
  Unit* nearest = nullptr;
  double smallest = std::numeric_limits<double>::infinity();
  for (Unit* unit : struck.engine.foreachAliveUnit(ultimate.targetCamp())) {
    if (unit == &struck || unit->has(ControlEffect::untargetable)) continue;
    double distance = qvpDistanceSQ(unit->position, struck.position);
    if (distance <= ultimate.min_range_sq || distance >= ultimate.max_range_sq || distance > smallest)
      continue;
    nearest = unit;
    smallest = distance;
  }
  return nearest;
}

}  // namespace

// The ball of frost of its ultimate leaps from enemy to enemy.
void Lich(Unit& unit) {
  Skill* ultimate = unit.skill("Lich_ult");
  if (!ultimate) return;
  constexpr int hits = 4;
  bounce(*ultimate, hits);
  prepareMissiles(*ultimate, [ultimate](Projectile& ball) {
    ball.operations().findNextTaeget.replace(
        [&ball, ultimate](const auto& /*base*/) { return nearestTo(*ball.source, *ultimate); });
  });
  darkenSky(*ultimate, "eff_point_Lich_moon.cha", "eff_point_Lich_night.cha");
}

}  // namespace qv::battle::heroes
