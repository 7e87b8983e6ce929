#pragma once

#include <functional>
#include <vector>

#include "screens/tutorial/clearview.h"
#include "screens/tutorial/steplayer.h"

namespace qv::tutorial {

// The assistant explains a step: her head, and her words on a strip beside it. She goes when the player taps
// the target; without one, at any tap. She stands where the step wants her, or as near to that as hides the
// least of what the player should see.
class StepDialog : public StepLayer {
 public:
  StepDialog(const Step& step, const TeachTarget& target) : StepDialog(step, target, StepTarget(target)) {}
  // Without a target she may still have a subject, which she leaves in sight.
  StepDialog(const Step& step, const TeachTarget& target, StepTarget subject);
  // How much of that area of the screen she and her words hide.
  double hiddenShare(const Rect& area) const;

  std::function<void()> heard;  // called once, when her turn has come

 protected:
  void follow() override;
  void tapped() override;

 private:
  void addStrip();
  void comeIn();
  void stepAside();
  Point wantedPlace() const;
  Point clearestPlace() const;
  double hides(const ClearView& view, Point place) const;
  bool isThere() const { return subject.isAnything() && !subject.isGone(); }
  bool subjectComesToHer();

  const StepTarget subject;
  NodePtr content;
  std::vector<Rect> parts;  // her face and what belongs to it, around her place
  Point place;              // of her face, on the screen
  double came = 0;          // when she did
  Size window;              // for which she has found it
  Rect subjectPlace;        // and where her subject was then
};

}  // namespace qv::tutorial
