#pragma once

#include <memory>
#include <string_view>

#include "battle/entity.h"
#include "battle/unit.h"
#include "battle/view.h"
#include "core/hook.h"

namespace qv::battle {

// A scripted thing on the field that takes no part in the fight, such as a part of a boss that is drawn
// apart: a place and timed actions.
class Npc : public Entity {
 public:
  Npc(BattleEngine& engine, const NpcInfo& info, bool isFlipX, Unit* owner);

  void update(double dt) override;
  void setAction(std::string_view name, bool loop = false, bool interrupt = false);
  void die();
  bool isAlive() const { return state != emUnitState_Dying && state != emUnitState_Dead; }

  // Called when an action has played to its end; does nothing unless a script replaces it.
  Hook<void()> onActionFinished{[] {}};

  const NpcInfo& info;
  Unit* owner;
  std::string_view bornActionName = "Idle";  // what its view starts with, looping
  std::string_view action_name;
  bool action_loop = false;
  double action_duration = 0;
  double action_elapsed = 0;
  bool isFlipX;
  UnitState state = emUnitState_Idle;
  std::shared_ptr<NpcActor> actor;

 protected:
  EntityActor* shownBy() const override { return actor.get(); }
};

}  // namespace qv::battle
