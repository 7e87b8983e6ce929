/*
 * Replaces how one skill picks its target and what its attack frames do: the first frame kills a
 * summoned unit drawn at random, later ones give the caster the skill's buff.
 */
#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Any summoned unit in reach. Each draws a number.
Unit* findPrey(const Skill& skill) {
  const Unit& bone = skill.caster;
  Unit* prey = nullptr;
  // Starts below zero so that a draw of 0 still wins. Draws of 3, 7 and 5 would pick the second
  // unit.
  double highest = -1;
  for (Unit* unit : bone.engine.foreachAliveUnit(skill.targetCamp())) {
    if (!unit->config.is_summoned || unit->has(ControlEffect::untargetable)) continue;
    if (unit == &bone && bone.has(ControlEffect::enchanted)) continue;
    double distance = qvpDistanceSQ(unit->position, bone.position);
    // The limits are squared like the distance, and a unit exactly on either one is still in
    // reach.
    if (distance < skill.min_range_sq || distance > skill.max_range_sq) continue;
    double draw = bone.engine.rand();
    if (draw <= highest) continue;
    prey = unit;
    highest = draw;
  }
  return prey;
}

void devour(const Skill& skill, Unit& prey) {
  Unit& bone = skill.caster;
  Point place = behind(prey, bone.direction, skill.info->xShift);
  playFacing(bone, skill.info->pointEffect, place, skill.info->pointZorder);
  prey.popupWord("devour", prey.camp == bone.camp);
  prey.die(&bone);
}

}  // namespace

// Awakened, it devours a summoned unit and grows strong on it.
void Bone(Unit& unit) {
  Skill* skill = unit.skill("Bone_awake");
  if (!skill) return;
  skill->operations().selectTarget.replace(
      [skill](const auto& /*base*/, Unit*) { return skill->target = findPrey(*skill); });
  skill->operations().onAttackFrame.replace([&unit, skill](const auto& /*base*/) {
    ++skill->attack_counter;
    // The first frame draws its prey afresh, so it may differ from an earlier target. With nobody
    // in reach it does nothing, yet later frames still add the buff.
    if (skill->attack_counter > 1) {
      if (skill->info->buff_info) unit.addBuff(*skill->info->buff_info, unit);
    } else if (Unit* prey = skill->selectTarget(nullptr)) {
      devour(*skill, *prey);
    }
  });
}

}  // namespace qv::battle::heroes
