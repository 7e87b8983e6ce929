/*
 * Turns stored battle records into the setup from which the engine can fight them again.
 * `replaySetup` serves the replays that players watch, `checkSetup` the records of the battle
 * check, which `readKeptCheck` can load from a file. The types of check record differ in their
 * fields, so `checkSetup` first treats each mode by itself and then reads the shared fields where
 * the type knows them. Wild guards are not taken from the record but built from the tables by
 * `getStageEnemyData`, and written back into the record.
 */
#include "player/battlerecords.h"

#include <algorithm>
#include <stdexcept>

#include "core/datatable.h"
#include "core/literal.h"
#include "host/files.h"
#include "player/gamerules.h"
#include "player/hero.h"
#include "tables/stages.h"
#include "tables/treasures.h"

namespace qv {

namespace {

using battle::BattleMode;
using battle::BattleSetup;

// Stands in for a stage wherever a battle has none of its own: arena replays, treasures whose
// profile says 0, and records that leave the stage out.
constexpr int arenaStage = -1;

std::vector<battle::HeroRecord> battleHeroes(const Field& list) {
  std::vector<battle::HeroRecord> heroes;
  for (const Message& hero : list.records()) heroes.push_back(battleHero(hero));
  return heroes;
}

std::vector<battle::CarriedState> statesOf(const Field& list) {
  std::vector<battle::CarriedState> states;
  for (const Message& state : list.records()) states.push_back(carriedState(state));
  return states;
}

int excavationStage(int treasure) {
  const int stage = treasureProfile(treasure)->stage;
  return stage == 0 ? arenaStage : stage;
}

// Builds the team of a wild guard into the record, and answers its stage.
int fillExcavMsg(Message& record) {
  std::int64_t guard = record["_oppo_userid"].integer();
  const DataRow* row = getDataTable("ExcavateWildEnemy")->row(guard);
  std::vector<int> stages = row ? row->integers("Stage ID") : std::vector<int>();
  // A guard without a row and one without stages end alike, since there is no team to build for
  // either.
  if (stages.empty()) throw std::runtime_error("no wild guard " + std::to_string(guard));
  // Has to run before the fields are cleared, because the states that the guards bring along come
  // from the record.
  std::vector<Guard> team = getStageEnemyData("bcdown", stages.front(), record["_oppo_dyna_start"].records());
  // Both lists are emptied first, so that a second setup from the same record does not double the
  // team. They are then filled in step: the state at a place belongs to the hero at that place.
  record.clear("_oppo_heroes");
  record.clear("_oppo_dyna_start");
  for (const Guard& fighter : team) {
    record["_oppo_heroes"].add(fighter.base);
    record["_oppo_dyna_start"].add(fighter.dyna);
  }
  return stages.front();
}

}  // namespace

BattleSetup replaySetup(const Message& record, ReplayKind kind) {
  BattleSetup setup;
  setup.mode = BattleMode::Replay;
  setup.arena_replay = kind == ReplayKind::pvp;
  int place = record["_param1"].int32();
  // The parameter is a treasure for `excavate` and goes unused for `pvp`; otherwise it is taken as
  // the stage itself.
  setup.stage_id = kind == ReplayKind::pvp        ? arenaStage
                   : kind == ReplayKind::excavate ? excavationStage(place)
                                                  : place;
  setup.seed = record["_rseed"].integer();
  setup.heroes = battleHeroes(record["_self_heroes"]);
  setup.enemies = battleHeroes(record["_oppo_heroes"]);
  setup.hero_states = statesOf(record["_self_dynas"]);
  setup.enemy_states = statesOf(record["_oppo_dynas"]);
  setup.hero_is_bot = record["_self_robot"].integer() > 0;
  setup.enemy_is_bot = record["_oppo_robot"].integer() > 0;
  // Shared fights were fought by hand even when the player never tapped.
  bool shared = kind == ReplayKind::tbc || kind == ReplayKind::excavateReply;
  // An empty list of operations is not the same as none: it stands for a fight by hand without a
  // tap. For the other kinds the list is therefore set only if the record has the field.
  if (shared || record.has("_operations")) setup.operations = record["_operations"].integers();
  return setup;
}

std::optional<CheckMode> checkModeOf(std::string_view path) {
  for (auto [word, mode] : {std::pair("stage", CheckMode::stage), std::pair("tbc", CheckMode::tbc),
                            std::pair("guild", CheckMode::guild), std::pair("excav", CheckMode::excav),
                            std::pair("arena", CheckMode::arena)}) {
    // The first word in the order above wins, so a name with both "stage" and "arena" in it gives
    // the stage mode.
    if (path.find(word) != std::string_view::npos) return mode;
  }
  return std::nullopt;
}

KeptCheck readKeptCheck(const std::filesystem::path& path) {
  // Only the file name is searched, so that a directory called "arena" cannot decide the mode.
  const std::optional<CheckMode> mode = checkModeOf(path.filename().string());
  const std::optional<std::string> text = host::readFile(path);
  if (!mode || !text) throw std::runtime_error("no record of a check: " + path.string());
  // In the order of the modes.
  constexpr const char* types[] = {"pve_check_msg", "pvp_check_msg", "tbc_check_msg", "guild_check_msg",
                                   "excav_check_msg"};
  Message record("bcdown", types[static_cast<int>(*mode)]);
  // The type must be settled before this, since the text is read into the fields of that message.
  record.set(readLiteral(*text));
  return {record, *mode};
}

BattleSetup checkSetup(Message& record, CheckMode mode) {
  BattleSetup setup;
  setup.seed = record["_rseed"].integer();
  switch (mode) {
    case CheckMode::stage:
      setup.stage_id = record["_stageid"].int32();
      setup.heroes = battleHeroes(record["_heroes"]);
      break;
    case CheckMode::guild:
      setup.mode = BattleMode::GuildRaid;
      setup.raid_id = 1;
      setup.stage_id = record["_stageid"].int32();
      // A record without a start wave begins at the first.
      setup.wave = record["_start_wave"].int32(1);
      // Without the field `hp_info` stays unset, which differs from a list that is there but
      // empty.
      if (record.has("_hp_start")) {
        std::vector<std::int64_t> shares = record["_hp_start"].integers();
        setup.hp_info.emplace(shares.begin(), shares.end());
      }
      break;
    case CheckMode::arena:
      setup.mode = BattleMode::Arena;
      setup.hero_is_bot = record["_self_robot"].integer() > 0;
      setup.enemy_is_bot = record["_oppo_robot"].integer() > 0;
      break;
    case CheckMode::tbc:
      setup.mode = BattleMode::Crusade;
      setup.stage_id = record["_stageid"].int32(arenaStage);
      setup.enemy_is_bot = record["_oppo_robot"].integer() > 0;
      break;
    case CheckMode::excav:
      setup.mode = BattleMode::Excavation;
      setup.enemy_is_bot = record["_oppo_type"] == "monster";
      // `fillExcavMsg` has to come before the enemies and their states are read below, for it
      // writes the very fields they are read from. Against another player the record names the
      // stage, or the arena's serves.
      setup.stage_id = setup.enemy_is_bot ? fillExcavMsg(record) : record["_stageid"].int32(arenaStage);
      break;
  }
  // The stage mode has read its team from `_heroes` above.
  if (mode != CheckMode::stage) setup.heroes = battleHeroes(record["_self_heroes"]);
  // Types of record without an enemy team leave the enemies of the setup as they were.
  if (record.knows("_oppo_heroes")) setup.enemies = battleHeroes(record["_oppo_heroes"]);
  if (record.knows("_self_dyna_start")) {
    setup.hero_states = statesOf(record["_self_dyna_start"]);
    setup.enemy_states = statesOf(record["_oppo_dyna_start"]);
  }
  if (record.knows("_oprations")) setup.operations = record["_oprations"].integers();
  return setup;
}

std::vector<Guard> getStageEnemyData(std::string_view package, int stage, const std::vector<Message>& dynas) {
  // Only the first wave of the stage supplies the guards.
  const DataRow* wave = getDataTable("Battle")->row(stage, 1);
  if (!wave) throw std::runtime_error("no wild guards on stage " + std::to_string(stage));
  int level = stageProfile(stage)->monsterLevel;
  std::vector<Guard> team;
  for (int place = 1; place <= 5; ++place) {
    std::string slot = std::to_string(place);
    int monster = wave->integer("Monster " + slot + " ID");
    // The first empty slot ends the team, so a monster behind a gap would not be found. It also
    // keeps the size of the team equal to the number of places passed, on which the lookup of
    // states relies.
    if (monster <= 0) break;
    Guard guard{Message(package, "hero"), Message(package, "hero_dyna")};
    guard.base["_tid"] = monster;
    // Rank follows from the level, and the level from the stage, so all guards of a team share
    // both.
    guard.base["_rank"] = heroLevel2Rank(level);
    guard.base["_level"] = level;
    guard.base["_stars"] = std::max(1, wave->integer("Stars " + slot));
    guard.base["_exp"] = 0;
    guard.base["_gs"] = 0;
    // States go by place: with two given and four monsters, the first two carry on with theirs,
    // while the others start with whole health and the MP of the table. The copy keeps a guard's
    // state apart from the caller's list.
    if (team.size() < dynas.size()) {
      guard.dyna = dynas[team.size()].copy();
    } else {
      guard.dyna["_hp_perc"] = battle::wholeShare;
      guard.dyna["_mp_perc"] = wave->integer("MP " + slot);
    }
    team.push_back(guard);
  }
  return team;
}

}  // namespace qv
