#pragma once

#include <memory>
#include <optional>

#include "engine/label.h"
#include "engine/touch.h"
#include "screens/tutorial/steptable.h"
#include "ui/guide.h"

namespace qv::tutorial {

// What a step points at: a node, or a circle in the space of a node. It holds neither.
class StepTarget {
 public:
  // A step that is only told points at nothing.
  StepTarget() = default;
  explicit StepTarget(const TeachTarget& target);
  // With the circle that the step has of its own.
  StepTarget(const TeachTarget& target, const Step& step);

  bool isAnything() const { return kind != Kind::nothing; }
  // Its node has been released, as when a list is built anew.
  bool isGone() const;
  // On its screen, and in a list not scrolled out of sight.
  bool isVisible() const;
  bool contains(Point touch) const;
  // On the screen.
  Point center() const;
  Rect area() const;
  // Words without a button around them.
  bool isText() const { return std::dynamic_pointer_cast<engine::Label>(node.lock()) != nullptr; }

 private:
  enum class Kind { nothing, node, circle };
  Kind kind = Kind::nothing;
  std::weak_ptr<Node> node;  // or the one in whose space the circle is
  bool onTheScreen = false;  // the circle is
  Point place;
  double radius = 0;
};

// Tells a tap on the target from a drag, and from touches that begin or end elsewhere. Without a target any
// tap counts.
class TargetTap {
 public:
  TargetTap(const Step& step, StepTarget target) : step(step), target(std::move(target)) {}
  // True when a tap has ended.
  bool hear(const engine::Touch& touch);

 private:
  bool isOn(Point touch) const { return !target.isAnything() || target.contains(touch); }

  const Step& step;
  const StepTarget target;
  std::optional<Point> pressed;
};

}  // namespace qv::tutorial
