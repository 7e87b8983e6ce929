#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/player.h"

// The rules of a stage's details: what it costs, who waits there, what it may bring, whether this player may
// go now, and how often he may sweep it.
namespace qv::ui {

struct StageInformation {
  int stage = 0;
  int chapter = 0;
  std::string title, detail;  // text keys
  int star = 0;               // won so far
  int power = 0;              // vitality that it costs
  int countLimit = 0;         // fights a day; 0 for any number
  int unlockLevel = 0;        // of the team
  bool isKeyStage = false;
};
StageInformation getStageInformation(const Player& player, int stage);

struct EnemyInfo {
  int id = 0;
  int level = 0, rank = 1, stars = 0;
  int index = 0;  // slot in the wave, from 1
  bool isBoss = false;
};
// Who fights in that wave, by slot. The boss comes last.
std::vector<EnemyInfo> getEnemyInformation(int stage, int wave);
// Everybody whom the player meets on the way through all waves, each kind once.
std::vector<EnemyInfo> getEnemyInformation(int stage);

struct RewardInfo {
  int id = 0;
  int column = 1;
  std::optional<int> heroRank;  // of a hero: the frame that it wears; the last column has none
};
std::vector<RewardInfo> getRewardInformation(int stage);

// Fights that are left today.
int getLeftTimes(const Player& player, const StageInformation& info);

struct GoState {
  bool isVitalityEnabled = false;
  bool isCountEnabled = false;
  bool enabled() const { return isVitalityEnabled && isCountEnabled; }
};
GoState getGoState(const Player& player, const StageInformation& info);

// Sweeps: the rewards of a stage without a fight.

struct RepeatInfo {
  int cLimit = 0;  // fights left today
  int tLimit = 0;  // tickets held
  int limit = 0;   // fights of one press that sweeps several times
};
RepeatInfo getRepeatInformation(const Player& player, const StageInformation& info);
// Stages of the map that were won with three stars.
bool canBeSwept(const StageInformation& info);
// Players without any VIP level see the sweeps while they hold a ticket.
bool isSweepShown(const Player& player);

enum class SweepAnswer { nothing, noFightsLeft, noVitality, askToPay, useTickets };
SweepAnswer chooseSweep(const Player& player, const StageInformation& info, int times);

}  // namespace qv::ui
