#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// From its first leap on the boss strikes twice a second.
void quicken(Unit& unit) {
  for (const char* name : {"BossHuskar_atk", "BossHuskar_atk2"}) {
    Skill* skill = unit.skill(name);
    if (!skill) continue;
    skill->change([](SkillInfo& info) {
      info.globalCd = 0;
      info.cd = 0.5;
    });
  }
}

}  // namespace

// Leaps at the farthest enemy, and then attacks ever faster. Its rage makes it hit harder and leap more
// often.
void BossHuskar(Unit& unit) {
  Skill* leap = unit.skill("BossHuskar_atk3");
  if (leap) {
    leapAndStrike(*leap, [&unit] { addBuffRow(unit, landing, unit); });
    leap->operations().finish.replace([&unit, quick = false](const auto& base) mutable {
      base();
      if (!quick) quicken(unit);
      quick = true;
    });
  }

  Skill* rage = unit.skill("BossHuskar_atk6");
  if (!rage) return;
  growWhileEnraged(*rage, 0.8);
  enrage(*rage, [&unit, leap] {
    unit.enterActionStageFromOneStage(2);
    unit.config.dps_mod *= 1.6;
    if (!leap) return;
    leap->change([](SkillInfo& info) {
      info.plusAttr = Attribute::AD;
      info.cd = 10;
    });
  });
}

}  // namespace qv::battle::heroes
