#pragma once

#include <algorithm>
#include <string>

#include "battle/entity.h"
#include "battle/view.h"
#include "view/geometry.h"
#include "view/look.h"

// What everything on the battle screen shares: where a point of the field is on the screen, and what the
// screen asks of the things that it carries.
namespace qv::ui {

// How many degrees an angle of 1 has.
inline constexpr double degrees = 180 / 3.14159265358979323846;

// Battle points are x to the right and y into the depth of the field; the field's middle line stands at this
// height of the screen.
inline constexpr double fieldHeight = 265;
inline Point toViewPosition(battle::Point place, double height = 0) {
  return {place.x, fieldHeight + height + place.y};
}
// The line of the markers and buttons at the top.
inline double headerHeight(const DisplayVertex& edges) {
  return 440 - 0.25 * edges.bottom;
}
// The line of a boss's health, whose portrait is taller than the header.
inline double bossBarHeight(const DisplayVertex& edges) {
  return std::min(440.0, edges.top - 38);
}
// Nearer things are drawn in front.
inline double depthOf(battle::Point place) {
  return -place.y;
}

// Somebody or something that fights or flies on the field.
class FieldFigure {
 public:
  FieldFigure() : node(make<Node>()) {}
  virtual ~FieldFigure() = default;

  virtual const battle::Entity& model() const = 0;
  // One frame; not while the field stands frozen around it.
  virtual void update(double dt) = 0;

  const NodePtr node;
};

// A part of the screen around the field that moves by itself, also while the battle is paused.
class BattleWidget {
 public:
  virtual ~BattleWidget() = default;
  virtual void update(double dt) = 0;

  // The screen forgets it then.
  bool terminated = false;
};

}  // namespace qv::ui
