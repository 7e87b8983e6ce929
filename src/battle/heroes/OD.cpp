#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// His ultimate does nothing to those who live by their intelligence.
void OD(Unit& unit) {
  Skill* ultimate = unit.skill("OD_ult");
  if (!ultimate) return;
  ultimate->operations().takeEffectOn.replace([](const auto& base, Unit& target, Entity* source) {
    if (target.info.mainAttrib != Attribute::INT) return base(target, source);
    target.popupWord("immune", true);
    return HitResult();
  });
}

}  // namespace qv::battle::heroes
