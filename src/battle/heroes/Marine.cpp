#include <cmath>

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr double fullBar = 1000;
constexpr double rangeStep = 150;
constexpr double costHp = 0.2;  // of the maximum health
constexpr int cannonBlast = 92;

struct StimState {
  bool medBuff = false;  // the stimulant works
};

double costOf(const Unit& unit) {
  return unit.attribs[Attribute::HP] * costHp;
}

// The stimulant costs health and turns the basic attack into bursts at close range.
void injectStim(Unit& unit, Skill& stim, Skill& attack, StimState& state) {
  castOnlyIf(stim, "hp", [&unit] { return costOf(unit) <= unit.hp; });
  castOnlyIf(stim, "ult", [&unit] { return !unit.current_skill || !unit.current_skill->info->manual; });
  castOnlyIf(stim, "medBuff", [&state] { return !state.medBuff; });
  stim.operations().createBuff.replace([&unit, &attack, &state](const auto& base, Unit& target) {
    target.takeDamage({.amount = costOf(target), .damage_type = DamageType::Holy, .source = &unit});
    Buff* buff = base(target);
    if (!buff) return buff;
    buff->operations().onRemoved.replace([&unit, &state](const auto& base) {
      unit.attack_range += rangeStep;
      state.medBuff = false;
      base();
    });
    changeWhile(*buff, attack, [](SkillInfo& info) {
      info.maxRange -= rangeStep;
      info.gainMp = 30;
    });
    attack.cd_remaining = 0;
    unit.attack_range -= rangeStep;
    state.medBuff = true;
    return buff;
  });
}

// Until the ultimate is ready, its button gives the stimulant. The player decides about it, so the AI leaves
// it alone on his side.
void shareButton(Unit& unit, Skill& stim, Skill& attack) {
  unit.operations().update.replace([&unit, &stim](const auto& base, double dt) {
    base(dt);
    unit.can_cast_manual = unit.can_cast_manual || stim.canCastWithTarget(unit.ai.target);
  });
  unit.operations().castManualSkill.replace([&unit, &stim](const auto& base) {
    if (unit.mp < fullBar && stim.canCastWithTarget(unit.ai.target)) {
      unit.castSkill(stim, &unit);
    } else {
      base();
    }
  });
  unit.ai.operations().findSkillToCast.replace([&unit, &stim, &attack](const auto& base) {
    Skill* skill = base();
    bool playerDecides = !unit.engine.isArenaFight() && unit.getSide() == "left";
    return skill == &stim && playerDecides ? &attack : skill;
  });
}

// The basic attack is a single shot, or a burst under the stimulant, of which each round hits half as hard.
void shoot(Skill& attack, StimState& state) {
  playOnePhase(attack, [&state] { return state.medBuff ? 2 : 1; });
  attack.operations().power.replace([&attack](const auto& base, Entity& source, Unit& target) {
    return std::ldexp(base(source, target), 1 - attack.attack_counter);
  });
}

// The cannon: a blast that throws back those in front, then the beam.
void fireCannon(Unit& unit, Skill& ultimate) {
  ultimate.operations().takeEffectAt.replace([&ultimate](const auto& base, Point location, Entity* source) {
    if (ultimate.attack_counter > 2) return;
    if (ultimate.attack_counter == 2) {
      base(location, source);
      return;
    }
    InfoChange blast(ultimate);
    blast->aoeShape = AreaShape::HalfCircle;
    blast->shapeArg1 = 140;
    blast->pointEffect = {};
    blast->knockBack = 70;
    blast->knockUp = 0.2;
    blast->basicNum = 10;
    blast->plusRatio = 0.3;
    base(location, source);
  });
  ultimate.operations().takeEffectOn.replace(
      [&unit, &ultimate](const auto& base, Unit& target, Entity* source) {
        if (ultimate.attack_counter == 1) addBuffRow(target, cannonBlast, unit);
        return base(target, source);
      });
  ultimate.operations().onPhaseFinished.replace([&unit](const auto& base) {
    constexpr double recoil = 40;
    base();
    unit.position.x -= recoil;
  });
}

}  // namespace

// Trades health for mana with a stimulant until the laser cannon is ready.
void Marine(Unit& unit) {
  StimState& state = unit.engine.keep(StimState{});
  if (Skill* ultimate = unit.skill("Marine_ult")) fireCannon(unit, *ultimate);
  Skill* attack = unit.skill("Marine_atk");
  if (!attack) return;
  shoot(*attack, state);
  if (Skill* stim = unit.skill("Marine_atk2")) {
    injectStim(unit, *stim, *attack, state);
    shareButton(unit, *stim, *attack);
  }
}

}  // namespace qv::battle::heroes
