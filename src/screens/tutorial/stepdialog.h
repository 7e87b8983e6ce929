#pragma once

#include "screens/tutorial/steplayer.h"

namespace qv::tutorial {

// The assistant explains a step: her head at a place of the screen that the step chooses, and her words on a
// strip beside it. She goes when the player taps the target; without one, at any tap.
class StepDialog : public StepLayer {
 public:
  StepDialog(const Step& step, const TeachTarget& target);

 protected:
  void follow() override;

 private:
  void addStrip(Point head);
  void slideIn();

  NodePtr content;
};

}  // namespace qv::tutorial
