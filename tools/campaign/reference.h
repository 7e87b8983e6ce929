#pragma once

#include <vector>

#include "battle/setup.h"

// Heroes and teams who keep up with the campaign, to measure fights by.
namespace campaign {

inline constexpr int heroLevelCap = 80;

// Teams of five, by the ids of their heroes.
extern const std::vector<std::vector<int>> teams;

// A hero at the rank that its level allows, with half of that rank's items and its skills a little behind.
qv::battle::HeroRecord referenceHero(int id, int level);
std::vector<qv::battle::HeroRecord> referenceTeam(const std::vector<int>& ids, int level);

}  // namespace campaign
