/*
 * Carries the rules of a guild raid fight, from the check of the team to the booking of its
 * result. The start reply is used twice: `begin` books it for the player, while `complete` takes
 * the raid's wave and remaining health from it into the battle. After the fight, `book` joins what
 * the battle measured with what the server answers, and pays out gold, points and loot.
 */
#include "screens/campaign/raidfight.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "host/log.h"
#include "player/raids.h"
#include "player/record.h"
#include "player/stages.h"
#include "screens/prepare/savedteams.h"

namespace qv::ui {

namespace {

// The type is what `player.remembered` is asked by, so `lastTeam` and `keepTeam` must both use it
// to meet the same record.
struct RaidTeam {
  std::vector<int> heroes;
};

}  // namespace

RaidFight::RaidFight(int stage, int seconds)
    : Fight({.hiring = Hiring{.from = "stage", .stage = stage}, .seconds = seconds},
            battle::BattleMode::GuildRaid, stage) {}

std::string RaidFight::listTitle(HeroList /*list*/, int secondsLeft) const {
  return T(LSTR("battleprepare.1.10.1.003"), secondsLeft);
}

std::vector<HeroPtr> RaidFight::lastTeam() const {
  return heroesOf(player.remembered<RaidTeam>().heroes);
}

void RaidFight::keepTeam(const Lineup& lineup) const {
  player.remembered<RaidTeam>().heroes = lineup.ownTids();
}

// The first reason found is the one shown: the level of the stage, then the rules common to all
// fights, then the hours in which raids rest. The hour is the server's, so the clock of the device
// has no say.
std::optional<StartRefusal> RaidFight::checkStart(const Lineup& lineup) const {
  if (const auto tooEarly = checkStageLevel(stage)) return tooEarly;
  if (const auto refusal = Fight::checkStart(lineup)) return refusal;
  if (!raids::raidsRest(serverDate().hour)) return std::nullopt;
  return StartRefusal{T(LSTR("battleprepare.1.10.1.001"))};
}

StartMessage RaidFight::startMessage(const Lineup& /*lineup*/) const {
  StartMessage start{.message = upmsg("guild"), .withDigest = true};
  start.message["_instance_start"]["_stage_id"] = stage;
  return start;
}

void RaidFight::begin(const Message& reply) const {
  payVitality();
  raids::takeStart(player, reply["_instance_info"].record());
  record.refreshCommonRecord("enterRaid");
  player.loots = reply["_loots"].integers();
  for (const Message& drop : reply["_hp_drop"].records()) player.hpLoots.push_back(readHpLoot(drop));
}

void RaidFight::complete(battle::BattleSetup& setup, const Message& reply) const {
  const Message raid = reply["_instance_info"].record();
  setup.raid_id = raid["_raid_id"].int32();
  // Wave 1 stands in when the reply names none.
  setup.wave = raid["_wave_index"].int32(1);
  const std::vector<std::int64_t> health = raid["_hp_info"].integers();
  // Health left over from earlier fights. Without a list `hp_info` is not touched, so the battle
  // is not handed an empty one.
  if (!health.empty()) setup.hp_info = std::vector<double>(health.begin(), health.end());
}

void RaidFight::ended(const battle::BattleExit& exit) const {
  if (exit.result == battle::resultTimeOut) host::KorvaxLog("guildInstance_mode time out");
}

// A raid that runs out of time has still done damage to be booked, so it goes on to the result
// where the common rule might not.
bool RaidFight::leadsToResult(const battle::BattleExit& exit) const {
  return exit.result == battle::resultTimeOut || Fight::leadsToResult(exit);
}

std::optional<BattleOutcome> RaidFight::book(const battle::BattleExit& exit, const Message& reply) const {
  const Message summary = reply["_summary"].record();
  BattleOutcome result = outcomeOf(exit);
  // Set whatever the exit says, since any damage brings the guild forward.
  result.victory = true;
  GuildInstanceData& raid = result.guildInstanceData.emplace();
  raid.damage = exit.damage;
  raid.oldProgress = reply["_stage_old_progress"].int32();
  raid.nowProgress = summary["_stage_progress"].int32();
  // `takeEnd` tells whether the raid stage is finished. Then the progress from the summary gives
  // way to the full value and the stage's points are added. This has to come before the points are
  // paid below.
  if (raids::takeEnd(player, exit.stage_id, summary)) {
    raid.nowProgress = raids::wholePercent;
    raid.guildCoin = raidStagePoints;
  }
  // Gold follows from the damage alone, so a fight that was lost or timed out pays as well.
  raid.gold = static_cast<int>(raidGold(player, exit.damage));
  player.addMoney(raid.gold);
  player.addPoint("guildpoint", raid.guildCoin);
  // Comes only with some replies. Its guild points are paid on top of those for a finished stage.
  if (reply.has("_break_history")) {
    raid.breakHistory = reply["_break_history"].record();
    player.addPoint("guildpoint", (*raid.breakHistory)["_guildpoint"].integer());
    player.addPoint("diamond", (*raid.breakHistory)["_diamond"].integer());
  }
  for (std::int64_t id : reply["_rewards"].integers())
    result.loots.push_back({itemType(static_cast<int>(id)), static_cast<int>(id)});
  // Counts repeated ids, unlike the loop above, which lists each one separately: 7, 7, 9 becomes
  // two of 7 and one of 9.
  for (std::int64_t id : reply["_apply_rewards"].integers()) ++raid.specialLoots[static_cast<int>(id)];
  // Stays last, because it takes the loots gathered above.
  takeStageReward(player, exit.stage_id, std::nullopt, teamOf(exit, result), result.loots);
  return result;
}

}  // namespace qv::ui
