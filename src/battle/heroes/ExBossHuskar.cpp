#include <algorithm>
#include <cmath>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Pays for a blow with its own health, but never with the last of it.
void pay(Unit& unit) {
  double maximum = unit.attribs[Attribute::HP];
  double before = unit.hp;
  unit.setHP(std::max(maximum * 0.003, before - maximum * 0.243));
  int paid = static_cast<int>(std::floor(before - unit.hp + 0.5));
  if (unit.engine.view && unit.actor && paid > 0) {
    unit.engine.view->PopupCreate(unit, "-" + std::to_string(paid), "orange");
  }
}

// The fifth skill comes sooner after a shot at a summoned unit. What has cooled down of it counts on.
void hurry(Skill& fifth, const Unit* target) {
  double cd = target && target->config.is_summoned ? 5.5 : 10;
  if (fifth.info->cd > 0) fifth.cd_remaining *= cd / fifth.info->cd;
  fifth.info->cd = cd;
}

}  // namespace

// Cannot be controlled, and leaps at its enemies at the cost of its own health.
void ExBossHuskar(Unit& unit) {
  unit.operations().reset.replace([&unit, has_resetted = false](const auto& base) mutable {
    base();
    if (!has_resetted) addBuffRow(unit, unshakable, unit);
    has_resetted = true;
  });

  Skill* shot = unit.skill("ExBossHuskar_atk2");
  Skill* fifth = unit.skill("ExBossHuskar_atk5");
  if (shot && fifth) {
    followTarget(*shot);
    shot->operations().createProjectile.replace([shot, fifth](const auto& base) {
      hurry(*fifth, shot->target);
      return base();
    });
  }

  if (Skill* leap = unit.skill("ExBossHuskar_atk3")) {
    leapAndStrike(*leap, [&unit] {
      addBuffRow(unit, landing, unit);
      pay(unit);
    });
  }
}

}  // namespace qv::battle::heroes
