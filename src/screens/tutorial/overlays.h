#pragma once

#include "screens/tutorial/steplayer.h"

namespace qv::tutorial {

// A finger that taps at the target in a pulsing circle, with an arrow and a bubble when the step has words
// for one. It fades away when the player taps there.
class Pointer : public StepLayer {
 public:
  Pointer(const Step& step, const TeachTarget& target);

 protected:
  void follow() override;
  void tapped() override;

 private:
  void addFinger(const std::optional<Rect>& name);
  // Its tip goes beside the middle of the mark, or farther where it would hide words.
  void pointFinger(Point middle, Point beside);
  void addBubble();
  void fadeAway();

  NodePtr marks;   // at the target
  NodePtr bubble;  // in the middle of its own place beside the target
  Point besideTarget;
  std::shared_ptr<Sprite> finger;
  Point fingerAway;  // the end of its way
};

// Tells in the middle of the screen that something new is open. The first tap anywhere closes it.
class Announcement : public Layer {
 public:
  explicit Announcement(const Step& step);
  void open(double z);

 private:
  void close();

  std::shared_ptr<Layer> panel;
};

}  // namespace qv::tutorial
