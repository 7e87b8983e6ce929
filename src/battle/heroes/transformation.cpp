/*
 * Hooks one skill so that the buff it lays gives a unit another shape. The entry function only
 * installs hooks; a later cast lays the buff, which lengthens the unit's reach and makes its
 * attack a missile. The buff's end undoes this, and both moments write one flag that the caller
 * holds by reference.
 */
#include "battle/heroes/transformation.h"

namespace qv::battle::heroes {

namespace {

constexpr int transforming = 90;
constexpr double longerReach = 150;

// Bosses have no portrait.
void showPortrait(const Unit& unit, bool trueShape) {
  if (!unit.heroPanel) return;
  unit.heroPanel->setPortrait(trueShape ? "UI/HERO/TBult.jpg" : "UI/HERO/TB.jpg");
  unit.heroPanel->showCostMarker(trueShape);
  unit.heroPanel->setBarFill(trueShape ? "UI/alpha/HVGA/mp_rage_2.png" : "UI/alpha/HVGA/mp_rage.png");
}

void playEffect(const Unit& unit, std::string_view effect, Point offset, double size, EffectLayer layer) {
  if (!unit.engine.view) return;
  unit.engine.view->playEffectOnScene(effect, qvpAdd(unit.position, offset), {unit.direction * size, size}, 0,
                                      layer);
}

void putOn(Unit& unit, Skill& attack, const TrueShape& shape, Buff& buff, bool& worn) {
  buff.operations().onRemoved.replace([&unit, &attack, &worn](const auto& base) {
    attack.cd_remaining = 1;
    // Subtracts what was added instead of restoring a saved value, so that other range changes
    // made meanwhile survive.
    unit.attack_range -= longerReach;
    worn = false;
    base();
    // A dead bearer loses range and flag too, but is spared the Birth action.
    if (unit.isAlive()) {
      unit.hurt();
      unit.setAction("Birth", false, true);
    }
    showPortrait(unit, false);
    playEffect(unit, "eff_point_TB_ult.cha", {0, -1}, 1, layerMain);
  });
  changeWhile(buff, attack, [shape](SkillInfo& info) {
    info.maxRange += longerReach;
    info.cd = info.globalCd = shape.attackCooldown;
    info.gainMp = 0;
    info.trackType = TrackType::Projectile;
    info.aoeOrigin = AreaOrigin::None;
    info.impactEffect = "eff_impact_TB_atk.cha";
    if (shape.attackRatio) info.plusRatio = *shape.attackRatio;
  });
  attack.cd_remaining = unit.global_cd = shape.attackCooldown;
  unit.attack_range += longerReach;
  worn = true;
  showPortrait(unit, true);
}

}  // namespace

bool& takeTrueShape(Unit& unit, const TrueShape& shape) {
  // Lives as long as the battle, since the hooks outlast this call. Without both skills it stays
  // false.
  bool& worn = unit.engine.keep(false);
  Skill* skill = unit.skill(shape.skill);
  Skill* attack = unit.skill(shape.attack);
  if (!skill || !attack) return worn;
  SkillOperations& operations = skill->operations();

  operations.start.replace([&unit](const auto& base, Unit* target) {
    addBuffRow(unit, transforming, unit);
    base(target);
  });
  // The first attack frame is smoke, the second the transformation.
  operations.takeEffectOn.replace([&unit, skill](const auto& base, Unit& target, Entity* source) {
    // The counter is already 1 at the first frame, which thus returns an empty result without
    // reaching the base operation.
    if (skill->attack_counter > 1) return base(target, source);
    playEffect(unit, "eff_point_TB_ult3.cha", qvpZero, 0.85, layerTop);
    return HitResult();
  });
  // Copies the shape, because the caller's object may be gone when a cast lays the buff.
  prepareBuffs(*skill, [&unit, attack, shape, &worn](Buff& buff) {
    putOn(unit, *attack, shape, buff, worn);
    if (shape.feedsOnMana) {
      buff.operations().update.replace([&unit, &buff](const auto& base, double dt) {
        base(dt);
        if (unit.mp == 0) takeOff(buff);
      });
    }
  });
  operations.finish.replace([&unit, stepBack = shape.stepBack](const auto& base) {
    base();
    // With direction 1 and a step of 50, x goes from 400 to 350.
    unit.position.x -= unit.direction * stepBack;
  });
  return worn;
}

}  // namespace qv::battle::heroes
