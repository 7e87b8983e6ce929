#include <algorithm>
#include <string>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// The chances in percent that something happens once, twice, and so on.
using Chances = std::vector<double>;

int multicast(Unit& unit, const Chances& chances) {
  double dice = unit.engine.rand() * 100;
  size_t count = 0;
  while (count < chances.size() && dice >= 0) dice -= chances[count++];
  if (count >= 2) unit.popupWord("multicast_x" + std::to_string(count), false);
  return static_cast<int>(count);
}

// As many units as the dice allow, each with the same chance.
std::vector<Unit*> chooseByMulticast(Skill& skill, const Chances& chances) {
  BattleEngine& engine = skill.caster.engine;
  size_t count = multicast(skill.caster, chances);
  std::vector<std::pair<double, Unit*>> draws;
  for (Unit* unit : engine.foreachAliveUnit(skill.affectedCamp())) draws.emplace_back(engine.rand(), unit);
  std::stable_sort(draws.begin(), draws.end(),
                   [](const auto& a, const auto& b) { return a.first > b.first; });
  std::vector<Unit*> chosen;
  for (size_t i = 0; i < std::min(count, draws.size()); ++i) chosen.push_back(draws[i].second);
  return chosen;
}

// All blasts come at once: the more, the farther and thicker the flames fly.
void showBlasts(const Unit& unit, const Unit& target, int count) {
  for (int blast = 1; unit.engine.view && blast < count; ++blast) {
    const double size = 1 + 0.15 * blast;
    unit.engine.view->playEffectOnScene("eff_point_OM_ult.cha", target.position, {size, size});
  }
}

}  // namespace

// Often casts more than once: its ultimate on the same enemy, the other skills on several units.
void OM(Unit& unit) {
  if (Skill* ultimate = unit.skill("OM_ult")) {
    ultimate->operations().takeEffectOn.replace(
        [&unit, chances = Chances{0, 40, 35, 25}](const auto& base, Unit& target, Entity* source) {
          HitResult last;
          const int count = multicast(unit, chances);
          for (int times = count; times > 0; --times) last = base(target, source);
          showBlasts(unit, target, count);
          return last;
        });
  }
  if (Skill* bottle = unit.skill("OM_atk2")) {
    bottle->operations().createProjectile.replace(
        [bottle, chances = Chances{60, 32, 8}](const auto& base) -> Projectile* {
          for (const Unit* target : chooseByMulticast(*bottle, chances)) {
            Projectile* missile = base();
            if (missile) lob(*missile, target->position);
            bottle->caster.engine.addProjectile(missile);
          }
          return nullptr;
        });
  }
  if (Skill* frenzy = unit.skill("OM_atk3")) {
    frenzy->operations().takeEffectOn.replace(
        [frenzy, chances = Chances{50, 35, 10, 5}](const auto& base, Unit&, Entity* source) {
          HitResult last;
          for (Unit* target : chooseByMulticast(*frenzy, chances)) last = base(*target, source);
          return last;
        });
  }
}

}  // namespace qv::battle::heroes
