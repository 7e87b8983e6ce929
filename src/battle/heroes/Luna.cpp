#include <array>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// Throws a glaive that leaps on and loses power at each leap. The moon darkens over her ultimate.
void Luna(Unit& unit) {
  if (Skill* ultimate = unit.skill("Luna_ult"))
    darkenSky(*ultimate, "eff_point_Luna_moon.cha", "eff_point_Luna_night.cha");

  Skill* glaive = unit.skill("Luna_atk3");
  if (!glaive) return;
  // The share of the power that is left, by the hits that the glaive still has in it.
  static constexpr std::array<double, 4> shares{0.65, 0.75, 0.85, 1};
  bounce(*glaive, shares.size());
  glaive->operations().power.replace([](const auto& base, Entity& source, Unit& target) {
    const auto* missile = dynamic_cast<const Projectile*>(&source);
    return base(source, target) * (missile ? shares[missile->jumps - 1] : 1);
  });
}

}  // namespace qv::battle::heroes
