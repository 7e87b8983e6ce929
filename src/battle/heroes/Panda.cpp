#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int pullingBlow = 5;

// How a blow moves the two: his step, and how long and how far it throws the target.
struct Blow {
  double step, time, way;
};

Blow blowOf(int frame) {
  constexpr double steps[] = {0, 15, 10, 15, 5};
  if (frame < pullingBlow) return {steps[frame], 0.1, 10};
  if (frame == pullingBlow) return {15, 0.6, 20};
  return {frame < 10 ? 5.0 : 0.0, 0.5, 5};
}

void pull(const Unit& unit, Unit* target) {
  Point hands = behind(unit, unit.direction, 50);
  if (target && !target->has(ControlEffect::stable)) {
    target->position = {hands.x + 20 * unit.direction, hands.y};
  }
  playFacing(unit, "eff_point_Panda_ult.cha", hands);
}

}  // namespace

// His ultimate opens with a keg. The blows after it push the target about, and one pulls it back.
void Panda(Unit& unit) {
  Skill* ultimate = unit.skill("Panda_ult");
  if (!ultimate) return;
  ultimate->operations().onAttackFrame.replace([&unit, ultimate](const auto& base) {
    int frame = ultimate->attack_counter;
    InfoChange change(*ultimate);
    if (frame == 0) {
      change->trackType = TrackType::Projectile;
    } else {
      Blow blow = blowOf(frame);
      change->moveForward = blow.step;
      change->knockUp = blow.time;
      change->knockBack = blow.way;
      if (frame == pullingBlow) pull(unit, ultimate->target);
    }
    base();
  });
}

}  // namespace qv::battle::heroes
