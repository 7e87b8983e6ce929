#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Rides into the field with her second skill, until it strikes.
void POM(Unit& unit) {
  Skill* charge = unit.skill("POM_atk2");
  if (!charge) return;
  charge->operations().start.replace([&unit, charge](const auto& base, Unit* target) {
    constexpr double way = 240;
    base(target);
    if (charge->current_phase) rideIn(unit, way / charge->current_phase->duration);
  });
  charge->operations().onAttackFrame.replace([&unit](const auto& base) {
    unit.walk_v = qvpZero;
    base();
  });
}

}  // namespace qv::battle::heroes
