/*
 * Makes functions that are called with the seconds passed and answer true once the motion is over.
 * Each keeps its own progress between calls.
 */
#include "ui/readaction.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace qv::ui {

std::function<bool(double dt)> getMoveCircleAction(MoveCircle circle) {
  // Emptied before the lambda copies the struct, or that copy would keep the node alive.
  std::weak_ptr<Node> node = std::exchange(circle.node, nullptr);
  return [circle, node, angle = circle.start, laps = 0](double dt) mutable {
    constexpr double round = 2 * std::numbers::pi;
    angle += circle.palstance / 180 * std::numbers::pi * dt;
    if (angle > round) {
      ++laps;
      angle -= round;
    }
    if (auto moved = node.lock()) {
      // With the defaults, angle 0 gives (200, 240) and a quarter turn (400, 440).
      moved->setPosition(circle.center.x - circle.radius * std::cos(angle),
                         circle.center.y + circle.radius * std::sin(angle));
    }
    // A negative target never ends; 0 ends at the first call.
    const bool isOver = circle.target >= 0 && laps >= circle.target;
    if (isOver && circle.callback) std::exchange(circle.callback, nullptr)();
    return isOver;
  };
}

std::function<bool(double dt)> getColorChangeHandler(ColorChange change) {
  std::weak_ptr<Label> label = std::exchange(change.label, nullptr);
  return [change, label, passed = 0.0](double dt) mutable {
    passed += dt;
    // No duration means the full change at once. A quarter of the way from 0 to 200 gives 50.
    double share = change.duration > 0 ? std::min(passed / change.duration, 1.0) : 1;
    auto between = [&](uint8_t from, uint8_t to) { return static_cast<uint8_t>(from + (to - from) * share); };
    setLabelColor(label.lock(),
                  {between(change.origin.r, change.target.r), between(change.origin.g, change.target.g),
                   between(change.origin.b, change.target.b)});
    // Reaching the duration exactly shows the target colour, but the end comes one call later.
    const bool isOver = passed > change.duration;
    if (isOver && change.callback) std::exchange(change.callback, nullptr)();
    return isOver;
  };
}

}  // namespace qv::ui
