#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// A tree of a boss, which stays where it falls. Its rage makes it hit harder for good.
void AncientTreant(Unit& unit) {
  unit.isBossCreateWithEffect = false;
  unit.setDisapearWhenDie(false);

  if (Skill* stone = unit.skill("AncientTreant_atk")) diveAtTarget(*stone, 1500);
  if (Skill* stamp = unit.skill("AncientTreant_atk2")) {
    stamp->operations().takeEffectAt.replace([&unit](const auto& base, Point location, Entity* source) {
      base(location, source);
      if (unit.engine.view) unit.engine.view->startCameraShakeAnimationY(10, 0.1, 10);
    });
  }
  if (Skill* rage = unit.skill("AncientTreant_atk6")) {
    enrage(*rage, [&unit] {
      constexpr int ancientRage = 97;
      unit.config.dps_mod *= 1.5;
      addBuffRow(unit, ancientRage, unit);
      unit.enterActionStageFromOneStage(2);
    });
  }
}

}  // namespace qv::battle::heroes
