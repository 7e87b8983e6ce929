/*
 * Sets teams from a table against stages and raid waves and condenses the fights into levels,
 * averages and counts. Each entry point hands botCount jobs to onAllCores, and a job builds its
 * own setup, fights on the engine it is given and writes only the element at its own place. Sums
 * are formed afterwards in order of place, so they don't depend on which job ends first. Places
 * count from 0 and bots from 1.
 */
#include "tools/campaign/bots.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>
#include <string>
#include <tuple>

#include "core/datatable.h"
#include "tables/stages.h"
#include "tools/campaign/cores.h"
#include "tools/campaign/fight.h"

namespace campaign {

namespace {

using qv::battle::BattleEngine;
using qv::battle::BattleMode;
using qv::battle::BattleSetup;

constexpr double wholeShare = 10000;
constexpr double raidSeconds = 90;

BattleSetup setupOf(int bot, int level, int stars) {
  BattleSetup setup;
  // The seed follows from bot and level alone, so a pairing gets the same one on each run: bot 7
  // at level 80 has 7080.
  setup.seed = bot * 1000 + level;
  setup.hero_is_bot = setup.enableMaxAttStrategy = true;
  const qv::DataRow* row = qv::getDataTable("Bots")->row(bot);
  for (int place = 1; place <= 5; ++place) {
    setup.heroes.push_back(
        {.tid = row->integer("Hero ID " + std::to_string(place)), .level = double(level), .stars = stars});
  }
  return setup;
}

BattleSetup raidSetup(int stage, int wave, int bot, int level, int stars) {
  BattleSetup setup = setupOf(bot, level, stars);
  setup.mode = BattleMode::GuildRaid;
  setup.raid_id = 1;
  setup.stage_id = stage;
  setup.wave = wave;
  setup.hp_info.emplace(5, wholeShare);
  return setup;
}

// Halves the range of levels, which relies on a win at one level meaning a win at the higher ones.
// With highest 80 it tries 40, then 20 after a win or 60 after a loss. The top level itself is
// never fought.
int gradeOf(BattleEngine& engine, int stage, int highest, int bot, int stars) {
  int low = 1, high = highest;
  while (low < high) {
    const int level = (low + high) / 2;
    BattleSetup setup = setupOf(bot, level, stars);
    setup.stage_id = stage;
    if (fight(engine, setup).won) {
      high = level;
    } else {
      low = level + 1;
    }
  }
  return high;
}

double sumOf(const WaveHealth& wave, double BattleEngine::SlotHealth::*part) {
  return std::accumulate(wave.begin(), wave.end(), 0.0,
                         [&](double sum, const auto& slot) { return sum + slot.*part; });
}

// A wave's health before and after one attack.
struct Attack {
  WaveHealth start, end;
  bool passed = false;
};

Attack attack(BattleEngine& engine, BattleSetup setup, const std::optional<WaveHealth>& carried) {
  if (carried) {
    // The setup takes shares of wholeShare, not points: 250 of 1000 becomes 2500. A slot with
    // SumHP 0 must not be divided by.
    std::transform(carried->begin(), carried->end(), setup.hp_info->begin(), [](const auto& slot) {
      return slot.SumHP > 0 ? std::floor(slot.HP / slot.SumHP * wholeShare) : 0;
    });
  }
  // Once a wave is cleared, the engine has forgotten it.
  engine.enter(setup);
  Attack result;
  // Taken before the fight so that each slot's SumHP is still known if the wave falls.
  result.end = engine.getEnemyFinalHpInfo();
  result.start = carried.value_or(result.end);
  fight(engine, setup);
  result.passed = engine.wave_id != setup.wave || engine.getEenemyConsumePercent().first == 1;
  if (engine.wave_id == setup.wave) {
    result.end = engine.getEnemyFinalHpInfo();
  } else {
    // Only HP is cleared, since attackRaid still divides by the SumHP of the end.
    for (auto& slot : result.end) slot.HP = 0;
  }
  return result;
}

}  // namespace

// Takes the square of the mean from the mean of the squares: 1 and 3 give 5 - 4, so a deviation of
// 1. The list must not be empty, as its size is a divisor.
Spread spreadOf(const std::vector<double>& values) {
  const double count = static_cast<double>(values.size());
  const double mean = std::accumulate(values.begin(), values.end(), 0.0) / count;
  const double squares = std::inner_product(values.begin(), values.end(), values.begin(), 0.0) / count;
  // Equal values may come out a little below 0.
  return {mean, std::sqrt(std::max(0.0, squares - mean * mean))};
}

std::vector<double> gradeStage(int stage, int stars) {
  const auto profile = qv::stageProfile(stage);
  if (profile->id == 0) throw std::runtime_error("no stage " + std::to_string(stage));
  const int highest = 2 * profile->monsterLevel;
  std::vector<double> grades(botCount);
  onAllCores(botCount, [&](BattleEngine& engine, size_t place) {
    grades[place] = gradeOf(engine, stage, highest, static_cast<int>(place) + 1, stars);
  });
  return grades;
}

RaidDamage measureRaid(int stage, int wave, int level, int stars) {
  struct Fight {
    // These defaults describe a cleared wave, so a job that returns early has to fill in only the
    // damage.
    double share = 1, damage = 0, seconds = raidSeconds;
  };
  std::vector<Fight> fights(botCount);
  onAllCores(botCount, [&](BattleEngine& engine, size_t place) {
    const BattleSetup setup = raidSetup(stage, wave, static_cast<int>(place) + 1, level, stars);
    engine.enter(setup);
    Fight& result = fights[place];
    result.damage = engine.getEnemyTotalHp();
    const double seconds = fight(engine, setup).seconds;
    // Who has cleared the wave fights on against the next one.
    if (engine.wave_id != wave) return;
    std::tie(result.share, result.damage) = engine.getEenemyConsumePercent();
    result.seconds = seconds;
  });
  RaidDamage result;
  std::vector<double> shares;
  for (const Fight& fight : fights) {
    shares.push_back(fight.share);
    result.damage += fight.damage / botCount;
    result.seconds += fight.seconds / botCount;
    result.passes += fight.share == 1;
  }
  result.share = spreadOf(shares);
  return result;
}

Attrition attackRaid(int stage, int wave, int level, int stars, const std::optional<WaveHealth>& carried) {
  std::vector<Attack> attacks(botCount);
  onAllCores(botCount, [&](BattleEngine& engine, size_t place) {
    attacks[place] =
        attack(engine, raidSetup(stage, wave, static_cast<int>(place) + 1, level, stars), carried);
  });
  using Health = BattleEngine::SlotHealth;
  Attrition result;
  // Every bot is taken to meet the same wave, so the first one's start serves for all.
  result.next = attacks.front().start;
  for (const Attack& attack : attacks) {
    double damage = 0;
    for (size_t slot = 0; slot < attack.start.size(); ++slot) {
      const double lost = attack.start[slot].HP - attack.end[slot].HP;
      damage += lost;
      result.next[slot].HP -= lost / botCount;
    }
    result.damage += damage / botCount;
    // Measured against full health, not against what was carried: 1000 off a wave with 4000 of
    // 10000 left counts as 0.1.
    result.share += damage / sumOf(attack.start, &Health::SumHP) / botCount;
    const double whole = sumOf(attack.end, &Health::SumHP);
    if (whole > 0) result.left += sumOf(attack.end, &Health::HP) / whole / botCount;
    result.passes += attack.passed;
  }
  return result;
}

}  // namespace campaign
