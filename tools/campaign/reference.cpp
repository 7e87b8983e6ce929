/*
 * Makes battle records of heroes from their ids and a level, one by one or as a team in the order
 * of the ids.
 */
#include "tools/campaign/reference.h"

#include <algorithm>

#include "player/dueteam.h"

namespace campaign {

using qv::battle::HeroRecord;

const std::vector<std::vector<int>> teams = {{1, 2, 30, 17, 12}, {14, 4, 28, 5, 22},  {15, 3, 8, 16, 10},
                                             {23, 11, 19, 7, 6}, {29, 9, 42, 26, 45}, {30, 10, 34, 31, 35}};

HeroRecord referenceHero(int id, int level) {
  return battleHero(qv::heroInStep(id, level));
}

std::vector<HeroRecord> referenceTeam(const std::vector<int>& ids, int level) {
  std::vector<HeroRecord> team;
  // The cap holds here alone: level 90 gives heroes of level 80, but referenceHero takes its level
  // as it is.
  for (int id : ids) team.push_back(referenceHero(id, std::min(heroLevelCap, level)));
  return team;
}

}  // namespace campaign
