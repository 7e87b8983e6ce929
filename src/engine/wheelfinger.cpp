/*
 * Turns wheel steps into a drag: each turn shifts a target, and the updates ease the reported
 * place towards it until it has rested there and the touch is cancelled.
 */
#include "engine/wheelfinger.h"

#include <cmath>

#include "engine/director.h"

namespace engine {

namespace {

constexpr double stepLength = 60;
// Resting so long before it lifts, a list does not fly on.
constexpr double restTime = 0.08;

}  // namespace

void WheelFinger::turn(Point pointer, double steps) {
  if (!down) {
    place = target = pointer;
    down = true;
    report(TouchPhase::Began);
  }
  target.y -= steps * stepLength;
  still = 0;
}

void WheelFinger::update(double dt) {
  if (!down) return;
  const double way = target.y - place.y;
  if (std::fabs(way) > 0.5) {
    // The cap keeps a long frame from overshooting: 0.1 s would give a factor of 1.8.
    place.y += way * std::min(1.0, dt * 18);
    report(TouchPhase::Moved);
    return;
  }
  still += dt;
  if (still <= restTime) return;
  down = false;
  report(TouchPhase::Cancelled);
}

void WheelFinger::report(TouchPhase phase) const {
  director().touch({.phase = phase, .point = place, .finger = 1, .wheel = true});
}

}  // namespace engine
