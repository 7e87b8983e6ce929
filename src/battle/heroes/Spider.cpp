/*
 * Lets the skill be cast only below 30 percent health, then hooks the buffs it creates so that
 * each update heals the owner on a timer and checks whether to end the cocoon.
 */
#include <algorithm>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

bool isDisturbed(const Unit& unit) {
  return std::any_of(unit.buff_list.begin(), unit.buff_list.end(), [](const Buff* buff) {
    // The cocoon's own buff is passed over, so no control effect it lists can end it.
    if (buff->info.name == "Spider_atk2") return false;
    return buff->info.lists(ControlEffect::stun) || buff->info.lists(ControlEffect::frozen) ||
           buff->info.lists(ControlEffect::silence);
  });
}

// The cocoon heals once a second until its bearer is whole or disturbed.
void spinIn(Buff& cocoon) {
  cocoon.operations().update.replace([&cocoon, timeTag = 1.0](const auto& base, double dt) mutable {
    Unit& owner = cocoon.owner;
    double whole = owner.attribs[Attribute::HP];
    base(dt);
    timeTag -= dt;
    if (timeTag <= 0) {
      // Adding 1 keeps the overshoot: at steps of 0.3 the timer reaches -0.2, then 0.8.
      timeTag += 1;
      owner.takeHeal(0.1 * whole);
    }
    if (owner.hp != whole && !isDisturbed(owner)) return;
    // Set on either ending, healed or disturbed.
    owner.global_cd = 3;
    takeOff(cocoon);
  });
}

}  // namespace

// Badly hurt, it spins itself in and heals.
void Spider(Unit& unit) {
  Skill* cocoon = unit.skill("Spider_atk2");
  if (!cocoon) return;
  cocoon->operations().canCastWithTarget.replace([&unit](const auto& base, Unit* target) {
    bool badlyHurt = unit.hp < 0.3 * unit.attribs[Attribute::HP];
    return badlyHurt ? base(target) : CastAnswer{false, "hp too much"};
  });
  prepareBuffs(*cocoon, spinIn);
}

}  // namespace qv::battle::heroes
