#pragma once

namespace qv::ui {

// A plus or minus button under a finger. Held for a second, it begins to step by itself, ten times a second.
class HeldStepper {
 public:
  void press() {
    waited = 0;
    repeated = false;
  }
  // One frame of the press; answers how many steps are due.
  int update(double dt) {
    int steps = 0;
    for (waited += dt; waited > 1; waited -= 0.1) ++steps;
    repeated = repeated || steps > 0;
    return steps;
  }
  // The release of a quick tap steps once, that of a held button no more.
  bool releaseSteps() const { return !repeated; }

 private:
  double waited = 0;  // seconds, less those that steps have used up
  bool repeated = false;
};

}  // namespace qv::ui
