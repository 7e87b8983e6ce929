#include "battle/heroes/phoenix.h"

namespace qv::battle::heroes {

namespace {

constexpr int eggCount = 158;
constexpr int emberSkin = 162;
constexpr int sunGuard = 163;

// How many blows the egg of a boss of that level takes up.
int shellOf(double level) {
  if (level <= 65) return 12;
  if (level <= 70) return 18;
  if (level <= 80) return 24;
  return level <= 90 ? 30 : 37;
}

// A shield that loses one point a blow, whatever its weight.
void layEgg(Unit& unit) {
  addBuffRow(unit, emberSkin, unit);
  unit.hp = 1;
  Buff& shell = unit.engine.BuffCreate(buffRow(unit, eggCount), unit, unit);
  shell.shield = shellOf(unit.level);
  shell.operations().onDamaged.replace([&unit, &shell](const auto& base, double damage, DamageType type) {
    if (*shell.shield <= 0) return base(damage, type);
    --*shell.shield;
    if (unit.engine.view && unit.actor) unit.engine.view->PopupCreate(unit, "-1", "orange", true);
    return 0.0;
  });
  unit.addBuff(shell);
}

}  // namespace

// The phoenix as a boss: nobody controls it, and it turns into an egg as often as it dies. Only who breaks
// the egg has beaten it.
void ExPhoenix(Unit& unit) {
  unit.maxShield = shellOf(unit.level);
  unit.operations().reset.replace([&unit](const auto& base) {
    base();
    addBuffRow(unit, emberSkin, unit);
  });
  unit.operations().update.replace([&unit, uncontroll = false](const auto& base, double dt) mutable {
    if (!unit.buff_list.empty()) uncontroll = unit.buff_list.back()->info.id == unshakable;
    if (!uncontroll) addBuffRow(unit, unshakable, unit);
    base(dt);
  });

  riseFromAshes(unit,
                {.name = "ExPhoenix",
                 .flameRatio = 1.4,
                 .mayBeReborn = [] { return true; },
                 .layEgg = [&unit] { layEgg(unit); },
                 .hatchedHealth = [&unit] { return unit.attribs[Attribute::HP] * unit.config.hp_mod; }});

  if (Skill* ultimate = unit.skill("ExPhoenix_ult")) {
    ultimate->operations().start.replace([&unit](const auto& base, Unit* target) {
      addBuffRow(unit, sunGuard, unit);
      base(target);
    });
    ultimate->operations().finish.replace([&unit](const auto& base) {
      base();
      removeBuffs(unit, sunGuard);
    });
  }
  if (unit.engine.view) {
    unit.engine.view->preloadEffect("eff_point_burst.cha");
    unit.engine.view->preloadEffect("eff_tile_Phoenix_atk2.cha");
  }
}

}  // namespace qv::battle::heroes
