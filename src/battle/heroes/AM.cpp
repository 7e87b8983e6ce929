#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// His second skill opens with a blink when the target is out of reach, and burns energy.
void blinkStrike(Unit& unit, Skill& strike) {
  constexpr int blink = 1, blow = 2;  // phases
  strike.operations().start.replace([&unit, &strike](const auto& /*base*/, Unit* target) {
    constexpr double reach = 120;
    strike.target = target;
    strike.selectTarget(target);
    bool far = strike.target && qvpDistanceSQ(strike.target->position, unit.position) > reach * reach;
    strike.beginCast(far ? blink : blow);
  });
  strike.operations().takeEffectAt.replace(
      [&unit, &strike](const auto& base, Point location, Entity* source) {
        if (strike.current_phase_idx == blink) {
          unit.position = behind(*strike.target, -unit.direction);
        } else {
          base(location, source);
        }
      });
  strike.operations().takeEffectOn.replace([&unit, &strike](const auto& base, Unit& target, Entity* source) {
    HitResult result = base(target, source);
    target.takeDamage({.amount = strike.info->scriptArg[2],
                       .damage_type = DamageType::Holy,
                       .field = DamageField::mp,
                       .source = &unit});
    return result;
  });
}

}  // namespace

// Steps through the void: to the enemies that he strikes, and behind the one that his ultimate chooses.
void AM(Unit& unit) {
  if (Skill* strike = unit.skill("AM_atk2")) blinkStrike(unit, *strike);
  if (Skill* ultimate = unit.skill("AM_ult")) {
    ultimate->operations().takeEffectAt.replace(
        [&unit, ultimate](const auto& base, Point location, Entity* source) {
          if (ultimate->attack_counter != 1) return base(location, source);
          if (!ultimate->target) return;
          const Unit& target = *ultimate->target;
          Point place = behind(target, unit.direction);
          bool blocked = target.has(ControlEffect::stable) || place.x > 799 || place.x < 1;
          playFacing(unit, "eff_point_tp.cha", unit.position);
          unit.setPosition(blocked ? behind(target, -unit.direction) : place);
          playFacing(unit, "eff_point_tp.cha", unit.position);
        });
  }
}

}  // namespace qv::battle::heroes
