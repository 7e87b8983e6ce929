/*
 * Makes battle records whose claimed end is true, because the battle is really fought.
 * honestRecord fills in the teams and what the mode needs besides; claimEnd then runs that battle
 * and writes down its outcome. Whatever shapes the battle must therefore be in the record before
 * claimEnd, and a later change can make the claim false.
 */
#pragma once

#include <initializer_list>
#include <vector>

#include "player/battlecheck.h"

// Battles to be checked, as honest clients send them.
namespace qv {

inline void addHeroes(Field team, std::initializer_list<int> tids, int level) {
  for (int tid : tids) {
    Message hero = team.add();
    hero["_tid"] = tid;
    hero["_level"] = level;
    hero["_stars"] = 2;
    hero["_rank"] = 3;
    for (int slot = 0; slot < 4; ++slot) hero["_skill_levels"].add(level);
  }
}

inline void addStates(Field list, const std::vector<battle::EndState>& states) {
  for (const battle::EndState& state : states) {
    Message claimed = list.add();
    claimed["_hp_perc"] = state.hp_perc;
    claimed["_mp_perc"] = state.mp_perc;
    if (state.custom_data) claimed["_custom_data"] = *state.custom_data;
  }
}

// Fights the battle of a record and writes its end down, as an honest client does.
inline void claimEnd(Message& record, CheckMode mode) {
  battle::BattleEngine engine;
  // The setup is built from a copy, so nothing that happens to it there reaches the claim.
  Message again = record.copy();
  engine.enter(checkSetup(again, mode));
  engine.run();
  std::vector<battle::EndState> own, enemy;
  std::vector<bool> hired;
  engine.getBattleResult(own, enemy, hired);
  switch (mode) {
    case CheckMode::stage:
      // Zero means won here: three stars give result 0, no star gives 1.
      record["_result"] = engine.result_stars > 0 ? 0 : 1;
      record["_stars"] = engine.result_stars;
      record["_cli_battle_time"] = static_cast<int>(engine.ticks * battle::tick_interval);
      break;
    case CheckMode::guild:
      record["_end_wave"] = engine.wave_id;
      record["_dps"] = engine.getPlayerTotalDamage();
      for (int share : engine.getEnemyHpInfo()) record["_hp_end"].add(share);
      break;
    case CheckMode::tbc:
    case CheckMode::excav:
      addStates(record["_self_dyna_end"], own);
      addStates(record["_oppo_dyna_end"], enemy);
      break;
    // The end of an arena battle is fought but not claimed, so the record stays as it was.
    case CheckMode::arena:
      break;
  }
}

// A battle of three heroes against a few opponents, with its end.
inline Message honestRecord(CheckMode mode, int seed) {
  const char* types[] = {"pve_check_msg", "pvp_check_msg", "tbc_check_msg", "guild_check_msg",
                         "excav_check_msg"};
  // The mode's number picks the type, so this list has to keep the order of CheckMode.
  Message record("bcdown", types[static_cast<int>(mode)]);
  record["_userid"] = 42;
  record["_rseed"] = seed;
  addHeroes(record[mode == CheckMode::stage ? FieldName("_heroes") : "_self_heroes"], {1, 8, 2}, 20);
  if (mode == CheckMode::stage) record["_stageid"] = 10;
  if (mode == CheckMode::guild) {
    record["_stageid"] = 40001;
    record["_start_wave"] = 1;
  }
  // Here the opponents are named by type and id, not listed. Elsewhere three heroes of level 18
  // are added, if the record has a field for them.
  if (mode == CheckMode::excav) {
    record["_oppo_type"] = "monster";
    record["_oppo_userid"] = 3;
  } else if (record.knows("_oppo_heroes")) {
    addHeroes(record["_oppo_heroes"], {3, 5, 10}, 18);
  }
  claimEnd(record, mode);
  return record;
}

}  // namespace qv
