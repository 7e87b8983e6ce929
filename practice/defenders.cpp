#include "practice/defenders.h"

#include <algorithm>

#include "core/datatable.h"
#include "practice/fights.h"

namespace practice {

void station(Visit& visit, Message mine, const Rival& rival) {
  const qv::DataRow& kind = *qv::getDataTable("ExcavateTreasure")->row(mine["_kind"].integer());
  const int energy = visit.roll(kind.integer("Enemy Energy Min"), kind.integer("Enemy Energy Max"));
  const Robot robot = rival.robot();
  Message guards = mine["_guards"].add();
  guards["_team"] = robot.uid;
  guards["_rival"] = rival.seed;
  guards["_level"] = rival.level;
  for (const Message& hero : robot.heroes) {
    Message state = guards["_heroes"].add();
    state["_tid"] = hero["_tid"].integer();
    state["_hp_perc"] = 10000;
    state["_mp_perc"] = energy;
  }
}

bool isWild(const Message& guards) {
  return !guards.has("_rival");
}

Robot rivalOf(const Message& guards) {
  return Rival{static_cast<std::uint64_t>(guards["_rival"].integer()),
               static_cast<int>(guards["_level"].integer())}
      .robot();
}

int stageOf(const Message& mine, const Message& guards) {
  if (!isWild(guards))
    return qv::lookupDataTable("ExcavateTreasure", "PVP Stage ID", mine["_kind"].integer()).integer();
  const qv::DataRow* row = qv::getDataTable("ExcavateWildEnemy")->row(guards["_team"].integer());
  const std::vector<int> stages = row ? row->integers("Stage ID") : std::vector<int>();
  Visit::need(!stages.empty(), "excav_team_not_found");
  return stages.front();
}

std::vector<qv::Guard> defendersOf(const Message& mine, const Message& guards) {
  std::vector<qv::Guard> team;
  if (isWild(guards)) {
    team = qv::getStageEnemyData("down", stageOf(mine, guards), {});
  } else {
    for (const Message& hero : rivalOf(guards).heroes) team.push_back({hero, qv::downmsg("hero_dyna")});
  }
  // Guards may be of one kind, so they are told apart by their places.
  const std::vector<Message> wounds = guards["_heroes"].records();
  for (size_t place = 0; place < std::min(wounds.size(), team.size()); ++place)
    writeState(wounds[place], team[place].dyna);
  return team;
}

bool isBeaten(const Message& guards) {
  const std::vector<Message> heroes = guards["_heroes"].records();
  return !heroes.empty() && std::all_of(heroes.begin(), heroes.end(),
                                        [](const Message& one) { return one["_hp_perc"].integer() == 0; });
}

size_t rivalHeroes(const Message& mine) {
  size_t heroes = 0;
  for (const Message& guards : mine["_guards"].records()) {
    if (!isWild(guards)) heroes += guards["_heroes"].size();
  }
  return heroes;
}

}  // namespace practice
