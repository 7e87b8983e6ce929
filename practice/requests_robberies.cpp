/*
 * Shows the player the raids on the mines, replays them, and pays out vitality for each one.
 * Everything starts from the list of attacks in the player's excavation, where the battle itself
 * lies as text and is parsed anew for each request. That battle is told from the raider's side, so
 * whatever goes to the player is turned round: a raider's victory is the player's loss, and the
 * raider's opponent is the player's own team.
 */
#include "practice/fights.h"
#include "practice/mines.h"

// Others attack the player's mines.
namespace practice {

namespace {

// Looks through the stored attacks in order and refuses the request when no id fits, so callers
// need no check of their own. claimDefence writes to what it gets from here, so this has to stay
// the stored attack and not become a detached copy.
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
  // Asking for the list counts as having read it, so the mark is cleared even if there are no
  // attacks.
  excavationOf(visit)["_unread"] = 0;
  Message reply = visit.reply["_excavate_reply"]["_query_excavate_history_reply"].makeRecord();
  for (const Message& attack : excavationOf(visit)["_attacks"].records()) {
    Message record = recordOfRobbery(attack);
    Message entry = reply["_excavate_history"].add();
    entry["_id"] = attack["_id"].integer();
    entry["_excavate_id"] = record["_param1"].integer();
    // Only the word "victory" is a raider's win; any other result counts as a successful defence.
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
    // The state after the battle is kept apart from the heroes and joined by `_tid`. A hero
    // without such a state is still listed, but gets no `_dyna`.
    for (const Message& end : ends.records()) {
      if (end["_tid"].integer() == hero["_tid"].integer()) writeState(end, entry["_dyna"].makeRecord());
    }
  }
  Message summary = side["_player"].makeRecord();
  // The raider's prefix is "_", which makes `_level` but would make `_name`, so his name is taken
  // from `_username` instead. With "_oppo_" the same lines read `_oppo_name` and `_oppo_level`.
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
  // This reply says "defeat" and "victory" where the list says "lose" and "win".
  battle["_result"] = record["_result"] == "victory" ? "defeat" : "victory";
  // The sides cross over here: `_oppo_heroes` with the defenders become the player's team,
  // `_self_heroes` with the attackers the enemy's.
  describeSide(record, "_oppo_heroes", attack["_defenders"], "_oppo_", battle["_self_team"].makeRecord());
  describeSide(record, "_self_heroes", attack["_attackers"], "_", battle["_oppo_team"].makeRecord());
}

void replayRobbery(Visit& visit, const Request& request) {
  visit.reply["_query_replay"]["_record"] = recordOfRobbery(findAttack(visit, request.id("_record_index")));
}

void claimDefence(Visit& visit, const Request& request) {
  Message attack = findAttack(visit, request.id("_id"));
  std::int64_t vitality = attack["_vitality"].integer();
  // Zero vitality marks a reward as drawn, so the amount is read first and then cleared, and a
  // second claim for the same attack is refused.
  visit.need(vitality > 0, "excav_def_reward_has_draw");
  attack["_vitality"] = 0;
  visit.player.addVitality(static_cast<int>(vitality));
  visit.reply["_excavate_reply"]["_draw_excavate_def_rwd_reply"]["_result"] = "success";
  visit.reply["_excavate_reply"]["_draw_excavate_def_rwd_reply"]["_draw_vitality"] = vitality;
}

}  // namespace

std::span<const RequestKind> robberyRequests() {
  // The array is static because the returned span only points to it.
  static constexpr RequestKind requests[] = {
      {"excavate._query_excavate_history", listRobberies, "Excavate"},
      {"excavate._query_excavate_battle", report, "Excavate"},
      {"excavate._draw_excavate_def_rwd", claimDefence, "Excavate"},
      {"query_replay", replayRobbery, "Excavate"},
  };
  return requests;
}

}  // namespace practice
