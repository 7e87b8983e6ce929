/*
 * Reads and writes the remembered team of each kind of fight as a list of tids, and turns tids
 * into the player's heroes. Reading also cleans the stored list.
 */
#include "screens/prepare/savedteams.h"

#include <set>

#include "player/choices.h"
#include "player/player.h"

namespace qv::ui {

std::vector<HeroPtr> storedTeam(const std::string& kind, const readhero::HeroLimit& limit) {
  std::set<int> seen;
  std::vector<int> team = getTeamData(kind);
  std::erase_if(team, [&](int tid) {
    const HeroPtr hero = player.getHero(tid);
    // A tid stored twice counts once: 7, 3, 7 becomes 7, 3. The null check guards the limit check
    // after it.
    return !hero || !readhero::meetsLimit(*hero, limit) || !seen.insert(tid).second;
  });
  setTeamData(kind, team);
  return heroesOf(team);
}

void storeTeam(const std::string& kind, const Lineup& lineup) {
  setTeamData(kind, lineup.ownTids());
}

std::vector<HeroPtr> heroesOf(const std::vector<int>& tids) {
  std::vector<HeroPtr> heroes;
  for (int tid : tids) heroes.push_back(player.getHero(tid));
  return heroes;
}

}  // namespace qv::ui
