#include "net/checkworker.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "player/battlecheck.h"
#include "practice/checkserver.h"
#include "support/testdevice.h"

using namespace qv;

namespace {

void addHeroes(Field team, std::initializer_list<int> tids, int level) {
  for (int tid : tids) {
    Message hero = team.add();
    hero["_tid"] = tid;
    hero["_level"] = level;
    hero["_stars"] = 2;
    hero["_rank"] = 3;
    for (int slot = 0; slot < 4; ++slot) hero["_skill_levels"].add(level);
  }
}

void addStates(Field list, const std::vector<battle::EndState>& states) {
  for (const battle::EndState& state : states) {
    Message claimed = list.add();
    claimed["_hp_perc"] = state.hp_perc;
    claimed["_mp_perc"] = state.mp_perc;
    if (state.custom_data) claimed["_custom_data"] = *state.custom_data;
  }
}

// The record of a battle as an honest client sends it: fought once, its end written down.
Message honestRecord(CheckMode mode, int seed) {
  const char* types[] = {"pve_check_msg", "pvp_check_msg", "tbc_check_msg", "guild_check_msg",
                         "excav_check_msg"};
  Message record("bcdown", types[static_cast<int>(mode)]);
  record["_userid"] = 42;
  record["_rseed"] = seed;
  addHeroes(record[mode == CheckMode::stage ? "_heroes" : "_self_heroes"], {1, 8, 2}, 20);
  if (mode == CheckMode::stage) record["_stageid"] = 10;
  if (mode == CheckMode::guild) {
    record["_stageid"] = 40001;
    record["_start_wave"] = 1;
  }
  if (mode == CheckMode::excav) {
    record["_oppo_type"] = "monster";
    record["_oppo_userid"] = 3;
  } else if (record.knows("_oppo_heroes")) {
    addHeroes(record["_oppo_heroes"], {3, 5, 10}, 18);
  }
  battle::BattleEngine engine;
  Message again = record.copy();
  engine.enter(checkSetup(again, mode));
  engine.run();
  std::vector<battle::EndState> own, enemy;
  std::vector<bool> hired;
  engine.getBattleResult(own, enemy, hired);
  switch (mode) {
    case CheckMode::stage:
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
    case CheckMode::arena:
      break;
  }
  return record;
}

// A worker and its server, moved on in turn.
class CheckWorkerTest : public testing::Test {
 protected:
  CheckWorkerTest() {
    server.onVerdict = [this](const Message& verdict) {
      verdicts[verdict["_checkid"].integer()] = static_cast<int>(verdict["_result"].integer());
      fast[verdict["_checkid"].integer()] = verdict["_is_plugin"].flag();
    };
    EXPECT_TRUE(server.start());
  }
  CheckWorker::Options options() {
    CheckWorker::Options options;
    options.check_server_port = server.port();
    options.folder = device.folder / "bclog";
    return options;
  }
  void work(CheckWorker& worker, int rounds) {
    for (int i = 0; i < rounds; ++i) {
      worker.step();
      server.poll();
    }
  }

  TestDevice device;
  practice::CheckServer server;
  std::map<std::int64_t, int> verdicts;
  std::map<std::int64_t, bool> fast;
};

constexpr CheckMode modes[] = {CheckMode::stage, CheckMode::arena, CheckMode::tbc, CheckMode::guild,
                               CheckMode::excav};

}  // namespace

TEST_F(CheckWorkerTest, PassesWhatIsTrueAndCatchesWhatIsForged) {
  std::int64_t honest[5], forged[5], firstHealth = 0;
  for (int i = 0; i < 5; ++i) {
    Message record = honestRecord(modes[i], 1000 + i);
    honest[i] = server.add(record.copy(), modes[i]);
    switch (modes[i]) {
      case CheckMode::stage:
        record["_result"] = 0;
        record["_stars"] = record["_stars"].integer() % 3 + 1;
        record["_cli_battle_time"] = 0;
        break;
      case CheckMode::guild:
        record["_dps"] = record["_dps"].integer() + 1;
        break;
      case CheckMode::tbc:
      case CheckMode::excav:
        if (modes[i] == CheckMode::tbc)
          firstHealth = record["_self_dyna_end"].records()[0]["_hp_perc"].integer();
        record["_self_dyna_end"].records()[0]["_hp_perc"] = 9999;
        break;
      case CheckMode::arena:
        break;
    }
    forged[i] = server.add(record, modes[i]);
  }
  CheckWorker worker(options());
  work(worker, 60);
  for (int i = 0; i < 5; ++i) {
    if (modes[i] == CheckMode::arena) {
      EXPECT_GE(verdicts[honest[i]], checkArenaWon);
      continue;
    }
    EXPECT_EQ(verdicts[honest[i]], checkPass) << checkModeName(modes[i]);
    EXPECT_EQ(verdicts[forged[i]], checkFail) << checkModeName(modes[i]);
  }
  EXPECT_FALSE(fast[honest[0]]);
  EXPECT_TRUE(fast[forged[0]]);
  auto folder = device.folder / "bclog";
  EXPECT_TRUE(std::filesystem::exists(folder / ("tbc_" + std::to_string(forged[2]) + ".bclog")));
  // What was kept can be fought again.
  KeptCheck kept = readKeptCheck(folder / ("tbc" + std::to_string(forged[2]) + "msg.txt"));
  battle::BattleEngine engine;
  EXPECT_EQ(kept.mode, CheckMode::tbc);
  EXPECT_EQ(checkBattle(engine, kept.record, kept.mode).result, checkFail);
  kept.record["_self_dyna_end"].records()[0]["_hp_perc"] = firstHealth;
  EXPECT_EQ(checkBattle(engine, kept.record, kept.mode).result, checkPass);
}

TEST_F(CheckWorkerTest, SurvivesDamagedRecords) {
  std::mt19937 dice(7);
  Message sound = honestRecord(CheckMode::stage, 5);
  for (int i = 0; i < 200; ++i) {
    Message record = sound.copy();
    auto any = [&](int most) { return static_cast<int>(dice() % static_cast<unsigned>(most)); };
    switch (any(5)) {
      case 0:
        record["_stageid"] = any(60000) - 30000;
        break;
      case 1:
        record["_heroes"].records()[0]["_tid"] = any(200);
        break;
      case 2:
        for (int word = 0; word < 50; ++word) record["_oprations"].add(static_cast<std::int64_t>(dice()));
        break;
      case 3:
        record["_heroes"].records()[1]["_level"] = any(100000) - 50000;
        break;
      case 4:
        addHeroes(record["_heroes"], {4, 6, 7, 9}, 10);
        break;
    }
    server.add(record, CheckMode::stage);
  }
  std::int64_t last = server.add(sound, CheckMode::stage);
  CheckWorker worker(options());
  work(worker, 500);
  EXPECT_EQ(verdicts[last], checkPass);
}

TEST_F(CheckWorkerTest, GoesOnAfterALostConnection) {
  std::int64_t first = server.add(honestRecord(CheckMode::stage, 1), CheckMode::stage);
  {
    CheckWorker dying(options());
    for (int i = 0; i < 3; ++i) {
      dying.step();
      if (i < 2) server.poll();
    }
  }
  CheckWorker worker(options());
  work(worker, 20);
  EXPECT_EQ(verdicts[first], checkPass);
}

TEST(CheckFrames, AreTakenWholeHoweverTheyArrive) {
  std::string frame = packCheckFrame(std::string(300, 'x'));
  std::string incoming;
  for (char byte : frame) {
    EXPECT_FALSE(takeCheckFrame(incoming));
    incoming += byte;
  }
  EXPECT_EQ(takeCheckFrame(incoming)->size(), 300u);
  EXPECT_THROW(packCheckFrame(std::string(70000, 'x')), std::length_error);
}
