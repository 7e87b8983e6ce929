#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Whoever thaws after its ultimate stays slow for a while.
void THD(Unit& unit) {
  Skill* ultimate = unit.skill("THD_ult");
  if (!ultimate) return;
  prepareBuffs(*ultimate, [&unit](Buff& ice) {
    ice.operations().onRemoved.replace([&unit, &ice](const auto& base) {
      constexpr int aftermath = 70;
      bool thawed = ice.timer && *ice.timer <= 0;
      if (thawed) addBuffRow(ice.owner, aftermath, unit);
      base();
    });
  });
}

}  // namespace qv::battle::heroes
