#include <algorithm>

#include "battle/engine.h"
#include "player/excavationrules.h"
#include "practice/defenders.h"
#include "practice/fights.h"
#include "practice/mines.h"

// Others attack the player's mines.
namespace practice {

namespace {

constexpr int peaceOfNewMine = 3600;
constexpr int vitalityForADefence = 2;
constexpr size_t keptAttacks = 30;

// A robber holds the mine from now on. He takes his part of what was dug up; the rest goes home.
void loseMine(Visit& visit, Message mine, const Rival& robber) {
  const auto kind = kindOf(mine);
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
  const Rival robber{static_cast<std::uint64_t>(visit.seed()), std::max(visit.player.getLevel() - 10, 5)};
  const Robot attacker = robber.robot();
  const std::vector<Message> mates = mine["_guards"].records();
  Message attack = excavation["_attacks"].add();
  bool held = false;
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
    held = engine.result_stars == 0;
    record["_result"] = held ? "defeat" : "victory";
    const battle::BattleExit exit = engine.exitReport(held ? battle::resultDefeat : battle::resultVictory);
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
    excavation["_unread"] = ++unread;
    visit.reply["_notify_msg"].makeRecord();
  }
  excavation["_attacks"].keepLast(keptAttacks);
}

Message findAttack(Visit& visit, std::int64_t id) {
  for (const Message& attack : excavationOf(visit)["_attacks"].records()) {
    if (attack["_id"].integer() == id) return attack;
  }
  throw Refusal{"excav_def_record_not_found"};
}

Message recordOfRobbery(const Message& attack) {
  return Message::parse("down", "battle_record", attack["_record"].text()).value();
}

void listRobberies(Visit& visit, const Request&) {
  excavationOf(visit)["_unread"] = 0;
  Message reply = visit.reply["_excavate_reply"]["_query_excavate_history_reply"].makeRecord();
  for (const Message& attack : excavationOf(visit)["_attacks"].records()) {
    Message record = recordOfRobbery(attack);
    Message entry = reply["_excavate_history"].add();
    entry["_id"] = attack["_id"].integer();
    entry["_excavate_id"] = record["_param1"].integer();
    entry["_result"] = record["_result"] == "victory" ? "lose" : "win";
    entry["_enemy_name"] = record["_username"].text();
    entry["_enemy_svrid"] = 1;
    entry["_enemy_svrname"] = "Home";
    entry["_time"] = attack["_time"].integer();
    entry["_vatility"] = attack["_vitality"].integer();
  }
}

// The side of a battle whose fields begin so; the player's card goes with it.
void describeSide(const Message& record, const std::string& heroes, const Field& ends,
                  const std::string& card, Message side) {
  for (const Message& hero : record.at(heroes).records()) {
    Message entry = side["_hero"].add();
    entry["_base"] = hero;
    for (const Message& end : ends.records()) {
      if (end["_tid"].integer() == hero["_tid"].integer()) writeState(end, entry["_dyna"].makeRecord());
    }
  }
  Message summary = side["_player"].makeRecord();
  summary["_name"] = record.at(card == "_" ? "_username" : card + "name").text();
  for (const char* field : {"level", "avatar", "vip"})
    summary.at("_" + std::string(field)) = record.at(card + field).integer();
}

void report(Visit& visit, const Request& request) {
  Message attack = findAttack(visit, request.id("_id"));
  Message record = recordOfRobbery(attack);
  Message battle =
      visit.reply["_excavate_reply"]["_query_excavate_battle_reply"].makeRecord()["_battles"].add();
  battle["_record_id"] = attack["_id"].integer();
  battle["_record_svrid"] = 1;
  battle["_result"] = record["_result"] == "victory" ? "defeat" : "victory";
  describeSide(record, "_oppo_heroes", attack["_defenders"], "_oppo_", battle["_self_team"].makeRecord());
  describeSide(record, "_self_heroes", attack["_attackers"], "_", battle["_oppo_team"].makeRecord());
}

void replayRobbery(Visit& visit, const Request& request) {
  visit.reply["_query_replay"]["_record"] = recordOfRobbery(findAttack(visit, request.id("_record_index")));
}

void claimDefence(Visit& visit, const Request& request) {
  Message attack = findAttack(visit, request.id("_id"));
  std::int64_t vitality = attack["_vitality"].integer();
  visit.need(vitality > 0, "excav_def_reward_has_draw");
  attack["_vitality"] = 0;
  visit.player.addVitality(static_cast<int>(vitality));
  visit.reply["_excavate_reply"]["_draw_excavate_def_rwd_reply"]["_result"] = "success";
  visit.reply["_excavate_reply"]["_draw_excavate_def_rwd_reply"]["_draw_vitality"] = vitality;
}

}  // namespace

void passTimeInMines(Visit& visit) {
  Message excavation = excavationOf(visit);
  endAttackInTime(visit, excavation);
  closeEmptyMines(visit, excavation);
  attackMines(visit, excavation);
}

std::span<const RequestKind> robberyRequests() {
  static constexpr RequestKind requests[] = {
      {"excavate._query_excavate_history", listRobberies, "Excavate"},
      {"excavate._query_excavate_battle", report, "Excavate"},
      {"excavate._draw_excavate_def_rwd", claimDefence, "Excavate"},
      {"query_replay", replayRobbery, "Excavate"},
  };
  return requests;
}

}  // namespace practice
