/*
 * Measures the fights beside the campaign by letting reference teams fight them in one engine and
 * printing the shares won. Arena, ladder and guards are single fights that are simply added up.
 * Raids and the crusade are chains, where the state at the end of a fight goes into the setup of
 * the next. Seeds are counted up from fixed numbers, so that runs can be compared with each other.
 */
#include "tools/campaign/modes.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "battle/engine.h"
#include "core/datatable.h"
#include "player/hero.h"
#include "player/readhero.h"
#include "practice/crusade.h"
#include "practice/ladder.h"
#include "tables/stages.h"
#include "tables/units.h"
#include "tools/campaign/fight.h"
#include "tools/campaign/reference.h"

namespace campaign {

using qv::battle::BattleEngine;
using qv::battle::BattleMode;
using qv::battle::BattleSetup;
using qv::battle::CarriedState;
using qv::battle::HeroRecord;

namespace {

void measureArena(BattleEngine& engine, int seeds) {
  for (int level : {20, 40, 60, 80}) {
    Tally tally;
    for (const std::vector<int>& own : teams) {
      // Each two teams meet both ways round, once as the heroes and once as the enemies.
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
    // Seeded by the level, so each level draws its opponents independently of the levels before
    // it.
    std::mt19937 dice(static_cast<unsigned>(level));
    const auto roll = [&](int first, int last) {
      return std::uniform_int_distribution<int>(first, last)(dice);
    };
    qv::Message arena("practice", "arena");
    // The record holds only the rank, the lowest there is, as the search for opponents starts from
    // it.
    arena["_rank"] = practice::lowestRank();
    // One for each place among the opponents offered, as they are told apart in the printed line.
    std::array<Tally, 3> tallies;
    for (const std::vector<int>& ids : teams) {
      BattleSetup setup;
      setup.mode = BattleMode::Arena;
      // Kept as messages because the choice of opponents takes them so; the battle gets records
      // made from them.
      std::vector<qv::Message> team;
      for (int id : ids) team.push_back(practice::trainedHero(id, level));
      for (const qv::Message& hero : team) setup.heroes.push_back(qv::battleHero(hero));
      for (int seed = 1; seed <= seeds; ++seed) {
        setup.seed = 100 + seed;  // not the luck by which the opponents were chosen
        // Opponents are chosen anew for every seed, so a tally covers many of them and not one
        // lucky draw.
        const auto ranks = practice::opponentRanks(arena, team, roll);
        for (size_t place = 0; place < ranks.size(); ++place) {
          // The setup is used again for each opponent, so the enemies of the last one have to go.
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
    int level = qv::stageProfile(stage)->monsterLevel;
    // The guards stand in the first wave of the stage, in up to five slots.
    const qv::DataRow* wave = qv::getDataTable("Battle")->row(stage, 1);
    BattleSetup setup;
    setup.mode = BattleMode::Excavation;
    setup.stage_id = stage;
    setup.enemy_is_bot = true;
    for (int slot = 1; slot <= 5; ++slot) {
      std::string place = std::to_string(slot);
      HeroRecord guard;
      guard.tid = wave->integer("Monster " + place + " ID");
      // An empty slot ends the team; later ones are not looked at.
      if (!guard.tid) break;
      guard.level = level;
      guard.stars = wave->integer("Stars " + place);
      setup.enemies.push_back(guard);
      // One state for each guard, in the order of the guards: full health, and the energy that the
      // table gives.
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
      int level = qv::stageProfile(stage)->monsterLevel;
      BattleSetup setup;
      setup.mode = BattleMode::GuildRaid;
      setup.raid_id = raid->integer("Raid ID");
      setup.stage_id = stage;
      int attacks = 0;
      // Stops at 200 attacks, so a printed 200 may also mean that the stage was not won. The
      // winning attack counts: a stage that falls to the third one prints 3.
      for (bool won = false; !won && attacks < 200; ++attacks) {
        setup.seed = attacks + 1;
        // Each attack comes with the next team, fresh and at the level of the monsters.
        setup.heroes = referenceTeam(teams[attacks % teams.size()], level);
        won = fight(engine, setup).won;
        qv::battle::BattleExit exit = engine.exitReport(qv::battle::resultTimeOut);
        // The next attack begins at the wave, and with the health of the monsters, where this one
        // ended. The setup lives outside this loop for that reason, and a new stage starts with a
        // new one.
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
  // What the last fight left of him; empty until he has fought.
  CarriedState state;
  // No value means unhurt, which is 10000.
  double health() const { return state.hp_perc.value_or(10000); }
};

// Fifteen heroes drawn by lot, of whom five keep up with the player. A good one has given each a star more.
std::vector<Crusader> crusadersOf(int level, bool good, int seed) {
  std::vector<int> lot = qv::heroIds();
  // The same seed gives the good and the ordinary player the same heroes, so only the extra star
  // tells their results apart.
  std::shuffle(lot.begin(), lot.end(), std::mt19937(seed));
  std::vector<Crusader> heroes;
  for (int place = 0; place < 15; ++place) {
    // Three groups of five: at level 30 they have the levels 30, 26 and 20, as nobody is below 20.
    const int behind = place < 5 ? 0 : place < 10 ? 4 : 10;
    heroes.push_back({referenceHero(lot[place], std::max(20, level - behind))});
    heroes.back().hero.stars += good;
  }
  return heroes;
}

// Sends those who are strong and well, and answers the number of fights won before nobody is left.
int fightCrusade(BattleEngine& engine, std::vector<Crusader>& heroes, int level, int seed) {
  // Enemies by hero id, as the last try left them. They stay wounded when a fight has to be
  // repeated.
  std::map<int, CarriedState> enemies;
  const auto keep = [](const qv::battle::EndState& end) {
    return CarriedState{double(end.hp_perc), double(end.mp_perc), end.custom_data};
  };
  // The number stays the same when a fight is repeated. That can't go on forever, because the
  // heroes do not recover and the loop ends when none is alive.
  for (int number = 1; number <= practice::crusadeFights;) {
    std::sort(heroes.begin(), heroes.end(), [](const Crusader& first, const Crusader& second) {
      // Weighs level against health. Level 80 with 2000 health left is worth 480000, level 60
      // unhurt 840000, so the weaker but healthy one goes first.
      const auto worth = [](const Crusader& one) { return one.hero.level * (4000 + one.health()); };
      // The living come before the dead whatever their worth, since a dead hero of level 80 would
      // still be worth 320000.
      if ((first.health() > 0) != (second.health() > 0)) return first.health() > 0;
      return worth(first) > worth(second);
    });
    // After the sort, a dead hero in front means that all are dead. The fight of this number was
    // not won, hence one less.
    if (heroes.front().health() <= 0) return number - 1;
    // The five chosen are put in the order in which they stand on the field.
    std::sort(heroes.begin(), heroes.begin() + 5, [](const Crusader& first, const Crusader& second) {
      return qv::readhero::getHeroMaxRange(first.hero.tid) < qv::readhero::getHeroMaxRange(second.hero.tid);
    });
    BattleSetup setup;
    setup.mode = BattleMode::Crusade;
    // The first fight gets -3, the second -4 and so on.
    setup.stage_id = -2 - number;
    setup.seed = seed;
    for (int place = 0; place < 5; ++place) {
      // With fewer than five alive the rest of the places hold dead heroes, and the team is
      // smaller.
      if (heroes[place].health() <= 0) continue;
      setup.heroes.push_back(heroes[place].hero);
      setup.hero_states.push_back(heroes[place].state);
    }
    // Depends only on the seed, the level and the number, so a repeated fight asks for the same
    // enemies.
    for (const qv::Message& enemy : practice::crusadeEnemy(seed * 100, level, number).heroes) {
      const HeroRecord hero = qv::battleHero(enemy);
      // An enemy not met before gets an empty state here, which is not equal to 0, so he takes
      // part; only those who died in an earlier try stay away.
      if (enemies[hero.tid].hp_perc == 0) continue;
      setup.enemies.push_back(hero);
      setup.enemy_states.push_back(enemies[hero.tid]);
    }
    const bool won = fight(engine, setup).won;
    const qv::battle::BattleExit exit = engine.exitReport(engine.result());
    // Only those who fought are in the report; the others keep their state.
    for (const auto& end : exit.self_heroes) {
      for (Crusader& one : heroes) {
        if (one.hero.tid == end.heroid) one.state = keep(end);
      }
    }
    for (const auto& end : exit.oppo_heroes) enemies[end.heroid] = keep(end);
    if (!won && exit.result != qv::battle::resultTimeOut) continue;
    // The next opponent may field heroes with the same ids, and they must not inherit these
    // wounds.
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
        // Survivors are counted only for those who come through, and averaged over them alone.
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

}  // namespace

void measureModes(int seeds) {
  // One engine serves all, as each fight enters it with a setup of its own.
  BattleEngine engine;
  measureArena(engine, seeds);
  measureLadder(engine, seeds);
  measureGuards(engine, seeds);
  // Takes no seeds: each raid is played through once, with the number of the attack as the seed.
  measureRaids(engine);
  measureCrusade(engine, seeds);
}

// Wins of each hero in arena fights between random teams. The levels vary, as heroes reach their ranks at
// different ones.
void measureHeroes(int seeds) {
  BattleEngine engine;
  const int fights = seeds * 1000;
  std::vector<int> lot = qv::heroIds();
  std::map<int, int> won, fought;
  // A fixed seed, so that each run draws the same teams.
  std::mt19937 dice(1);
  for (int seed = 1; seed <= fights; ++seed) {
    std::shuffle(lot.begin(), lot.end(), dice);
    // Goes through the levels 20 to 80 in turn: seed 60 fights at 80, seed 61 at 20 again.
    int level = 20 + seed % 61;
    BattleSetup setup;
    setup.mode = BattleMode::Arena;
    setup.seed = seed;
    // The first ten of the shuffled lot are all different, so no hero stands on both sides.
    setup.heroes = referenceTeam({lot.begin(), lot.begin() + 5}, level);
    setup.enemies = referenceTeam({lot.begin() + 5, lot.begin() + 10}, level);
    bool first = fight(engine, setup).won;
    for (int i = 0; i < 10; ++i) {
      ++fought[lot[i]];
      // True for the five of the side that won: the first five if the fight was won, else the
      // other five. A fight that runs out of time thus counts for the enemies.
      won[lot[i]] += first == (i < 5);
    }
  }
  // Compares the shares without dividing: 3 of 4 is ahead of 5 of 8, as 3 * 8 = 24 is more than 5
  // * 4 = 20.
  std::sort(lot.begin(), lot.end(), [&](int a, int b) { return won[a] * fought[b] > won[b] * fought[a]; });
  for (int id : lot) {
    std::printf("hero %2d %-8s won %5.1f%%\n", id, qv::lookupDataTable("Unit", "Name", id).text().c_str(),
                100.0 * won[id] / std::max(1, fought[id]));
  }
}

}  // namespace campaign
