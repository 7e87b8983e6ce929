#pragma once

#include <functional>

#include "engine/geometry.h"

namespace engine {

enum class TouchPhase { Began, Moved, Ended, Cancelled };

// One report of a finger (or the left mouse button), at a point of the screen.
struct Touch {
  TouchPhase phase = TouchPhase::Began;
  Point point;
  int finger = 0;
  bool wheel = false;  // the mouse wheel drags what lies under the pointer, and presses nothing
  bool key = false;    // a key presses a button, wherever that lies
};

// Answers "began" with true to get the rest of the touch, which is "cancelled" when the layer cannot hear
// its end.
using TouchHandler = std::function<bool(const Touch& touch)>;

}  // namespace engine
