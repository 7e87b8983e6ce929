/*
 * Sends touches to handlers level by level and builds handlers from descriptions of clicks. The
 * engine gets one function from a node, and each touch goes through `dispatch` to entries that
 * remember which finger they hold. A level with a handler that claims the touch hides the levels
 * behind it. The btGet functions describe a click as a Recogniser, which becomes a base click: the
 * press claims the finger, and its end releases the press and may then tap.
 */
#include "ui/basetouchnode.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/time.h"
#include "engine/director.h"
#include "engine/tap.h"
#include "host/log.h"
#include "host/protect.h"

namespace qv::ui {

namespace {

// How far a finger may stray from where it began before its press is given up, where mcpMode is
// set.
constexpr double moveTolerance = 7;

using WeakNode = std::weak_ptr<Node>;

std::vector<WeakNode> liveNodes(const NodePtr& first, const std::vector<NodePtr>& more) {
  std::vector<WeakNode> nodes;
  // Nodes that are null are left out, so an empty list means that none was given.
  if (first) nodes.push_back(first);
  for (const NodePtr& node : more) {
    if (node) nodes.push_back(node);
  }
  return nodes;
}

void showAll(const std::vector<WeakNode>& nodes, bool visible) {
  for (const WeakNode& weak : nodes) {
    if (NodePtr node = weak.lock()) node->setVisible(visible);
  }
}

void scaleAll(const std::vector<WeakNode>& nodes, double scale) {
  for (const WeakNode& weak : nodes) {
    if (NodePtr node = weak.lock()) node->setScale(scale);
  }
}

// A node that was given and is gone hits nothing; one that was never given leaves the area as it is.
struct Place {
  explicit Place(const NodePtr& node) : given(node != nullptr), node(node) {}
  // The weak pointer alone cannot tell the two cases apart: one made from nullptr is expired from
  // the start.
  bool gone() const { return given && node.expired(); }

  bool given;
  WeakNode node;
};

template <typename Function, typename... Arguments>
void callIf(const Function& function, Arguments&&... arguments) {
  if (function) function(std::forward<Arguments>(arguments)...);
}

std::function<void(Point)> anywhere(const std::function<void()>& function) {
  // An empty function has to stay empty. Wrapped, it would pass the test in callIf and then throw
  // when called.
  if (!function) return {};
  return [function](Point) { function(); };
}

// What the recognisers differ in: where they are hit, and what a press, the end of a press and a tap do.
struct Recogniser {
  std::function<bool(Point)> hits;
  std::function<void(Point)> press;
  std::function<void(Point)> release;
  std::function<void(Point)> click;
  std::function<void(Point)> move = {};
  std::function<void(Point, bool refused)> lift = {};  // in place of the release and the tap
  std::optional<double> clickInterval = std::nullopt;
  bool mcpMode = false;

  TouchFunction handler() const {
    BaseClick base;
    base.clickInterval = clickInterval;
    base.mcpMode = mcpMode;
    base.moveHandler = move;
    base.cancelPressHandler = release;
    // Being hit is enough to claim the finger, also when there is no function for the press.
    base.pressHandler = [hits = hits, press = press](Point point) {
      if (!hits(point)) return false;
      callIf(press, point);
      return true;
    };
    base.liftHandler = lift;
    if (!lift) {
      base.liftHandler = [hits = hits, release = release, click = click](Point point, bool refused) {
        // The place is tested again at the end, so a finger that slid off releases without a tap.
        // The test comes before the release, whose function may move or hide what is tested.
        const bool inside = hits(point);
        callIf(release, point);
        if (inside && !refused && click) engine::runTap([&] { click(point); });
      };
    }
    return btGetBaseClickHandler(std::move(base));
  }
};

}  // namespace

void TouchNode::btRegisterHandler(const TouchRegistration& registration, TouchFunction handler) {
  // The flag gives clicks outside an area a level of their own beside the others of the same
  // priority, so the two kinds can hide one another.
  add({registration.priority, false}, registration, std::move(handler));
}

void TouchNode::add(Level place, const TouchRegistration& registration, TouchFunction handler) {
  // Buttons without any node give an empty handler, which is dropped here.
  if (!handler) return;
  auto& level = levels[place];
  auto entry = std::make_shared<Entry>(Entry{registration.key, std::move(handler)});
  if (!registration.key.empty()) {
    for (auto& present : level) {
      // A key is unique within its level only, and entries without one are never compared. With
      // force the new entry takes the old one's place in the order; without it the old one stays
      // and the new one is dropped.
      if (present->key != registration.key) continue;
      if (registration.force) {
        // A dispatch that is under way may still hold the old entry in its copy of the level; the
        // mark makes it skip the entry.
        present->removed = true;
        present = entry;
      } else {
        host::KorvaxLog("The base Touch handler --<<" + registration.key + ">>-- has already set!");
      }
      return;
    }
  }
  level.push_back(entry);
}

void TouchNode::btRemoveMainTouchHandler(const std::string& key) {
  // Entries without a key all have the empty one, so an empty argument would otherwise remove
  // every one of them.
  if (key.empty()) return;
  for (auto& [place, level] : levels) {
    std::erase_if(level, [&](const std::shared_ptr<Entry>& entry) {
      if (entry->key != key) return false;
      entry->removed = true;
      return true;
    });
  }
}

void TouchNode::btClearMainTouchHandler() {
  for (auto& [place, level] : levels) {
    // Marked before the list lets go of them, so that a running dispatch stops calling them too.
    for (auto& entry : level) entry->removed = true;
    level.clear();
  }
}

engine::TouchHandler TouchNode::btGetMainTouchHandler() {
  // Shared by all copies of the function.
  auto claimLevel = std::make_shared<std::optional<Level>>();
  return [this, life = lifetime.watch(), claimLevel](const Touch& touch) {
    // The engine may keep the function longer than the node lives, so its life is checked before
    // `this` is used. The answer is true in both cases.
    if (!life.expired()) host::protect([&] { dispatch(touch, *claimLevel); });
    return true;
  };
}

void TouchNode::dispatch(const Touch& touch, std::optional<Level>& claimLevel) {
  // The claim belongs to the touch that began last, not to one finger: a second finger starts the
  // search for a level anew.
  if (touch.phase == TouchPhase::Began) claimLevel.reset();
  // Handlers may register and remove others while they run, so the loops go over copies. What is
  // added to the level in hand waits for the next touch event, and what is removed is skipped by
  // its mark.
  std::vector<Level> order;
  for (const auto& [place, level] : levels) order.push_back(place);
  auto life = lifetime.watch();
  for (const Level& place : order) {
    // Only levels behind the claiming one are hidden. Within that level the remaining entries are
    // still asked, and several may claim the same touch.
    const bool hidden = claimLevel && place > *claimLevel;
    auto level = levels[place];
    for (const auto& entry : level) {
      if (entry->removed) continue;
      if (touch.phase != TouchPhase::Began) {
        entry->goOn(touch, hidden);
      } else if (!hidden && entry->begin(touch)) {
        claimLevel = place;
      }
      // A handler may have destroyed this node, for instance by closing its screen. The entry
      // lives on in the copy, but `levels` must not be read any more.
      if (life.expired()) return;
    }
  }
}

// Answers whether the handler claims the touch.
bool TouchNode::Entry::begin(const Touch& touch) {
  // A wheel does not take a held press away, while another finger does.
  if (pressed && touch.wheel) return false;
  // Another finger takes over, and what the first one pressed is released.
  if (std::exchange(pressed, false)) handler({TouchPhase::Cancelled, touch.point, finger}, true);
  // The cancelled press may have removed this entry, which must not claim anything then.
  if (removed) return false;
  finger = touch.finger;
  pressed = handler(touch, false);
  return pressed;
}

// A handler hears everything of the finger that it holds, and of others only what nobody hides from it.
void TouchNode::Entry::goOn(const Touch& touch, bool hidden) {
  const bool holds = pressed && finger == touch.finger;
  // An idle entry that is not hidden still hears moves and ends of other fingers, with `holds`
  // false, but no cancellations. An entry that holds one finger ignores the others.
  if (!holds && (hidden || pressed || touch.phase == TouchPhase::Cancelled)) return;
  // The end of the press is noted before the handler runs, since its tap may send further touches
  // or close the screen.
  if (touch.phase != TouchPhase::Moved) pressed = false;
  handler(touch, holds);
}

void TouchNode::btRegisterClick(const TouchRegistration& registration, Click click) {
  btRegisterHandler(registration, btGetClickHandler(std::move(click)));
}

void TouchNode::btRegisterOutClick(const TouchRegistration& registration, OutClick click) {
  add({registration.priority, true}, registration, btGetOutClickHandler(std::move(click)));
}

void TouchNode::btRegisterButtonClick(const TouchRegistration& registration, ButtonClick click) {
  // The button is freed by the screen, which may outlive what the function acts on.
  if (click.freeHandler) click.freeHandler = lifetime.guard(click.freeHandler);
  if (click.disabled) {
    // The disabled look is registered as a second button under a key of its own. Both stay
    // registered, and as hidden nodes are not hit, the one that is shown answers. The copy is
    // taken here because `click` is moved away at the end, and it shares the guarded freeHandler.
    ButtonClick off = click;
    off.button = std::exchange(off.disabled, nullptr);
    off.press = nullptr;
    off.moreButtons.clear();
    off.morePresses.clear();
    off.clickHandler = click.disabledClickHandler;
    off.extraCheckHandler = click.disabledExtraCheckHandler;
    TouchRegistration place = registration;
    place.key += "_disabled";
    btRegisterHandler(place, btGetButtonClickHandler(std::move(off)));
  }
  btRegisterHandler(registration, btGetButtonClickHandler(std::move(click)));
}

void TouchNode::btRegisterRectClick(const TouchRegistration& registration, RectClick click) {
  btRegisterHandler(registration, btGetRectClickHandler(std::move(click)));
}

void TouchNode::btRegisterCircleClick(const TouchRegistration& registration, CircleClick click) {
  btRegisterHandler(registration, btGetCircleClickHandler(std::move(click)));
}

bool isHasty() {
  return engine::director().touches().intent() == engine::TouchDispatcher::Intent::hasty;
}

bool isHastySince(double opened) {
  // Both have to hold: haste counts only until toggleInterval has passed since `opened`, which
  // must be a time of the dispatcher's own clock.
  return engine::director().touches().time() - opened < toggleInterval && isHasty();
}

TouchFunction btGetBaseClickHandler(BaseClick click) {
  struct State {
    Point start;
    bool movedAway = false;
    std::optional<double> lastClick;
  };
  // The state lives inside the function, so each copy of it has its own start point and its own
  // last click.
  return [click = std::move(click), state = State()](const Touch& touch, bool pressed) mutable {
    if (touch.wheel) return false;
    bool claim = false;
    host::protect([&] {
      switch (touch.phase) {
        case TouchPhase::Began:
          state.start = touch.point;
          state.movedAway = false;
          claim = click.pressHandler && click.pressHandler(touch.point);
          break;
        case TouchPhase::Moved: {
          Point way = touch.point - state.start;
          // From a start at 0, 0 a move to 5, 4 is about 6.4 away and is kept, while 6, 4 is about
          // 7.2 away and gives the press up. That is final until the next touch: coming back does
          // not restore it, and the lift is not reported.
          if (click.mcpMode && std::hypot(way.x, way.y) > moveTolerance) {
            state.movedAway = true;
            callIf(click.cancelPressHandler, touch.point);
          }
          if (pressed) callIf(click.moveHandler, touch.point);
          break;
        }
        case TouchPhase::Ended:
        case TouchPhase::Cancelled: {
          // Only a finger that this handler holds and that has not strayed is reported as lifted.
          const bool lifted = !state.movedAway && pressed && click.liftHandler;
          state.movedAway = false;
          if (!lifted) break;
          bool refused = touch.phase == TouchPhase::Cancelled;
          if (click.clickInterval && !refused) {
            double now = getMillionTime();
            // With an interval of 500 and a last click at 1000, a lift at 1500 is refused and one
            // at 1501 passes. A refused lift leaves the last click as it was, so quick tapping
            // does not prolong the wait. Whether the finger is still on its target is not known
            // here, so a lift beside it starts the interval too.
            refused = state.lastClick && now - *state.lastClick <= *click.clickInterval;
            if (!refused) state.lastClick = now;
          }
          click.liftHandler(touch.point, refused);
          break;
        }
      }
    });
    return claim;
  };
}

TouchFunction btGetClickHandler(Click click) {
  // Without a check every point is a hit.
  return Recogniser{.hits = [check = click.checkClickHandler](Point point) { return !check || check(point); },
                    .press = click.pressHandler,
                    .release = click.cancelPressHandler,
                    .click = click.clickHandler,
                    .move = click.moveHandler,
                    .clickInterval = click.clickInterval,
                    .mcpMode = click.mcpMode}
      .handler();
}

TouchFunction btGetOutClickHandler(OutClick click) {
  Place area(click.area), parent(click.parent);
  auto hits = [area, parent, rect = click.rectArea, check = click.extraCheckHandler](Point point) {
    if (check && !check(point)) return false;
    // Once the area or the parent is gone nothing counts as outside; without this a vanished
    // window would take every touch.
    if (area.gone() || parent.gone()) return false;
    // A given node goes before the rectangle. With neither of them there is no outside, and the
    // click never hits.
    if (area.given) return !containsPoint(area.node.lock(), point);
    return rect && !isPointInRect(*rect, point, parent.node.lock());
  };
  return Recogniser{.hits = hits,
                    .press = anywhere(click.pressHandler),
                    .click = anywhere(click.clickHandler),
                    .clickInterval = click.clickInterval}
      .handler();
}

namespace {

// Tells whether a point is on one of the nodes of a button, and the button can be seen.
std::function<bool(Point)> buttonTest(const ButtonClick& click, const std::vector<WeakNode>& buttons) {
  auto isOn = [check = click.extraCheckHandler, cliprect = click.cliprect, radius = click.radius,
               offset = click.centerOffset, isFinal = click.isFinal](const NodePtr& node, Point point) {
    // A button that cannot be seen is not hit, be it hidden or fully transparent. A final one also
    // refuses hasty taps.
    if (!node || !checkVisible(node) || node->opacity() == 0 || (isFinal && isHasty())) return false;
    if (check && !check(point)) return false;
    if (cliprect && !cliprect->contains(point)) return false;
    if (!radius) return containsPoint(node, point);
    Point center = Point{node->contentSize().width / 2, node->contentSize().height / 2} + offset;
    Node* parent = node->parent();
    return parent && isPointInCircle(center, *radius, point, parent->shared_from_this());
  };
  // One node that is hit is enough. They are looked up at each test, and one that has been freed
  // gives null, which is no hit.
  return [isOn, buttons](Point point) {
    return std::any_of(buttons.begin(), buttons.end(),
                       [&](const WeakNode& button) { return isOn(button.lock(), point); });
  };
}

// After a tap the button rests for a while.
void lockButton(const ButtonClick& click, const std::shared_ptr<bool>& locked) {
  // Without a delay the button is ready again at once, and neither the lock nor the free function
  // runs.
  if (!click.freeDelay) return;
  *locked = true;
  callIf(click.lockHandler);
  auto& scheduler = engine::director().scheduler();
  // The id is known only after `schedule` has returned, yet the function needs it to stop itself
  // after one run. The shared box carries it there.
  auto entry = std::make_shared<engine::Scheduler::Id>(0);
  *entry = scheduler.schedule(
      [&scheduler, entry, locked, free = click.freeHandler](double) {
        scheduler.unschedule(*entry);
        *locked = false;
        callIf(free);
      },
      *click.freeDelay);
}

}  // namespace

TouchFunction btGetButtonClickHandler(ButtonClick click) {
  std::vector<WeakNode> buttons = liveNodes(click.button, click.moreButtons);
  std::vector<WeakNode> presses = liveNodes(click.press, click.morePresses);
  // Without a button there is nothing to hit, and the empty handler tells `add` to register
  // nothing.
  if (buttons.empty()) return {};
  // Locking cannot fail here, because `click` still holds the nodes. This has to stay above the
  // lines that let go of them.
  for (const WeakNode& button : buttons) button.lock()->markButton();
  // The functions below must not keep the nodes alive.
  click.button = click.press = click.disabled = nullptr;
  click.moreButtons.clear();
  click.morePresses.clear();

  // Shared by the test and the tap: while it is true the button is not hit, so neither a press nor
  // a tap gets through.
  auto locked = std::make_shared<bool>(false);
  return Recogniser{
      .hits = [test = buttonTest(click, buttons), locked](Point point) { return !*locked && test(point); },
      .press =
          [=](Point) {
            callIf(click.pressHandler);
            showAll(presses, true);
            if (click.pressScale) scaleAll(buttons, *click.pressScale);
          },
      .release =
          [=](Point) {
            // Undoes what the press has shown, before any tap acts. With a liftHandler this runs
            // only when a press is given up for straying, so that handler finds the pressed look
            // still in place at the lift.
            showAll(presses, false);
            if (click.pressScale) scaleAll(buttons, click.normalScale);
            callIf(click.cancelPressHandler);
          },
      .click =
          [=](Point) {
            // Before the tap acts, which may open another screen.
            lockButton(click, locked);
            callIf(click.clickHandler);
          },
      .lift = click.liftHandler,
      .clickInterval = click.clickInterval,
      .mcpMode = click.mcpMode}
      .handler();
}

namespace {

// The rectangle and the circle differ in nothing but their shape.
template <typename Shape>
TouchFunction shapeHandler(const Shape& click, const NodePtr& pressNode,
                           std::function<bool(Point, const NodePtr& parent)> contains) {
  Place parent(click.parent);
  WeakNode press = pressNode;
  return Recogniser{.hits =
                        [cliprect = click.cliprect, parent, contains = std::move(contains)](Point point) {
                          // A parent that is gone makes the shape unreachable. One that was never
                          // given is passed on as null.
                          if (parent.gone() || (cliprect && !cliprect->contains(point))) return false;
                          return contains(point, parent.node.lock());
                        },
                    .press =
                        [press, action = click.pressHandler](Point) {
                          showAll({press}, true);
                          callIf(action);
                        },
                    .release =
                        [press, action = click.cancelPressHandler](Point) {
                          // The caller's function runs while the press picture still shows, the
                          // reverse of the order at the press.
                          callIf(action);
                          showAll({press}, false);
                        },
                    .click = click.clickHandler,
                    .lift = click.liftHandler,
                    .clickInterval = click.clickInterval,
                    .mcpMode = click.mcpMode}
      .handler();
}

}  // namespace

TouchFunction btGetRectClickHandler(RectClick click) {
  // The rectangle is copied into the function; whoever changes it later has to register the click
  // again.
  return shapeHandler(click, click.press, [rect = click.rect](Point point, const NodePtr& parent) {
    return isPointInRect(rect, point, parent);
  });
}

TouchFunction btGetCircleClickHandler(CircleClick click) {
  // A circle has no picture for the press, and showing or hiding a null node does nothing.
  return shapeHandler(click, nullptr,
                      [center = click.center, radius = click.radius](Point point, const NodePtr& parent) {
                        return isPointInCircle(center, radius, point, parent);
                      });
}

}  // namespace qv::ui
