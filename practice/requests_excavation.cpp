/*
 * Lets a player search for mines, fight their guards, hold them with a garrison and give them up.
 * The requests share the record from excavationOf: _found names the mine of the last search,
 * _attacked the mine under attack and _team the guards being fought. Starting a fight stores seed
 * and attackers there, and ending it rebuilds the same fight from them. When the last guards of a
 * mine are beaten, it becomes the player's own and starts to prepare. Message works as a handle,
 * so functions that take one by value still change the stored record.
 */
#include <algorithm>

#include "battle/engine.h"
#include "core/datatable.h"
#include "core/message.h"
#include "player/account.h"
#include "player/excavationrules.h"
#include "player/herostates.h"
#include "player/stages.h"
#include "practice/defenders.h"
#include "practice/fights.h"
#include "practice/mines.h"
#include "practice/robberies.h"
#include "practice/visit.h"
#include "tables/parameter.h"
#include "tables/stages.h"

namespace practice {

namespace {

constexpr int foundWithRivals = 40;  // percent

using qv::lookupDataTable;

void needRoom(const Visit& visit, const Message& excavation) {
  // Counts the player's own mines. One that was found but not won takes up no room.
  const std::vector<Message> mines = excavation["_mines"].records();
  const auto held = static_cast<int>(std::count_if(mines.begin(), mines.end(), isOwn));
  Visit::need(qv::excavation::mayHoldAnother(visit.player, held), "excav_def_mine_reach_max");
}

// Others work the mine from now on.
void changeGarrison(Visit& visit, Message mine, const std::vector<std::int64_t>& garrison) {
  // What has been mined so far is booked while the mine still has its former garrison and time of
  // change. Overwriting those first would count the past as work of the new garrison.
  mine["_mined"] = minedBy(mine, visit.now());
  mine["_changed"] = visit.now();
  mine["_garrison"] = garrison;
}

void nameOwner(Message team, const Message& card) {
  team["_player"] = card;
  team["_svr_id"] = 1;
  team["_display_svr_id"] = 1;
  team["_svr_name"] = "Home";
}

// Fills in what the client sees of a mine, for lists, finds, conquests and calls alike. It reads
// the marks in the excavation record, so these must be up to date before the call.
void describeMine(Visit& visit, const Message& excavation, const Message& mine, Message record) {
  const auto kind = kindOf(mine);
  bool own = isOwn(mine);
  bool attacked = excavation["_attacked"].integer() == mine["_id"].integer();
  std::int64_t since = mine["_since"].integer();
  bool preparing = visit.now() < since;
  record["_id"] = mine["_id"].integer();
  record["_type_id"] = mine["_kind"].integer();
  // A mine that is not the player's belongs to others as soon as rival heroes stand in it, and to
  // monsters otherwise.
  record["_owner"] = own ? "mine" : rivalHeroes(mine) > 0 ? "others" : "monster";
  record["_state"] = attacked ? "battle" : preparing ? "prepare" : "occupy";
  // An attack hides the preparation. Its end is the start plus attackTime; in the other states the
  // client gets _since, which lies ahead while the mine prepares and in the past once it is
  // occupied.
  record["_state_end_ts"] = attacked ? excavation["_attack_time"].integer() + attackTime : since;
  record["_storage"] = kind->storage;
  record["_produce_speed"] = kind->speed * qv::excavation::speedParts;
  if (mine["_garrison"].size() > 0) {
    Message team = record["_team"].add();
    team["_team_id"] = visit.account.userId();
    for (std::int64_t tid : mine["_garrison"].integers()) team["_hero_bases"].add(visit.hero(tid).data);
    team["_res_got"] = minedBy(mine, visit.now());
    nameOwner(team, summaryOf(visit.player));
  }
  const std::vector<Message> teams = mine["_guards"].records();
  for (const Message& guards : teams) {
    Message team = record["_team"].add();
    team["_team_id"] = guards["_team"].integer();
    for (const Message& hero : guards["_heroes"].records()) writeState(hero, team["_hero_dynas"].add());
    // Wild guards have no player behind them, so they go out with their number and the states of
    // their heroes, without bases, yield or owner.
    if (isWild(guards)) continue;
    const Robot rival = rivalOf(guards);
    for (const Message& hero : rival.heroes) team["_hero_bases"].add(hero);
    // In the player's own mine a team of mates is credited with what it dug itself. In a foreign
    // mine the yield is split evenly: 900 mined by three teams shows as 300 for each.
    team["_res_got"] = own ? dugBy(guards, mine, visit.now())
                           : minedBy(mine, visit.now()) / static_cast<double>(teams.size());
    nameOwner(team, rival.summary());
  }
}

// Gives what was mined but for the part that a mine loses with its owner, lets the heroes go and forgets it.
void closeMine(Visit& visit, Message excavation, const Message& mine, Message reward) {
  const auto kind = kindOf(mine);
  // The yield, the garrison and the id are all read from the mine, so its removal has to come
  // last.
  const int amount = qv::excavation::ownersShare(*kind, minedBy(mine, visit.now()));
  qv::excavation::writeReward(*kind, amount, reward);
  qv::excavation::takeReward(visit.player, reward);
  std::vector<std::int64_t> garrison = mine["_garrison"].integers();
  qv::releaseHeroes(visit.player, {garrison.begin(), garrison.end()});
  removeMine(excavation, mine["_id"].integer());
}

void openMines(Visit& visit, const Request&) {
  Message excavation = excavationOf(visit);
  // Time is made to pass before the mines are read, so that the list shows how they stand now.
  passTimeInMines(visit);
  Message reply = visit.reply["_excavate_reply"]["_query_excavate_data_reply"].makeRecord();
  for (const Message& mine : excavation["_mines"].records()) {
    describeMine(visit, excavation, mine, reply["_excavate"].add());
  }
  reply["_search_times"] = visit.usedToday("search");
  reply["_last_search_ts"] = excavation["_search_time"].integer();
  reply["_searched_id"] = excavation["_found"].integer();
  reply["_attacking_id"] = excavation["_attacked"].integer();
  reply["_cfg"]["_attack_timeout"] = attackTime;
  for (const Message& hero : excavation["_heroes"].records()) {
    Message entry = reply["_bat_heroes"].add();
    entry["_hero_id"] = hero["_tid"].integer();
    writeState(hero, entry["_dyna"].makeRecord());
  }
  // The hired hero is kept as serialized text and has to be parsed before it can go into the
  // reply.
  if (excavation.has("_hired"))
    reply["_hire"] = Message::parse("down", "hired_hero", excavation["_hired"].text()).value();
}

// One of the kinds that players of that level find, the frequent ones more often.
qv::TreasureProfile drawKind(Visit& visit) {
  std::vector<qv::TreasureProfile> kinds;
  int weight = 0;
  const auto all = qv::treasureProfiles();
  for (const auto& [id, kind] : *all) {
    if (kind.teamLevel > visit.player.getLevel()) continue;
    kinds.push_back(kind);
    weight += kind.weight;
  }
  // Without a kind there would be no weight to roll and no first entry to read below.
  visit.need(!kinds.empty(), "excav_search_level_not_meet");
  // The roll is used up weight by weight. With weights 5, 3 and 2 a roll of 6 leaves 1 after the
  // first kind and -2 after the second, so the second is drawn. As long as the roll does not
  // exceed the sum, the loop stops inside the list.
  int luck = visit.roll(1, weight);
  size_t place = 0;
  while ((luck -= kinds[place].weight) > 0) ++place;
  return kinds[place];
}

// A mine that was found and not won is lost with the next search.
void forgetLastFind(Message excavation) {
  // Has to run before _found is given the new id, as that field is what leads back to the old
  // mine. A mine that has become the player's own stays.
  const std::int64_t last = excavation["_found"].integer();
  for (const Message& mine : excavation["_mines"].records()) {
    if (mine["_id"].integer() == last && !isOwn(mine)) return removeMine(excavation, last);
  }
}

Message addMine(Visit& visit, Message excavation, const qv::TreasureProfile& kind) {
  // The id comes from a running count and not from the length of the list, so removing a mine does
  // not free its number for the next one.
  excavation["_count"] = excavation["_count"].integer() + 1;
  Message mine = excavation["_mines"].add();
  mine["_id"] = excavation["_count"].integer();
  mine["_kind"] = kind.id;
  mine["_since"] = visit.now();
  // Beginners meet wild guards.
  if (mine["_id"].integer() > 1 && visit.chance(foundWithRivals)) {
    // Rivals have been at work for one to six hours, so there may be something to plunder. A roll
    // of 3 puts the start 10800 seconds back.
    mine["_since"] = visit.now() - visit.roll(1, 6) * 3600;
    for (int point = 0; point < kind.places; ++point) {
      // Rivals are two to eight levels below the player, but not below 5: a player of level 40
      // meets 32 to 38, and at level 10 a roll of 8 gives 2, which is raised to 5.
      const int level = std::max(visit.player.getLevel() - visit.roll(2, 8), 5);
      station(visit, mine, {static_cast<std::uint64_t>(visit.seed()), level});
    }
  } else {
    // Picks one of three line-ups, so a kind needs at least three entries in wildTeams. The
    // numbers of the teams are stored as text.
    for (const std::string& team : kind.wildTeams[visit.roll(0, 2)])
      mine["_guards"].add()["_team"] = std::stoi(team);
  }
  return mine;
}

void searchMine(Visit& visit, const Request&) {
  Message excavation = excavationOf(visit);
  endAttackInTime(visit, excavation);
  needRoom(visit, excavation);
  // Read before useToday counts this search, because the price depends on the searches already
  // made today.
  const int searches = visit.usedToday("search");
  visit.need(searches < qv::excavation::getMaxSearchTime(), "excav_search_limited");
  const int price = qv::excavation::searchCost(searches);
  visit.need(visit.player.money() >= price, "excav_search_money_not_enough");
  visit.payMoney(price);
  visit.useToday("search");
  excavation["_search_time"] = visit.now();
  // The wounds of an attack heal meanwhile.
  excavation.clear("_heroes");

  const qv::TreasureProfile kind = drawKind(visit);
  forgetLastFind(excavation);
  const Message mine = addMine(visit, excavation, kind);
  excavation["_found"] = mine["_id"].integer();
  Message reply = visit.reply["_excavate_reply"]["_search_excavate_reply"].makeRecord();
  reply["_result"] = "success";
  describeMine(visit, excavation, mine, reply["_excavate"].makeRecord());
}

void needGrown(Visit& visit, std::int64_t tid) {
  visit.need(visit.hero(tid).level() >= qv::parameter::join_excavate_hero_level_limit, "hero_level_not_meet");
}

// Finds the guards by their number and refuses when there are none, so callers can write to the
// result without checking it.
Message guardsOf(const Message& mine, std::int64_t team) {
  for (const Message& guards : mine["_guards"].records()) {
    if (guards["_team"].integer() == team) return guards;
  }
  throw Refusal{"excav_team_not_found"};
}

// As in the crusade, a fight whose end was never told counts as left.
void startMineFight(Visit& visit, const Request& request) {
  Message excavation = excavationOf(visit);
  endAttackInTime(visit, excavation);
  Message mine = findMine(excavation, request.id("_excavate_id"));
  // Kept in the record because the end of the fight asks hiredFor again and must get the same
  // answer as here.
  excavation["_with_hired"] = request.number("_use_hire", 0, 1);
  const Field hired = hiredFor(excavation);
  visit.need(hired.present() || !excavation["_with_hired"].flag(), "no_such_hired_hero");
  std::vector<std::int64_t> team = request.team("_heroids", kindOfHired(hired));
  for (std::int64_t tid : team) {
    // The hired hero is exempt from the level limit, which is checked on the player's own heroes.
    if (tid != kindOfHired(hired)) needGrown(visit, tid);
  }
  // A mine whose _since lies ahead is still preparing and cannot be attacked.
  visit.need(!isOwn(mine) && visit.now() >= mine["_since"].integer(), "illegal_battle_mine_id");
  Message guards = guardsOf(mine, request.id("_team_id"));
  visit.need(!isBeaten(guards), "excav_team_defeated");
  int stage = stageOf(mine, guards);
  int cost = qv::stageProfile(stage)->vitalityCost;
  visit.need(visit.player.getVitality() >= cost, "excav_vitality_not_enough");
  // The player must have the full cost, but pays it less the return. With a cost of 6 and a return
  // of 5, addVitality gets -1.
  visit.player.addVitality(qv::stageProfile(stage)->vitalityReturn - cost);
  // Going on against further guards of the same mine keeps the wounds and the clock of the attack.
  // Another mine starts both afresh and needs room, as it may become the player's own.
  if (excavation["_attacked"].integer() != mine["_id"].integer()) {
    needRoom(visit, excavation);
    excavation.clear("_heroes");
    excavation["_attack_time"] = visit.now();
  }
  // Comes after the clearing above, so that heroes who fell at another mine may fight here.
  needAlive(team, excavation["_heroes"], hired);
  const std::int64_t seed = seedOfFight(visit, excavation["_rseed"]);
  // The end of the fight takes mine, guards and attackers from these fields and not from its
  // request.
  excavation["_attacked"] = mine["_id"].integer();
  excavation["_team"] = guards["_team"].integer();
  excavation["_attackers"] = team;
  Message reply = visit.reply["_excavate_reply"]["_excavate_start_battle_reply"].makeRecord();
  reply["_result"] = "success";
  reply["_rseed"] = seed;
  for (const qv::Guard& guard : defendersOf(mine, guards)) {
    reply["_hero_bases"].add(guard.base);
    reply["_hero_dynas"].add(guard.dyna);
  }
}

// The fight that has begun.
battle::BattleSetup mineFightSetup(Visit& visit, const Message& excavation, const Message& mine,
                                   const Message& guards) {
  // Everything comes from what the start has stored, so the setup has to be built before closing
  // the fight changes the heroes' states and the guards.
  battle::BattleSetup setup;
  setup.mode = battle::BattleMode::Excavation;
  setup.stage_id = stageOf(mine, guards);
  setup.seed = excavation["_rseed"].integer();
  setup.excavate_type_id = mine["_kind"].int32();
  const Field hired = hiredFor(excavation);
  addTeam(setup, fighters(visit, excavation["_attackers"].integers(), hired), excavation["_heroes"], hired);
  // Both lists grow in step: the state at a place belongs to the enemy at the same place. The
  // start of the fight sent the defenders out from the same call.
  for (const qv::Guard& guard : defendersOf(mine, guards)) {
    setup.enemies.push_back(qv::battleHero(guard.base));
    setup.enemy_states.push_back(qv::carriedState(guard.dyna));
  }
  setup.enemy_is_bot = isWild(guards);
  return setup;
}

// Who stays to work a mine that was won: those who fought for it and work nowhere else. When there is nobody,
// it waits until the player sends somebody.
std::vector<std::int64_t> newGarrison(Visit& visit, const Message& excavation) {
  const std::int64_t hiredKind = kindOfHired(hiredFor(excavation));
  std::vector<std::int64_t> garrison;
  for (std::int64_t tid : excavation["_attackers"].integers()) {
    // The hired hero is sorted out first, so visit.hero is not asked for somebody who is not the
    // player's.
    if (tid != hiredKind && visit.hero(tid).state() == "idle") garrison.push_back(tid);
  }
  return garrison;
}

// A team learns from a lost fight, too, unless it left.
void bookMineFight(Visit& visit, const Message& excavation, const battle::BattleExit& exit) {
  if (exit.result == battle::resultVictory) {
    qv::takeStageReward(visit.player, exit.stage_id, std::nullopt,
                        fighters(visit, excavation["_attackers"].integers(), hiredFor(excavation)), {});
  } else if (exit.result != battle::resultQuit) {
    qv::takeStageExp(visit.player, exit.stage_id);
  }
}

// For the verification workers, and for whomever the player shows it to. Wild guards have a name in every
// language, so the record holds their number alone.
void recordFight(Visit& visit, const Message& excavation, const Message& guards,
                 const std::vector<qv::Guard>& defenders, const battle::BattleSetup& setup,
                 const battle::BattleExit& exit) {
  // Two records are filled side by side: this one goes to the check, and the one below is kept for
  // showing. Both list the same defenders, as they stood before the fight.
  Message record("bcdown", "excav_check_msg");
  record["_oppo_type"] = isWild(guards) ? "monster" : "others";
  record["_oppo_userid"] = guards["_team"].integer();
  Message shown = qv::downmsg("battle_record");
  shown["_oppo_userid"] = guards["_team"].integer();
  for (const qv::Guard& guard : defenders) {
    record["_oppo_heroes"].add(guard.base);
    shown["_oppo_heroes"].add(guard.base);
  }
  const std::vector<qv::HeroPtr> team =
      fighters(visit, excavation["_attackers"].integers(), hiredFor(excavation));
  askForCheck(visit, qv::CheckMode::excav, record, team, setup, exit);
  // Wild guards get an empty summary, since there is no rival to take one from.
  keepFight(visit, shown, isWild(guards) ? qv::downmsg("user_summary") : rivalOf(guards).summary(), team,
            setup, exit);
}

// The last guards are beaten. The player gets what they had dug up, and leaves a garrison.
void takeMine(Visit& visit, Message excavation, Message mine, Message reply) {
  const auto kind = kindOf(mine);
  // The yield has to be worked out before the guards are cleared and _since is moved. When the
  // robber's share is nothing, the reply has no reward at all.
  if (const int plunder = qv::excavation::robbersShare(*kind, minedBy(mine, visit.now())); plunder > 0) {
    qv::excavation::writeReward(*kind, plunder, reply["_reward"].makeRecord());
    qv::excavation::takeReward(visit.player, reply["_reward"].record());
  }
  // Chosen while the heroes are still idle and the hired one is still on record. Both change
  // further down.
  std::vector<std::int64_t> garrison = newGarrison(visit, excavation);
  mine.clear({"_guards", "_raided"});
  mine["_own"] = true;
  mine["_garrison"] = garrison;
  // The start lies in the future, so describeMine reports the mine as preparing until then. With a
  // prepareTime of 600 it is occupied ten minutes from now.
  mine["_since"] = visit.now() + kind->prepareTime;
  qv::sendHeroesMining(visit.player, {garrison.begin(), garrison.end()});
  excavation["_attacked"] = 0;
  if (excavation["_found"].integer() == mine["_id"].integer()) excavation["_found"] = 0;
  excavation.clear({"_heroes", "_hired", "_with_hired"});
  // Described after the marks are reset. While _attacked still named this mine, it would show as
  // in battle.
  describeMine(visit, excavation, mine, reply["_excavate"].makeRecord());
}

// What the fight with these guards has brought, and what it has cost.
void closeMineFight(Visit& visit, Message excavation, Message mine, Message guards,
                    const battle::BattleExit& exit, Message reply) {
  // Marks the fight as over, so a second request to end it is refused.
  excavation["_team"] = 0;
  // A fight that was left keeps its seed for the next start. One that was fought to its end gives
  // it up.
  if (exit.result != battle::resultQuit) excavation.clear("_rseed");
  carryTeam(excavation["_heroes"], excavation["_hired"], exit);
  // The guards' former states are replaced by those at the end of the fight, so their wounds last
  // until the next attempt.
  guards.clear("_heroes");
  for (const battle::EndState& end : exit.oppo_heroes) {
    Message state = guards["_heroes"].add();
    state["_tid"] = end.heroid;
    writeState(end, state);
  }
  reply["_result"] = exit.result == battle::resultVictory ? "victory" : "defeat";
  bookMineFight(visit, excavation, exit);
  // A victory over one team is not enough: the mine falls when all its guards are beaten. The list
  // is not empty here, since the guards just fought came from it.
  std::vector<Message> teams = mine["_guards"].records();
  if (std::all_of(teams.begin(), teams.end(), isBeaten)) takeMine(visit, excavation, mine, reply);
}

void endMineFight(Visit& visit, const Request& request) {
  Message excavation = excavationOf(visit);
  visit.need(excavation["_team"].integer() != 0, "excav_battle_not_start");
  Message mine = findMine(excavation, excavation["_attacked"].integer());
  Message guards = guardsOf(mine, excavation["_team"].integer());
  const battle::BattleSetup setup = mineFightSetup(visit, excavation, mine, guards);
  const battle::BattleExit exit = fightAgain(setup, request);
  // Recorded before the fight is closed, because closing overwrites the guards' states and may
  // remove the guards altogether.
  recordFight(visit, excavation, guards, defendersOf(mine, guards), setup, exit);
  closeMineFight(visit, excavation, mine, guards, exit,
                 visit.reply["_excavate_reply"]["_excavate_end_battle_reply"].makeRecord());
}

// The player's heroes join those of a mate who has called, and the mine is the player's, too.
void followCall(Visit& visit, Message excavation, std::int64_t id) {
  // Leaves everything as it is when the id is not that of a mine the player was called to, which
  // is the usual case of changing a garrison.
  const auto mine = calledTo(visit, id);
  if (!mine) return;
  needRoom(visit, excavation);
  excavation["_mines"].add(mine->copy());
  // The call is used up, so the mine is not added a second time.
  excavation.clear("_call");
}

void setGarrison(Visit& visit, const Request& request) {
  Message excavation = excavationOf(visit);
  // Runs before the mine is looked up, so that one the player was called to is already among his
  // own.
  followCall(visit, excavation, request.id("_excavate_id"));
  const std::int64_t id = request.id("_excavate_id");
  std::vector<std::int64_t> team = request.team("_tid");
  closeEmptyMines(visit, excavation);
  Message reply = visit.reply["_excavate_reply"]["_set_excavate_team_reply"].makeRecord();
  const std::vector<Message> mines = excavation["_mines"].records();
  const auto found = std::find_if(mines.begin(), mines.end(),
                                  [id](const Message& mine) { return mine["_id"].integer() == id; });
  // The player took his time, and learns what has become of the mine.
  if (found == mines.end() || !isOwn(*found)) {
    // A mine that is gone has expired; one that is there but not the player's has fallen.
    reply["_result"] = found == mines.end() ? "expired" : "fall";
    return;
  }
  std::vector<std::int64_t> before = (*found)["_garrison"].integers();
  // The old garrison is released before the new team is checked, so that heroes who stay count as
  // idle. Going from heroes 3 and 5 to 5 and 7, hero 5 passes without the level check and hero 7
  // has to meet it.
  qv::releaseHeroes(visit.player, {before.begin(), before.end()});
  for (std::int64_t tid : team) {
    visit.need(visit.hero(tid).state() == "idle", "hero_state_illegal");
    // Whoever was left to hold it may stay.
    if (std::find(before.begin(), before.end(), tid) == before.end()) needGrown(visit, tid);
  }
  qv::sendHeroesMining(visit.player, {team.begin(), team.end()});
  changeGarrison(visit, *found, team);
  reply["_result"] = "success";
}

void giveUp(Visit& visit, const Request& request) {
  Message excavation = excavationOf(visit);
  const Message mine = findMine(excavation, request.id("_mine_id"));
  Message reply = visit.reply["_excavate_reply"]["_drop_excavate_reply"].makeRecord();
  reply["_result"] = "success";
  // A mine of the player's own pays out before it goes. A mere find is dropped without a reward.
  if (isOwn(mine)) {
    closeMine(visit, excavation, mine, reply["_reward"].makeRecord());
  } else {
    removeMine(excavation, mine["_id"].integer());
  }
}

void callOff(Visit& visit, const Request&) {
  endAttack(excavationOf(visit));
  visit.reply["_excavate_reply"]["_clear_excavate_battle_reply"]["_result"] = "success";
}

void withdraw(Visit& visit, const Request& request) {
  std::int64_t tid = request.id("_hero_id");
  for (Message mine : excavationOf(visit)["_mines"].records()) {
    // A copy of the list, so the refusal for the last defender leaves the stored garrison
    // untouched.
    std::vector<std::int64_t> garrison = mine["_garrison"].integers();
    // Nothing erased means that the hero does not work in this mine, and the search goes on.
    if (std::erase(garrison, tid) == 0) continue;
    visit.need(!garrison.empty(), "last_mine_defend_hero");
    changeGarrison(visit, mine, garrison);
    qv::releaseHeroes(visit.player, {static_cast<int>(tid)});
    visit.reply["_excavate_reply"]["_withdraw_excavate_hero_reply"]["_result"] = "success";
    return;
  }
  throw Refusal{"mining_hero_not_found"};
}

void invitation(Visit& visit, const Request& request) {
  Message reply = visit.reply["_excavate_reply"]["_query_excavate_def_reply"].makeRecord();
  const auto mine = calledTo(visit, request.id("_mine_id"));
  // The first guards of the mine must be those of the mate named in the request. Otherwise the
  // reply stays empty instead of being refused.
  if (!mine || (*mine)["_guards"].records().front()["_team"].integer() != request.id("_applier_uid")) return;
  // The mine is shown without being added to the player's. That happens when he sends a team.
  describeMine(visit, excavationOf(visit), *mine, reply["_excavate"].makeRecord());
}

}  // namespace

std::span<const RequestKind> excavationRequests() {
  static constexpr RequestKind requests[] = {
      {"excavate._query_excavate_data", openMines, "Excavate"},
      {"excavate._search_excavate", searchMine, "Excavate"},
      {"excavate._excavate_start_battle", startMineFight, "Excavate"},
      {"excavate._excavate_end_battle", endMineFight, "Excavate"},
      {"excavate._set_excavate_team", setGarrison, "Excavate"},
      {"excavate._drop_excavate", giveUp, "Excavate"},
      {"excavate._clear_excavate_battle", callOff, "Excavate"},
      {"excavate._withdraw_excavate_hero", withdraw, "Excavate"},
      {"excavate._query_excavate_def", invitation, "Excavate"},
  };
  return requests;
}

}  // namespace practice
