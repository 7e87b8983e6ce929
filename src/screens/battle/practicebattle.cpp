/*
 * Builds battle setups and starts them without a server: a stage with fixed teams, a kept check,
 * or two named line-ups. For practice the order counts: practiceSetup chooses the fighters,
 * preparePracticePlayer writes the same heroes into the global player, and then startBattle runs.
 * The other two hand their setup straight to startBattle.
 */
#include "screens/battle/practicebattle.h"

#include "core/datatable.h"
#include "core/packing.h"
#include "host/log.h"
#include "net/request.h"
#include "player/battlecheck.h"
#include "player/dueteam.h"
#include "player/player.h"
#include "player/stages.h"
#include "tables/stages.h"

namespace qv::ui {

namespace {

// A shield, an axe, a healer's staff, a bow and a storm.
const std::vector<int> team = {1, 8, 12, 2, 4};
// Met only on pvp stages; elsewhere practiceSetup names no enemies.
const std::vector<int> opponents = {3, 9, 10, 13, 14};

}  // namespace

battle::BattleSetup practiceSetup(int stage, std::int64_t seed) {
  battle::BattleSetup setup;
  setup.stage_id = stage;
  setup.seed = seed;
  if (stageType(stage) == "pvp") {
    setup.mode = battle::BattleMode::Arena;
    // Both sides get the level of the stage's monsters, so the stage must have a profile.
    const int level = stageProfile(stage)->monsterLevel;
    for (int tid : team) setup.heroes.push_back(battleHero(heroInStep(tid, level)));
    for (int tid : opponents) setup.enemies.push_back(battleHero(heroInStep(tid, level)));
    return setup;
  }
  // Outside pvp the heroes come from dueTeam, and the mode keeps its default unless the stage is a
  // raid.
  for (const Hero& hero : dueTeam(team, stage)) setup.heroes.push_back(battleHero(hero));
  if (stageType(stage) == "raid") {
    setup.mode = battle::BattleMode::GuildRaid;
    setup.raid_id = 1;
  }
  return setup;
}

// Builds a user message as the server would send it and feeds it to player.setup. The heroes are
// taken from the setup, so those in the fight and those owned agree in level, stars and rank.
void preparePracticePlayer(const battle::BattleSetup& setup) {
  Message user = downmsg("user");
  user["_level"] = 20;
  user["_recharge_sum"] = 100000;
  user["_vitality"]["_current"] = 60;
  for (const battle::HeroRecord& hero : setup.heroes) {
    Message record = newHeroRecord(hero.tid);
    record["_level"] = static_cast<int>(hero.level);
    record["_stars"] = hero.stars;
    record["_rank"] = static_cast<int>(hero.rank);
    user["_heroes"].add(record);
  }
  player.setup(user);
  if (stageType(setup.stage_id) == "normal" || stageType(setup.stage_id) == "elite") {
    player.stage_stars[setup.stage_id] = 3;
  }
  // One thing from the first monster of every wave, and two from the last.
  player.loots.clear();
  // Wave 1 gets item 101, wave 2 gets 102, and wave 3 gets 103 and 104.
  int item = 101;
  for (int wave = 1; wave <= 3; ++wave) {
    player.loots.push_back(makebits(3, wave, 3, 1, 10, item++));
    if (wave == 3) player.loots.push_back(makebits(3, wave, 3, 1, 10, item++));
  }
}

std::shared_ptr<BattleScene> startPracticeBattle(int stage, int wave) {
  battle::BattleSetup setup = practiceSetup(stage);
  setup.wave = wave;
  preparePracticePlayer(setup);
  return startBattle(setup, {.practice = true});
}

std::shared_ptr<BattleScene> watchKeptCheck(const std::filesystem::path& record) {
  KeptCheck check = readKeptCheck(record);
  const battle::BattleSetup setup = checkSetup(check.record, check.mode);
  // The check is captured by value, as this runs at the end of the battle, long after the function
  // has returned.
  const auto tellVerdict = [check](const battle::BattleExit&) {
    const BattleVerdict verdict = verdictOn(*clientEngine(), check.record, check.mode);
    host::KorvaxLog(checkLine(check.record, check.mode, verdict));
  };
  return startBattle(setup, {.watched = true, .onEnd = tellVerdict}, true);
}

std::shared_ptr<BattleScene> startCustomBattle() {
  constexpr int level = 80;
  const auto teamOf = [](std::initializer_list<const char*> names) {
    std::vector<battle::HeroRecord> team;
    // Names are turned into unit ids through the table; apart from id and level, a record keeps
    // its defaults.
    for (const char* name : names)
      team.push_back({.tid = lookupDataTable("Unit", "ID", name).integer(), .level = level});
    return team;
  };
  battle::BattleSetup setup;
  setup.mode = battle::BattleMode::Arena;
  setup.heroes = teamOf({"KOTL", "TB", "CM", "Sil", "Panda"});
  setup.enemies = teamOf({"TH", "WR", "Med", "SF", "POM"});
  setup.hero_is_bot = setup.enemy_is_bot = true;
  return startBattle(setup, {.watched = true}, true);
}

}  // namespace qv::ui
