/*
 * Runs the timed actions of a field object that does not fight. Starting an action looks up its
 * duration, updates count towards it and call the finish hook, and death is one more action.
 */
#include "battle/npc.h"

#include <algorithm>

#include "battle/engine.h"

namespace qv::battle {

Npc::Npc(BattleEngine& engine, const NpcInfo& info, bool isFlipX, Unit* owner)
    : Entity(engine), info(info), owner(owner), isFlipX(isFlipX) {
  position = {info.x, info.y};
}

void Npc::update(double dt) {
  if (!action_loop && !action_name.empty()) {
    double elapsed = action_elapsed + dt;
    if (action_duration > 0 && elapsed > action_duration) {
      elapsed -= action_duration;
      onActionFinished();
      action_name = {};
    }
    action_elapsed = elapsed;
  }
  move(dt);
}

void Npc::setAction(std::string_view name, bool loop, bool interrupt) {
  action_loop = loop;
  if (loop && name == action_name) return;
  action_name = name;
  // Needs the old duration, so that is reset only afterwards. Breaking off at 0.4 of 1.0 gives 0,
  // not -0.6.
  action_elapsed = interrupt ? 0 : std::max(0.0, action_elapsed - action_duration);
  action_duration = 0;
  if (!loop && !name.empty()) {
    const Phase* action = info.puppet ? info.puppet->action(name) : nullptr;
    if (action) {
      action_duration = action->duration;
    } else {
      // The duration stays 0, so update never finishes this action.
      engine.report("no duration for the action " + std::string(name) + " of the boss part " +
                    std::to_string(info.id));
    }
  }
  if (actor) actor->onStartNewAction();
}

void Npc::die() {
  // A second call does nothing, as the first has set the state to dying.
  if (!isAlive()) return;
  setAction("Death", false, true);
  engine.onNpcDie(*this);
  state = emUnitState_Dying;
  if (actor) actor->onNpcDeath();
}

}  // namespace qv::battle
