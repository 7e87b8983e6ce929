#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Three blasts in a row, each farther ahead, then a long rest.
void razeInTurn(Unit& unit, Skill& raze) {
  int& done = unit.engine.keep(0);
  raze.operations().takeEffectAt.replace([&raze, &done](const auto& base, Point location, Entity* source) {
    constexpr double step = 100;
    InfoChange change(raze);
    change->xShift += done * step;
    base(location, source);
  });
  raze.operations().finish.replace([&raze, &done](const auto& base) {
    constexpr int turns = 3;
    constexpr double rest = 12;
    if (++done == turns) {
      done = 0;
      raze.cd_remaining = rest;
    }
    base();
  });
}

}  // namespace

// Gathers the souls of the fallen, and lets them go once more in his own death.
void SF(Unit& unit) {
  if (Skill* raze = unit.skill("SF_atk2")) razeInTurn(unit, *raze);
  if (Skill* ultimate = unit.skill("SF_ult")) {
    whileDying(unit, 0.8, [&unit, ultimate] { ultimate->takeEffectAt(unit.position); });
  }
  if (Skill* soul = unit.skill("SF_atk3")) {
    unit.operations().handleUnitDieEvent.replace([&unit, soul](const auto& base, Unit& dead, Unit* killer) {
      base(dead, killer);
      if (!dead.config.is_summoned) soul->takeEffectOn(unit, &unit);
    });
  }
}

}  // namespace qv::battle::heroes
