#pragma once

#include <cmath>
#include <functional>
#include <vector>

#include "engine/node.h"
#include "engine/texture.h"

namespace engine {

// A change of a node over time. Run it with `node->run(action)`; running the same action again starts it from
// its beginning. What happens at the end of a sequence may remove the node, its parents or the whole scene.
class Action {
 public:
  virtual ~Action() = default;
  // Called with the node before the first step.
  virtual void start(Node& node) = 0;
  // Moves on by some seconds and answers how many of them were left over, or a negative number while not
  // done.
  virtual double step(Node& node, double dt) = 0;
  // The whole length in seconds; infinite for what never ends.
  virtual double duration() const = 0;
  // Whether it does more than change what the node looks like.
  virtual bool acts() const { return false; }
  // Goes on for ever and is only there to be looked at.
  bool isIdle() const { return std::isinf(duration()) && !acts(); }
  // Called when the action is stopped, also from inside its own callback: nothing that follows may run.
  virtual void stop() {}
};

// An action with a fixed length, drawn along by a share from 0 to 1. Eases bend that share.
class IntervalAction : public Action {
 public:
  explicit IntervalAction(double seconds) : seconds(seconds) {}
  double step(Node& node, double dt) override;
  void start(Node& node) override;
  double duration() const override { return seconds; }
  // The first values are taken here.
  virtual void begin(Node& node) = 0;
  // Some eases go below 0 and above 1 on their way.
  virtual void show(Node& node, double share) = 0;

 private:
  double seconds;
  double passed = 0;
};

ActionPtr moveTo(double seconds, Point target);
ActionPtr moveBy(double seconds, Point distance);
ActionPtr scaleTo(double seconds, double factor);
ActionPtr scaleTo(double seconds, double x, double y);
ActionPtr scaleBy(double seconds, double factor);
ActionPtr scaleBy(double seconds, double x, double y);
ActionPtr rotateTo(double seconds, double degrees);
ActionPtr rotateBy(double seconds, double degrees);
ActionPtr fadeTo(double seconds, int opacity);
ActionPtr fadeIn(double seconds);
ActionPtr fadeOut(double seconds);
ActionPtr tintTo(double seconds, Color3 color);
ActionPtr delay(double seconds);
ActionPtr call(std::function<void()> function);
ActionPtr show();
ActionPtr hide();
ActionPtr removeSelf();
ActionPtr sequence(std::vector<ActionPtr> actions);
// All at once; ends with the last.
ActionPtr spawn(std::vector<ActionPtr> actions);
ActionPtr repeatForever(ActionPtr action);
ActionPtr animate(std::vector<SpriteFramePtr> frames, double secondsAFrame);

// Eases bend the course of one action with a length, or of several at once. The exponent is the bend of
// easeIn and easeOut, the period the swing of the elastic one.
ActionPtr easeBackOut(ActionPtr action);
ActionPtr easeBackIn(ActionPtr action);
ActionPtr easeBackInOut(ActionPtr action);
ActionPtr easeSineIn(ActionPtr action);
ActionPtr easeSineOut(ActionPtr action);
ActionPtr easeSineInOut(ActionPtr action);
ActionPtr easeExponentialOut(ActionPtr action);
ActionPtr easeElasticOut(ActionPtr action, double period = 0.3);
ActionPtr easeIn(ActionPtr action, double exponent = 2);
ActionPtr easeOut(ActionPtr action, double exponent = 2);

}  // namespace engine
