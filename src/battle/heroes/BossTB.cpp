#include "battle/heroes/transformation.h"

namespace qv::battle::heroes {

namespace {

// Four weak images take their places in front of the boss and behind it.
void surround(Unit& unit, Skill& skill, const bool& transformed) {
  skill.operations().takeEffectAt.replace([&unit, &skill, &transformed](const auto& base, Point location,
                                                                        Entity* source) {
    constexpr double life = 10;
    base(location, source);
    double ahead = unit.direction;
    for (Point place : {Point{50, 30}, {50, -30}, {-100, 50}, {-100, -50}}) {
      Unit& image = makeImage(unit, mirrorOf(transformed), skill.level, life, 0.5, unit.config.dps_mod / 3);
      unit.engine.summonUnit(image, qvpAdd(location, qvpCompMult(place, {ahead, 1})), &unit);
    }
  });
}

}  // namespace

// Takes the true shape of TB, and strikes with darkness only while he wears it.
void BossTB(Unit& unit) {
  const bool& transformed = takeTrueShape(unit, {.skill = "BossTB_atk6",
                                                 .attack = "BossTB_atk",
                                                 .attackCooldown = 0.5,
                                                 .attackRatio = 0.9,
                                                 .stepBack = 152.4,
                                                 .feedsOnMana = false});
  if (Skill* second = unit.skill("BossTB_atk2")) surround(unit, *second, transformed);
  if (Skill* darkness = unit.skill("BossTB_atk3")) {
    castOnlyIf(*darkness, "ultBuff", [&transformed] { return transformed; });
  }
}

}  // namespace qv::battle::heroes
