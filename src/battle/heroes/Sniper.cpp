#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {
constexpr int targetMark = 14;
}

// Marks the target of its ultimate, and throws the missile of its third skill in an arc onto its target.
void Sniper(Unit& unit) {
  if (Skill* ultimate = unit.skill("Sniper_ult")) {
    ultimate->operations().start.replace([&unit, ultimate](const auto& base, Unit* target) {
      base(target);
      if (!ultimate->target) return;
      ultimate->target->unfreezeActor();
      addBuffRow(*ultimate->target, targetMark, unit);
    });
    ultimate->operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity* source) {
      showThread(unit, target, "eff_chain_shot.cha");
      return base(target, source);
    });
    // The freeze of a cast by hand comes after the start and greys the target again.
    unit.operations().castManualSkill.replace([ultimate](const auto& base) {
      base();
      if (ultimate->target) ultimate->target->unfreezeActor();
    });
  }
  if (Skill* shot = unit.skill("Sniper_atk3")) lobAtTarget(*shot);
}

}  // namespace qv::battle::heroes
