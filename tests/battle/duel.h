#pragma once

#include <optional>

#include "battle/fixture.h"
#include "tables/units.h"

namespace qv::battle {

// One unit faces a sturdy foe, both with the packaged tables. Nobody acts before the test says so; figures
// that may be tuned are set by the tests.
class DuelTest : public BattleTest {
 protected:
  static const std::shared_ptr<const BattleTables>& packagedTables() {
    static const std::shared_ptr<const BattleTables> tables = [] {
      clearDataTable();  // another test's
      return BattleTables::read();
    }();
    return tables;
  }

  // The unit and so many foes of a kind, so far apart. `foe` is the first of them.
  void face(int tid, double apart = 100, std::optional<int> custom_data = {}, int foes = 1, int foeTid = 28) {
    BattleSetup setup;
    setup.mode = BattleMode::Excavation;
    setup.stage_id = -3;
    auto fighter = [](int tid) {
      HeroRecord record = BattleTest::hero(tid, 60, 3, 10);
      record.skill_levels = std::vector<int>(13, 20);
      return record;
    };
    setup.heroes = {fighter(tid)};
    setup.enemies = std::vector<HeroRecord>(foes, fighter(foeTid));
    setup.hero_states = {{.custom_data = custom_data}};
    setup.hero_is_bot = !isHeroId(tid);
    simulation.enter(setup);
    unit = simulation.unit_list[0];
    foe = simulation.unit_list[1];
    for (Unit* each : simulation.alive(emCampEnemy)) {
      each->config.hp_mod = 1000;
      each->rebuild();
      each->hp = each->attribs[Attribute::HP];
      each->position = {300 + apart, 0};
    }
    unit->ai.target = foe;
    unit->position = {300, 0};
  }

  void wait(Unit& who, double seconds) {
    for (double passed = 0; passed < seconds; passed += tick_interval) who.update(tick_interval);
  }
  int count(int tid, int camp = emCampPlayer) const {
    int found = 0;
    for (const Unit* other : simulation.alive(camp)) found += other->tid == tid;
    return found;
  }

  BattleEngine simulation{packagedTables()};
  Unit* unit = nullptr;
  Unit* foe = nullptr;
};

}  // namespace qv::battle
