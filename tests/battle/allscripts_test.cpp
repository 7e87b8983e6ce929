// Every unit with a script fights with the packaged tables: on both sides, by hand and by itself, over
// several seeds. No fault is reported, and each battle can be fought again to the same end.
#include "battle/fixture.h"
#include "battle/heroes/script.h"

namespace qv::battle {

namespace {

class AllScriptsTest : public BattleTest {
 protected:
  static const std::shared_ptr<const BattleTables>& packagedTables() {
    static const std::shared_ptr<const BattleTables> tables = [] {
      clearDataTable();  // another test's
      return BattleTables::read();
    }();
    return tables;
  }

  static HeroRecord fighter(int tid, int seed) {
    HeroRecord record = hero(tid, 30 + 10 * (seed % 5), 1 + seed % 5, 4 + seed % 8);
    record.skill_levels = std::vector<int>(13, 20);
    return record;
  }

  // The unit and four companions on one side, it alone among others on the other side.
  static BattleSetup setupFor(int tid, int seed) {
    BattleSetup setup;
    setup.mode = seed % 2 == 0 ? BattleMode::Arena : BattleMode::Crusade;
    setup.stage_id = -1;
    setup.seed = seed;
    for (int i = 0; i < 4; ++i) {
      setup.heroes.push_back(fighter(1 + (tid + 11 * i + seed) % 54, seed));
      setup.enemies.push_back(fighter(1 + (tid + 7 * i + 3 * seed) % 54, seed));
    }
    setup.heroes.push_back(fighter(tid, seed));
    setup.enemies.push_back(fighter(tid, seed));
    setup.enemy_is_bot = seed % 3 == 0;
    return setup;
  }

  BattleExit fight(const BattleSetup& setup) {
    simulation.enter(setup);
    while (simulation.running) {
      for (Unit* unit : simulation.alive(emCampPlayer)) {
        if (setup.operations || unit->ai.will_cast_manual_skill || !unit->can_cast_manual) continue;
        simulation.manuallyCastSkill(*unit);
        break;
      }
      simulation.tick();
    }
    return simulation.exitReport(resultVictory);
  }

  BattleEngine simulation{packagedTables()};
};

}  // namespace

TEST_F(AllScriptsTest, FightWithoutFaultAndReplay) {
  constexpr int seeds = 6;
  int fighters = 0;
  for (int tid = 1; tid < 150; ++tid) {
    const UnitInfo* info = packagedTables()->unit(tid);
    if (!info || !heroes::findScript(info->script)) continue;
    ++fighters;
    for (int seed = 1; seed <= seeds; ++seed) {
      SCOPED_TRACE(info->name + ", seed " + std::to_string(seed));
      BattleSetup setup = setupFor(tid, seed);
      BattleExit first = fight(setup);
      setup.operations = first.operations;
      BattleExit again = fight(setup);
      EXPECT_EQ(again.self_heroes, first.self_heroes);
      EXPECT_EQ(again.oppo_heroes, first.oppo_heroes);
      EXPECT_TRUE(faults.empty()) << faults.front();
      faults.clear();
    }
  }
  EXPECT_GE(fighters, 3);
}

}  // namespace qv::battle
