/*
 * Fills and reads the `_guards` records of mines. station writes a made-up player as uid, seed and
 * level, with one state for each of his heroes; rivalOf makes him again from seed and level, and
 * defendersOf lays the stored states over that team by place. Wild guards take their team from a
 * stage instead. bringHelp and callForHelp both station a mate, the one at a mine of the player,
 * the other at a new mine kept under `_call`, which calledTo finds by its id until the call runs
 * out.
 */
#include "practice/defenders.h"

#include <algorithm>

#include "core/datatable.h"
#include "player/excavationrules.h"
#include "player/playerlimit.h"
#include "practice/fights.h"
#include "practice/mines.h"
#include "tables/treasures.h"

namespace practice {

void station(Visit& visit, Message mine, const Rival& rival) {
  const auto kind = kindOf(mine);
  // One roll serves the whole team, so his heroes all start with the same energy.
  const int energy = visit.roll(kind->leastEnergy, kind->mostEnergy);
  const Robot robot = rival.robot();
  Message guards = mine["_guards"].add();
  guards["_team"] = robot.uid;
  guards["_rival"] = rival.seed;
  guards["_level"] = rival.level;
  guards["_since"] = visit.now();
  for (const Message& hero : robot.heroes) {
    Message state = guards["_heroes"].add();
    state["_tid"] = hero["_tid"].integer();
    state["_hp_perc"] = qv::battle::wholeShare;
    state["_mp_perc"] = energy;
  }
}

bool isWild(const Message& guards) {
  return !guards.has("_rival");
}

Robot rivalOf(const Message& guards) {
  return Rival{static_cast<std::uint64_t>(guards["_rival"].integer()), guards["_level"].int32()}.robot();
}

int stageOf(const Message& mine, const Message& guards) {
  if (!isWild(guards)) return kindOf(mine)->stage;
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
  // The shorter list sets the limit: five guards without stored states stay as the stage gives
  // them.
  for (size_t place = 0; place < std::min(wounds.size(), team.size()); ++place)
    writeState(wounds[place], team[place].dyna);
  return team;
}

bool isBeaten(const Message& guards) {
  const std::vector<Message> heroes = guards["_heroes"].records();
  // all_of is true for an empty list, so without the first test guards who have no stored states
  // yet would count as beaten.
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

double dugBy(const Message& mate, const Message& mine, std::int64_t now) {
  const auto kind = kindOf(mine);
  // Digging counts from the later start. For a mine since 1000 and a mate since 1600, at 2200 he
  // has dug for 600 seconds, at the kind's speed times the number of his heroes.
  const std::int64_t since = std::max(mine["_since"].integer(), mate["_since"].integer());
  return qv::excavation::producedIn(now - since, kind->speed * static_cast<double>(mate["_heroes"].size()));
}

namespace {

constexpr int mateIsFree = 60;  // percent
constexpr int callLasts = 4 * 3600;

// With the team that he has at home.
Rival homeTeam(const Robot& mate) {
  // The seed is the last six digits of the uid: 7000123 gives 123.
  return {static_cast<std::uint64_t>(mate.uid % 1000000), mate.level};
}

bool isAlive(const Message& call, std::int64_t now) {
  // A call made at 1000 holds through 15399 and is over at 15400.
  return now < call["_since"].integer() + callLasts;
}

}  // namespace

std::optional<bool> bringHelp(Visit& visit, std::int64_t id, const Robot& mate) {
  for (const Message& mine : visit.account.stored["_excavation"]["_mines"].records()) {
    if (mine["_id"].integer() != id || mine["_garrison"].size() == 0) continue;
    const std::vector<Message> mates = mine["_guards"].records();
    // One place stays the player's own, so a mine with three places takes two mates.
    const int room = kindOf(mine)->places - 1;
    const bool isThere = std::any_of(mates.begin(), mates.end(),
                                     [&](const Message& one) { return one["_team"].integer() == mate.uid; });
    // The dice come last, so none are thrown for a mate who is there already or finds no room.
    if (isThere || static_cast<int>(mates.size()) >= room || !visit.chance(mateIsFree)) return false;
    station(visit, mine, homeTeam(mate));
    return true;
  }
  return std::nullopt;
}

std::optional<Message> callForHelp(Visit& visit, const Robot& mate) {
  if (!qv::playerlimit::checkAreaUnlock(visit.player, "Excavate")) return std::nullopt;
  Message excavation = visit.account.stored["_excavation"].makeRecord();
  if (excavation.has("_call") && isAlive(excavation["_call"].record(), visit.now())) return std::nullopt;
  std::vector<int> kinds;
  const auto all = qv::treasureProfiles();
  for (const auto& [id, kind] : *all) {
    if (kind.places > 1 && kind.teamLevel <= visit.player.getLevel()) kinds.push_back(id);
  }
  if (kinds.empty()) return std::nullopt;
  // station adds to `_guards`, so an expired call has to go first, or its guards would stand
  // beside the new mate.
  excavation.clear("_call");
  Message mine = excavation["_call"].makeRecord();
  // The count only goes up here, so the id of an earlier call does not match the new one in
  // calledTo.
  excavation["_count"] = excavation["_count"].integer() + 1;
  mine["_id"] = excavation["_count"].integer();
  // The roll begins at 1 and the list at 0: of three kinds, a 3 takes the one at index 2.
  mine["_kind"] = kinds[static_cast<size_t>(visit.roll(1, static_cast<int>(kinds.size()))) - 1];
  mine["_own"] = true;
  mine["_since"] = visit.now();
  station(visit, mine, homeTeam(mate));
  return mine;
}

std::optional<Message> calledTo(Visit& visit, std::int64_t id) {
  const Message excavation = visit.account.stored["_excavation"].record();
  if (!excavation.has("_call")) return std::nullopt;
  const Message call = excavation["_call"].record();
  if (call["_id"].integer() != id || !isAlive(call, visit.now())) return std::nullopt;
  return call;
}

}  // namespace practice
