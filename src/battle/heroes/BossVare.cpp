#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Sends a ship through the field. After its rage it hits harder, and its jet of water reaches everywhere.
void BossVare(Unit& unit) {
  if (Skill* ship = unit.skill("BossVare_atk4")) launchFromBehind(*ship);

  if (Skill* tide = unit.skill("BossVare_atk5")) {
    tide->operations().takeEffectOn.replace([tide](const auto& base, Unit& target, Entity* source) {
      HitResult result = base(target, source);
      playFacing(target, "eff_point_Vare_atk3.cha", target.position, tide->info->pointZorder);
      return result;
    });
  }

  Skill* rage = unit.skill("BossVare_atk6");
  if (!rage) return;
  growWhileEnraged(*rage, 1);
  enrage(*rage, [&unit] {
    unit.config.dps_mod *= 1.5;
    unit.enterActionStageFromOneStage(2);
    if (Skill* jet = unit.skill("BossVare_atk2")) {
      jet->change([](SkillInfo& info) {
        info.cd = 1;
        info.shapeArg1 = 500;
      });
    }
  });
}

}  // namespace qv::battle::heroes
