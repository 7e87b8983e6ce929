#include <algorithm>
#include <array>
#include <cmath>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// Where the arrows of a volley come down, seen from their targets, for a hero of the player's side.
constexpr std::array<Point, 5> spread{{{0, 0}, {-19, 5}, {5, -14}, {-36, 28}, {39, -50}}};

// How many arrows the present attack frame may fire. Later frames fire fewer.
int arrowsInVolley(const Skill& ultimate) {
  double more = std::floor((ultimate.info->scriptArg[1] - ultimate.attack_counter) / spread.size());
  return static_cast<int>(std::clamp(more + 1, 0.0, static_cast<double>(spread.size())));
}

}  // namespace

// Its ultimate rains arrows: one on the target, and one more on each other enemy that the volley finds.
void DR(Unit& unit) {
  Skill* ultimate = unit.skill("DR_ult");
  if (!ultimate) return;
  ultimate->operations().createProjectile.replace([&unit, ultimate](const auto& base) -> Projectile* {
    const Unit* first = ultimate->target;
    int arrows = arrowsInVolley(*ultimate);
    for (int i = 0; i < arrows; ++i) {
      if (i > 0) ultimate->selectTarget(nullptr);
      const Unit* target = ultimate->target;
      if (!target || (i > 0 && target == first)) continue;
      Projectile* arrow = base();
      lob(*arrow, qvpAdd(target->position, {spread[i].x * unit.camp, spread[i].y}));
      unit.engine.addProjectile(arrow);
    }
    return nullptr;
  });
}

}  // namespace qv::battle::heroes
