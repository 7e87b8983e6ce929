#pragma once

#include <algorithm>
#include <cmath>

namespace qv::ui {

// How a list moves along one axis: it follows the finger, resists being pulled past its ends, runs on after a
// flick and springs back. Positions are those of the list layer, `view` is the length of what can be seen.
struct DragAxis {
  double low = 0;
  double high = 0;
  double view = 0;
  bool canDrag = false;

  bool outside(double position) const { return position < low || position > high; }

  // The list's step for a step of the finger.
  double step(double position, double finger) const {
    double beyond = std::max({low - position, position - high, 0.0});
    return beyond == 0 ? finger : finger * 0.4 * (1 - beyond / view);
  }

  // Where the list comes to rest after the finger lifted.
  double restingPlace(double position, double speed) const {
    return std::clamp(outside(position) ? position : position + speed / 2, low, high);
  }
};

// The speed of a list along one axis, sampled every frame; 0 once it has been slow for a while.
class SpeedSampler {
 public:
  void start() { *this = SpeedSampler(); }
  void stop() { speed = 0; }
  void sample(double position, double dt) {
    if (!started) last = position;
    started = true;
    double now = dt > 0 ? (position - last) / dt : 0;
    last = position;
    if (std::abs(now) < slow) ++slowFrames;
    if (std::abs(now) > slow) slowFrames = 0;
    speed = slowFrames > 20 ? 0 : (speed + now) / 2;
  }
  double value() const { return speed; }
  bool isSlow() const { return std::abs(speed) < slow; }

 private:
  static constexpr double slow = 60;
  double speed = 0;
  double last = 0;
  int slowFrames = 0;
  bool started = false;
};

}  // namespace qv::ui
