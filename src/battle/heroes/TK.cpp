#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Every third shot of the magazine is a rocket from above, the others fly low. Shots in the air behave like
// the latest one.
void load(SkillInfo& info, int shot) {
  bool rises = shot % 3 == 2;
  info.tileArt = rises ? "projectile/TK_atk3_tile.png" : "projectile/TK_atk2_tile.png";
  info.tileOTTHeight = rises ? info.scriptArg[4] : 0;
  info.tileXYSpeed = rises ? info.scriptArg[5] : info.scriptArg[2];
  info.tileZSpeed = rises ? info.scriptArg[6] : 0;
}

void findTheWay(Skill& skill) {
  prepareMissiles(skill, [&skill](Projectile& rocket) { steer(rocket, [&skill] { return skill.target; }); });
}

}  // namespace

// Fires rockets that steer to their target. Its ultimate shoots on at where a dead target lies.
void TK(Unit& unit) {
  if (Skill* rockets = unit.skill("TK_atk3")) findTheWay(*rockets);

  Skill* ultimate = unit.skill("TK_ult");
  if (!ultimate) return;
  findTheWay(*ultimate);
  ultimate->operations().onAttackFrame.replace([&unit, ultimate](const auto& /*base*/) {
    if (unit.manually_casting) {
      unit.engine.unfreeze();
      unit.manually_casting = false;
    }
    if (ultimate->info->targetType == TargetType::Random) ultimate->selectTarget(nullptr);
    if (!ultimate->target) return;
    load(*ultimate->info, ++ultimate->attack_counter);
    ultimate->strike();
    unit.setMP(unit.mp + ultimate->info->gainMp * unit.engine.mp_bonus);
    if (ultimate->info->moveForward > 0) unit.position.x += ultimate->info->moveForward * unit.direction;
  });
}

}  // namespace qv::battle::heroes
