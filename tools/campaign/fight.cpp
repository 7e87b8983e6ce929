/*
 * Runs a battle tick by tick until the engine stops, and casts the ultimates of the player's
 * heroes in between, either at once or after a human delay. The outcome becomes a tally of one
 * fight. Tallies hold plain sums, so that they can be added up, and only printing turns them into
 * shares and averages.
 */
#include "tools/campaign/fight.h"

#include <algorithm>
#include <cstdio>

namespace campaign {

namespace {

using qv::battle::BattleEngine;
using qv::battle::tick_interval;
using qv::battle::Unit;

constexpr double fullEnergy = 1000;

// Casts one ultimate at most and then returns, so a second hero who is ready has to wait for the
// next tick.
void castAtOnce(BattleEngine& engine) {
  for (Unit* unit : engine.alive(qv::battle::emCampPlayer)) {
    if (unit->isHero() && unit->can_cast_manual && unit->manual_skill && unit->manual_skill->willCast()) {
      engine.manuallyCastSkill(*unit);
      return;
    }
  }
}

// Somebody who watches the portraits.
class Watcher {
 public:
  Watcher(const Hand& hand, std::int64_t seed)
      : delay(hand.quickest, hand.slowest), dice(static_cast<std::uint64_t>(seed)) {}

  // Called once a tick. A portrait that lights up gets a moment at which it will be tapped: lit at
  // 10 s with a delay of 1.5 s, it is tapped on the first tick from 11.5 s on. If it goes dark
  // before, the moment is forgotten and a new delay is drawn next time.
  void watch(BattleEngine& engine) {
    for (Unit* unit : qv::battle::AliveUnits(engine.alive(qv::battle::emCampPlayer))) {
      if (!unit->isHero()) continue;
      if (!unit->can_cast_manual || unit->mp < fullEnergy) {
        lit.erase(unit);
        continue;
      }
      const double now = static_cast<double>(engine.ticks) * tick_interval;
      // Leaves the moment of a hero who is known already, so the delay is drawn once and not on
      // every tick.
      auto [known, isNew] = lit.try_emplace(unit, now);
      if (isNew) known->second += delay(dice);
      if (now < known->second) continue;
      engine.manuallyCastSkill(*unit);
      lit.erase(known);
    }
  }

 private:
  std::uniform_real_distribution<double> delay;
  std::mt19937_64 dice;
  std::map<Unit*, double> lit;  // when each of them will be tapped
};

bool anyPortraitLit(const BattleEngine& engine) {
  const auto& heroes = engine.alive(qv::battle::emCampPlayer);
  return std::any_of(heroes.begin(), heroes.end(), [](const Unit* unit) {
    return unit->isHero() && unit->can_cast_manual && unit->mp >= fullEnergy;
  });
}

}  // namespace

void Tally::add(const Tally& other) {
  fights += other.fights;
  won += other.won;
  timeOuts += other.timeOuts;
  stars += other.stars;
  waves += other.waves;
  seconds += other.seconds;
  firstTap += other.firstTap;
}

void Tally::print(const std::string& name) const {
  // Stars are averaged over the won fights alone, the seconds over all waves.
  std::printf("%-24s %5d fights  won %5.1f%%  out of time %5.1f%%  stars %.2f  a wave %4.1f s\n",
              name.c_str(), fights, 100.0 * won / fights, 100.0 * timeOuts / fights,
              won ? 1.0 * stars / won : 0.0, seconds / std::max(waves, 1));
}

Tally fight(BattleEngine& engine, const qv::battle::BattleSetup& setup, const Hand& hand) {
  Tally result;
  // The delays come from the seed of the fight, so the same setup and hand draw the same ones
  // again.
  Watcher watcher(hand, setup.seed);
  engine.enter(setup);
  while (engine.running) {
    // Zero means that no portrait has lit up yet, and it stays zero in a fight where none does.
    if (result.firstTap == 0 && anyPortraitLit(engine)) {
      result.firstTap = static_cast<double>(engine.ticks) * tick_interval;
    }
    // In the arena the ultimates are not the player's to cast, and bots cast them by themselves.
    if (engine.freeze_level == 0 && !engine.isArenaFight() && !setup.hero_is_bot) {
      hand.isAutomatic() ? castAtOnce(engine) : watcher.watch(engine);
    }
    engine.tick();
  }
  result.fights = 1;
  result.won = engine.result_stars > 0;
  result.stars = engine.result_stars;
  result.timeOuts = engine.time_limit <= 0;
  result.waves = engine.wave_id;
  result.seconds = static_cast<double>(engine.ticks) * tick_interval;
  return result;
}

}  // namespace campaign
