#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Gallops into the field with his third skill. The first attack frame ends the ride, the second strikes.
void CW(Unit& unit) {
  Skill* charge = unit.skill("CW_atk3");
  if (!charge) return;
  charge->operations().start.replace([&unit](const auto& base, Unit* target) {
    base(target);
    rideIn(unit, 250);
  });
  charge->operations().onAttackFrame.replace([&unit, charge](const auto& base) {
    unit.walk_v = qvpZero;
    if (++charge->attack_counter == 2) base();
  });
}

}  // namespace qv::battle::heroes
