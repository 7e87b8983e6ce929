#pragma once

#include <memory>
#include <optional>

#include "view/geometry.h"

namespace qv::ui {

using engine::Touch;
using engine::TouchPhase;

// Something in a layout that takes touches: a button, a list, a text box, a link. Its container offers it
// "began", and when it takes that, gives it the rest of the touch.
class Control {
 public:
  virtual ~Control() = default;

  // Answers whether it takes the event.
  virtual bool touch(const Touch& touch) = 0;
  virtual bool isContainPoint(Point point) const { return containsPoint(node(), point); }
  virtual NodePtr node() const = 0;

  // Another control took a touch, or a finger came down elsewhere.
  virtual void setFocus() {}
  virtual void lostFocus() {}

  // In a list row: the row's place, and taking back the press when the touch turns into a drag.
  virtual void setArrayIndex(int /*index*/) {}
  virtual int arrayIndex() const { return 1; }
  virtual void cancelTouch() {}

  // The rectangle that it covers on the screen.
  virtual std::optional<Rect> getControllerSize() const { return getNodeSize(node()); }

 protected:
  // A finger comes down where it can be seen.
  bool isHitBy(const Touch& touch) const {
    return !touch.wheel && checkVisible(node()) && isContainPoint(touch.point);
  }
};
using ControlPtr = std::shared_ptr<Control>;

}  // namespace qv::ui
