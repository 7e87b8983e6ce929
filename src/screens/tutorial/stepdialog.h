#pragma once

#include <functional>
#include <vector>

#include "screens/tutorial/steplayer.h"

namespace qv::tutorial {

// The assistant explains a step: her head at a place of the screen that the step chooses, and her words on a
// strip beside it. She goes when the player taps the target; without one, at any tap. Where she would cover
// the target, as one in a list that has been scrolled, she stands at the other edge of the screen. Where the
// mark can speak for itself, she keeps silent rather than hide what is written there.
class StepDialog : public StepLayer {
 public:
  StepDialog(const Step& step, const TeachTarget& target);
  // Whether she or her words hide a part of that area of the screen.
  bool covers(const Rect& area) const;

  std::function<void()> heard;  // called once, when her turn has come

 protected:
  void follow() override;

 private:
  void addStrip(Point head);
  void slideIn();
  bool hidesWords(const NodePtr& node) const;
  bool hidesTarget() const { return target.isAnything() && covers(target.area()); }

  NodePtr content;
  std::vector<Rect> parts;  // her face and what belongs to it, where the step has them
  Point aside;              // how far she has moved from there
};

}  // namespace qv::tutorial
