#pragma once

#include <array>
#include <optional>
#include <vector>

#include "battle/engine.h"

// How strong teams must be: a hundred teams from the table "Bots", at the best gear that their level permits,
// against stages and raids.
namespace campaign {

inline constexpr int botCount = 100;

struct Spread {
  double mean = 0, deviation = 0;
};
Spread spreadOf(const std::vector<double>& values);

// The lowest level at which each bot wins the stage, looked for up to twice the level of its monsters, which
// is also the grade of whoever never wins.
std::vector<double> gradeStage(int stage, int stars);

// What the bots do to one wave of a raid in which every monster is at full health.
struct RaidDamage {
  Spread share;  // of the wave's health that is gone
  double damage = 0, seconds = 0;
  int passes = 0;
};
RaidDamage measureRaid(int stage, int wave, int level, int stars);

// The health of a wave, by its five places.
using WaveHealth = std::array<qv::battle::BattleEngine::SlotHealth, 5>;

// One attack of every bot on a wave that has this health left, or all of it. The wave then loses what they
// take off on average.
struct Attrition {
  double damage = 0;
  double share = 0, left = 0;  // of the wave's whole health: what is gone with each attack, what stays
  int passes = 0;
  WaveHealth next{};
};
Attrition attackRaid(int stage, int wave, int level, int stars, const std::optional<WaveHealth>& carried);

}  // namespace campaign
