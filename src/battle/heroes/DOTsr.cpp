#include <cmath>
#include <numbers>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// How fast the figure in the whirlwind rises: up at first, then bobbing once a second.
double floatingSpeed(double timeLeft) {
  constexpr double liftedBy = 2.3;
  return timeLeft > liftedBy ? 280 : 100 + 80 * std::sin(timeLeft * 2 * std::numbers::pi);
}

}  // namespace

// Its whirlwind lifts whoever is caught in it off the ground, for the eye alone.
void DOTsr(Unit& unit) {
  Skill* whirlwind = unit.skill("DOTsr_atk2");
  if (!whirlwind) return;
  prepareBuffs(*whirlwind, [](Buff& wind) {
    wind.operations().update.replace([&wind](const auto& base, double dt) {
      base(dt);
      if (wind.owner.actor && wind.timer) wind.owner.actor->setZSpeed(floatingSpeed(*wind.timer));
    });
  });
}

}  // namespace qv::battle::heroes
