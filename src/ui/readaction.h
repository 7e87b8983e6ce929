#pragma once

#include <functional>

#include "view/resources.h"

// Motions that a screen runs by `updateUntil`, where an action will not do.
namespace qv::ui {

// Around a circle, clockwise from its leftmost point.
struct MoveCircle {
  NodePtr node;
  Point center{400, 240};
  double radius = 200;
  double palstance = 180;  // degrees a second
  double start = 0;        // radians
  int target = -1;         // after so many laps the callback runs once
  std::function<void()> callback;
};
std::function<bool(double dt)> getMoveCircleAction(MoveCircle circle);

// From one colour to another. The callback runs once, when the change is done. Dormant.
struct ColorChange {
  std::shared_ptr<Label> label;
  Color3 origin;
  Color3 target;
  double duration = 1;
  std::function<void()> callback;
};
std::function<bool(double dt)> getColorChangeHandler(ColorChange change);

}  // namespace qv::ui
