#include "ui/basetouchnode.h"

#include <cmath>

#include "core/time.h"
#include "host/log.h"
#include "host/protect.h"
#include "ui/basescene.h"

namespace qv::ui {

namespace {

constexpr double moveTolerance = 7;

using WeakNode = std::weak_ptr<Node>;

std::vector<WeakNode> liveNodes(const NodePtr& first, const std::vector<NodePtr>& more) {
  std::vector<WeakNode> nodes;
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
  bool gone() const { return given && node.expired(); }

  bool given;
  WeakNode node;
};

template <typename Function, typename... Arguments>
void callIf(const Function& function, Arguments&&... arguments) {
  if (function) function(std::forward<Arguments>(arguments)...);
}

}  // namespace

void TouchNode::btRegisterHandler(const TouchRegistration& registration, TouchFunction handler) {
  if (!handler) return;
  auto& level = levels[registration.priority];
  auto entry = std::make_shared<Entry>(Entry{registration.key, std::move(handler)});
  if (!registration.key.empty()) {
    for (auto& present : level) {
      if (present->key != registration.key) continue;
      if (registration.force) {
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
  if (key.empty()) return;
  for (auto& [priority, level] : levels) {
    std::erase_if(level, [&](const std::shared_ptr<Entry>& entry) {
      if (entry->key != key) return false;
      entry->removed = true;
      return true;
    });
  }
}

void TouchNode::btClearMainTouchHandler() {
  for (auto& [priority, level] : levels) {
    for (auto& entry : level) entry->removed = true;
    level.clear();
  }
}

engine::TouchHandler TouchNode::btGetMainTouchHandler() {
  // Shared by all copies of the function.
  auto claimLevel = std::make_shared<std::optional<int>>();
  return [this, life = lifetime.watch(), claimLevel](const Touch& touch) {
    if (auto alive = life.lock()) host::protect([&] { dispatch(touch, *claimLevel); });
    return true;
  };
}

void TouchNode::dispatch(const Touch& touch, std::optional<int>& claimLevel) {
  if (touch.phase == TouchPhase::Cancelled) return;
  if (touch.phase == TouchPhase::Began) claimLevel.reset();
  std::vector<int> numbers;
  for (const auto& [priority, level] : levels) numbers.push_back(priority);
  auto life = lifetime.watch();
  for (int priority : numbers) {
    if (claimLevel && priority > *claimLevel) continue;
    auto level = levels[priority];
    for (const auto& entry : level) {
      if (entry->removed) continue;
      if (touch.phase == TouchPhase::Began) {
        entry->pressed = entry->handler(touch, false);
        if (entry->pressed) claimLevel = priority;
      } else {
        bool pressed = entry->pressed;
        if (touch.phase == TouchPhase::Ended) entry->pressed = false;
        entry->handler(touch, pressed);
      }
      if (life.expired()) return;
    }
  }
}

void TouchNode::btRegisterClick(const TouchRegistration& registration, Click click) {
  btRegisterHandler(registration, btGetClickHandler(std::move(click)));
}

void TouchNode::btRegisterOutClick(const TouchRegistration& registration, OutClick click) {
  btRegisterHandler(registration, btGetOutClickHandler(std::move(click)));
}

void TouchNode::btRegisterButtonClick(const TouchRegistration& registration, ButtonClick click) {
  if (click.disabled) {
    ButtonClick off;
    off.button = click.disabled;
    off.clickHandler = click.disabledClickHandler;
    off.extraCheckHandler = click.disabledExtraCheckHandler;
    off.clickInterval = click.clickInterval;
    off.cliprect = click.cliprect;
    TouchRegistration place = registration;
    place.key += "_disabled";
    btRegisterHandler(place, btGetButtonClickHandler(std::move(off), place.key));
  }
  btRegisterHandler(registration, btGetButtonClickHandler(std::move(click), registration.key));
}

void TouchNode::btRegisterRectClick(const TouchRegistration& registration, RectClick click) {
  btRegisterHandler(registration, btGetRectClickHandler(std::move(click)));
}

void TouchNode::btRegisterCircleClick(const TouchRegistration& registration, CircleClick click) {
  btRegisterHandler(registration, btGetCircleClickHandler(std::move(click)));
}

TouchFunction btGetBaseClickHandler(BaseClick click) {
  struct State {
    Point start;
    bool movedAway = false;
    std::optional<double> lastClick;
  };
  return [click = std::move(click), state = State()](const Touch& touch, bool pressed) mutable {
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
          if (click.mcpMode && std::hypot(way.x, way.y) > moveTolerance) {
            state.movedAway = true;
            callIf(click.cancelPressHandler, touch.point);
          }
          if (pressed) callIf(click.moveHandler, touch.point);
          break;
        }
        case TouchPhase::Ended: {
          bool lifted = !state.movedAway && pressed && click.liftHandler;
          state.movedAway = false;
          if (!lifted) break;
          bool refused = false;
          if (click.clickInterval) {
            double now = getMillionTime();
            refused = state.lastClick && now - *state.lastClick <= *click.clickInterval;
            if (!refused) state.lastClick = now;
          }
          click.liftHandler(touch.point, refused);
          break;
        }
        case TouchPhase::Cancelled:
          break;
      }
    });
    return claim;
  };
}

TouchFunction btGetClickHandler(Click click) {
  BaseClick base;
  base.clickInterval = click.clickInterval;
  base.mcpMode = click.mcpMode;
  auto hits = [check = click.checkClickHandler](Point point) { return !check || check(point); };
  base.pressHandler = [hits, press = click.pressHandler](Point point) {
    if (!hits(point)) return false;
    callIf(press, point);
    return true;
  };
  base.moveHandler = click.moveHandler;
  base.cancelPressHandler = click.cancelPressHandler;
  base.liftHandler = [hits, click](Point point, bool refused) {
    callIf(click.cancelPressHandler, point);
    if (!refused && hits(point)) callIf(click.clickHandler, point);
  };
  return btGetBaseClickHandler(std::move(base));
}

TouchFunction btGetOutClickHandler(OutClick click) {
  Place area(click.area), parent(click.parent);
  auto hits = [area, parent, rect = click.rectArea, check = click.extraCheckHandler](Point point) {
    if (check && !check(point)) return false;
    if (area.gone() || parent.gone()) return false;
    if (area.given) return !containsPoint(area.node.lock(), point);
    return rect && !isPointInRect(*rect, point, parent.node.lock());
  };
  BaseClick base;
  base.clickInterval = click.clickInterval;
  base.pressHandler = [hits, press = click.pressHandler](Point point) {
    if (!hits(point)) return false;
    callIf(press);
    return true;
  };
  base.liftHandler = [hits, action = click.clickHandler](Point point, bool refused) {
    if (!refused && hits(point)) callIf(action);
  };
  return btGetBaseClickHandler(std::move(base));
}

TouchFunction btGetButtonClickHandler(ButtonClick click, const std::string& key) {
  std::vector<WeakNode> buttons = liveNodes(click.button, click.moreButtons);
  std::vector<WeakNode> presses = liveNodes(click.press, click.morePresses);
  if (buttons.empty()) return {};
  // The functions below must not keep the nodes alive.
  click.button = click.press = click.disabled = nullptr;
  click.moreButtons.clear();
  click.morePresses.clear();

  auto locked = std::make_shared<bool>(false);
  auto hitsOne = [click](const NodePtr& node, Point point) {
    if (!node || !checkVisible(node) || node->opacity() == 0) return false;
    if (click.extraCheckHandler && !click.extraCheckHandler(point)) return false;
    if (click.cliprect && !click.cliprect->contains(point)) return false;
    if (!click.radius) return containsPoint(node, point);
    Point center = Point{node->contentSize().width / 2, node->contentSize().height / 2} + click.centerOffset;
    Node* parent = node->parent();
    return parent && isPointInCircle(center, *click.radius, point, parent->shared_from_this());
  };
  auto hits = [hitsOne, buttons, locked](Point point) {
    if (*locked) return false;
    for (const WeakNode& button : buttons) {
      if (hitsOne(button.lock(), point)) return true;
    }
    return false;
  };
  auto release = [click, buttons, presses] {
    showAll(presses, false);
    if (click.pressScale) scaleAll(buttons, click.normalScale);
  };
  auto lock = [click, locked, key] {
    if (!click.freeDelay) return;
    *locked = true;
    callIf(click.lockHandler);
    auto scene = currentBaseScene();
    if (!scene) {
      *locked = false;
      return;
    }
    std::string handlerKey = "delayfree_" + key;
    scene->registerUpdateHandler(handlerKey, [click, locked, handlerKey, passed = 0.0](double dt) mutable {
      passed += dt;
      if (passed <= *click.freeDelay) return;
      callIf(click.freeHandler);
      if (auto current = currentBaseScene()) current->removeUpdateHandler(handlerKey);
      *locked = false;
    });
  };

  BaseClick base;
  base.clickInterval = click.clickInterval;
  base.mcpMode = click.mcpMode;
  base.pressHandler = [=](Point point) {
    if (!hits(point)) return false;
    callIf(click.pressHandler);
    showAll(presses, true);
    if (click.pressScale) scaleAll(buttons, *click.pressScale);
    return true;
  };
  base.cancelPressHandler = [=](Point) {
    if (click.cancelPressHandler) {
      click.cancelPressHandler();
    } else {
      release();
    }
  };
  base.liftHandler = click.liftHandler ? click.liftHandler : [=](Point point, bool refused) {
    bool inside = hits(point);
    release();
    callIf(click.cancelPressHandler);
    if (refused || !inside) return;
    lock();
    callIf(click.clickHandler);
  };
  return btGetBaseClickHandler(std::move(base));
}

TouchFunction btGetRectClickHandler(RectClick click) {
  Place parent(click.parent);
  WeakNode press = click.press;
  click.parent = click.press = nullptr;
  auto hits = [click, parent](Point point) {
    if (parent.gone() || (click.cliprect && !click.cliprect->contains(point))) return false;
    return isPointInRect(click.rect, point, parent.node.lock());
  };
  BaseClick base;
  base.clickInterval = click.clickInterval;
  base.mcpMode = click.mcpMode;
  base.pressHandler = [=](Point point) {
    if (!hits(point)) return false;
    showAll({press}, true);
    callIf(click.pressHandler);
    return true;
  };
  base.cancelPressHandler = [=](Point) { callIf(click.cancelPressHandler); };
  base.liftHandler = click.liftHandler ? click.liftHandler : [=](Point point, bool refused) {
    bool inside = hits(point);
    callIf(click.cancelPressHandler);
    showAll({press}, false);
    if (!refused && inside) callIf(click.clickHandler, point);
  };
  return btGetBaseClickHandler(std::move(base));
}

TouchFunction btGetCircleClickHandler(CircleClick click) {
  Place parent(click.parent);
  click.parent = nullptr;
  auto hits = [click, parent](Point point) {
    if (parent.gone() || (click.cliprect && !click.cliprect->contains(point))) return false;
    return isPointInCircle(click.center, click.radius, point, parent.node.lock());
  };
  BaseClick base;
  base.clickInterval = click.clickInterval;
  base.mcpMode = click.mcpMode;
  base.pressHandler = [=](Point point) {
    if (!hits(point)) return false;
    callIf(click.pressHandler);
    return true;
  };
  base.cancelPressHandler = [=](Point) { callIf(click.cancelPressHandler); };
  base.liftHandler = click.liftHandler ? click.liftHandler : [=](Point point, bool refused) {
    bool inside = hits(point);
    callIf(click.cancelPressHandler);
    if (!refused && inside) callIf(click.clickHandler, point);
  };
  return btGetBaseClickHandler(std::move(base));
}

}  // namespace qv::ui
