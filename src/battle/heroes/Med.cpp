#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Looses an arrow at each of up to five enemies; all but the target take only a share of the power.
void splitShot(Skill& shot) {
  shot.operations().createProjectile.replace([&shot](const auto& base) -> Projectile* {
    constexpr int most = 5;
    const Unit* first = shot.target;
    int arrows = 0;
    for (Unit* target : shot.caster.engine.foreachAliveUnit(shot.affectedCamp())) {
      if (++arrows > most) break;
      shot.target = target;
      Projectile* arrow = base();
      arrow->factor = target == first ? 1 : shot.info->scriptArg[1] / 100;
      arrow->enableTrack(*target);
      shot.caster.engine.addProjectile(arrow);
    }
    return nullptr;
  });
  shot.operations().power.replace([](const auto& base, Entity& source, Unit& target) {
    const auto* arrow = dynamic_cast<const Projectile*>(&source);
    return base(source, target) * (arrow ? arrow->factor : 1);
  });
}

}  // namespace

// Shoots at several enemies at once, and drinks the energy that her third skill takes.
void Med(Unit& unit) {
  if (Skill* shot = unit.skill("Med_atk2")) splitShot(*shot);
  if (Skill* snake = unit.skill("Med_atk3")) {
    snake->operations().takeEffectAt.replace([&unit](const auto& base, Point location, Entity* source) {
      constexpr int energyDrain = 34;
      PassingBuff drain(unit, energyDrain);
      base(location, source);
    });
  }
}

}  // namespace qv::battle::heroes
