#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Leaps onto everyone whom the ultimate strikes, and is back where it began after the last blow.
void leapAbout(Unit& unit, Skill& ultimate) {
  Point& start = unit.engine.keep(Point{});
  ultimate.operations().start.replace([&unit, &start](const auto& base, Unit* target) {
    constexpr int omnislash = 48;
    addBuffRow(unit, omnislash, unit);
    start = unit.position;
    base(target);
  });
  ultimate.operations().takeEffectOn.replace([&unit](const auto& base, Unit& target, Entity* source) {
    unit.position = {target.position.x, target.position.y - 1};  // drawn before the target
    return base(target, source);
  });
  ultimate.operations().onAttackFrame.replace([&unit, &ultimate, &start](const auto& base) {
    constexpr int lastBlow = 6;
    base();
    if (ultimate.attack_counter == lastBlow) unit.position = start;
  });
}

// Spins ahead, turns at the fourth blow and stops at the eighth.
void spin(Unit& unit, Skill& blades) {
  blades.operations().start.replace([&unit](const auto& base, Unit* target) {
    constexpr int bladestorm = 49;
    constexpr double speed = 180;
    addBuffRow(unit, bladestorm, unit);
    unit.walk_v = {speed * unit.direction, 0};
    base(target);
  });
  blades.operations().onAttackFrame.replace([&unit, &blades](const auto& base) {
    base();
    if (blades.attack_counter == 4) unit.walk_v.x = -unit.walk_v.x;
    if (blades.attack_counter == 8) unit.walk_v = qvpZero;
  });
  blades.operations().finish.replace([&unit](const auto& base) {
    unit.walk_v = qvpZero;
    unit.direction = -unit.direction;
    base();
  });
}

}  // namespace

// A whirl of blades that never stays where it was.
void JUGG(Unit& unit) {
  if (Skill* ultimate = unit.skill("JUGG_ult")) leapAbout(unit, *ultimate);
  if (Skill* blades = unit.skill("JUGG_atk2")) spin(unit, *blades);
}

}  // namespace qv::battle::heroes
