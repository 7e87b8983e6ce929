/*
 * Lets made-up robbers attack the mines of the player when time has passed. An attack is fought
 * out at once by the battle engine, against the guarding mates one after another and then against
 * the player's own team. Its last battle is stored in "_attacks" of the excavation, and a lost
 * mine goes to the robber at once. The mines of a player are handled in one pass, and "_raided"
 * keeps a mine from being attacked twice.
 */
#include "practice/robberies.h"

#include <algorithm>

#include "battle/engine.h"
#include "player/excavationrules.h"
#include "practice/defenders.h"
#include "practice/fights.h"
#include "practice/mines.h"

namespace practice {

namespace {

// Counted in seconds from "_since": a mine begun at 10000 is left in peace until 13600.
constexpr int peaceOfNewMine = 3600;
constexpr int vitalityForADefence = 2;
constexpr size_t keptAttacks = 30;

// A robber holds the mine from now on. He takes his part of what was dug up; the rest goes home.
void loseMine(Visit& visit, Message mine, const Rival& robber) {
  const auto kind = kindOf(mine);
  // What was mined, and the name for the letter, have to be read before the fields of the owner
  // are cleared below. With 100 dug up and 70 saved, the letter tells of 100, 30 and 70.
  const double mined = minedBy(mine, visit.now());
  const int dug = static_cast<int>(mined), saved = qv::excavation::ownersShare(*kind, mined);
  const Gap icon = mineIcon(kind->id);
  sendHome(visit, mine, saved, Letter::lostAlone,
           {nameOf(mine), words(robber.robot().name), icon, number(dug), icon, number(dug - saved), icon,
            number(saved)});
  mine.clear({"_own", "_garrison", "_mined", "_changed", "_guards"});
  mine["_since"] = visit.now() + kind->prepareTime;
  station(visit, mine, robber);
}

void defendWithOwnTeam(Visit& visit, const Message& mine, Message record) {
  record["_oppo_userid"] = visit.account.userId();
  writeCard(record, "_oppo_", "_oppo_name", summaryOf(visit.player));
  for (std::int64_t tid : mine["_garrison"].integers()) record["_oppo_heroes"].add(visit.hero(tid).data);
}

void defendWithMate(const Robot& mate, Message record) {
  record["_oppo_userid"] = mate.uid;
  writeCard(record, "_oppo_", "_oppo_name", mate.summary());
  record["_oppo_robot"] = 1;
  for (const Message& hero : mate.heroes) record["_oppo_heroes"].add(hero);
}

Message recordOfRobber(Visit& visit, const Robot& attacker, const Message& mine) {
  Message record = qv::downmsg("battle_record");
  // The last two digits come from the mine, so that attacks in the same second can be told apart:
  // time 5000 and mine 123 give 500023.
  record["_checkid"] = visit.now() * 100 + mine["_id"].integer() % 100;
  record["_userid"] = attacker.uid;
  writeCard(record, "_", "_username", attacker.summary());
  for (const Message& hero : attacker.heroes) record["_self_heroes"].add(hero);
  record["_self_robot"] = 1;
  record["_rseed"] = visit.seed();
  record["_param1"] = mine["_kind"].integer();
  return record;
}

// Somebody a little weaker tries to take a mine of the player. He has to beat the mates there first, and the
// battle that decides is kept.
void attackMine(Visit& visit, Message excavation, Message mine) {
  // Ten levels below the player, but 5 at least: level 40 meets a robber of 30, level 12 one of 5.
  const Rival robber{static_cast<std::uint64_t>(visit.seed()), std::max(visit.player.getLevel() - 10, 5)};
  const Robot attacker = robber.robot();
  const std::vector<Message> mates = mine["_guards"].records();
  Message attack = excavation["_attacks"].add();
  bool held = false;
  // The place after the last mate is the player's own team, hence "<=". Two mates make up to three
  // battles, and the first one that holds ends the attack.
  for (size_t place = 0; place <= mates.size() && !held; ++place) {
    Message record = recordOfRobber(visit, attacker, mine);
    if (place < mates.size()) {
      defendWithMate(rivalOf(mates[place]), record);
    } else {
      defendWithOwnTeam(visit, mine, record);
    }
    qv::battle::BattleEngine engine;
    engine.enter(qv::replaySetup(record, qv::ReplayKind::excavate));
    engine.run();
    // The robber is the attacking side, so no stars for him mean that the mine was held.
    held = engine.result_stars == 0;
    record["_result"] = held ? "defeat" : "victory";
    const battle::BattleExit exit = engine.exitReport(held ? battle::resultDefeat : battle::resultVictory);
    // The states of the battle before go away, and "_id" and "_record" are overwritten too, so one
    // attack keeps one battle.
    attack.clear({"_attackers", "_defenders"});
    carryStates(attack["_attackers"], exit.self_heroes);
    carryStates(attack["_defenders"], exit.oppo_heroes);
    attack["_id"] = record["_checkid"].integer();
    attack["_record"] = record.serialize();
  }
  attack["_time"] = visit.now();
  attack["_vitality"] = held ? vitalityForADefence : 0;
  if (!held) loseMine(visit, mine, robber);
}

void attackMines(Visit& visit, Message excavation) {
  std::int64_t unread = excavation["_unread"].integer();
  for (Message mine : excavation["_mines"].records()) {
    // Where nobody digs there is nothing to rob.
    if (mine["_garrison"].size() == 0 || mine["_raided"].flag()) continue;
    if (visit.now() < mine["_since"].integer() + peaceOfNewMine) continue;
    mine["_raided"] = true;
    attackMine(visit, excavation, mine);
    // The count grows with each attack, whether the mine was held or lost.
    excavation["_unread"] = ++unread;
    visit.reply["_notify_msg"].makeRecord();
  }
  excavation["_attacks"].keepLast(keptAttacks);
}

}  // namespace

// The order matters: an older attack is ended and empty mines are closed first, so that robbers
// come last and find the mines as they are now.
void passTimeInMines(Visit& visit) {
  Message excavation = excavationOf(visit);
  endAttackInTime(visit, excavation);
  closeEmptyMines(visit, excavation);
  attackMines(visit, excavation);
}

}  // namespace practice
