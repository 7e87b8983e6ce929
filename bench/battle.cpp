// Battles a second, over a fixed mix of what players fight: campaign, elite, arena and guild raids, with
// teams that fit the stage; and the longest battle there is, ten heroes of whom nobody falls for 90 s.
#include <atomic>
#include <stdexcept>
#include <thread>
#include <vector>

#include "battle/engine.h"
#include "bench.h"

namespace bench {

namespace {

using qv::battle::BattleEngine;
using qv::battle::BattleMode;
using qv::battle::BattleSetup;
using qv::battle::HeroRecord;

constexpr int battles = 200;

std::vector<HeroRecord> team(int number, double level) {
  std::vector<HeroRecord> heroes;
  for (int place = 0; place < 5; ++place) {
    HeroRecord hero;
    hero.tid = 1 + (number * 7 + place * 11) % 54;
    hero.level = level;
    hero.stars = 1 + number % 3;
    hero.rank = 1 + static_cast<int>(level / 10);
    hero.skill_levels = std::vector<int>(5, static_cast<int>(level));
    heroes.push_back(hero);
  }
  return heroes;
}

BattleSetup setupOf(int number) {
  BattleSetup setup;
  setup.seed = number + 1;
  setup.hero_is_bot = true;
  double level = 10 + number * 70.0 / battles;
  setup.heroes = team(number, level);
  switch (number % 4) {
    case 0:
      setup.stage_id = 1 + number * 260 / battles;
      break;
    case 1:
      setup.stage_id = 10001 + number * 90 / battles;
      break;
    case 2:
      setup.mode = BattleMode::GuildRaid;
      setup.stage_id = 40001 + number * 50 / battles;
      setup.raid_id = 1;
      break;
    default:
      setup.mode = BattleMode::Arena;
      setup.enemies = team(number + 1, level);
      setup.enemy_is_bot = true;
  }
  return setup;
}

// Fights the mix so often, each battle on the next free thread.
double battlesASecond(int rounds, unsigned threads) {
  std::vector<BattleSetup> mix;
  for (int number = 0; number < battles; ++number) mix.push_back(setupOf(number));
  qv::battleTables();
  std::atomic<int> next = 0;
  auto work = [&] {
    BattleEngine engine;
    for (int number = next++; number < rounds * battles; number = next++) {
      engine.enter(mix[number % battles]);
      engine.run();
    }
  };
  double seconds = secondsOf([&] {
    std::vector<std::thread> others;
    for (unsigned i = 1; i < threads; ++i) others.emplace_back(work);
    work();
    for (std::thread& thread : others) thread.join();
  });
  return rounds * battles / seconds;
}

// Milliseconds of a whole battle of ten heroes who cannot be worn down.
double fullBattle(int rounds) {
  BattleEngine engine;
  double seconds = 0;
  for (int number = 0; number < rounds; ++number) {
    BattleSetup setup;
    setup.mode = BattleMode::Arena;
    setup.seed = number + 1;
    setup.heroes = team(number, 80);
    setup.enemies = team(number + 1, 80);
    seconds += secondsOf([&] {
      engine.enter(setup);
      for (qv::battle::Unit* unit : engine.unit_list) {
        unit->config.hp_mod = 1e6;
        unit->rebuild();
        unit->hp = unit->attribs[qv::Attribute::HP];
      }
      engine.run();
    });
    if (engine.time_limit > 0 || engine.unit_list.size() != 10) throw std::runtime_error("somebody fell");
  }
  return 1000 * seconds / rounds;
}

}  // namespace

void battle() {
  battlesASecond(1, 1);  // warms up
  report("battle.one_core", battlesASecond(5, 1), "battles/s");
  unsigned cores = std::max(1u, std::thread::hardware_concurrency());
  report("battle.all_cores", battlesASecond(5 * static_cast<int>(cores), cores), "battles/s");
  report("battle.full_90s", fullBattle(200), "ms");
}

}  // namespace bench
