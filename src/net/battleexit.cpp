/*
 * Turns the end of a battle into the request that reports it, picked by the battle's mode. The
 * arena tells the result alone, crusade and excavation share `describe`, and the guild raid fills
 * in its own fields. Every other mode leaves the switch and is reported as "exit_stage".
 */
#include "net/battleexit.h"

namespace qv {

namespace {

// Widens the numbers one by one, so that lists of different number types reach a message as the
// same type.
template <typename Number>
std::vector<std::int64_t> wide(const Number& numbers) {
  return {numbers.begin(), numbers.end()};
}

void addStates(Field list, const std::vector<battle::EndState>& states) {
  for (const battle::EndState& state : states) {
    Message hero = list.add();
    hero["_heroid"] = state.heroid;
    hero["_hp_perc"] = state.hp_perc;
    hero["_mp_perc"] = state.mp_perc;
    // The field is left out when there is no value, rather than sent with a made-up one.
    if (state.custom_data) hero["_custom_data"] = *state.custom_data;
  }
}

// Takes the message by value and still fills the caller's record, because both refer to the same
// one. The excavation case relies on this when it adds `_type_id` to `end` afterwards.
void describe(Message end, const battle::BattleExit& exit) {
  end["_result"] = exit.result;
  addStates(end["_self_heroes"], exit.self_heroes);
  addStates(end["_oppo_heroes"], exit.oppo_heroes);
  end["_oprations"] = exit.operations;
}

}  // namespace

Message battleExitMessage(const battle::BattleExit& exit) {
  switch (exit.mode) {
    case battle::BattleMode::Arena: {
      Message message = upmsg("ladder");
      message["_end_battle"]["_result"] = exit.result;
      return message;
    }
    case battle::BattleMode::Crusade: {
      Message message = upmsg("tbc");
      describe(message["_end_bat"].makeRecord(), exit);
      return message;
    }
    case battle::BattleMode::Excavation: {
      Message message = upmsg("excavate");
      Message end = message["_excavate_end_battle"].makeRecord();
      describe(end, exit);
      end["_type_id"] = exit.type_id;
      return message;
    }
    case battle::BattleMode::GuildRaid: {
      Message message = upmsg("guild");
      Message end = message["_instance_end"].makeRecord();
      end["_result"] = exit.result;
      end["_wave"] = exit.wave;
      end["_oprations"] = exit.operations;
      end["_hp_info"] = wide(exit.hp_info);
      end["_damage"] = exit.damage;
      end["_stage_progress"] = exit.stage_progress;
      end["_progress"] = exit.progress;
      end["_heroes"] = wide(exit.heroes);
      return message;
    }
    default:
      break;
  }
  Message message = upmsg("exit_stage");
  message["_result"] = exit.result;
  // Anything but a victory is told by its result alone, without heroes, stars or operations.
  if (exit.result != battle::resultVictory) return message;
  message["_heroes"] = wide(exit.heroes);
  message["_stars"] = exit.stars;
  message["_oprations"] = exit.operations;
  std::vector<std::int64_t> health;
  // One number for each hero, in the order of `self_heroes`.
  for (const battle::EndState& state : exit.self_heroes) health.push_back(state.hp_perc);
  message["_self_data"] = health;
  return message;
}

}  // namespace qv
