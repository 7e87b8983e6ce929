#include "screens/battle/practicebattle.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/packing.h"
#include "net/request.h"
#include "player/battlerecords.h"
#include "player/player.h"
#include "player/stages.h"

namespace qv::ui {

namespace {

// A shield, an axe, a healer's staff, a bow and a storm.
constexpr int team[] = {1, 8, 12, 2, 4};
constexpr int leastLevel = 3;

battle::HeroRecord heroAt(int tid, int level) {
  battle::HeroRecord hero;
  hero.tid = tid;
  hero.level = level;
  hero.stars = 3;
  hero.rank = std::clamp(level / 10 + 1, 1, 10);
  hero.skill_levels = std::vector<int>(4, level);
  return hero;
}

}  // namespace

battle::BattleSetup practiceSetup(int stage, std::int64_t seed) {
  battle::BattleSetup setup;
  setup.stage_id = stage;
  setup.seed = seed;
  const int level = std::max(leastLevel, lookupDataTable("Stage", "Monster Level", stage).integer());
  for (int tid : team) setup.heroes.push_back(heroAt(tid, level));
  if (stageType(stage) == "pvp") {
    setup.mode = battle::BattleMode::Arena;
    for (int tid : {3, 9, 10, 13, 14}) setup.enemies.push_back(heroAt(tid, level));
  } else if (stageType(stage) == "raid") {
    setup.mode = battle::BattleMode::GuildRaid;
    setup.raid_id = 1;
  }
  return setup;
}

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
  preparePracticePlayer(setup);
  return startBattle(setup, {.practice = true});
}

}  // namespace qv::ui
