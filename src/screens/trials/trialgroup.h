#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "player/readhero.h"
#include "view/resources.h"

// A group of trials: four stages of rising difficulty that open on the same weekdays and share their entries.
// When it is open, and how often it was entered, is told in `player/stages.h`.
namespace qv::ui {

// What the table says of it. Texts are text keys.
struct ExerciseInfo {
  std::string des;     // when it opens
  std::string advise;  // about the heroes to take; empty for none
  std::vector<int> reward;
};
ExerciseInfo getExerciseInfo(int group);
// What it gives, as a row of icons whose first stands at that place of the node.
void addRewards(int group, const NodePtr& node, Point first, double length);
// The heroes whom it admits.
readhero::HeroLimit getHeroLimit(int group);

struct Difficulty {
  int stage = 0;
  int vit = 0;  // what it costs
  int unlockLevel = 0;
  int money = 0;  // what a victory gives beside the items
};
// From the easiest on.
std::vector<Difficulty> getDifficulties(int group);

// Entries left today, and the seconds until the next one; 0 or less when there is no wait.
int getLeftTimes(const Player& player, int group);
std::int64_t getcd(const Player& player, int group);

}  // namespace qv::ui
