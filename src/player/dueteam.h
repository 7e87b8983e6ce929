#pragma once

#include <vector>

#include "player/hero.h"

// How hard the campaign is: who is expected to come to its stages.
namespace qv {

// The power of the team with which a stage of the campaign, an elite stage or a trial is due. Stages are
// tuned until teams of that power win them, and as fast, as they should.
int duePower(int stage);

// A hero who keeps up with the campaign: at the rank that its level allows, with half of that rank's items
// and its skills a little behind.
Hero heroInStep(int tid, int level);

// These heroes as strong as players are who come to the stage.
std::vector<Hero> dueTeam(const std::vector<int>& tids, int stage);

}  // namespace qv
