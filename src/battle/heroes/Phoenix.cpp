#include "battle/heroes/phoenix.h"

namespace qv::battle::heroes {

namespace {
constexpr int lastRebirth = 3;
}

// Rises from its ashes three times in a chain of fights, from an egg that grows weaker.
void Phoenix(Unit& unit) {
  riseFromAshes(
      unit, {.name = "Phoenix",
             .flameRatio = 0.6,
             .mayBeReborn = [&unit] { return unit.custom_data != lastRebirth; },
             .layEgg = [&unit] { unit.hp = 5 - *unit.custom_data; },
             .hatchedHealth =
                 [&unit] { return unit.skill("Phoenix_pasv")->info->scriptArg[2] * unit.config.hp_mod; }});
}

}  // namespace qv::battle::heroes
