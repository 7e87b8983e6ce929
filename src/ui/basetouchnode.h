#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/lifetime.h"
#include "view/geometry.h"

namespace qv::ui {

using engine::Touch;
using engine::TouchPhase;

// One handler of a touch node: gets every report of a touch together with what it answered to "began"; the
// answer to "began" says whether it claims the touch. "Cancelled" comes to those that hold the touch, when
// its end goes elsewhere: a press is taken back and nothing is clicked.
using TouchFunction = std::function<bool(const Touch& touch, bool pressed)>;

// Where a handler stands: lower levels are asked first, and a claim hides the touch from all higher ones. In
// a level, taps beside something count only when nothing else there claims them. A key that is taken keeps
// its handler unless `force` is set.
struct TouchRegistration {
  std::string key;
  int priority = 0;
  bool force = false;
};

// For what the next tap undoes: many people click everything twice.
constexpr double toggleInterval = 1;

// Whether the player clicks on where something else was, and has hardly seen what there is now.
bool isHasty();
// And came upon what has only just opened, which he cannot mean to leave again.
bool isHastySince(double opened);

// A tap, told from a drag by a tolerance of 7 points, and at most one in `clickInterval` seconds.
struct BaseClick {
  std::function<bool(Point)> pressHandler;
  std::function<void(Point)> cancelPressHandler;
  std::function<void(Point, bool refused)> liftHandler;
  std::function<void(Point)> moveHandler;
  std::optional<double> clickInterval;
  bool mcpMode = false;  // a finger that moves away cancels the press
};

// A tap anywhere that passes a test.
struct Click {
  std::function<void(Point)> clickHandler;
  std::function<bool(Point)> checkClickHandler;
  std::function<void(Point)> pressHandler;
  std::function<void(Point)> cancelPressHandler;
  std::function<void(Point)> moveHandler;
  std::optional<double> clickInterval;
  bool mcpMode = false;
};

// A tap outside a node, or outside a rectangle given in the space of a node.
struct OutClick {
  NodePtr area;
  std::function<void()> clickHandler;
  std::optional<Rect> rectArea;
  NodePtr parent;
  std::function<bool(Point)> extraCheckHandler;
  std::function<void()> pressHandler;
  std::optional<double> clickInterval;
};

// A tap on a node that looks like a button. While it is held, the press nodes show or the button scales.
struct ButtonClick {
  NodePtr button;
  NodePtr press;
  std::function<void()> clickHandler;
  std::optional<double> clickInterval = 0.5;
  std::optional<double> pressScale;
  double normalScale = 1;
  std::vector<NodePtr> moreButtons;  // further nodes that count as the same button
  std::vector<NodePtr> morePresses;
  NodePtr disabled;  // shown in place of the button while it is off, with a tap of its own
  std::function<void()> disabledClickHandler;
  std::function<bool(Point)> disabledExtraCheckHandler;
  Point centerOffset;
  std::optional<double> radius;
  std::function<bool(Point)> extraCheckHandler;
  std::optional<Rect> cliprect;
  std::function<void()> pressHandler;
  std::function<void()> cancelPressHandler;
  std::function<void(Point, bool refused)> liftHandler;  // in place of everything a lift does
  bool mcpMode = false;                                  // for buttons in lists: a drag cancels the press
  bool isFinal = false;  // nothing asks afterwards, and nothing takes it back: it takes no hasty click
  std::optional<double> freeDelay;  // after a tap the button is locked for so long
  std::function<void()> lockHandler;
  std::function<void()> freeHandler;
};

// A tap in a rectangle, given in the space of a node.
struct RectClick {
  Rect rect;
  NodePtr parent;
  std::function<void(Point)> clickHandler;
  NodePtr press;
  std::optional<Rect> cliprect;
  std::function<void()> pressHandler;
  std::function<void()> cancelPressHandler;
  std::function<void(Point, bool refused)> liftHandler;
  std::optional<double> clickInterval;
  bool mcpMode = false;
};

// A tap in a circle, given in the space of a node.
struct CircleClick {
  Point center;
  double radius = 0;
  NodePtr parent;
  std::function<void(Point)> clickHandler;
  std::optional<Rect> cliprect;
  std::function<void()> pressHandler;
  std::function<void()> cancelPressHandler;
  std::function<void(Point, bool refused)> liftHandler;
  std::optional<double> clickInterval;
  bool mcpMode = false;
};

// The root of screens and windows: holds touch handlers by key and level, and makes the one function that a
// layer of the engine calls. Handlers may add and remove handlers at any time; the ones removed are not
// called any more.
class TouchNode {
 public:
  virtual ~TouchNode() = default;

  void btRegisterHandler(const TouchRegistration& registration, TouchFunction handler);
  void btRemoveMainTouchHandler(const std::string& key);
  void btClearMainTouchHandler();
  // The function for a layer; it claims every touch.
  engine::TouchHandler btGetMainTouchHandler();

  void btRegisterClick(const TouchRegistration& registration, Click click);
  void btRegisterOutClick(const TouchRegistration& registration, OutClick click);
  void btRegisterButtonClick(const TouchRegistration& registration, ButtonClick click);
  void btRegisterRectClick(const TouchRegistration& registration, RectClick click);
  void btRegisterCircleClick(const TouchRegistration& registration, CircleClick click);

 protected:
  Lifetime lifetime;

 private:
  struct Entry {
    std::string key;
    TouchFunction handler;
    bool pressed = false;
    int finger = 0;  // that holds it
    bool removed = false;

    bool begin(const Touch& touch);
    void goOn(const Touch& touch, bool hidden);
  };
  // Its number, and whether it holds the taps beside something.
  using Level = std::pair<int, bool>;
  void add(Level level, const TouchRegistration& registration, TouchFunction handler);
  void dispatch(const Touch& touch, std::optional<Level>& claimLevel);

  std::map<Level, std::vector<std::shared_ptr<Entry>>> levels;
};

// The recognisers as plain handlers, for a node that is not live or a test that wants one alone: an empty
// function when the button is gone.
TouchFunction btGetBaseClickHandler(BaseClick click);
TouchFunction btGetClickHandler(Click click);
TouchFunction btGetOutClickHandler(OutClick click);
TouchFunction btGetButtonClickHandler(ButtonClick click);
TouchFunction btGetRectClickHandler(RectClick click);
TouchFunction btGetCircleClickHandler(CircleClick click);

}  // namespace qv::ui
