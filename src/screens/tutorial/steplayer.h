#pragma once

#include "screens/tutorial/steptarget.h"
#include "view/resources.h"

namespace qv::tutorial {

// So long lists fill, windows open and pages turn under a step that has just come.
constexpr double arrivalTime = 0.6;

// What a step shows over a screen: it lies on its target, hears the taps there without keeping them from the
// target, and leaves the screen with it. Only one step is seen at a time, the first in the table of those
// that the player could follow, and none while a window lies over it.
class StepLayer : public Layer {
 public:
  StepLayer(const Step& step, StepTarget target);
  ~StepLayer() override;

 protected:
  // Each frame, as long as the target is there.
  virtual void follow() {}
  virtual void tapped() { removeFromParent(); }

  void hearTaps(bool swallow = false);
  void onEnter() override;
  void onExit() override;

  const Step& step;
  const StepTarget target;

 private:
  void watch();
  bool couldBeSeen() const;
  bool isBefore(const StepLayer& other) const;

  TargetTap tap;
  long timer = 0;
};

}  // namespace qv::tutorial
