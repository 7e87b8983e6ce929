#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Burns mana with its third skill. In its rage its damage doubles and its blades come every other second.
void BossSil(Unit& unit) {
  if (Skill* burn = unit.skill("BossSil_atk3")) burnMana(*burn);

  Skill* rage = unit.skill("BossSil_atk6");
  if (!rage) return;
  growWhileEnraged(*rage, 1);
  enrage(*rage, [&unit] {
    unit.enterActionStageFromOneStage(2);
    if (Skill* blades = unit.skill("BossSil_atk4")) {
      blades->change([](SkillInfo& info) { info.cd = 2; });
    }
    unit.config.dps_mod *= 2;
  });
}

}  // namespace qv::battle::heroes
