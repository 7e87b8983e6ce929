/*
 * Lets a guild open raids and the player fight in them. prepare keeps the raid free for him,
 * startRaidFight stores a copy of the raid with the time and a seed, and endRaidFight replays the
 * fight from that copy and books the outcome. Start must therefore come before end, and the raid
 * has to be unchanged between them, apart from its damages and pool. Raids live in the guild's
 * record, and a Message taken from there writes through to it, which is why copy is called where a
 * change must not be kept.
 */
#include <algorithm>

#include "player/account.h"
#include "player/raids.h"
#include "player/stages.h"
#include "practice/fights.h"
#include "practice/guilds.h"
#include "practice/raids.h"
#include "practice/visit.h"
#include "tables/stages.h"

// The list of a guild's raids, and the player's fights there.
namespace practice {

namespace {

// In seconds. prepare adds them, so the raid is held for 150 seconds, long enough to begin late
// and still fight to the end.
constexpr int secondsToPrepare = 60, longestFight = 90;
constexpr int waves = 3;
// For the most damage that anybody has done in a stage.
constexpr int recordPoints = 20, recordDiamonds = 10;

// Entries are counted on each raid by itself, while the number allowed depends on the player.
int entriesLeft(const Visit& visit, const Message& raid) {
  return qv::raids::entriesInAll(visit.player) - raid["_entries"].int32();
}

// The open raid that has come to that stage, if the player may fight there now. He has won its twin in the
// campaign before.
Message raidToEnter(Visit& visit, std::int64_t stage) {
  visit.need(!raidsRestAt(visit.now()), "guild_stage_can_not_enter");
  const auto profile = qv::stageProfile(static_cast<int>(stage));
  visit.need(
      visit.player.getLevel() >= profile->unlockLevel && qv::getStageStar(visit.player, profile->group) > 0,
      "not_in_stage");
  // Only the stage that a raid has come to can be entered, not one before or after it, and not in
  // a raid that is finished.
  for (const Message& raid : raidsOf(visit)["_raids"].records()) {
    if (raid["_stage"].integer() == stage && raid["_progress"].integer() < wholeRaid) return raid;
  }
  throw Refusal{"not_in_stage"};
}

// What a fight goes on from.
Message standOf(const Message& raid) {
  // Damages and pool are left out, so changes to them do not make endRaidFight take the raid for a
  // different one.
  Message stand = raid.copy();
  stand.clear({"_damages", "_pool"});
  return stand;
}

// The health of the monsters by their slots.
std::vector<std::int64_t> healthOf(const Message& raid) {
  // No stored health means that the wave is untouched. Then each slot with a monster gets full
  // health and each empty one 0: three monsters in the first slots give three full values and two
  // zeros.
  std::vector<std::int64_t> health = raid["_hp"].integers();
  if (!health.empty()) return health;
  const qv::DataRow* wave =
      qv::getDataTable("Battle")->row(raid["_stage"].integer(), raid["_wave"].integer());
  for (int slot = 1; slot <= 5; ++slot) {
    bool there = wave && wave->integer("Monster " + std::to_string(slot) + " ID") > 0;
    health.push_back(there ? wholeRaid : 0);
  }
  return health;
}

void describeRaid(Visit& visit, const Message& raid, Message summary) {
  summary["_id"] = raid["_id"].integer();
  summary["_stage_id"] = raid["_stage"].integer();
  summary["_stage_progress"] = raid["_stage_progress"].integer();
  summary["_left_time"] = entriesLeft(visit, raid);
  summary["_progress"] = raid["_progress"].integer();
  summary["_start_time"] = raid["_since"].integer();
  // Set only while somebody is fighting there.
  if (const auto challenger = challengerOf(visit, raid)) summary["_battle_user_id"] = challenger->uid;
}

void listRaids(Visit& visit, const Request&) {
  Message guild = raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_instance_query"].makeRecord();
  reply["_current_raid_id"] = guild["_highest_raid"].integer();
  for (const Message& raid : guild["_raids"].records()) describeRaid(visit, raid, reply["_summary"].add());
}

void openRaidOfGuild(Visit& visit, const Request& request) {
  std::int64_t id = request.id("_raid_id");
  Message guild = raidsOf(visit);
  needOfficer(visit);
  visit.need(id >= 1 && id <= guild["_highest_raid"].integer(), "guild_stage_can_not_enter");
  std::optional<Message> known = findRaid(visit, id);
  // A raid may be opened for the first time or again once it has progress; one that is open but
  // untouched can't be restarted.
  visit.need(!known || (*known)["_progress"].integer() > 0);
  visit.need(!known || !isFoughtByPlayer(visit, *known), "raid_is_battling_now");
  int cost = raidRules(id)->cost;
  visit.need(guildVitality(visit) >= cost);
  // Writes the present vitality less the cost, and not the stored number less the cost, since
  // guildVitality is what was checked.
  guild["_vitality"] = guildVitality(visit) - cost;
  Message raid = openRaid(visit, id);
  Message reply = visit.reply["_guild_reply"]["_instance_open"].makeRecord();
  reply["_result"] = "success";
  reply["_raid_id"] = id;
  reply["_left_time"] = entriesLeft(visit, raid);
}

// Fights

void detail(Visit& visit, const Request& request) {
  std::int64_t stage = request.id("_stage_id");
  Message reply = visit.reply["_guild_reply"]["_instance_detail"].makeRecord();
  reply["_stage"] = stage;
  for (const Message& raid : raidsOf(visit)["_raids"].records()) {
    const auto rules = raidRules(raid["_id"].integer());
    // The first stage after the raid. With firstStage 10 and 4 stages it is 14; a raid that stands
    // at 12 answers here for 12 and 13, while 10 and 11 fall through to the reply for won stages.
    const int end = rules->firstStage + rules->stages;
    if (stage < raid["_stage"].integer() || stage >= end || raid["_progress"].integer() == wholeRaid)
      continue;
    // A copy, because the lines below may set it back to an untouched first wave, which must not
    // reach the guild's raid.
    Message present = raid.copy();
    if (stage > raid["_stage"].integer()) {
      // Nobody has come there yet.
      present["_stage"] = stage;
      present["_wave"] = 1;
      present.clear("_hp");
    } else if (const auto challenger = challengerOf(visit, raid)) {
      reply["_challenger"]["_uid"] = challenger->uid;
      reply["_challenger"]["_summary"] = challenger->summary();
      reply["_challenger_status"] = "battle";
    }
    reply["_wave"] = present["_wave"].integer();
    reply["_hp"] = healthOf(present);
    return;
  }
  // Won already.
  reply["_wave"] = waves;
  // One zero for each of the five monster slots: nobody is left alive.
  reply["_hp"] = std::vector<std::int64_t>(5);
}

// A raid that is taken or has no entries left gives the answer "fail" instead of a refusal, and
// then nothing is held.
void prepare(Visit& visit, const Request& request) {
  Message raid = raidToEnter(visit, request.id("_stage_id"));
  const bool free = entriesLeft(visit, raid) > 0 && !challengerOf(visit, raid);
  if (free) holdRaids(visit, secondsToPrepare + longestFight);
  Message reply = visit.reply["_guild_reply"]["_instance_prepare"].makeRecord();
  reply["_result"] = free ? "success" : "fail";
  reply["_left_time"] = secondsToPrepare;
}

void startRaidFight(Visit& visit, const Request& request) {
  Message raid = raidToEnter(visit, request.id("_stage_id"));
  // Checked again although prepare did so, since a start needs no earlier prepare and somebody may
  // have begun meanwhile.
  visit.need(!challengerOf(visit, raid), "raid_is_battling_now");
  visit.need(entriesLeft(visit, raid) > 0, "start_raid_instance_daily_full");
  // The entry has to be counted before standOf copies the raid. Counted afterwards, it would make
  // the copy differ from the raid, and endRaidFight would refuse the fight.
  raid["_entries"] = raid["_entries"].integer() + 1;
  std::int64_t seed = visit.seed();
  Message guild = guildOf(visit);
  guild["_fighting"] = standOf(raid);
  guild["_fight_time"] = visit.now();
  guild["_rseed"] = seed;
  visit.record.refreshCommonRecord("enterRaid");
  Message reply = visit.reply["_guild_reply"]["_instance_start"].makeRecord();
  reply["_rseed"] = seed;
  reply["_instance_info"]["_raid_id"] = raid["_id"].integer();
  reply["_instance_info"]["_wave_index"] = raid["_wave"].integer();
  reply["_instance_info"]["_hp_info"] = raid["_hp"].integers();
}

// Lets the verification workers check the fight, too, when there are any.
void askForRaidCheck(Visit& visit, const battle::BattleSetup& setup, const std::vector<qv::HeroPtr>& team,
                     const battle::BattleExit& exit) {
  // Without workers there is no callback, and the fight stands as the server replayed it.
  if (!visit.accounts.fought) return;
  Message record("bcdown", "guild_check_msg");
  record["_userid"] = visit.account.userId();
  record["_rseed"] = setup.seed;
  record["_oprations"] = exit.operations;
  record["_stageid"] = setup.stage_id;
  for (const qv::HeroPtr& hero : team) record["_self_heroes"].add(hero->data.value());
  record["_start_wave"] = setup.wave;
  // A setup without health values adds nothing to the starting list.
  for (double share : setup.hp_info.value_or(std::vector<double>())) record["_hp_start"].add(share);
  record["_end_wave"] = exit.wave;
  record["_dps"] = exit.damage;
  for (int share : exit.hp_info) record["_hp_end"].add(share);
  visit.accounts.fought(qv::CheckMode::guild, record);
}

void endRaidFight(Visit& visit, const Request& request) {
  // Comes first so that the fight is over whichever way the request goes on, be it quit, refused
  // or booked.
  const Message fought = leaveRaidFight(visit);
  Message reply = visit.reply["_guild_reply"]["_instance_end"].makeRecord();
  Message& stored = visit.account.stored;
  if (request.number("_result", 0, 3) == battle::resultQuit) {
    stored.clear("_lent");
    reply["_result"] = "canceled";
    return describeRaid(visit, fought, reply["_summary"].makeRecord());
  }
  const std::optional<Message> raid = findRaid(visit, fought["_id"].integer());
  // The stored copy must match the raid as it is now in every remaining field. If the raid has
  // moved on or been opened anew, the result would belong to a state that no longer exists.
  visit.need(raid && standOf(*raid).serialize() == fought.serialize(), "excav_battle_timeout");
  // Built from the copy and the seed of the start, so that the replay meets the same monsters and
  // the same chances. The seed must therefore outlast leaveRaidFight.
  const battle::BattleSetup setup = raidSetup(fought, guildOf(visit)["_rseed"].integer());
  const auto [team, exit] = fightAgain(visit, setup, request, stored["_lent"]);
  askForRaidCheck(visit, setup, team, exit);
  // Only now, as the replay above still needs the lent heroes.
  stored.clear("_lent");
  reply["_result"] = "success";
  // Read from the copy of the start, because bookFight moves the raid itself on.
  reply["_stage_old_progress"] = fought["_stage_progress"].integer();
  RaidFighter fighter{visit.account.userId(), summaryOf(visit.player), {}};
  for (const qv::HeroPtr& hero : team) fighter.heroes.push_back(hero->data);
  const RaidOutcome outcome = bookFight(visit, *raid, fighter, exit);
  if (outcome.reward != 0) reply["_apply_rewards"].add(outcome.reward);
  describeRaid(visit, *raid, reply["_summary"].makeRecord());
  // Holds the old record when this fight has beaten it, and is empty otherwise. The reply only
  // announces the points and diamonds; the two calls below pay them.
  if (outcome.brokenRecord) {
    reply["_break_history"].makeRecord().set(qv::Value::record({{"_guildpoint", recordPoints},
                                                                {"_diamond", recordDiamonds},
                                                                {"_old_damage", *outcome.brokenRecord},
                                                                {"_new_damage", exit.damage}}));
    visit.player.addPoint("guildpoint", recordPoints);
    visit.player.addrmb(recordDiamonds);
  }
  // Gold goes by the damage of the replay and is paid whether or not the stage was won; the guild
  // points below need a finished one.
  visit.player.addMoney(qv::raidGold(visit.player, exit.damage));
  if (outcome.finished) visit.player.addPoint("guildpoint", qv::raidStagePoints);
  qv::takeStageReward(visit.player, exit.stage_id, std::nullopt, team, {});
}

}  // namespace

// The dotted names match the place of the answers, which all lie inside the guild reply.
std::span<const RequestKind> raidRequests() {
  static constexpr RequestKind requests[] = {
      {"guild._instance_query", listRaids, everywhere},
      {"guild._instance_open", openRaidOfGuild, everywhere},
      {"guild._instance_detail", detail, everywhere},
      {"guild._instance_prepare", prepare, everywhere},
      {"guild._instance_start", startRaidFight, everywhere},
      {"guild._instance_end", endRaidFight, everywhere},
  };
  return requests;
}

}  // namespace practice
