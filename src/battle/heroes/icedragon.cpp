/*
 * Changes which buff the two breath attacks put on a target, according to the state that target is
 * already in. breatheFrost looks up the skills and installs the hooks; a breath is changed only if
 * the ice mark skill exists too.
 */
#include "battle/heroes/icedragon.h"

namespace qv::battle::heroes {

namespace {

constexpr int frozenAnew = 5;

void buildUp(Unit& unit, Skill& breath, Skill& iceMark, const FrostKind& kind) {
  // The lambda keeps its own copy of kind, since the caller's may be gone when a breath hits.
  breath.operations().createBuff.replace([&unit, &iceMark, kind](const auto& base, Unit& target) {
    if (target.has(ControlEffect::frozen)) {
      iceMark.takeEffectAt(target.position);
      // Stripping comes before the new freeze is made, which would otherwise be swept away too.
      if (kind.strips(target)) target.removeAllBuffs();
      return &unit.engine.BuffCreate(buffRow(unit, frozenAnew), target, unit);
    }
    if (kind.onSlowed != 0 && target.attribs[Attribute::MSPD] < 0) {
      return &unit.engine.BuffCreate(buffRow(unit, kind.onSlowed), target, unit);
    }
    return base(target);
  });
}

void freezeField(Unit& unit, Skill& skill) {
  skill.operations().takeEffectAt.replace([&unit, &skill](const auto& base, Point location, Entity* source) {
    base(location, source);
    if (skill.attack_counter == 1) playFacing(unit, "eff_point_SilverDragon_atk3.cha", unit.position);
  });
}

}  // namespace

void breatheFrost(Unit& unit, const FrostKind& kind) {
  constexpr double nearlyDead = 0.1;
  auto skill = [&unit, &kind](std::string_view action) {
    return unit.skill(std::string(kind.name).append(action));
  };
  unit.setDisapearWhenDie(false);
  if (Skill* third = skill("_atk3_ice")) freezeField(unit, *third);
  Skill* iceMark = skill("_ice_mark");
  for (Skill* breath : {skill("_atk_ice"), skill("_atk2_ice")}) {
    if (breath && iceMark) buildUp(unit, *breath, *iceMark, kind);
  }
  // Judged once, at setup: 900 of 10000 health gives 0.09 and halves dps_mod.
  if (unit.hp / unit.attribs[Attribute::HP] <= nearlyDead) unit.config.dps_mod *= 0.5;
}

}  // namespace qv::battle::heroes
