#include "engine/scrollview.h"

#include <cmath>
#include <utility>

#include "engine/action.h"
#include "engine/director.h"

namespace engine {

namespace {

// So far a finger may tremble before it scrolls.
constexpr double dragThreshold = 6;
// A finger that rested for so many frames before it was lifted throws nothing.
constexpr long restingFrames = 4;
// How far a thrown content glides, in frames at the speed of the finger, and how long that takes.
constexpr double glideFrames = 14;
constexpr double glideSeconds = 0.6;

}  // namespace

ScrollView::ScrollView(Size view, NodePtr content, Direction direction) : view(view), way(direction) {
  setContentSize(view);
  setClipRect({0, 0, view.width, view.height});
  setContent(content ? std::move(content) : make<Node>());
  setTouchHandler([this](const Touch& touch) { return onTouch(touch); });
}

void ScrollView::setContent(NodePtr content) {
  if (inner) inner->removeFromParent();
  inner = std::move(content);
  addChild(inner);
}

void ScrollView::setContentExtent(Size size) {
  inner->setContentSize(size);
}

Size ScrollView::contentExtent() const {
  return inner->contentSize();
}

// The content's lower left corner, whatever its anchor.
Point ScrollView::offset() const {
  return inner->toParent().apply({0, 0});
}

void ScrollView::setOffset(Point offset) {
  if (gliding) inner->stopAction(std::exchange(gliding, nullptr));
  inner->setPosition(inner->position() + (offset - this->offset()));
}

void ScrollView::setOffset(Point offset, double seconds) {
  glide(offset, seconds, true);
}

void ScrollView::glide(Point target, double seconds, bool steady) {
  if (gliding) inner->stopAction(gliding);
  gliding = moveTo(seconds, inner->position() + (target - offset()));
  if (!steady) gliding = easeExponentialOut(gliding);
  inner->run(gliding);
}

Point ScrollView::settled(Point offset) const {
  double leftmost = view.width - contentExtent().width * inner->scaleX();
  double lowest = view.height - contentExtent().height * inner->scaleY();
  // A content that is smaller than the view hangs at its upper left.
  return {std::clamp(offset.x, std::min(leftmost, 0.0), 0.0),
          std::clamp(offset.y, lowest, std::max(lowest, 0.0))};
}

bool ScrollView::onTouch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    if (finger || !visibleInTree() || !began(convertToNode(touch.point))) return false;
    finger = touch.finger;
    return true;
  }
  if (finger != touch.finger) return false;
  if (touch.phase == TouchPhase::Moved) {
    moved(convertToNode(touch.point));
  } else {
    if (touch.phase == TouchPhase::Cancelled) speed = {};
    ended();
  }
  return true;
}

bool ScrollView::began(Point point) {
  if (!Rect{0, 0, view.width, view.height}.contains(point)) return false;
  if (gliding) inner->stopAction(std::exchange(gliding, nullptr));
  dragging = false;
  speed = {};
  last = point;
  return true;
}

void ScrollView::moved(Point point) {
  Point step = point - last;
  if (!dragging) {
    double across = std::abs(step.x);
    double along = std::abs(step.y);
    if (std::max(across, along) < dragThreshold) return;
    if ((way == Direction::Horizontal && along > across) || (way == Direction::Vertical && across > along)) {
      finger.reset();
      return;
    }
    dragging = true;
  }
  last = point;
  if (way == Direction::Horizontal) step.y = 0;
  if (way == Direction::Vertical) step.x = 0;
  speed = step;
  lastMove = director().actions().frame();

  Point target = offset() + step;
  Point inside = settled(target);
  // Beyond its ends the content follows at half the speed, or not at all.
  if (target.x != inside.x) target.x = bounces ? target.x - step.x / 2 : inside.x;
  if (target.y != inside.y) target.y = bounces ? target.y - step.y / 2 : inside.y;
  setOffset(target);
}

void ScrollView::ended() {
  finger.reset();
  if (!dragging) return;
  dragging = false;
  if (director().actions().frame() - lastMove > restingFrames) speed = {};
  Point target = settled(offset() + speed * glideFrames);
  if (target != offset()) glide(target, glideSeconds, false);
}

}  // namespace engine
