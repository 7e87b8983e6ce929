/*
 * Changes nodes over time. An action gets its node in `start` and is then moved on by `step`,
 * which returns a negative number while it is still running, or else the part of `dt` that it did
 * not need. The containers hand this rest to the next action, so a chain loses no time between
 * frames. Actions with a length build on `IntervalAction`, which turns the time passed into a
 * share from 0 to 1 for `show`; an ease bends that share on its way. Progress is kept in the
 * action itself, so one object must not run on two nodes at once.
 */
#include "engine/action.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "engine/sprite.h"
#include "host/log.h"
#include "host/protect.h"

namespace engine {

namespace {

// As a length this carries through the sum of a sequence and the maximum of a parallel, which
// become endless too.
constexpr double endless = std::numeric_limits<double>::infinity();

// A share below 0 or above 1 goes beyond the ends, which the back and elastic curves rely on.
double partWay(double from, double to, double share) {
  return from + (to - from) * share;
}

// Something that happens at once.
class InstantAction : public Action {
 public:
  void start(Node&) override {}
  double step(Node& node, double dt) override {
    happen(node);
    // Uses no time, so what follows in a sequence starts within the same frame.
    return dt;
  }
  double duration() const override { return 0; }
  virtual void happen(Node& node) = 0;
};

class Call : public InstantAction {
 public:
  explicit Call(std::function<void()> function) : function(std::move(function)) {}
  void happen(Node& node) override {
    if (!function) return;
    // Declared ahead of the call so that it spans it: the function is free to take the node away.
    KeepAlive keep(&node);
    host::protect(function);
  }
  bool acts() const override { return true; }

 private:
  std::function<void()> function;
};

class SetVisible : public InstantAction {
 public:
  explicit SetVisible(bool visible) : visible(visible) {}
  void happen(Node& node) override { node.setVisible(visible); }

 private:
  bool visible;
};

class RemoveSelf : public InstantAction {
 public:
  void happen(Node& node) override { node.removeFromParent(); }
  bool acts() const override { return true; }
};

// Counting the time, which the base does, is the whole effect.
class Delay : public IntervalAction {
 public:
  using IntervalAction::IntervalAction;
  void begin(Node&) override {}
  void show(Node&, double) override {}
};

class Move : public IntervalAction {
 public:
  Move(double seconds, Point goal, bool relative) : IntervalAction(seconds), goal(goal), relative(relative) {}
  void begin(Node& node) override {
    from = node.position();
    to = relative ? from + goal : goal;
    // Equal to the position at first, so that the first `show` finds no movement by others.
    shown = from;
  }
  void show(Node& node, double share) override {
    // What moves the node meanwhile adds up: two moves by a distance on one node both count.
    if (relative) from = from + (node.position() - shown);
    // Say a move by 100 from 0 has shown 50 and something else then put the node at 60. `from`
    // becomes 10 and the move ends at 110. A move to a fixed goal ignores such changes and
    // overwrites them.
    Point target = relative ? from + goal : to;
    shown = {partWay(from.x, target.x, share), partWay(from.y, target.y, share)};
    node.setPosition(shown);
  }

 private:
  Point goal;
  bool relative;
  Point from;
  Point to;
  Point shown;
};

class Scale : public IntervalAction {
 public:
  Scale(double seconds, Point goal, bool relative)
      : IntervalAction(seconds), goal(goal), relative(relative) {}
  void begin(Node& node) override {
    from = {node.scaleX(), node.scaleY()};
    // A relative goal is a factor: 0.5 scaled by 2 ends at 1. It is worked out once, so changes
    // made by others meanwhile are overwritten.
    to = relative ? Point{from.x * goal.x, from.y * goal.y} : goal;
  }
  void show(Node& node, double share) override {
    node.setScale(partWay(from.x, to.x, share), partWay(from.y, to.y, share));
  }

 private:
  Point goal;
  bool relative;
  Point from;
  Point to;
};

class Rotate : public IntervalAction {
 public:
  Rotate(double seconds, double goal, bool relative)
      : IntervalAction(seconds), goal(goal), relative(relative) {}
  void begin(Node& node) override {
    from = node.rotation();
    // The turn follows the plain numbers, not the shorter way: from 350 to 10 it goes back through
    // 340 degrees.
    to = relative ? from + goal : goal;
  }
  void show(Node& node, double share) override { node.setRotation(partWay(from, to, share)); }

 private:
  double goal;
  bool relative;
  double from = 0;
  double to = 0;
};

class Fade : public IntervalAction {
 public:
  Fade(double seconds, int goal) : IntervalAction(seconds), goal(goal) {}
  void begin(Node& node) override { from = node.opacity(); }
  void show(Node& node, double share) override {
    node.setOpacity(static_cast<int>(std::lround(partWay(from, goal, share))));
  }

 private:
  int goal;
  int from = 0;
};

class Tint : public IntervalAction {
 public:
  Tint(double seconds, Color3 goal) : IntervalAction(seconds), goal(goal) {}
  void begin(Node& node) override { from = node.color(); }
  void show(Node& node, double share) override {
    auto channel = [share](uint8_t from, uint8_t to) {
      // A curve that passes its goal could give 260, which would wrap to 4 in a byte.
      return static_cast<uint8_t>(std::lround(std::clamp(partWay(from, to, share), 0.0, 255.0)));
    };
    node.setColor({channel(from.r, goal.r), channel(from.g, goal.g), channel(from.b, goal.b)});
  }

 private:
  Color3 goal;
  Color3 from;
};

class Animate : public IntervalAction {
 public:
  // The base is built before the member takes the vector over, so the frames can still be counted
  // here.
  Animate(std::vector<SpriteFramePtr> frames, double secondsAFrame)
      : IntervalAction(secondsAFrame * static_cast<double>(frames.size())), frames(std::move(frames)) {}
  void begin(Node&) override {}
  void show(Node& node, double share) override {
    auto* sprite = dynamic_cast<Sprite*>(&node);
    if (!sprite || frames.empty()) return;
    // Of four frames a share of 0.5 shows the third. A share of 1 would give place 4, hence the
    // limit to the last index. On a node that is no sprite only the time passes.
    double place = std::floor(std::clamp(share, 0.0, 1.0) * static_cast<double>(frames.size()));
    const SpriteFramePtr& frame = frames[std::min(static_cast<size_t>(place), frames.size() - 1)];
    if (sprite->frame() != frame) sprite->setFrame(frame);
  }

 private:
  std::vector<SpriteFramePtr> frames;
};

// The containers pass this upwards, so a call deep within a sequence still shows at the outermost
// action.
bool anyActs(const std::vector<ActionPtr>& actions) {
  return std::any_of(actions.begin(), actions.end(), [](const ActionPtr& action) { return action->acts(); });
}

// One after the other.
class Sequence : public Action {
 public:
  explicit Sequence(std::vector<ActionPtr> actions) : actions(std::move(actions)) {}
  void start(Node& node) override {
    // Everything that a run changes is reset here, so that `repeatForever` can start the same
    // object again.
    stopped = false;
    current = 0;
    if (!actions.empty()) actions[0]->start(node);
  }
  double step(Node& node, double dt) override {
    while (current < actions.size()) {
      dt = actions[current]->step(node, dt);
      // The part may have led to `stop` while it ran, so this is asked before anything else is
      // started.
      if (stopped || dt < 0) return -1;
      if (++current == actions.size()) break;
      // Comes before the check below because `current` already points at this action: the next
      // `step` goes straight to it and does not start it.
      actions[current]->start(node);
      // Taken off the screen by what has just ended, the node goes on when it comes back.
      if (!node.isRunning()) return -1;
    }
    return dt;
  }
  double duration() const override {
    double sum = 0;
    for (const ActionPtr& action : actions) sum += action->duration();
    return sum;
  }
  bool acts() const override { return anyActs(actions); }
  void stop() override {
    stopped = true;
    // Only the current action has been started and not yet ended.
    if (current < actions.size()) actions[current]->stop();
  }

 private:
  std::vector<ActionPtr> actions;
  size_t current = 0;
  bool stopped = false;
};

double longest(const std::vector<ActionPtr>& actions) {
  double result = 0;
  for (const ActionPtr& action : actions) result = std::max(result, action->duration());
  return result;
}

// Several actions of any kind side by side.
class Parallel : public Action {
 public:
  explicit Parallel(std::vector<ActionPtr> actions) : actions(std::move(actions)) {}
  void start(Node& node) override {
    stopped = false;
    done.assign(actions.size(), false);
    for (const ActionPtr& action : actions) action->start(node);
  }
  double step(Node& node, double dt) override {
    double leftOver = dt;
    bool allDone = true;
    for (size_t i = 0; i < actions.size(); i++) {
      // Stepping a finished part again would repeat it, such as a second call of its function.
      if (done[i]) continue;
      double rest = actions[i]->step(node, dt);
      if (stopped) return -1;
      done[i] = rest >= 0;
      allDone = allDone && done[i];
      // The part that ends last decides: with rests of 0.04 and 0.07 only 0.04 is left over. Parts
      // done in earlier frames no longer count.
      leftOver = std::min(leftOver, rest);
    }
    return allDone ? leftOver : -1;
  }
  double duration() const override { return longest(actions); }
  bool acts() const override { return anyActs(actions); }
  void stop() override {
    stopped = true;
    for (const ActionPtr& action : actions) action->stop();
  }

 private:
  std::vector<ActionPtr> actions;
  std::vector<bool> done;
  bool stopped = false;
};

// Several actions with a length side by side, so that one ease can bend them all.
class ParallelIntervals : public IntervalAction {
 public:
  explicit ParallelIntervals(std::vector<std::shared_ptr<IntervalAction>> actions, double seconds)
      : IntervalAction(seconds), actions(std::move(actions)) {}
  void begin(Node& node) override {
    // `start` leads to each part's `begin`. Their `step` is not used, as the shares come from
    // here.
    for (const auto& action : actions) action->start(node);
  }
  void show(Node& node, double share) override {
    for (const auto& action : actions) {
      double length = action->duration();
      bool shorter = length < duration();
      // With lengths of 1 and 2 seconds, a share of 0.25 means half a second, so the shorter part
      // is shown at 0.5 and stays at 1 from the middle on. The longest parts get the share
      // unclamped, so that an ease can swing them past their goal.
      action->show(node, !shorter     ? share
                         : length > 0 ? std::clamp(share * duration() / length, 0.0, 1.0)
                                      : 1);
    }
  }

 private:
  std::vector<std::shared_ptr<IntervalAction>> actions;
};

class RepeatForever : public Action {
 public:
  explicit RepeatForever(ActionPtr action) : action(std::move(action)) {}
  void start(Node& node) override {
    stopped = false;
    action->start(node);
  }
  double step(Node& node, double dt) override {
    double rest = action->step(node, dt);
    // The rest runs into the next round to keep the rhythm: 0.4 seconds of action in a frame of 1
    // second leave 0.6, then 0.2, and the third round stays open. An action without length would
    // hand back the same rest each time, and the loop would not end without the break.
    while (!stopped && rest >= 0) {
      action->start(node);
      // What takes no time runs once a frame.
      if (rest == 0 || action->duration() <= 0) break;
      rest = action->step(node, rest);
    }
    // It never finishes, so nothing after it in a sequence gets its turn.
    return -1;
  }
  double duration() const override { return endless; }
  bool acts() const override { return action->acts(); }
  void stop() override {
    stopped = true;
    action->stop();
  }

 private:
  ActionPtr action;
  bool stopped = false;
};

using Curve = std::function<double(double)>;

class Ease : public IntervalAction {
 public:
  Ease(std::shared_ptr<IntervalAction> action, Curve curve)
      : IntervalAction(action->duration()), action(std::move(action)), curve(std::move(curve)) {}
  // From here on the inner action only has its `show` called; the time is counted by the ease.
  void begin(Node& node) override { action->start(node); }
  // The ends are exact, whatever the curve makes of them.
  void show(Node& node, double share) override {
    action->show(node, share <= 0 ? 0 : share >= 1 ? 1 : curve(share));
  }

 private:
  std::shared_ptr<IntervalAction> action;
  Curve curve;
};

ActionPtr ease(ActionPtr action, Curve curve) {
  // A `spawn` made only of actions with a length passes this test as well. Anything else is
  // returned as it came and still runs, just unbent.
  auto interval = std::dynamic_pointer_cast<IntervalAction>(action);
  if (interval) return std::make_shared<Ease>(interval, std::move(curve));
  host::KorvaxLog("engine: an ease bends moves, scales and the like, not sequences or calls");
  return action;
}

// How far the back eases pull back and pass their target.
constexpr double backSwing = 1.70158;

// Gives 0 at 0 and 1 at 1 but dips below zero between: with `backSwing` it is about -0.09 at the
// middle.
double backIn(double t, double swing) {
  return t * t * ((swing + 1) * t - swing);
}

}  // namespace

void IntervalAction::start(Node& node) {
  passed = 0;
  begin(node);
}

double IntervalAction::step(Node& node, double dt) {
  passed += dt;
  // A length of 0 fails this test at once, so there is no division by zero and the first step
  // shows the end.
  if (passed < seconds) {
    show(node, passed / seconds);
    return -1;
  }
  show(node, 1);
  // With a length of 1, 0.98 passed and a `dt` of 0.05, the rest is 0.03. The minimum holds it to
  // `dt` when a finished action is stepped again.
  return std::min(dt, passed - seconds);
}

ActionPtr moveTo(double seconds, Point target) {
  return std::make_shared<Move>(seconds, target, false);
}
ActionPtr moveBy(double seconds, Point distance) {
  return std::make_shared<Move>(seconds, distance, true);
}
ActionPtr scaleTo(double seconds, double factor) {
  return scaleTo(seconds, factor, factor);
}
ActionPtr scaleTo(double seconds, double x, double y) {
  return std::make_shared<Scale>(seconds, Point{x, y}, false);
}
ActionPtr scaleBy(double seconds, double factor) {
  return scaleBy(seconds, factor, factor);
}
ActionPtr scaleBy(double seconds, double x, double y) {
  return std::make_shared<Scale>(seconds, Point{x, y}, true);
}
ActionPtr rotateTo(double seconds, double degrees) {
  return std::make_shared<Rotate>(seconds, degrees, false);
}
ActionPtr rotateBy(double seconds, double degrees) {
  return std::make_shared<Rotate>(seconds, degrees, true);
}
ActionPtr fadeTo(double seconds, int opacity) {
  return std::make_shared<Fade>(seconds, opacity);
}
// Starts from the opacity that the node has, so a node already at 255 shows no change.
ActionPtr fadeIn(double seconds) {
  return fadeTo(seconds, 255);
}
ActionPtr fadeOut(double seconds) {
  return fadeTo(seconds, 0);
}
ActionPtr tintTo(double seconds, Color3 color) {
  return std::make_shared<Tint>(seconds, color);
}
ActionPtr delay(double seconds) {
  return std::make_shared<Delay>(seconds);
}
ActionPtr call(std::function<void()> function) {
  return std::make_shared<Call>(std::move(function));
}
ActionPtr show() {
  return std::make_shared<SetVisible>(true);
}
ActionPtr hide() {
  return std::make_shared<SetVisible>(false);
}
ActionPtr removeSelf() {
  return std::make_shared<RemoveSelf>();
}

ActionPtr sequence(std::vector<ActionPtr> actions) {
  // Lets a caller pass nullptr in place of a step that does not apply.
  std::erase(actions, nullptr);
  return std::make_shared<Sequence>(std::move(actions));
}

ActionPtr spawn(std::vector<ActionPtr> actions) {
  std::erase(actions, nullptr);
  std::vector<std::shared_ptr<IntervalAction>> intervals;
  for (const ActionPtr& action : actions) {
    if (auto interval = std::dynamic_pointer_cast<IntervalAction>(action)) intervals.push_back(interval);
  }
  // One part without a length, such as a call or a sequence, is enough for this kind, which `ease`
  // cannot bend.
  if (intervals.size() < actions.size()) return std::make_shared<Parallel>(std::move(actions));
  // `actions` has not been moved from on this path, so its longest length can still be read. An
  // empty list gives length 0 and ends with its first step.
  return std::make_shared<ParallelIntervals>(std::move(intervals), longest(actions));
}

// Needs a real action; unlike in `sequence`, nullptr is not sorted out.
ActionPtr repeatForever(ActionPtr action) {
  return std::make_shared<RepeatForever>(std::move(action));
}

ActionPtr animate(std::vector<SpriteFramePtr> frames, double secondsAFrame) {
  return std::make_shared<Animate>(std::move(frames), secondsAFrame);
}

// The same curve turned round: it passes the goal, to about 1.09 at the middle, and comes back.
ActionPtr easeBackOut(ActionPtr action) {
  return ease(std::move(action), [](double t) { return 1 - backIn(1 - t, backSwing); });
}

ActionPtr easeBackIn(ActionPtr action) {
  return ease(std::move(action), [](double t) { return backIn(t, backSwing); });
}

ActionPtr easeBackInOut(ActionPtr action) {
  return ease(std::move(action), [](double t) {
    // Each half is drawn at half its height, so the swing is widened to keep the pull visible:
    // about -0.1 after a quarter of the time.
    double swing = backSwing * 1.525;
    return t < 0.5 ? backIn(2 * t, swing) / 2 : 1 - backIn(2 - 2 * t, swing) / 2;
  });
}

// Starts slowly: half the time covers about 0.29 of the way, against 0.71 for `easeSineOut`.
ActionPtr easeSineIn(ActionPtr action) {
  return ease(std::move(action), [](double t) { return 1 - std::cos(t * std::numbers::pi / 2); });
}

ActionPtr easeSineOut(ActionPtr action) {
  return ease(std::move(action), [](double t) { return std::sin(t * std::numbers::pi / 2); });
}

ActionPtr easeSineInOut(ActionPtr action) {
  return ease(std::move(action), [](double t) { return (1 - std::cos(t * std::numbers::pi)) / 2; });
}

// At the end this formula reaches only 1 - 1/1024; `Ease` puts the exact 1 in its place.
ActionPtr easeExponentialOut(ActionPtr action) {
  return ease(std::move(action), [](double t) { return 1 - std::pow(2, -10 * t); });
}

// Begins at 0, first meets the goal after a quarter of the period and then crosses it every half
// period in shrinking swings. The period must not be 0.
ActionPtr easeElasticOut(ActionPtr action, double period) {
  return ease(std::move(action), [period](double t) {
    return std::pow(2, -10 * t) * std::sin((t - period / 4) * 2 * std::numbers::pi / period) + 1;
  });
}

// An exponent of 2 covers a quarter of the way in half the time; 1 leaves the motion even.
ActionPtr easeIn(ActionPtr action, double exponent) {
  return ease(std::move(action), [exponent](double t) { return std::pow(t, exponent); });
}

// Uses the inverse power, so an exponent of 2 covers about 0.71 of the way in half the time. The
// exponent must not be 0.
ActionPtr easeOut(ActionPtr action, double exponent) {
  return ease(std::move(action), [exponent](double t) { return std::pow(t, 1 / exponent); });
}

}  // namespace engine
