#pragma once

#include <map>
#include <random>
#include <string>

#include "battle/engine.h"

// Fights without a screen, and what came of them.
namespace campaign {

// Who casts the ultimates: how long after a portrait lights up it is tapped, in seconds. Without a delay they
// are cast as the automatic combat of the battle screen does.
struct Hand {
  double quickest = 0, slowest = 0;
  bool isAutomatic() const { return slowest <= 0; }
};

// What came of the fights of a stage, or of a group of stages.
struct Tally {
  int fights = 0, won = 0, timeOuts = 0, stars = 0, waves = 0;
  double seconds = 0;
  double firstTap = 0;  // seconds until the first portrait lit up, of all fights together

  void add(const Tally& other);
  void print(const std::string& name) const;
};

// Fights until the end, and leaves the engine as it stood there.
Tally fight(qv::battle::BattleEngine& engine, const qv::battle::BattleSetup& setup, const Hand& hand = {});

}  // namespace campaign
