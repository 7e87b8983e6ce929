#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

// One charge of the buff takes up a hit of up to the whole shield and turns it into energy.
double refract(Buff& charges, const Skill& skill, double damage) {
  double excess = damage - *charges.shield;
  charges.shield = charges.info.shieldValue;
  if (--charges.count <= 0) takeOff(charges);
  charges.owner.takeHeal(skill.info->scriptArg[3], DamageField::mp, &charges.owner);
  if (excess > 0) return excess;
  charges.showBlock();
  return 0;
}

void refractBlows(Skill& skill) {
  prepareBuffs(skill, [&skill](Buff& charges) {
    charges.count = skill.info->scriptArg[2];
    charges.operations().onRemoved.replace([&charges](const auto& base) {
      charges.count = 0;
      base();
    });
    charges.operations().onDamaged.replace(
        [&charges, &skill](const auto& /*base*/, double damage, DamageType type) {
          if (damage > 0) return charges.absorbs(type) ? refract(charges, skill, damage) : damage;
          if (charges.count <= 0) takeOff(charges);
          return 0.0;
        });
  });
}

// The healthiest enemy that two blows of the ultimate would kill, wherever it stands; else the usual target.
Unit* choosePrey(const Unit& unit, Skill& ultimate, Unit* usual) {
  double enough = 2 * ultimate.power(ultimate.caster, ultimate.caster);
  Unit* best = usual;
  double health = usual ? usual->hp : 0;
  if (enough <= health) return usual;
  for (Unit* foe : unit.engine.foreachAliveUnit(-unit.camp)) {
    if (foe->hp <= health || foe->hp > enough) continue;
    best = foe;
    health = foe->hp;
  }
  return best;
}

// The ultimate steps behind its prey, strikes, and strikes around the prey on the way back.
void hunt(Unit& unit, Skill& ultimate) {
  struct State {
    Point origposition;
    Unit* origtarget = nullptr;
  };
  State& state = unit.engine.keep(State{});
  SkillOperations& operations = ultimate.operations();

  operations.start.replace([&unit, &state](const auto& base, Unit* target) {
    constexpr int shadowHunt = 120, shadowWait = 106;
    base(target);
    state.origposition = unit.position;
    addBuffRow(unit, shadowHunt, unit);
    removeBuffs(unit, shadowWait);
  });
  operations.selectTarget.replace([&unit, &ultimate](const auto& base, Unit* preferred) {
    if (ultimate.attack_counter > 1) return ultimate.target;
    ultimate.target = choosePrey(unit, ultimate, base(preferred));
    return ultimate.target;
  });
  operations.takeEffectAt.replace(
      [&unit, &ultimate, &state](const auto& base, Point /*location*/, Entity* source) {
        constexpr int appear = 1, blow = 2;
        if (ultimate.attack_counter == appear) {
          constexpr double way = 120;
          state.origtarget = ultimate.target;
          unit.setPosition(behind(*ultimate.target, unit.direction, way));
          unit.direction = -unit.direction;
        } else if (ultimate.attack_counter == blow) {
          if (state.origtarget) ultimate.target = state.origtarget;
          base(ultimate.target->position, source);
        } else {
          InfoChange change(ultimate);
          change->aoeOrigin = AreaOrigin::Target;
          change->pointEffect = {};
          base(ultimate.target->position, source);
          unit.position = state.origposition;
        }
      });
}

}  // namespace

// An assassin: blocks blows in the shadow, and steps out of it for the kill.
void TA(Unit& unit) {
  if (Skill* charges = unit.skill("TA_atk2")) {
    refractBlows(*charges);
    unit.operations().handleUnitDieEvent.replace(
        [&unit, charges](const auto& base, Unit& dead, Unit* killer) {
          base(dead, killer);
          if (killer == &unit) charges->cd_remaining = 0;
        });
  }
  if (Skill* blades = unit.skill("TA_atk4")) {
    blades->operations().power.replace([blades](const auto& base, Entity& source, Unit& target) {
      double share = &target == blades->target ? 1 : blades->info->scriptArg[2] / 100;
      return base(source, target) * share;
    });
  }
  if (Skill* ultimate = unit.skill("TA_ult")) hunt(unit, *ultimate);
}

}  // namespace qv::battle::heroes
