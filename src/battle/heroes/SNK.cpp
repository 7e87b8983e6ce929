#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr double timeOnTheGround = 2.5;
constexpr int risen = 1;  // custom_data of one that has had its rising

struct RebirthState {
  std::optional<double> rebirth_timer;
};

void fall(Unit& unit, Skill& rising, RebirthState& state) {
  state.rebirth_timer = timeOnTheGround;
  unit.custom_data = risen;
  unit.state = emUnitState_Birth;
  unit.removeAllBuffs();
  unit.can_cast_manual = false;
  unit.walk_v = qvpZero;
  unit.hp = 0;
  unit.mp = 0;
  if (rising.info->buff_info) unit.addBuff(*rising.info->buff_info, unit);
  unit.setAction("Death", false, true);
}

}  // namespace

// Falls instead of dying once in a chain of fights, and rises again.
void SNK(Unit& unit) {
  Skill* rising = unit.skill("SNK_pasv2");
  if (!rising) return;
  RebirthState& state = unit.engine.keep(RebirthState{});
  UnitOperations& operations = unit.operations();

  operations.die.replace([&unit, rising, &state](const auto& base, Unit* killer) {
    if (!unit.isAlive()) return;
    if (unit.custom_data != risen && !unit.has(ControlEffect::unheal)) {
      fall(unit, *rising, state);
    } else {
      state.rebirth_timer.reset();
      base(killer);
    }
  });

  operations.update.replace([&unit, rising, &state](const auto& base, double dt) {
    base(dt);
    if (!state.rebirth_timer) return;
    *state.rebirth_timer -= dt;
    if (*state.rebirth_timer > 0) return;
    state.rebirth_timer.reset();
    unit.setHP(rising->info->basicNum * unit.config.hp_mod);
    unit.summon();
  });

  // It stays down until it rises, however often its death action has played.
  operations.onActionFinished.replace([&state](const auto& base) {
    if (!state.rebirth_timer) base();
  });
}

}  // namespace qv::battle::heroes
