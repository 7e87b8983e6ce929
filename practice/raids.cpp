/*
 * Keeps a guild's raids going between the player's visits and books each fight in them. Nothing
 * runs in the background: when raidsOf is called, it closes old raids, catches up with the robots'
 * fights and shares the spoils that are due. A robot's fight goes through raidSetup and the battle
 * engine to bookFight, which credits the damage, updates the stage's records and leaves wave and
 * health for the next fighter; a victory goes on to finishStage and, after the last stage,
 * finishRaid. The guild's _raided time is the shared clock: fightOn moves it on, challengerOf
 * reads it, holdRaids and leaveRaidFight set it.
 */
#include "practice/raids.h"

#include <algorithm>

#include "battle/engine.h"
#include "core/time.h"
#include "player/account.h"
#include "player/battlerecords.h"
#include "player/raids.h"
#include "practice/guilds.h"
#include "practice/letters.h"
#include "practice/spoils.h"
#include "tables/stages.h"

namespace practice {

namespace {

// The robots' fights, in seconds: from one to the next, how long one takes, and how many are caught up with
// when the player has been away.
constexpr std::int64_t betweenFights = 900, fightTime = 60;
// 24 intervals of 900 seconds: after a long absence the robots' clock goes back six hours at most.
constexpr int mostFightsAtOnce = 24;
// A fight that the player has not ended by then has been given up.
constexpr std::int64_t givenUpAfter = 3600;
constexpr size_t bestOfAStage = 10;

// Whose turn it is to fight next, or nobody's.
std::optional<Robot> nextFighter(Visit& visit) {
  const std::vector<Robot> members = membersOf(visit);
  if (members.empty()) return std::nullopt;
  // The clock moves by 900 for each fight, so the turn passes to the next member: at 9000 with
  // four members it is 10 % 4 = 2, at 9900 it is 11 % 4 = 3.
  const std::int64_t turn = guildOf(visit)["_raided"].integer() / betweenFights;
  return members[static_cast<size_t>(turn) % members.size()];
}

std::optional<Message> raidToFight(Visit& visit) {
  for (const Message& raid : guildOf(visit)["_raids"].records()) {
    if (raid["_progress"].integer() < wholeRaid) return raid;
  }
  return std::nullopt;
}

// He comes with a whole team, as grown as the raid asks for.
void fightAlone(Visit& visit, const Message& raid, const Robot& robot) {
  const auto seed = static_cast<std::uint64_t>(robot.uid - firstRobot);
  const int level = qv::stageProfile(raid["_stage"].integer())->monsterLevel;
  Robot raider = makeRobot(seed, std::max(robot.level, level));
  train(raider);
  battle::BattleSetup setup = raidSetup(raid, visit.seed());
  setup.hero_is_bot = true;
  for (const Message& hero : raider.heroes) setup.heroes.push_back(qv::battleHero(qv::Hero(hero)));
  battle::BattleEngine engine;
  engine.enter(setup);
  engine.run();
  // Made again from the same seed, at the robot's own level: these heroes go into the records,
  // while the trained ones above did the fighting.
  bookFight(visit, raid, {robot.uid, robot.summary(), makeRobot(seed, robot.level).heroes},
            engine.exitReport(engine.result()));
}

bool isPlayerFighting(Visit& visit) {
  const Message guild = guildOf(visit);
  // A fight left open for an hour no longer holds up the others, though _fighting stays until it
  // is left.
  return guild.has("_fighting") && visit.now() - guild["_fight_time"].integer() < givenUpAfter;
}

// What the other members have done since somebody last looked.
void fightOn(Visit& visit) {
  Message guild = guildOf(visit);
  // On the first look, or while the player fights, the clock just starts from now, so the robots
  // have nothing to catch up with.
  if (!guild.has("_raided") || isPlayerFighting(visit)) {
    guild["_raided"] = visit.now();
    return;
  }
  const std::int64_t earliest = visit.now() - mostFightsAtOnce * betweenFights;
  guild["_raided"] = std::max(guild["_raided"].integer(), earliest);
  // A fight counts only when it is over. With the clock at 9000 the next one begins at 9900 and is
  // booked from 9960 on; until then challengerOf names the fighter.
  while (guild["_raided"].integer() + betweenFights + fightTime <= visit.now()) {
    const std::optional<Message> raid = raidToFight(visit);
    const std::optional<Robot> robot = nextFighter(visit);
    // Moved on before the continue, or the loop would never end when there is no raid, no robot or
    // a rest. The fighter is chosen before this, by the same clock that challengerOf reads.
    guild["_raided"] = guild["_raided"].integer() + betweenFights;
    if (!raid || !robot || raidsRestAt(guild["_raided"].integer())) continue;
    fightAlone(visit, *raid, *robot);
    joinSomeQueue(visit);
  }
}

void closeOldRaids(Visit& visit) {
  const auto closes = [&](const Message& raid) {
    const bool isOld = visit.now() - raid["_since"].integer() >= qv::raids::guildInstanceTime;
    return isOld && !isFoughtByPlayer(visit, raid);
  };
  // Shared before the removal below, which drops the raid with all that its record holds.
  for (const Message& raid : guildOf(visit)["_raids"].records()) {
    if (closes(raid)) shareSpoils(visit, raid);
  }
  guildOf(visit)["_raids"].removeIf(closes);
}

Message stageRecord(Visit& visit, std::int64_t stage) {
  Message guild = guildOf(visit);
  for (const Message& known : guild["_stage_records"].records()) {
    if (known["_stage"].integer() == stage) return known;
  }
  // Also reached by mere reading, so looking at a new stage adds an empty record.
  Message fresh = guild["_stage_records"].add();
  fresh["_stage"] = stage;
  return fresh;
}

void creditDamage(Message raid, std::int64_t uid, std::int64_t damage) {
  for (Message known : raid["_damages"].records()) {
    if (known["_uid"].integer() != uid) continue;
    known["_damage"] = known["_damage"].integer() + damage;
    return;
  }
  raid["_damages"].add().set(qv::Value::record({{"_uid", uid}, {"_damage", damage}}));
}

// Everybody's best fight in a stage, the most damage first.
std::vector<Message> bestFights(const Message& record) {
  std::vector<Message> best = record["_best"].records();
  std::ranges::stable_sort(best, std::greater(), [](const Message& one) { return one["_damage"].integer(); });
  return best;
}

// Keeps the fight if it is one of them. Gives the best of all before it, if there was any.
std::optional<std::int64_t> rank(Message record, const RaidFighter& fighter, std::int64_t damage) {
  const std::vector<Message> best = bestFights(record);
  // Taken as a number before anything is written, as the place overwritten below may be the best
  // one itself.
  const std::optional<std::int64_t> former =
      best.empty() ? std::nullopt : std::optional(best.front()["_damage"].integer());
  const auto own =
      std::ranges::find_if(best, [&](const Message& one) { return one["_uid"].integer() == fighter.uid; });
  // His own place, a free one, or that of the weakest.
  Message place = own != best.end() ? *own : best.size() < bestOfAStage ? record["_best"].add() : best.back();
  // A fresh place counts as -1, so that even a fight with 0 damage gets in. An equal result
  // changes nothing: with ten places taken and 500 as the weakest, a newcomer needs 501.
  if (place["_damage"].integer(-1) >= damage) return former;
  Message told = qv::downmsg("dps_rank");
  told["_dps_user"] = fighter.summary;
  told["_dps"] = damage;
  for (const Message& hero : fighter.heroes) summarize(hero, told["_array"]["_heros"].add());
  place["_uid"] = fighter.uid;
  place["_damage"] = damage;
  // Stored as finished text, so that the ranking shows the fighter as he was then; describeRecords
  // parses it again.
  place["_told"] = told.serialize();
  return former;
}

// The last stage has fallen: everybody is paid, and the next raid opens.
void finishRaid(Visit& visit, const Message& raid) {
  const std::int64_t id = raid["_id"].integer();
  Message guild = guildOf(visit);
  const std::int64_t seconds = std::max<std::int64_t>(1, visit.now() - raid["_since"].integer());
  std::vector<Message> times = guild["_raid_times"].records();
  const auto known = std::find_if(times.begin(), times.end(),
                                  [&](const Message& one) { return one["_raid"].integer() == id; });
  Message time = known == times.end() ? guild["_raid_times"].add() : *known;
  time["_raid"] = id;
  // The shortest time stays; without a former one the default is this very time.
  time["_seconds"] = std::min(time["_seconds"].integer(seconds), seconds);
  const qv::Value points =
      qv::Value::record({{"_type", "guildpoint"}, {"_value", raidRules(id)->fastReward}});
  sendLetter(visit, Letter::raidWon, {textOfKey(raidRules(id)->name)},
             {{"_points", qv::Value::list({points})}});
  const std::int64_t next = id + 1;
  if (next > qv::raids::lastRaid() || findRaid(visit, next)) return;
  // Winning an earlier raid again must not lower it.
  guild["_highest_raid"] = std::max(guild["_highest_raid"].integer(), next);
  openRaid(visit, next);
}

// Gives what the guild has won with the stage.
int finishStage(Visit& visit, Message raid) {
  const auto rules = raidRules(raid["_id"].integer());
  const std::vector<int> items = specialLoots(raid["_id"].integer());
  const int reward =
      items.empty() ? 0 : items[static_cast<size_t>(visit.roll(1, static_cast<int>(items.size()))) - 1];
  if (reward != 0) addSpoils(visit, raid, reward);
  raid["_wave"] = 1;
  raid.clear("_hp");
  raid["_stage_progress"] = 0;
  const std::int64_t next = raid["_stage"].integer() + 1;
  // With a first stage of 10 and 5 stages, 14 is the last: 15 is no longer below 10 + 5.
  if (next < rules->firstStage + rules->stages) {
    raid["_stage"] = next;
    return reward;
  }
  // bookFight stays one below wholeRaid, so only from here on does the raid count as done and
  // raidToFight pass it over.
  raid["_stage_progress"] = wholeRaid;
  raid["_progress"] = wholeRaid;
  finishRaid(visit, raid);
  return reward;
}

}  // namespace

bool raidsRestAt(std::int64_t time) {
  return qv::raids::raidsRest(qv::serverDate(time).hour);
}

std::shared_ptr<const qv::RaidProfile> raidRules(std::int64_t id) {
  Visit::need(id >= 1 && id <= qv::raids::lastRaid(), "guild_stage_can_not_enter");
  return qv::raidProfile(static_cast<int>(id));
}

Message raidsOf(Visit& visit) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  Message guild = guildOf(visit);
  if (!guild.has("_highest_raid")) guild["_highest_raid"] = 1;
  // Old raids go first, so that no robot's fight is booked in one that is over.
  closeOldRaids(visit);
  fightOn(visit);
  shareDueSpoils(visit);
  // Where the player has no say in it, somebody else opens a raid.
  if (guild["_raids"].size() == 0 && !qv::guilds::mayManage(ownPost(visit))) {
    const Message raid = openRaid(visit, guild["_highest_raid"].integer());
    sendLetter(visit, Letter::raidOpened, {textOfKey(raidRules(raid["_id"].integer())->name)});
  }
  return guild;
}

std::optional<Message> findRaid(Visit& visit, std::int64_t id) {
  for (const Message& raid : guildOf(visit)["_raids"].records()) {
    if (raid["_id"].integer() == id) return raid;
  }
  return std::nullopt;
}

Message openRaid(Visit& visit, std::int64_t id) {
  std::optional<Message> raid = findRaid(visit, id);
  if (!raid) raid = guildOf(visit)["_raids"].add();
  Message fresh("practice", "raid");
  fresh["_id"] = id;
  fresh["_since"] = visit.now();
  fresh["_stage"] = raidRules(id)->firstStage;
  fresh["_wave"] = 1;
  // The pool outlives a restart of the same raid, while progress, health and damages are dropped
  // by the assignment below.
  for (const Message& piece : (*raid)["_pool"].records()) fresh["_pool"].add(piece);
  raid->assign(fresh);
  return *raid;
}

bool isFoughtByPlayer(Visit& visit, const Message& raid) {
  return isPlayerFighting(visit) && guildOf(visit)["_fighting"]["_id"].integer() == raid["_id"].integer();
}

std::optional<Robot> challengerOf(Visit& visit, const Message& raid) {
  const std::int64_t begin = guildOf(visit)["_raided"].integer() + betweenFights;
  if (isPlayerFighting(visit) || visit.now() < begin || raidsRestAt(begin)) return std::nullopt;
  const std::optional<Message> fought = raidToFight(visit);
  return fought && (*fought)["_id"].integer() == raid["_id"].integer() ? nextFighter(visit) : std::nullopt;
}

void holdRaids(Visit& visit, int seconds) {
  Message guild = guildOf(visit);
  // The next fight begins 900 after the clock: at 10000 with 300 seconds to hold, the clock
  // becomes 9400 and the fight begins at 10300. A later time already set is kept.
  guild["_raided"] = std::max(guild["_raided"].integer(), visit.now() + seconds - betweenFights);
}

battle::BattleSetup raidSetup(const Message& raid, std::int64_t seed) {
  battle::BattleSetup setup;
  setup.mode = battle::BattleMode::GuildRaid;
  setup.stage_id = raid["_stage"].int32();
  setup.seed = seed;
  setup.raid_id = raid["_id"].int32();
  setup.wave = raid["_wave"].int32();
  const std::vector<std::int64_t> health = raid["_hp"].integers();
  if (!health.empty()) setup.hp_info.emplace(health.begin(), health.end());
  return setup;
}

RaidOutcome bookFight(Visit& visit, Message raid, const RaidFighter& fighter,
                      const battle::BattleExit& exit) {
  RaidOutcome outcome;
  // Looked up first, because finishStage moves the raid on to another stage.
  Message record = stageRecord(visit, raid["_stage"].integer());
  creditDamage(raid, fighter.uid, exit.damage);
  const std::optional<std::int64_t> former = rank(record, fighter, exit.damage);
  // The first fight in a stage breaks no record, nor does one that only equals it.
  if (former && exit.damage > *former) outcome.brokenRecord = former;
  if (exit.result != battle::resultVictory) {
    raid["_wave"] = exit.wave;
    raid["_hp"] = std::vector<std::int64_t>(exit.hp_info.begin(), exit.hp_info.end());
    // One short of whole, as only a victory may finish; raidToFight skips a raid whose progress
    // reaches wholeRaid.
    raid["_stage_progress"] = std::min(exit.stage_progress, wholeRaid - 1);
    raid["_progress"] = std::min(exit.progress, wholeRaid - 1);
    return outcome;
  }
  if (!record.has("_first")) {
    Message first = qv::downmsg("first_pass");
    first["_summary"] = fighter.summary;
    first["_pass_time"] = visit.now();
    record["_first"] = first.serialize();
  }
  outcome.finished = true;
  raid["_progress"] = std::min(exit.progress, wholeRaid - 1);
  outcome.reward = finishStage(visit, raid);
  return outcome;
}

void describeRecords(Visit& visit, std::int64_t stage, Message ranking) {
  for (const Message& time : guildOf(visit)["_raid_times"].records()) {
    const auto rules = raidRules(time["_raid"].integer());
    // The time belongs to the whole raid, so it appears under each of its stages.
    if (stage < rules->firstStage || stage >= rules->firstStage + rules->stages) continue;
    const Message guild = describeGuild(visit.account, qv::getGuildId(visit.player));
    ranking["_fast_pass"].makeRecord().set(qv::Value::record({{"_icon", guild["_avatar"].integer()},
                                                              {"_name", guild["_name"].text()},
                                                              {"_id", guild["_id"].integer()},
                                                              {"_time", time["_seconds"].integer()}}));
  }
  const Message record = stageRecord(visit, stage);
  if (record.has("_first"))
    ranking["_first_pass"] = Message::parse("down", "first_pass", record["_first"].text()).value();
  for (const Message& one : bestFights(record))
    ranking["_dps_rank"].add(Message::parse("down", "dps_rank", one["_told"].text()).value());
}

Message leaveRaidFight(Visit& visit) {
  Message guild = guildOf(visit);
  visit.need(guild.has("_fighting"), "excav_battle_not_start");
  // A copy, since the record is cleared in the next step.
  const Message fought = guild["_fighting"].record().copy();
  guild.clear("_fighting");
  // However long he took: the others come after him.
  guild["_raided"] = visit.now();
  // Also when the end is refused.
  visit.standByThis();
  return fought;
}

void giveUpRaid(Visit& visit) {
  // leaveRaidFight refuses when there is no fight; giving up then does nothing.
  if (visit.account.stored["_guild"]["_fighting"].present()) leaveRaidFight(visit);
}

}  // namespace practice
