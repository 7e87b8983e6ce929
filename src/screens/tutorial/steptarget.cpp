/*
 * Finds where a target is on the screen, whether it can be seen, and whether a touch was a tap on
 * it. The node is held weakly and locked again for each question, so the answers follow it as it
 * moves or disappears. TargetTap keeps the point of a valid press from one touch phase to the
 * next.
 */
#include "screens/tutorial/steptarget.h"

#include <utility>

#include "engine/clip.h"
#include "view/geometry.h"

namespace qv::tutorial {

namespace {

// A list shows only a part of what it holds.
bool isScrolledAway(const Node* node, Point place) {
  // Goes through all ancestors, as lists may be nested: lying outside one clipping window is
  // enough.
  for (; node; node = node->parent()) {
    const auto* window = dynamic_cast<const engine::ClipLayer*>(node);
    if (window && window->clipRect() && !window->clipRect()->contains(place - window->convertToWorld({})))
      return true;
  }
  return false;
}

}  // namespace

StepTarget::StepTarget(const TeachTarget& target) {
  if (target.node) {
    kind = Kind::node;
    node = target.node;
  } else if (target.radius > 0) {
    kind = Kind::circle;
    node = target.parent;
    onTheScreen = !target.parent;
    place = target.position;
    radius = target.radius;
  }
}

StepTarget::StepTarget(const TeachTarget& target, const Step& step) : StepTarget(target) {
  if (kind != Kind::circle) return;
  place = step.circleCenter.value_or(place);
  if (step.circleRadius > 0) radius = step.circleRadius;
}

bool StepTarget::isGone() const {
  // A circle on the screen never had a node, so an empty pointer must not count as a released one.
  if (kind == Kind::nothing || onTheScreen) return false;
  const NodePtr held = node.lock();
  return !held || !held->parent();
}

bool StepTarget::isVisible() const {
  if (kind == Kind::nothing || onTheScreen) return true;
  const NodePtr held = node.lock();
  // Only the center is tested, so a target cut off at the edge stays visible until its middle is
  // out.
  return checkVisible(held) && !isScrolledAway(held.get(), center());
}

bool StepTarget::contains(Point touch) const {
  if (isGone() || !isVisible()) return false;
  return kind == Kind::node ? containsPoint(node.lock(), touch)
                            : isPointInCircle(place, radius, touch, node.lock());
}

Point StepTarget::center() const {
  const NodePtr held = node.lock();
  if (kind == Kind::circle) return held ? held->convertToWorld(place) : place;
  const Rect area = getNodeSize(held).value_or(Rect{});
  return {area.x + area.width / 2, area.y + area.height / 2};
}

Rect StepTarget::area() const {
  if (kind == Kind::node) return getNodeSize(node.lock()).value_or(Rect{});
  const Point middle = center();
  return {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
}

bool TargetTap::hear(const engine::Touch& touch) {
  switch (touch.phase) {
    case engine::TouchPhase::Began:
      pressed.reset();
      if (!touch.wheel && isOn(touch.point)) pressed = touch.point;
      return false;
    case engine::TouchPhase::Moved:
      // With a range of 7, moving 8 away ends the press for good; coming back does not restore it.
      if (pressed && step.needCheckDrag && distance(touch.point, *pressed) > step.dragRange) pressed.reset();
      return false;
    case engine::TouchPhase::Ended:
      return std::exchange(pressed, std::nullopt) && isOn(touch.point);
    case engine::TouchPhase::Cancelled:
      pressed.reset();
      return false;
  }
  return false;
}

}  // namespace qv::tutorial
