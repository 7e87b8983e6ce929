#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

struct QuillState {
  std::optional<double> ultBuff;  // the protection of the ultimate while its buff lasts
  bool changePeriod = false;      // rolled up, or about to be
  double totalDamage = 0;         // counted towards the next quills
};

// The ultimate rolls him up until its buff ends.
void rollUp(Unit& unit, Skill& ultimate, QuillState& state) {
  SkillOperations& operations = ultimate.operations();
  unit.setActionStageChangeByManual(true);
  operations.canCastWithTarget.replace([&state](const auto& base, Unit* target) {
    return state.ultBuff ? CastAnswer{false, "ult"} : base(target);
  });
  prepareBuffs(ultimate, [&unit, &state](Buff& quills) {
    state.ultBuff = quills.info.attributes[Attribute::PIMU];
    quills.operations().onRemoved.replace([&unit, &state](const auto& base) {
      if (state.changePeriod) {
        unit.enterActionStageFromOneStage(1);
        state = {.totalDamage = state.totalDamage};
      }
      base();
    });
  });
  operations.onAttackFrame.replace([&state](const auto& base) {
    base();
    state.changePeriod = true;
  });
  operations.finish.replace([&unit, &state](const auto& base) {
    base();
    if (state.changePeriod) unit.enterActionStageFromOneStage(2);
  });
  // His back is open.
  unit.operations().takeDamage.replace([&unit, &state](const auto& base, Damage damage) {
    bool fromBehind = damage.source && damage.source->direction == unit.direction;
    if (!state.ultBuff || !fromBehind) return base(damage);
    double physical = unit.attribs[Attribute::PIMU], magic = unit.attribs[Attribute::MIMU];
    unit.attribs[Attribute::PIMU] -= *state.ultBuff;
    unit.attribs[Attribute::MIMU] -= *state.ultBuff;
    double lost = base(damage);
    unit.attribs[Attribute::PIMU] = physical;
    unit.attribs[Attribute::MIMU] = magic;
    return lost;
  });
}

// His quills go off by themselves whenever he has taken so much damage.
void shedQuills(Unit& unit, Skill& quills, QuillState& state) {
  unit.operations().getLostHPAfterImmunity.replace(
      [&state](const auto& base, double damage, double immunity) {
        state.totalDamage += damage;
        return base(damage, immunity);
      });
  unit.operations().update.replace([&unit, &quills, &state](const auto& base, double dt) {
    base(dt);
    double enough = 0.2 * unit.attribs[Attribute::HP];
    if (state.totalDamage < enough) return;
    quills.takeEffectAt(unit.position, &unit);
    unit.setMP(unit.mp + quills.info->gainMp * unit.engine.mp_bonus);
    state.totalDamage -= enough;
  });
}

}  // namespace

// Hard to hurt from the front while rolled up, and the more dangerous the more he is hurt.
void BB(Unit& unit) {
  QuillState& state = unit.engine.keep(QuillState{});
  if (Skill* ultimate = unit.skill("BB_ult")) rollUp(unit, *ultimate, state);
  if (Skill* quills = unit.skill("BB_atk3")) shedQuills(unit, *quills, state);
}

}  // namespace qv::battle::heroes
