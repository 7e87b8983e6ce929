#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Awakened, he scars whomever his light strikes.
void OK(Unit& unit) {
  Skill* light = unit.skill("OK_atk2");
  if (!light || !protoAwake(unit.proto)) return;
  light->operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity* source) {
    constexpr int holyScar = 137;
    HitResult result = base(target, source);
    addBuffRow(target, holyScar, unit);
    return result;
  });
}

}  // namespace qv::battle::heroes
