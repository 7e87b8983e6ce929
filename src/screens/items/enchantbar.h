#pragma once

namespace qv::ui {

// The experience that the bar of the enchanting screen shows while it follows a preview. Each change arrives
// within a second, and small ones do not creep.
class EnchantBarMotion {
 public:
  // Stands still at that experience.
  void stand(double exp) { shown = target = exp; }
  // Sets out from what is shown now.
  void moveTo(double exp);
  // One frame; false when the bar has arrived.
  bool update(double dt);
  double exp() const { return shown; }

 private:
  double shown = 0, target = 0;
  double speed = 0;  // points a second
};

}  // namespace qv::ui
