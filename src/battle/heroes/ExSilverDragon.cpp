#include "battle/heroes/icedragon.h"

namespace qv::battle::heroes {

namespace {

constexpr int frozenGround = 151;

// Frost spreads from the dragon once a second, even after its death. Who cannot fly sticks to the ground.
void spreadFrost(Unit& unit, Skill& frost) {
  unit.operations().update.replace([&unit, &frost, dyingTimer = 6.0](const auto& base, double dt) mutable {
    dyingTimer -= dt;
    if (dyingTimer <= 0) {
      dyingTimer = 1;
      frost.takeEffectAt(unit.position);
    }
    base(dt);
  });
  frost.operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity* source) {
    if (!target.info.canFly && !target.buff(frozenGround)) addBuffRow(target, frozenGround, unit);
    return base(target, source);
  });
}

}  // namespace

// The silver dragon at full strength: the whole field freezes around it, and nobody controls it.
void ExSilverDragon(Unit& unit) {
  breatheFrost(unit,
               {.name = "ExSilverDragon", .strips = [](const Unit& target) { return target.info.canFly; }});
  if (Skill* frost = unit.skill("ExSilverDragon_frozen")) spreadFrost(unit, *frost);
  unit.operations().update.replace([&unit, begun = false](const auto& base, double dt) mutable {
    if (!begun) {
      begun = true;
      addBuffRow(unit, unshakable, unit);
      if (unit.engine.view)
        unit.engine.view->playEffectOnScene("eff_UI_ice.cha", {400, 0}, {1, 1}, 0, layerTop);
    }
    base(dt);
  });
}

}  // namespace qv::battle::heroes
