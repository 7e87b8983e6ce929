/*
 * Hooks two skills of one unit. The first grows its basic number with the health its target has
 * lost, shows its effect once per cast and marks the target when cast by hand. The second sends
 * missiles to the units in reach and decides at the hit whether it heals or hurts.
 */
#include <algorithm>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int reaperMark = 19;

// The more health the target has lost, the harder the ultimate strikes.
void reap(Unit& unit, Skill& ultimate) {
  bool& shown = unit.engine.keep(false);
  SkillOperations& operations = ultimate.operations();
  operations.start.replace([&shown](const auto& base, Unit* /*target*/) {
    shown = false;
    base(nullptr);
  });
  operations.update.replace([&ultimate, &shown](const auto& base, double dtAction, double dtCd) {
    constexpr double scytheFalls = 0.95;
    base(dtAction, dtCd);
    if (shown || ultimate.current_phase_elapsed <= scytheFalls || !ultimate.target) return;
    shown = true;
    playFacing(*ultimate.target, "eff_point_NEC_ult.cha", ultimate.target->position, layerTop);
  });
  operations.takeEffectOn.replace([&ultimate](const auto& base, Unit& target, Entity*) {
    if (!target.isAlive()) return HitResult();
    const auto& [unused, share, unread, most, least, a, b] = ultimate.info->scriptArg;
    double bonus = (target.attribs[Attribute::HP] - target.hp) * share;
    // Written before base, so that the strike finds it there. With 1000 maximum health, 400 left
    // and a share of 0.5 the bonus is 300, and a most of 250 cuts it to 250.
    ultimate.info->basicNum = bonus > most ? most : std::max(bonus, least);
    return base(target, nullptr);
  });
  unit.operations().castManualSkill.replace([&unit, &ultimate](const auto& base) {
    base();
    if (!ultimate.target) return;
    ultimate.target->unfreezeActor();
    addBuffRow(*ultimate.target, reaperMark, unit);
  });
}

// The second skill reaches everyone around: it heals friends, himself first, and hurts foes.
void pulse(Unit& unit, Skill& skill) {
  skill.operations().createProjectile.replace([&unit, &skill](const auto& base) -> Projectile* {
    constexpr double reach = 220;
    // He takes the effect directly, without a missile, so the loop passes him over.
    skill.takeEffectOn(unit);
    for (Unit* other : unit.engine.foreachAliveUnit(skill.affectedCamp())) {
      if (other == &unit || qvpDistanceSQ(other->position, unit.position) > reach * reach) continue;
      Projectile* missile = base();
      if (missile) missile->enableTrack(*other);
      unit.engine.addProjectile(missile);
    }
    // The missiles are already with the engine, so the caller gets none to add.
    return nullptr;
  });
  skill.operations().takeEffectOn.replace([&unit, &skill](const auto& base, Unit& target, Entity*) {
    bool friendly = target.camp == unit.camp;
    // Friends and foes share one info, so both fields are set anew at every hit.
    skill.info->damageType = friendly ? DamageType::Heal : DamageType::AP;
    skill.info->impactEffect = friendly ? "eff_impact_heal.cha" : "eff_impact_slash.cha";
    return base(target, nullptr);
  });
}

}  // namespace

// The reaper: his ultimate takes those who are nearly dead, and his pulse gives and takes life.
void NEC(Unit& unit) {
  if (Skill* ultimate = unit.skill("NEC_ult")) reap(unit, *ultimate);
  if (Skill* second = unit.skill("NEC_atk2")) pulse(unit, *second);
}

}  // namespace qv::battle::heroes
