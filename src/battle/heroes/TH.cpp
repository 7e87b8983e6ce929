#include <vector>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

void shakeOff(Unit& unit) {
  std::vector<Buff*> hostile;
  for (Buff* buff : unit.buff_list) {
    if (buff->caster.camp != unit.camp) hostile.push_back(buff);
  }
  for (Buff* buff : hostile) takeOff(*buff);
}

}  // namespace

// Awakened, he shakes off all that his enemies have laid on him whenever he has lost so much health.
void TH(Unit& unit) {
  if (!protoAwake(unit.proto)) return;
  Skill* awakening = unit.skill("TH_awake");
  unit.operations().update.replace(
      [&unit, awakening, last_hp = unit.hp](const auto& base, double dt) mutable {
        constexpr double awake_threshold = 0.15;
        constexpr int steadfast = 145;
        base(dt);
        double lost = last_hp - unit.hp;
        if (lost > 0 && lost < unit.attribs[Attribute::HP] * awake_threshold) return;
        last_hp = unit.hp;
        if (lost <= 0) return;
        shakeOff(unit);
        if (awakening) {
          Point place{unit.position.x, unit.position.y - 1};
          playFacing(unit, awakening->info->pointEffect, place, awakening->info->pointZorder);
        }
        addBuffRow(unit, steadfast, unit);
      });
}

}  // namespace qv::battle::heroes
