#include <utility>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Keeps away from enemies of the middle and rear rows, as far as he can throw an axe.
void Troll(Unit& unit) {
  Skill* axe = unit.skill("Troll_atk3");
  if (!axe) return;
  unit.ai.operations().walkTo.replace([&unit, axe](const auto& base, Destination destination) {
    bool throws = destination.unit && destination.unit->info.positionType != "UNIT.FRONT_ROW";
    double usual = unit.attack_range;
    if (throws) unit.attack_range = axe->info->maxRange;
    base(destination);
    unit.attack_range = usual;
  });
}

}  // namespace qv::battle::heroes
