#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "battle/engine.h"
#include "host/protect.h"

// A small world for battle tests: a few heroes, monsters and stages with round numbers. Its tables lie in
// tests/battle/tables. Every battle here is fought without a fault reported, unless a test expects one.
namespace qv::battle {

const std::shared_ptr<const BattleTables>& smallTables();

// How a battle that is over has ended, in one line.
std::string endOf(const BattleEngine& engine);

// Holds the ends of battles, a line each, to those that a file has kept, and names the battles that differ.
// `RECORD_BATTLES=1 build/test_battle` writes all such files anew.
void expectRecorded(const std::string& file, const std::string& ends);
bool recordsBattles();

class BattleTest : public testing::Test {
 protected:
  BattleTest() {
    host::setFailureHandler([this](const std::string& fault) { faults.push_back(fault); });
  }
  ~BattleTest() override {
    host::setFailureHandler({});
    EXPECT_EQ(faults, expectedFaults);
  }

  static HeroRecord hero(int tid, double level = 10, int stars = 1, double rank = 1) {
    HeroRecord record;
    record.tid = tid;
    record.level = level;
    record.stars = stars;
    record.rank = rank;
    record.skill_levels = std::vector<int>{1, 1, 1, 1, 1};
    return record;
  }

  // An arena fight of the two teams on the field of 800, not yet begun.
  void enterArena(std::vector<HeroRecord> own, std::vector<HeroRecord> enemy, std::int64_t seed = 7) {
    BattleSetup setup;
    setup.mode = BattleMode::Arena;
    setup.seed = seed;
    setup.heroes = std::move(own);
    setup.enemies = std::move(enemy);
    engine.enter(setup);
  }

  // Ticks until the condition holds; fails after 90 s of battle.
  template <typename Condition>
  void tickUntil(Condition condition) {
    for (int i = 0; i < 720; ++i) {
      if (condition()) return;
      engine.tick();
    }
    ADD_FAILURE() << "this never happened";
  }

  BattleEngine engine{smallTables()};
  std::vector<std::string> faults, expectedFaults;
};

}  // namespace qv::battle
