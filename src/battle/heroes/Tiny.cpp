#include <utility>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// The blow with which a thrown unit comes down on those around it.
void land(Skill& ultimate, const Unit& thrown) {
  InfoChange change(ultimate);
  change->damageType = DamageType::AP;
  change->basicNum = ultimate.info->scriptArg[1];
  change->plusRatio = ultimate.info->scriptArg[2];
  change->aoeOrigin = AreaOrigin::Target;
  change->knockUp = change->knockBack = 0;
  change->buffId = 0;
  ultimate.takeEffectAt(thrown.position);
}

}  // namespace

// Throws an enemy into the air and hurts everyone around the place where it lands.
void Tiny(Unit& unit) {
  Skill* ultimate = unit.skill("Tiny_ult");
  if (!ultimate) return;
  Unit*& thrown = unit.engine.keep<Unit*>(nullptr);
  ultimate->operations().onAttackFrame.replace([ultimate, &thrown](const auto& base) {
    base();
    thrown = ultimate->target;
  });
  ultimate->operations().update.replace([ultimate, &thrown](const auto& base, double dtAction, double dtCd) {
    base(dtAction, dtCd);
    if (thrown && thrown->knockup_time <= 0) land(*ultimate, *std::exchange(thrown, nullptr));
  });
}

}  // namespace qv::battle::heroes
