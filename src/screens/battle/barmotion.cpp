/*
 * Computes how health and shield bars move, without drawing anything. `BarMotion` animates one bar
 * frame by frame, and `BossLayers` uses it for several stacked bars, choosing its targets so that
 * a layer finishes before the next one is shown.
 */
#include "screens/battle/barmotion.h"

#include <algorithm>

#include "battle/buff.h"

namespace qv::ui {

// On a loss `fore` jumps to the target and `trail` follows at `speed`: from 1 to 0.6 with speed
// 0.5 and a frame of 0.1, `trail` is at 0.95 after the first frame. On a gain `fore` climbs and
// pulls `trail` up with it. Each animated step restarts `hideTimer`.
void BarMotion::chase(double target, double dt) {
  if (fore < target - tolerance) {
    fore = std::min(target, fore + speed * dt);
    hideTimer = lingering;
  } else if (fore > target + tolerance) {
    fore = target;
  }
  if (trail < fore - tolerance) {
    trail = fore;
  } else if (trail > fore + tolerance) {
    trail = std::max(fore, trail - speed * dt);
    hideTimer = lingering;
  }
}

// After 300 a value of 200 still gives 300; a value of 0 forgets it, so the next shield sets its
// own maximum.
double ShieldMaximum::after(double value) {
  maximum = value <= 0 ? 0 : std::max(maximum, value);
  return maximum;
}

double shieldOf(const battle::Unit& unit) {
  double sum = 0;
  for (const battle::Buff* buff : unit.buff_list) sum += buff->shield.value_or(0);
  return sum;
}

BossLayers::BossLayers(int count, double health) : layers(std::max(1, count)) {
  const Place place = placeOf(health);
  layer = place.layer;
  motion = {.speed = 0.3, .fore = place.fill, .trail = place.fill};
}

// With 4 layers and health 0.6, 0.4 is lost and each layer holds 0.25. The second layer ends at
// 0.5, so it is the one shown, filled to (0.5 - 0.4) / 0.25 = 0.4.
BossLayers::Place BossLayers::placeOf(double health) const {
  const double share = 1.0 / layers;
  const double lost = 1 - std::clamp(health, 0.0, 1.0);
  int place = 1;
  // A hair of tolerance, since the shares do not add up exactly.
  while (place < layers && place * share < lost - BarMotion::tolerance) ++place;
  return {place, std::clamp((place * share - lost) / share, 0.0, 1.0)};
}

// While the health lies in another layer, the shown one first runs to its end, empty for a loss or
// full for healing. Only then does `layer` change, straight to the current one even if several lie
// between. After a loss the new layer starts with a full trail that drains; after healing it
// starts empty and fills.
void BossLayers::update(double health, double dt) {
  const Place now = placeOf(health);
  double target = now.fill;
  pending = now.layer > layer ? Switch::Later : now.layer < layer ? Switch::Earlier : Switch::None;
  if (pending == Switch::Later) target = 0;
  if (pending == Switch::Earlier) target = 1;
  motion.chase(target, dt);

  if (pending == Switch::Later && motion.fore >= motion.trail - BarMotion::tolerance) {
    layer = now.layer;
    motion.fore = now.fill;
    motion.trail = 1;
  } else if (pending == Switch::Earlier && motion.fore >= 1 - BarMotion::tolerance) {
    layer = now.layer;
    motion.fore = motion.trail = 0;
  } else {
    return;
  }
  pending = Switch::None;
}

// Counted from the last layer: of 4 layers the first is red, then blue, purple and red.
std::string_view BossLayers::colorOf(int layer, int count) {
  switch ((count - layer + 1) % 3) {
    case 1:
      return "red";
    case 2:
      return "purple";
    default:
      return "blue";
  }
}

}  // namespace qv::ui
