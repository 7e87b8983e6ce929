/*
 * Builds the team that a player is expected to have at a stage. duePower reads the wanted strength
 * off a fixed curve over the campaign; dueTeam then raises one level shared by all heroes, has
 * heroInStep build them anew for it, and stops at the first level whose summed power is enough.
 * The level of the stage's monsters limits the search, so the team may stay below the wanted
 * power. The curve's points must stay sorted by stage.
 */
#include "player/dueteam.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "core/datatable.h"
#include "player/stages.h"
#include "tables/parameter.h"
#include "tables/stages.h"

namespace qv {

namespace {

// It grows slowly enough that those who take little care of their heroes keep up; from the fifth chapter on a
// steady player has it about when the next chapter opens.
constexpr std::array<std::pair<int, double>, 19> duePowers = {{{7, 270},
                                                               {11, 375},
                                                               {15, 480},
                                                               {18, 600},
                                                               {39, 1180},
                                                               {55, 1700},
                                                               {74, 2350},
                                                               {84, 3000},
                                                               {94, 4400},
                                                               {104, 5050},
                                                               {114, 6300},
                                                               {134, 7900},
                                                               {154, 8800},
                                                               {174, 10100},
                                                               {194, 11150},
                                                               {214, 12200},
                                                               {234, 14000},
                                                               {250, 15200},
                                                               {268, 16500}}};

constexpr int lastPlannedRank = 12;

// The stage must have a profile.
int monsterLevel(int stage) {
  return stageProfile(stage)->monsterLevel;
}

// Level 19 gives 1 star, 20 to 49 give 2, and 50 gives 3.
int starsAt(int level) {
  return level < 20 ? 1 : level < 50 ? 2 : 3;
}

}  // namespace

int duePower(int stage) {
  // Elite and trial stages are due with the stage of the campaign whose monsters have their level.
  if (stageType(stage) != "normal") {
    const int level = monsterLevel(stage);
    // From here `stage` is the campaign stage that stands in. If no monsters before the last point
    // reach the level, the loop ends on that point.
    for (stage = 1; stage < duePowers.back().first; ++stage) {
      if (monsterLevel(stage) >= level) break;
    }
  }
  // The search leaves out the last point, so a stage beyond it still gets that point as `next`,
  // and the growth of the last stretch carries on.
  const auto next = std::find_if(duePowers.begin(), duePowers.end() - 1,
                                 [stage](const auto& point) { return point.first >= stage; });
  // Stages up to the first point share its power, as there is nothing before it to start from.
  if (next == duePowers.begin()) return static_cast<int>(next->second);
  const auto [from, weaker] = *(next - 1);
  const auto [to, stronger] = *next;
  // Grows by an equal factor per stage. Stage 9 lies halfway between 7 with 270 and 11 with 375,
  // which gives 318. The 1.0 keeps the division from being done in integers.
  return static_cast<int>(weaker * std::pow(stronger / weaker, 1.0 * (stage - from) / (to - from)));
}

Hero heroInStep(int tid, int level) {
  Hero hero(newHeroRecord(tid));
  hero.data["_level"] = level;
  hero.data["_stars"] = starsAt(level);
  const auto plans = getDataTable("hero_equip");
  int rank = 1;
  // Climbs one rank at a time and stops at the first that has no row or asks for a higher level,
  // so later rows are not looked at.
  while (rank < lastPlannedRank && plans->row(tid, rank + 1) &&
         plans->row(tid, rank + 1)->integer("LvReq") <= level)
    ++rank;
  hero.data["_rank"] = rank;
  for (int slot : {2, 4, 6}) {
    const DataRow* item = getDataTable("equip")->row(hero.plannedItem(slot));
    // A slot stays empty when its item has no row or needs a higher level.
    if (item && item->integer("Level Requirement") <= level) hero.equip(slot);
  }
  std::vector<std::int64_t> skills = hero.skillLevels();
  // Keeps skills at most three levels behind the hero: at level 10 each has at least 7. Up to
  // level 3 the bound is 0 or less and changes nothing.
  for (std::int64_t& skill : skills) skill = std::max<std::int64_t>(skill, level - 3);
  hero.data["_skill_levels"] = skills;
  return hero;
}

std::vector<Hero> dueTeam(const std::vector<int>& tids, int stage) {
  // Newcomers have not had the time yet to become that strong.
  const int most = std::clamp(monsterLevel(stage), 3, parameter::team_level_max);
  const int due = duePower(stage);
  std::vector<Hero> team;
  // Tries levels from the bottom, so the lowest sufficient one wins. If none suffices, the team of
  // level `most` is returned.
  for (int level = 1, power = 0; level <= most && power < due; ++level) {
    // Power does not simply add up from level to level, as stars, rank and items change too, so
    // team and sum start over.
    team.clear();
    power = 0;
    for (int tid : tids) power += powerOf(team.emplace_back(heroInStep(tid, level)));
  }
  return team;
}

}  // namespace qv
