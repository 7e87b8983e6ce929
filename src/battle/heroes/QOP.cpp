/*
 * Adds a buff to the caster herself once the start has run, with its row read from scriptArg[1].
 */
#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Nothing can stop her scream.
void QOP(Unit& unit) {
  Skill* scream = unit.skill("QOP_atk3");
  if (!scream) return;
  scream->operations().start.replace([&unit, scream](const auto& base, Unit* target) {
    base(target);
    addBuffRow(unit, static_cast<int>(scream->info->scriptArg[1]), unit);
  });
}

}  // namespace qv::battle::heroes
