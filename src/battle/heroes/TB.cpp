/*
 * Ties three skills to one flag that takeTrueShape returns by reference. The ultimate and the
 * third skill can be cast only while it is false, and the second reads it to pick the image, so
 * the flag must be obtained before the skills are hooked.
 */
#include "battle/heroes/transformation.h"

namespace qv::battle::heroes {

namespace {

constexpr double manaNeeded = 500;

// Its damage heals him in full.
void drainLife(Unit& unit, Skill& skill, const bool& transformed) {
  castOnlyIf(skill, "ultBuff", [&transformed] { return !transformed; });
  skill.operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity* source) {
    // The buff object lives until the return, so it covers the damage that base deals.
    PassingBuff drain(unit, lifeDrain);
    return base(target, source);
  });
}

void leaveMirror(Unit& unit, Skill& skill, const bool& transformed) {
  skill.operations().takeEffectAt.replace(
      [&unit, &skill, &transformed](const auto& base, Point location, Entity* source) {
        constexpr double life = 25;
        constexpr double apart = 25;
        base(location, source);
        // Reads the flag at the moment of the strike, so a change of shape since the setup counts.
        Unit& image = makeImage(unit, mirrorOf(transformed), skill.level, life);
        // With the strike at y 100 he moves to 75 and the image to 125; his x stays.
        unit.position.y = location.y - apart;
        unit.engine.summonUnit(image, {location.x, location.y + apart}, &unit);
      });
}

}  // namespace

// Takes his true shape as long as his mana lasts, and fights beside his mirror image.
void TB(Unit& unit) {
  const bool& transformed = takeTrueShape(unit, {.skill = "TB_ult",
                                                 .attack = "TB_atk",
                                                 .attackCooldown = 1.5,
                                                 .attackRatio = {},
                                                 .stepBack = 127,
                                                 .feedsOnMana = true});
  if (Skill* ultimate = unit.skill("TB_ult")) {
    castOnlyIf(*ultimate, "mp", [&unit] { return unit.mp >= manaNeeded; });
    castOnlyIf(*ultimate, "ultBuff", [&transformed] { return !transformed; });
  }
  if (Skill* second = unit.skill("TB_atk2")) leaveMirror(unit, *second, transformed);
  if (Skill* third = unit.skill("TB_atk3")) drainLife(unit, *third, transformed);
  if (unit.engine.view) unit.engine.view->PreloadPuppetRcs("TBult");
}

}  // namespace qv::battle::heroes
