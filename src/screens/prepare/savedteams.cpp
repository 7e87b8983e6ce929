#include "screens/prepare/savedteams.h"

#include <algorithm>
#include <set>

#include "player/choices.h"
#include "player/player.h"
#include "player/stages.h"
#include "tables/stages.h"

namespace qv::ui {

namespace {

// Teams by hero; 0 is an empty place.
struct SessionTeams {
  std::vector<int> cruadeTeam, guildInstanceTeam, excavateTeam;
  size_t crusadeHire = 0;  // from 1; 0 without a hired hero
};
SessionTeams& sessionTeams() {
  return player.remembered<SessionTeams>();
}

std::vector<int> withoutRepeats(const std::vector<int>& tids) {
  std::set<int> seen;
  std::vector<int> kept;
  for (int tid : tids) {
    if (seen.insert(tid).second) kept.push_back(tid);
  }
  return kept;
}

std::vector<int> storedTeam(const PrepareInfo& info) {
  const std::string kind = lineupKind(info);
  return kind.empty() ? std::vector<int>() : withoutRepeats(getTeamData(kind));
}

const std::vector<int> sourceOf(const PrepareInfo& info) {
  switch (info.mode) {
    case PrepareMode::arenaDefend:
      return info.heros;
    case PrepareMode::crusade:
      return sessionTeams().cruadeTeam;
    case PrepareMode::guildInstance:
      return sessionTeams().guildInstanceTeam;
    case PrepareMode::excavateChange:
      return info.excavateTeam;
    case PrepareMode::excavateAttack:
      return sessionTeams().excavateTeam;
    default:
      return storedTeam(info);
  }
}

std::vector<int> tidsWithoutHired(const Lineup& lineup) {
  std::vector<int> tids = lineup.tids();
  for (size_t place = 0; place < tids.size(); ++place) {
    if (lineup.members()[place].isHired()) tids[place] = 0;
  }
  return tids;
}

}  // namespace

std::string lineupKind(const PrepareInfo& info) {
  if (info.mode == PrepareMode::arenaAttack) return "pvp";
  if (info.mode == PrepareMode::arenaDefend || info.stage_id == 0) return "";
  if (stageType(info.stage_id) != "act") return "common";
  const std::string name = stageProfile(info.stage_id)->name;
  if (name == "ACTSTAGEGROUP.CRASHED_HILL") return "nophysical";
  if (name == "ACTSTAGEGROUP.CURSED_CITY") return "nomagical";
  return name == "BATTLE.VALKYRIE_SHOWDOWN" ? "female" : "common";
}

void prepareLoadTeam(const PrepareInfo& info, const std::vector<HeroPtr>& listed) {
  const std::string kind = lineupKind(info);
  if (kind.empty()) return;
  std::vector<int> team = storedTeam(info);
  std::erase_if(team, [&listed](int tid) {
    return std::none_of(listed.begin(), listed.end(),
                        [tid](const HeroPtr& hero) { return hero->tid() == tid; });
  });
  setTeamData(kind, team);
}

std::vector<HeroPtr> getLastTeam(const Player& player, const PrepareInfo& info) {
  const std::vector<int> source = sourceOf(info);
  std::vector<HeroPtr> team;
  for (size_t place = 0; place < std::min(source.size(), Lineup::most); ++place) {
    if (source[place] == 0) continue;
    const bool hired = info.mode == PrepareMode::crusade && place + 1 == sessionTeams().crusadeHire;
    const HeroPtr hero = hired ? info.hireMercenary : player.getHero(source[place]);
    if (hero && !isDead(info, *hero)) team.push_back(hero);
  }
  return team;
}

void keepTeam(const PrepareInfo& info, const Lineup& lineup) {
  switch (info.mode) {
    case PrepareMode::crusade:
      sessionTeams().cruadeTeam = lineup.tids();
      break;
    case PrepareMode::guildInstance:
      sessionTeams().guildInstanceTeam = tidsWithoutHired(lineup);
      break;
    case PrepareMode::excavateAttack:
      sessionTeams().excavateTeam = tidsWithoutHired(lineup);
      break;
    case PrepareMode::arenaDefend:
    case PrepareMode::excavateChange:
      break;
    default: {
      std::vector<int> own = tidsWithoutHired(lineup);
      std::erase(own, 0);
      if (const std::string kind = lineupKind(info); !kind.empty()) setTeamData(kind, withoutRepeats(own));
    }
  }
}

void keepCrusadeHire(const Lineup& lineup) {
  const Lineup::Member* hired = lineup.hired();
  sessionTeams().crusadeHire = hired ? *lineup.placeOf(hired->tid()) + 1 : 0;
}

}  // namespace qv::ui
