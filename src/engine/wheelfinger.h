#pragma once

#include "engine/touch.h"

namespace engine {

// Turns of the mouse wheel as a second finger that drags what lies under the pointer, so that everything that
// a finger scrolls the wheel scrolls too. It presses nothing: its touch never ends on a button.
class WheelFinger {
 public:
  void turn(Point pointer, double steps);
  void update(double dt);

 private:
  void report(TouchPhase phase) const;

  Point place;
  Point target;
  double still = 0;
  bool down = false;
};

}  // namespace engine
