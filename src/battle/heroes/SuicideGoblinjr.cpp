#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {
constexpr int fuse = 56;
}

// Attacks once: by blowing itself up. Nothing stops it on the way.
void SuicideGoblinjr(Unit& unit) {
  Skill* blast = unit.skill("SuicideGoblinjr_atk");
  if (!blast) return;
  blast->operations().start.replace([&unit](const auto& base, Unit* target) {
    addBuffRow(unit, fuse, unit);
    base(target);
  });
  blast->operations().takeEffectAt.replace([&unit](const auto& base, Point location, Entity* source) {
    base(location, source);
    unit.die();
  });
}

}  // namespace qv::battle::heroes
