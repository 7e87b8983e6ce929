// Fights the campaign without a screen and prints how often a fitting team wins, and how long it takes.
//
//   build/campaign [--seeds N] [--stages] [--only FIRST LAST] [--modes] [--heroes]
//
// --seeds fights each stage so often (10), --stages prints a line for each stage as well, --only takes the
// stages of that range of ids. --modes measures the arena, the wild guards, the guild raids and the crusade
// instead,
// --heroes how often each hero is on the winning side when teams are drawn by lot.

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <map>
#include <numeric>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "battle/engine.h"
#include "core/datatable.h"
#include "player/hero.h"
#include "player/readhero.h"
#include "practice/crusade.h"
#include "practice/ladder.h"

namespace {

using qv::battle::BattleEngine;
using qv::battle::BattleMode;
using qv::battle::BattleSetup;
using qv::battle::CarriedState;
using qv::battle::HeroRecord;

const int heroLevelCap = 80;

// The heroes of the first chapter: one is there from the start, the tavern gives two, others come one by one.
const int firstTeamStages = 18;
const std::vector<std::vector<int>> firstTeams = {{1, 2, 3, 12, 4}, {1, 2, 3, 12, 28}, {1, 2, 3, 12, 15}};

// So far a newcomer comes with the heroes that he has, who wear nothing yet and are a little behind. To the
// first stage he may come alone, without having seen the tavern.
const int newcomerStages = 8;
const std::vector<int> firstHero = {1}, firstHeroes = {1, 2, 3};

// Teams that keep up with the campaign.
const std::vector<std::vector<int>> teams = {{1, 2, 30, 17, 12}, {14, 4, 28, 5, 22},  {15, 3, 8, 16, 10},
                                             {23, 11, 19, 7, 6}, {29, 9, 42, 26, 45}, {30, 10, 34, 31, 35}};

// Teams for trials that resist blades, that resist spells, and that admit women only.
const std::map<int, std::vector<std::vector<int>>> trialTeams = {
    {20003, {{1, 4, 30, 12, 3}, {15, 7, 18, 6, 22}}},
    {20004, {{14, 2, 28, 17, 10}, {23, 31, 19, 5, 11}}},
    {20005, {{13, 2, 16, 12, 3}, {13, 11, 7, 31, 45}}}};

const std::vector<int>& teamFor(const qv::DataRow& stage, int seed) {
  if (stage.integer("Stage ID") <= firstTeamStages) return firstTeams[seed % firstTeams.size()];
  auto special = trialTeams.find(stage.integer("Stage Group"));
  const auto& choice = special == trialTeams.end() ? teams : special->second;
  return choice[seed % choice.size()];
}

size_t teamSize(int stage) {
  return stage > 11 ? 5 : stage > 4 ? 4 : 3;
}

int starsAt(int level) {
  return level < 20 ? 1 : level < 50 ? 2 : 3;
}

// A hero at the rank that its level allows, with half of that rank's items and its skills a little behind.
HeroRecord referenceHero(int id, int level) {
  HeroRecord hero;
  hero.tid = id;
  hero.level = level;
  hero.stars = starsAt(level);
  auto plans = qv::getDataTable("hero_equip");
  int rank = 1;
  while (rank < 12 && plans->row(id, rank + 1) && plans->row(id, rank + 1)->integer("LvReq") <= level) ++rank;
  hero.rank = rank;
  if (const qv::DataRow* plan = plans->row(id, rank)) {
    for (const char* slot : {"Equip2 ID", "Equip4 ID", "Equip6 ID"}) {
      const qv::DataRow* item = qv::getDataTable("equip")->row(plan->integer(slot));
      if (item && item->integer("Level Requirement") <= level) hero.items.push_back({plan->integer(slot), 0});
    }
  }
  hero.skill_levels.emplace();
  for (int slot = 1; slot <= 4; ++slot) {
    int first = qv::getDataTable("SkillGroup")->row(id, slot)->integer("Init Level");
    hero.skill_levels->push_back(std::max(first, level - 3));
  }
  return hero;
}

// A hero of the first hour.
HeroRecord freshHero(int id, int level) {
  HeroRecord hero = referenceHero(id, level);
  hero.items.clear();
  hero.stars = qv::lookupDataTable("Unit", "Initial Stars", id).integer(1);
  for (int slot = 1; slot <= 4; ++slot) {
    hero.skill_levels->at(slot - 1) = qv::getDataTable("SkillGroup")->row(id, slot)->integer("Init Level");
  }
  return hero;
}

// What came of the fights of a stage, or of a group of stages.
struct Tally {
  int fights = 0, won = 0, timeOuts = 0, stars = 0, waves = 0;
  double seconds = 0;

  void add(const Tally& other) {
    fights += other.fights;
    won += other.won;
    timeOuts += other.timeOuts;
    stars += other.stars;
    waves += other.waves;
    seconds += other.seconds;
  }
  void print(const std::string& name) const {
    std::printf("%-24s %5d fights  won %5.1f%%  out of time %5.1f%%  stars %.2f  a wave %4.1f s\n",
                name.c_str(), fights, 100.0 * won / fights, 100.0 * timeOuts / fights,
                won ? 1.0 * stars / won : 0.0, seconds / std::max(waves, 1));
  }
};

// Casts the ultimates as the automatic combat of the battle screen does. In the arena they are not the
// player's to cast.
void castUltimates(BattleEngine& engine) {
  if (engine.arena_mode) return;
  for (qv::battle::Unit* unit : engine.alive(qv::battle::emCampPlayer)) {
    if (unit->isHero() && unit->can_cast_manual && unit->manual_skill && unit->manual_skill->willCast()) {
      engine.manuallyCastSkill(*unit);
      return;
    }
  }
}

Tally fight(BattleEngine& engine, const BattleSetup& setup) {
  engine.enter(setup);
  while (engine.running) {
    if (engine.freeze_level == 0) castUltimates(engine);
    engine.tick();
  }
  Tally result;
  result.fights = 1;
  result.won = engine.result_stars > 0;
  result.stars = engine.result_stars;
  result.timeOuts = engine.time_limit <= 0;
  result.waves = engine.wave_id;
  result.seconds = engine.ticks * qv::battle::tick_interval;
  return result;
}

std::vector<HeroRecord> referenceTeam(const std::vector<int>& ids, int level, size_t size = 5) {
  std::vector<HeroRecord> team;
  for (size_t i = 0; i < size; ++i) team.push_back(referenceHero(ids[i], std::min(heroLevelCap, level)));
  return team;
}

Tally fightStage(BattleEngine& engine, const qv::DataRow& stage, int seed) {
  BattleSetup setup;
  setup.stage_id = stage.integer("Stage ID");
  setup.seed = seed;
  const int level = stage.integer("Monster Level");
  if (setup.stage_id <= newcomerStages) {
    for (int id : setup.stage_id == 1 ? firstHero : firstHeroes) {
      setup.heroes.push_back(freshHero(id, std::max(1, level - 1)));
    }
  } else {
    setup.heroes = referenceTeam(teamFor(stage, seed), level, teamSize(setup.stage_id));
  }
  return fight(engine, setup);
}

// --- other modes ---

void measureArena(BattleEngine& engine, int seeds) {
  for (int level : {20, 40, 60, 80}) {
    Tally tally;
    for (const std::vector<int>& own : teams) {
      for (const std::vector<int>& other : teams) {
        if (own == other) continue;
        for (int seed = 1; seed <= seeds; ++seed) {
          BattleSetup setup;
          setup.mode = BattleMode::Arena;
          setup.seed = seed;
          setup.heroes = referenceTeam(own, level);
          setup.enemies = referenceTeam(other, level);
          tally.add(fight(engine, setup));
        }
      }
    }
    tally.print("arena, level " + std::to_string(level));
  }
}

// How often teams of a diligent player beat those whom the arena offers him, a newcomer there.
void measureLadder(BattleEngine& engine, int seeds) {
  for (int level : {11, 20, 30, 40, 50, 60, 70, 80}) {
    std::mt19937 dice(static_cast<unsigned>(level));
    const auto roll = [&](int first, int last) {
      return std::uniform_int_distribution<int>(first, last)(dice);
    };
    std::array<Tally, 3> tallies;
    for (const std::vector<int>& ids : teams) {
      BattleSetup setup;
      setup.mode = BattleMode::Arena;
      int power = 0;
      for (int id : ids) {
        const qv::Message hero = practice::trainedHero(id, level);
        power += static_cast<int>(hero["_gs"].integer());
        setup.heroes.push_back(qv::battleHero(hero));
      }
      for (int seed = 1; seed <= seeds; ++seed) {
        setup.seed = seed;
        const auto ranks = practice::opponentRanks(practice::lowestRank(), power, roll);
        for (size_t place = 0; place < ranks.size(); ++place) {
          setup.enemies.clear();
          for (const qv::Message& hero : practice::ladderRobot(static_cast<int>(ranks[place])).heroes)
            setup.enemies.push_back(qv::battleHero(hero));
          tallies[place].add(fight(engine, setup));
        }
      }
    }
    std::printf("ladder, level %d:", level);
    for (const Tally& tally : tallies) std::printf(" %.0f%%", 100.0 * tally.won / tally.fights);
    std::printf(" won against the first, second and third opponent\n");
  }
}

void measureGuards(BattleEngine& engine, int seeds) {
  for (int stage = 30001; stage <= 30054; ++stage) {
    int level = qv::lookupDataTable("Stage", "Monster Level", stage).integer(1);
    const qv::DataRow* wave = qv::getDataTable("Battle")->row(stage, 1);
    BattleSetup setup;
    setup.mode = BattleMode::Excavation;
    setup.stage_id = stage;
    setup.enemy_is_bot = true;
    for (int slot = 1; slot <= 5; ++slot) {
      std::string place = std::to_string(slot);
      HeroRecord guard;
      guard.tid = wave->integer("Monster " + place + " ID");
      if (!guard.tid) break;
      guard.level = level;
      guard.stars = wave->integer("Stars " + place);
      setup.enemies.push_back(guard);
      setup.enemy_states.push_back({.hp_perc = 10000, .mp_perc = wave->integer("MP " + place)});
    }
    Tally tally;
    for (int seed = 1; seed <= seeds; ++seed) {
      setup.seed = seed;
      // Whoever meets a kind of treasure for the first time is ten levels behind its guards.
      setup.heroes = referenceTeam(teams[seed % teams.size()], level - 10);
      tally.add(fight(engine, setup));
    }
    tally.print("guards " + std::to_string(stage) + ", level " + std::to_string(level));
  }
}

// How many attacks the stages of each raid take, one team after the other.
void measureRaids(BattleEngine& engine) {
  for (const qv::DataRow* raid : qv::getDataTable("Raid")->rows()) {
    int first = raid->integer("Begin Stage ID"), count = raid->integer("Stages Count");
    std::printf("raid %d, attacks on each stage:", raid->integer("Raid ID"));
    for (int stage = first; stage < first + count; ++stage) {
      int level = qv::lookupDataTable("Stage", "Monster Level", stage).integer(1);
      BattleSetup setup;
      setup.mode = BattleMode::GuildRaid;
      setup.raid_id = raid->integer("Raid ID");
      setup.stage_id = stage;
      int attacks = 0;
      for (bool won = false; !won && attacks < 200; ++attacks) {
        setup.seed = attacks + 1;
        setup.heroes = referenceTeam(teams[attacks % teams.size()], level);
        won = fight(engine, setup).won;
        qv::battle::BattleExit exit = engine.exitReport(qv::battle::resultTimeOut);
        setup.wave = exit.wave;
        setup.hp_info.emplace(exit.hp_info.begin(), exit.hp_info.end());
      }
      std::printf(" %d", attacks);
    }
    std::printf("\n");
  }
}

// --- the crusade ---

struct Crusader {
  HeroRecord hero;
  CarriedState state;
  double health() const { return state.hp_perc.value_or(10000); }
};

// Fifteen heroes drawn by lot, of whom five keep up with the player. A good one has given each a star more.
std::vector<Crusader> crusadersOf(int level, bool good, int seed) {
  std::vector<int> lot(54);
  std::iota(lot.begin(), lot.end(), 1);
  std::shuffle(lot.begin(), lot.end(), std::mt19937(seed));
  std::vector<Crusader> heroes;
  for (int place = 0; place < 15; ++place) {
    const int behind = place < 5 ? 0 : place < 10 ? 4 : 10;
    heroes.push_back({referenceHero(lot[place], std::max(20, level - behind))});
    heroes.back().hero.stars += good;
  }
  return heroes;
}

// Sends those who are strong and well, and answers the number of fights won before nobody is left.
int fightCrusade(BattleEngine& engine, std::vector<Crusader>& heroes, int level, int seed) {
  std::map<int, CarriedState> enemies;
  const auto keep = [](const qv::battle::EndState& end) {
    return CarriedState{double(end.hp_perc), double(end.mp_perc), end.custom_data};
  };
  for (int number = 1; number <= practice::crusadeFights;) {
    std::sort(heroes.begin(), heroes.end(), [](const Crusader& first, const Crusader& second) {
      const auto worth = [](const Crusader& one) { return one.hero.level * (4000 + one.health()); };
      if ((first.health() > 0) != (second.health() > 0)) return first.health() > 0;
      return worth(first) > worth(second);
    });
    if (heroes.front().health() <= 0) return number - 1;
    std::sort(heroes.begin(), heroes.begin() + 5, [](const Crusader& first, const Crusader& second) {
      return qv::readhero::getHeroMaxRange(first.hero.tid) < qv::readhero::getHeroMaxRange(second.hero.tid);
    });
    BattleSetup setup;
    setup.mode = BattleMode::Crusade;
    setup.stage_id = -2 - number;
    setup.seed = seed;
    for (int place = 0; place < 5; ++place) {
      if (heroes[place].health() <= 0) continue;
      setup.heroes.push_back(heroes[place].hero);
      setup.hero_states.push_back(heroes[place].state);
    }
    for (const qv::Message& enemy : practice::crusadeEnemy(seed * 100, level, number).heroes) {
      const HeroRecord hero = qv::battleHero(enemy);
      if (enemies[hero.tid].hp_perc == 0) continue;
      setup.enemies.push_back(hero);
      setup.enemy_states.push_back(enemies[hero.tid]);
    }
    const bool won = fight(engine, setup).won;
    const qv::battle::BattleExit exit = engine.exitReport(engine.result());
    for (const auto& end : exit.self_heroes) {
      for (Crusader& one : heroes) {
        if (one.hero.tid == end.heroid) one.state = keep(end);
      }
    }
    for (const auto& end : exit.oppo_heroes) enemies[end.heroid] = keep(end);
    if (!won && exit.result != qv::battle::resultTimeOut) continue;
    enemies.clear();
    ++number;
  }
  return practice::crusadeFights;
}

void measureCrusade(BattleEngine& engine, int seeds) {
  for (int level : {30, 45, 60, 80}) {
    for (bool good : {false, true}) {
      int won = 0, through = 0, alive = 0;
      for (int seed = 1; seed <= seeds; ++seed) {
        std::vector<Crusader> heroes = crusadersOf(level, good, seed);
        const int fights = fightCrusade(engine, heroes, level, seed);
        won += fights;
        if (fights < practice::crusadeFights) continue;
        ++through;
        alive += static_cast<int>(std::count_if(heroes.begin(), heroes.end(),
                                                [](const Crusader& one) { return one.health() > 0; }));
      }
      std::printf("crusade, level %d, %s player: %.1f fights won, %d%% come through with %.1f of 15 heroes\n",
                  level, good ? "good" : "ordinary", 1.0 * won / seeds, 100 * through / seeds,
                  1.0 * alive / std::max(through, 1));
    }
  }
}

std::string groupOf(const qv::DataRow& stage) {
  int id = stage.integer("Stage ID");
  const char* kind = id > 20000                ? "trial"
                     : id > 10000              ? "elite"
                     : stage.flag("Key Stage") ? "key"
                                               : "ordinary";
  char name[40];
  std::snprintf(name, sizeof name, "%s, chapter %d", kind, stage.integer("Chapter ID"));
  return name;
}

// Wins of each hero in arena fights between random teams. The levels vary, as heroes reach their ranks at
// different ones.
void measureHeroes(BattleEngine& engine, int seeds) {
  const int heroes = 54, fights = seeds * 1000;
  std::vector<int> lot(heroes), won(heroes + 1), fought(heroes + 1);
  std::iota(lot.begin(), lot.end(), 1);
  std::mt19937 dice(1);
  for (int seed = 1; seed <= fights; ++seed) {
    std::shuffle(lot.begin(), lot.end(), dice);
    int level = 20 + seed % 61;
    BattleSetup setup;
    setup.mode = BattleMode::Arena;
    setup.seed = seed;
    setup.heroes = referenceTeam({lot.begin(), lot.begin() + 5}, level);
    setup.enemies = referenceTeam({lot.begin() + 5, lot.begin() + 10}, level);
    bool first = fight(engine, setup).won;
    for (int i = 0; i < 10; ++i) {
      ++fought[lot[i]];
      won[lot[i]] += first == (i < 5);
    }
  }
  std::sort(lot.begin(), lot.end(), [&](int a, int b) { return won[a] * fought[b] > won[b] * fought[a]; });
  for (int id : lot) {
    std::printf("hero %2d %-8s won %5.1f%%\n", id, qv::lookupDataTable("Unit", "Name", id).text().c_str(),
                100.0 * won[id] / std::max(1, fought[id]));
  }
}

}  // namespace

int main(int count, char** arguments) {
  int seeds = 10, first = 1, last = 19999;
  bool eachStage = false, modes = false, heroes = false;
  for (int i = 1; i < count; ++i) {
    auto number = [&] { return ++i < count ? std::atoi(arguments[i]) : 0; };
    if (!std::strcmp(arguments[i], "--seeds"))
      seeds = std::max(1, number());
    else if (!std::strcmp(arguments[i], "--stages"))
      eachStage = true;
    else if (!std::strcmp(arguments[i], "--modes"))
      modes = true;
    else if (!std::strcmp(arguments[i], "--heroes"))
      heroes = true;
    else if (!std::strcmp(arguments[i], "--only"))
      first = number(), last = number();
    else
      return std::fprintf(stderr, "unknown option %s\n", arguments[i]), 2;
  }

  std::vector<const qv::DataRow*> stages;
  auto table = qv::getDataTable("Stage");
  for (const qv::DataRow* stage : table->rows()) {
    int id = stage->integer("Stage ID");
    if (id >= first && id <= last && id < 30000) stages.push_back(stage);
  }
  // The tables are read here, before the threads share them.
  auto tables = qv::battleTables();
  for (const char* name : {"hero_equip", "equip", "SkillGroup"}) qv::getDataTable(name);
  if (heroes) {
    BattleEngine engine(tables);
    measureHeroes(engine, seeds);
    return 0;
  }
  if (modes) {
    BattleEngine engine(tables);
    measureArena(engine, seeds);
    measureLadder(engine, seeds);
    measureGuards(engine, seeds);
    measureRaids(engine);
    measureCrusade(engine, seeds);
    return 0;
  }

  std::vector<Tally> results(stages.size());
  std::atomic<size_t> next = 0;
  std::vector<std::thread> workers;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    workers.emplace_back([&] {
      BattleEngine engine(tables);
      for (size_t place; (place = next++) < stages.size();) {
        for (int seed = 1; seed <= seeds; ++seed)
          results[place].add(fightStage(engine, *stages[place], seed));
      }
    });
  }
  for (std::thread& worker : workers) worker.join();

  std::vector<std::pair<std::string, Tally>> groups;
  for (size_t i = 0; i < stages.size(); ++i) {
    if (eachStage) results[i].print("stage " + std::to_string(stages[i]->integer("Stage ID")));
    std::string name = groupOf(*stages[i]);
    auto known = std::find_if(groups.begin(), groups.end(), [&](auto& group) { return group.first == name; });
    if (known == groups.end()) known = groups.insert(groups.end(), {name, {}});
    known->second.add(results[i]);
  }
  for (const auto& [name, tally] : groups) tally.print(name);
}
