#pragma once

#include <string_view>

#include "battle/unit.h"

// How the bars of a battle move. Lengths are shares of a full bar, 0 to 1.
namespace qv::ui {

// The two layers of a bar. A loss shows at once as a band of the trailing layer that then drains away; a gain
// fills slowly.
struct BarMotion {
  static constexpr double lingering = 1.5;  // seconds that a bar stays after it moved
  static constexpr double tolerance = 0.000001;

  double speed = 1;  // lengths a second
  double fore = 0;
  double trail = 0;
  double hideTimer = 0;

  void chase(double target, double dt);
};

// The full value of a shield bar: the most that the shields came to since there was none.
class ShieldMaximum {
 public:
  double after(double value);

 private:
  double maximum = 0;
};
double shieldOf(const battle::Unit& unit);

// The bar of a boss: several bars that lie over each other, the first shown at full health. A hit that goes
// through the one shown first empties it, then the one below drains to where it stands; healing goes the
// other way.
class BossLayers {
 public:
  // The health is a share of the maximum.
  BossLayers(int count, double health);

  void update(double health, double dt);

  int shown() const { return layer; }  // from 1, the one of full health
  int count() const { return layers; }
  double fore() const { return motion.fore; }
  double trail() const { return motion.trail; }
  // Colours repeat so that the last one is red.
  static std::string_view colorOf(int layer, int count);

 private:
  struct Place {
    int layer;
    double fill;
  };
  Place placeOf(double health) const;

  int layers;
  int layer;
  BarMotion motion;
  enum class Switch { None, Later, Earlier } pending = Switch::None;
};

}  // namespace qv::ui
