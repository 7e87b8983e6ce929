#pragma once

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// The true shape that TB and his raid boss take for as long as a buff lasts. It strikes from afar and fast,
// and their mirror images are of the same shape.
struct TrueShape {
  std::string_view skill;   // that takes it
  std::string_view attack;  // that it changes
  double attackCooldown;
  std::optional<double> attackRatio;  // none: as strong as before
  double stepBack;                    // at the end of the cast
  bool feedsOnMana;                   // and ends without
};

// Installs the transformation. What it answers is true while the shape is worn.
bool& takeTrueShape(Unit& unit, const TrueShape& shape);

// A row of the table Unit: the mirror image of the present shape.
inline int mirrorOf(bool trueShape) {
  return trueShape ? 130 : 129;
}

}  // namespace qv::battle::heroes
