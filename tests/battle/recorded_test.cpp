// Battles of every mode against the ends that they once had, to the last digit. The tables of these tests
// never change by tuning, so a difference means that the simulation itself has changed. When that is meant,
// record anew and look at what the change of the file says:
//
//   RECORD_BATTLES=1 build/test_battle
#include <sstream>

#include "battle/fixture.h"

namespace qv::battle {

namespace {

constexpr int itemOfRecovery = 103, stageOfShields = 40003;

class RecordedTest : public BattleTest {
 protected:
  // Fights a battle as a player with automatic combat does, and describes its end in one line.
  std::string fight(const BattleSetup& setup) {
    engine.enter(setup);
    while (engine.running) {
      for (Unit* unit : engine.alive(emCampPlayer)) {
        bool taps = unit->can_cast_manual && !unit->ai.will_cast_manual_skill && engine.freeze_level == 0;
        if (taps && !setup.operations) {
          engine.manuallyCastSkill(*unit);
          break;
        }
      }
      engine.tick();
    }
    return endOf(engine);
  }

  // Teams that change with the number of the battle.
  static std::vector<HeroRecord> team(int number) {
    constexpr std::array ids = {1, 2, 3, 4, 10, 19, 54};
    std::vector<HeroRecord> heroes;
    for (int place = 0; place < 5; ++place) {
      HeroRecord record =
          hero(ids[(number + place * (1 + number % 3)) % ids.size()], 10 + number % 11, 1 + number % 3, 2);
      if (number % 2 == 0) record.items = {{101, 10.0 * number}, {102, 0}};
      heroes.push_back(record);
    }
    return heroes;
  }

  static BattleSetup setupOf(BattleMode mode, int number) {
    BattleSetup setup;
    setup.mode = mode;
    setup.seed = 1000 + number;
    setup.stage_id = mode == BattleMode::Stage ? 4 : mode == BattleMode::GuildRaid ? 40001 : -3;
    setup.heroes = team(number);
    if (mode == BattleMode::GuildRaid) {
      setup.raid_id = 1;
      setup.hp_info = std::vector<double>{2500.0 * (number % 4), 10000, 0, 300, 0};
    } else if (mode != BattleMode::Stage) {
      setup.enemies = team(number + 3);
      setup.enemy_is_bot = number % 2 == 1;
    }
    if (mode == BattleMode::Crusade || mode == BattleMode::Excavation) {
      setup.hero_states = {{.hp_perc = 4000.0, .mp_perc = 9000.0}, {.hp_perc = 0.0}, {.custom_data = 1}};
      setup.enemy_states = {{}, {.hp_perc = 100.0}};
    }
    // Half of the replays were fought by hand, with ultimates of the first two units.
    if (mode == BattleMode::Replay && number % 2 == 0) {
      setup.operations = std::vector<std::int64_t>{120 * 64 + 1 * 8, 150 * 64 + 2 * 8, 200 * 64 + 1 * 8};
    }
    return setup;
  }

  std::string fightAll() {
    std::string record;
    auto add = [&](const std::string& name, const BattleSetup& setup) {
      record += name + ": " + fight(setup) + "\n";
    };
    for (auto [name, mode] :
         {std::pair("campaign", BattleMode::Stage), std::pair("raid", BattleMode::GuildRaid),
          std::pair("arena", BattleMode::Arena), std::pair("crusade", BattleMode::Crusade),
          std::pair("excavation", BattleMode::Excavation), std::pair("replay", BattleMode::Replay)}) {
      for (int number = 0; number < 8; ++number) {
        add(name + (" " + std::to_string(number)), setupOf(mode, 8 * static_cast<int>(mode) + number));
      }
    }
    // Whoever holds a mine recovers after the fight.
    for (int number = 0; number < 4; ++number) {
      BattleSetup setup = setupOf(BattleMode::Excavation, number);
      for (auto* side : {&setup.heroes, &setup.enemies}) {
        for (HeroRecord& record : *side) record.items = {{itemOfRecovery, 0}};
      }
      add("recovery " + std::to_string(number), setup);
    }
    // Monsters of a raid shield each other.
    for (int number = 0; number < 4; ++number) {
      BattleSetup setup = setupOf(BattleMode::GuildRaid, number);
      setup.stage_id = stageOfShields;
      add("shields " + std::to_string(number), setup);
    }
    return record;
  }
};

TEST_F(RecordedTest, BattlesEndAsTheyAlwaysDid) {
  expectRecorded("tests/battle/recorded.txt", fightAll());
}

}  // namespace
}  // namespace qv::battle
