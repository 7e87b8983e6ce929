#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// A cask that leaps from enemy to enemy, hits summoned units twice as hard and stuns them for sure.
void throwCask(Unit& unit, Skill& cask) {
  constexpr int hits = 5;
  bounce(cask, hits);
  cask.operations().getDamage.replace([](const auto& base, Unit& target, Damage damage) {
    if (target.config.is_summoned) damage.amount *= 2;
    return base(target, damage);
  });
  cask.operations().createBuff.replace([&unit](const auto& base, Unit& target) {
    constexpr int witchStun = 7;
    return target.config.is_summoned ? &unit.engine.BuffCreate(buffRow(unit, witchStun), target, unit)
                                     : base(target);
  });
}

// Of the units that may be cursed, one that was not summoned comes before one that was.
Unit* chooseCursed(Skill& curse) {
  Unit* best = nullptr;
  double bestValue = 0;
  for (Unit* unit : curse.caster.engine.foreachAliveUnit(curse.targetCamp())) {
    if (!curse.isCandidate(*unit)) continue;
    double value = curse.selectorValue(*unit);
    bool displaces = best && best->config.is_summoned && !unit->config.is_summoned;
    if (best && !displaces && value <= bestValue) continue;
    best = unit;
    bestValue = value;
  }
  return best;
}

}  // namespace

// Knows how to deal with summoned units, and dances through its ultimate undisturbed.
void WD(Unit& unit) {
  if (Skill* cask = unit.skill("WD_atk3")) throwCask(unit, *cask);
  if (Skill* curse = unit.skill("WD_atk4")) {
    curse->operations().selectTarget.replace([curse](const auto& base, Unit* preferred) {
      if (curse->info->targetType < TargetType::Random) return base(preferred);
      return curse->target = chooseCursed(*curse);
    });
  }
  if (Skill* ultimate = unit.skill("WD_ult")) {
    ultimate->operations().start.replace([&unit](const auto& base, Unit* target) {
      constexpr int dance = 150;
      base(target);
      addBuffRow(unit, dance, unit);
    });
  }
}

}  // namespace qv::battle::heroes
