/*
 * Moves the shown experience toward its target at the speed set by moveTo, with the step clamped
 * against overshooting.
 */
#include "screens/items/enchantbar.h"

#include <algorithm>
#include <cmath>

namespace qv::ui {

void EnchantBarMotion::moveTo(double exp) {
  target = exp;
  speed = std::max(std::abs(target - shown), 60.0);
}

bool EnchantBarMotion::update(double dt) {
  const double step = speed * dt;
  shown += std::clamp(target - shown, -step, step);
  return shown != target;
}

}  // namespace qv::ui
