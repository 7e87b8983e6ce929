#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "player/account.h"
#include "player/stages.h"
#include "practice/fights.h"
#include "practice/guilds.h"
#include "practice/letters.h"
#include "practice/visit.h"

// Guild raids. The player fights them alone: the other members only hold the damage lists company.
namespace practice {

namespace {

using qv::lookupDataTable;

constexpr int whole = 10000;
constexpr int secondsToPrepare = 60;
constexpr std::int64_t lifetime = 7 * 86400;
constexpr int waves = 3;
constexpr int priceOfAJump = 50;
constexpr size_t keptRewards = 30;

const qv::DataRow& raidRow(std::int64_t id) {
  const qv::DataRow* row = qv::getDataTable("Raid")->row(id);
  Visit::need(row, "guild_stage_can_not_enter");
  return *row;
}

bool isOfficer(Visit& visit) {
  return qv::guilds::mayManage(ownPost(visit));
}

std::string entryOf(const Message& raid) {
  return "raid " + std::to_string(raid["_id"].integer());
}

int entriesLeft(const Visit& visit, const Message& raid) {
  return visit.vipLimit("Raid Enter Times") - visit.usedToday(entryOf(raid));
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
  std::vector<std::int64_t> pool = (*raid)["_pool"].integers();
  raid->assign(Message("practice", "raid"));
  (*raid)["_id"] = id;
  (*raid)["_since"] = visit.now();
  (*raid)["_stage"] = raidRow(id).integer("Begin Stage ID");
  (*raid)["_wave"] = 1;
  (*raid)["_pool"] = pool;
  return *raid;
}

// The guild's raids, without those whose time is over. Where the player is not the chairman, somebody else
// opens them.
Message raidsOf(Visit& visit) {
  visit.need(qv::getGuildId(visit.player) != 0, "user_not_in_guild");
  Message guild = guildOf(visit);
  if (!guild.has("_highest_raid")) guild["_highest_raid"] = 1;
  std::vector<Message> open;
  for (const Message& raid : guild["_raids"].records()) {
    if (visit.now() - raid["_since"].integer() < lifetime) open.push_back(raid.copy());
  }
  if (open.size() < guild["_raids"].size()) {
    guild.clear("_raids");
    for (const Message& raid : open) guild["_raids"].add(raid);
  }
  if (open.empty() && !isOfficer(visit)) openRaid(visit, guild["_highest_raid"].integer());
  return guild;
}

// The open raid that has come to that stage.
Message raidAt(Visit& visit, std::int64_t stage) {
  for (const Message& raid : raidsOf(visit)["_raids"].records()) {
    if (raid["_stage"].integer() == stage && raid["_progress"].integer() < whole) return raid;
  }
  throw Refusal{"not_in_stage"};
}

// The health of the monsters by their slots.
std::vector<std::int64_t> healthOf(const Message& raid) {
  std::vector<std::int64_t> health = raid["_hp"].integers();
  if (!health.empty()) return health;
  const qv::DataRow* wave =
      qv::getDataTable("Battle")->row(raid["_stage"].integer(), raid["_wave"].integer());
  for (int slot = 1; slot <= 5; ++slot) {
    bool there = wave && wave->integer("Monster " + std::to_string(slot) + " ID") > 0;
    health.push_back(there ? whole : 0);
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
}

void list(Visit& visit, const Request&) {
  Message guild = raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_instance_query"].makeRecord();
  reply["_current_raid_id"] = guild["_highest_raid"].integer();
  for (const Message& raid : guild["_raids"].records()) describeRaid(visit, raid, reply["_summary"].add());
}

void open(Visit& visit, const Request& request) {
  std::int64_t id = request.id("_raid_id");
  Message guild = raidsOf(visit);
  visit.need(isOfficer(visit), "user_not_chairman");
  visit.need(id >= 1 && id <= guild["_highest_raid"].integer(), "guild_stage_can_not_enter");
  std::optional<Message> known = findRaid(visit, id);
  visit.need(!known || (*known)["_progress"].integer() > 0);
  int cost = raidRow(id).integer("Guild Active Cost");
  visit.need(guildVitality(visit) >= cost);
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
    const qv::DataRow& row = raidRow(raid["_id"].integer());
    const std::int64_t end = row.integer("Begin Stage ID") + row.integer("Stages Count");
    if (stage < raid["_stage"].integer() || stage >= end || raid["_progress"].integer() == whole) continue;
    Message present = raid.copy();
    if (stage > raid["_stage"].integer()) {
      // Nobody has come there yet.
      present["_stage"] = stage;
      present["_wave"] = 1;
      present.clear("_hp");
    }
    reply["_wave"] = present["_wave"].integer();
    reply["_hp"] = healthOf(present);
    return;
  }
  // Won already.
  reply["_wave"] = waves;
  reply["_hp"] = std::vector<std::int64_t>(5);
}

void prepare(Visit& visit, const Request& request) {
  Message raid = raidAt(visit, request.id("_stage_id"));
  Message reply = visit.reply["_guild_reply"]["_instance_prepare"].makeRecord();
  reply["_result"] = entriesLeft(visit, raid) > 0 ? "success" : "fail";
  reply["_left_time"] = secondsToPrepare;
}

void start(Visit& visit, const Request& request) {
  Message raid = raidAt(visit, request.id("_stage_id"));
  visit.useToday(entryOf(raid), visit.vipLimit("Raid Enter Times"), 1, "start_raid_instance_daily_full");
  std::int64_t seed = visit.seed();
  guildOf(visit)["_fighting"] = raid["_id"].integer();
  guildOf(visit)["_rseed"] = seed;
  visit.record.refreshCommonRecord("enterRaid");
  Message reply = visit.reply["_guild_reply"]["_instance_start"].makeRecord();
  reply["_rseed"] = seed;
  reply["_instance_info"]["_raid_id"] = raid["_id"].integer();
  reply["_instance_info"]["_wave_index"] = raid["_wave"].integer();
  reply["_instance_info"]["_hp_info"] = raid["_hp"].integers();
}

void handOut(Visit& visit, int item, std::string_view receiver, std::string_view giver) {
  Message guild = guildOf(visit);
  Message handed = guild["_handed"].add();
  handed["_item"] = item;
  handed["_time"] = visit.now();
  handed["_receiver"] = receiver;
  if (!giver.empty()) handed["_giver"] = giver;
  std::vector<Message> all;
  for (const Message& one : guild["_handed"].records()) all.push_back(one.copy());
  guild.clear("_handed");
  size_t first = all.size() > keptRewards ? all.size() - keptRewards : 0;
  for (size_t i = first; i < all.size(); ++i) guild["_handed"].add(all[i]);
}

void sendReward(Visit& visit, int item, std::string_view giver) {
  std::vector<Gap> gaps = {words(qv::getGuildName(visit.player)), itemIcon(item), number(1)};
  if (!giver.empty()) gaps.insert(gaps.begin() + 1, words(giver));
  sendLetter(visit, visit.account, giver.empty() ? Letter::raidShare : Letter::raidShareGiven, gaps,
             {{"_items", qv::Value::list({qv::packItem(item, 1)})}});
  handOut(visit, item, qv::getName(visit.player), giver);
}

// Whoever queues gets the piece for which he waits.
void serveQueue(Visit& visit) {
  Message guild = raidsOf(visit);
  int wanted = static_cast<int>(guild["_wanted"].integer());
  for (Message raid : guild["_raids"].records()) {
    std::vector<std::int64_t> pool = raid["_pool"].integers();
    auto piece = std::find(pool.begin(), pool.end(), wanted);
    if (wanted == 0 || piece == pool.end()) continue;
    pool.erase(piece);
    raid["_pool"] = pool;
    guild["_wanted"] = 0;
    return sendReward(visit, wanted, "");
  }
}

std::vector<int> specialLoots(std::int64_t raid) {
  std::vector<int> items;
  for (int i = 1; i <= 10; ++i) {
    if (int item = raidRow(raid).integer("Special Loot " + std::to_string(i) + " ID")) items.push_back(item);
  }
  return items;
}

// Moves the raid on to its next stage, or ends it and opens the way to the next raid.
void finishStage(Visit& visit, Message raid, Message reply) {
  const qv::DataRow& row = raidRow(raid["_id"].integer());
  std::vector<int> items = specialLoots(raid["_id"].integer());
  if (!items.empty()) {
    int item = items[static_cast<size_t>(visit.roll(0, static_cast<int>(items.size()) - 1))];
    raid["_pool"].add(item);
    reply["_apply_rewards"].add(item);
  }
  raid["_wave"] = 1;
  raid.clear("_hp");
  raid["_stage_progress"] = 0;
  std::int64_t next = raid["_stage"].integer() + 1;
  if (next < row.integer("Begin Stage ID") + row.integer("Stages Count")) {
    raid["_stage"] = next;
    return;
  }
  raid["_stage_progress"] = whole;
  raid["_progress"] = whole;
  Message guild = guildOf(visit);
  std::int64_t following = raid["_id"].integer() + 1;
  if (guild["_highest_raid"].integer() >= following || !qv::getDataTable("Raid")->row(following)) return;
  guild["_highest_raid"] = following;
  openRaid(visit, following);
}

// The fight that has begun.
battle::BattleSetup setupOf(const Message& guild, const Message& raid) {
  battle::BattleSetup setup;
  setup.mode = battle::BattleMode::GuildRaid;
  setup.stage_id = static_cast<int>(raid["_stage"].integer());
  setup.seed = guild["_rseed"].integer();
  setup.raid_id = static_cast<int>(raid["_id"].integer());
  setup.wave = static_cast<int>(raid["_wave"].integer());
  std::vector<std::int64_t> health = raid["_hp"].integers();
  if (!health.empty()) setup.hp_info.emplace(health.begin(), health.end());
  return setup;
}

void finish(Visit& visit, const Request& request) {
  Message guild = raidsOf(visit);
  std::optional<Message> raid = findRaid(visit, guild["_fighting"].integer());
  visit.need(raid && guild["_fighting"].integer() != 0, "not_in_stage");
  guild["_fighting"] = 0;
  Message reply = visit.reply["_guild_reply"]["_instance_end"].makeRecord();
  Message& stored = visit.account.stored;
  if (request.number("_result", 0, 3) == battle::resultQuit) {
    stored.clear("_lent");
    reply["_result"] = "canceled";
    return describeRaid(visit, *raid, reply["_summary"].makeRecord());
  }
  const auto [team, exit] = fightAgain(visit, setupOf(guild, *raid), request, stored["_lent"]);
  stored.clear("_lent");
  reply["_result"] = "success";
  reply["_stage_old_progress"] = (*raid)["_stage_progress"].integer();
  (*raid)["_damage"] = (*raid)["_damage"].integer() + exit.damage;
  (*raid)["_attackers"] = std::vector<std::int64_t>(exit.heroes.begin(), exit.heroes.end());
  const bool won = exit.result == battle::resultVictory;
  if (won) {
    finishStage(visit, *raid, reply);
  } else {
    (*raid)["_wave"] = exit.wave;
    (*raid)["_hp"] = std::vector<std::int64_t>(exit.hp_info.begin(), exit.hp_info.end());
    (*raid)["_stage_progress"] = std::min(exit.stage_progress, whole - 1);
  }
  if ((*raid)["_progress"].integer() < whole) (*raid)["_progress"] = std::min(exit.progress, whole - 1);
  describeRaid(visit, *raid, reply["_summary"].makeRecord());

  visit.player.addMoney(qv::raidGold(visit.player, exit.damage));
  if (won) visit.player.addPoint("guildpoint", qv::raidStagePoints);
  qv::takeStageReward(visit.player, exit.stage_id, std::nullopt, team, {});
  serveQueue(visit);
}

// Lists of damage

void ranking(Visit& visit, const Request& request) {
  std::int64_t stage = request.id("_stage_id");
  Message reply = visit.reply["_guild_reply"]["_guild_stage_rank"].makeRecord();
  reply["_stage_id"] = stage;
  for (const Message& raid : raidsOf(visit)["_raids"].records()) {
    const qv::DataRow& row = raidRow(raid["_id"].integer());
    std::int64_t place = stage - row.integer("Begin Stage ID");
    if (place < 0 || place >= row.integer("Stages Count") || raid["_damage"].integer() == 0) continue;
    Message own = reply["_dps_rank"].add();
    own["_dps_user"] = summaryOf(visit.player);
    own["_dps"] = raid["_damage"].integer();
    for (std::int64_t tid : raid["_attackers"].integers()) {
      qv::HeroPtr hero = visit.player.getHero(static_cast<int>(tid));
      if (hero) summarize(hero->data, own["_array"]["_heros"].add());
    }
  }
}

void damages(Visit& visit, const Request& request) {
  std::optional<Message> raid = findRaid(visit, request.id("_raid_id"));
  Message reply = visit.reply["_guild_reply"]["_instance_damage"].makeRecord();
  if (!raid) return;
  Message own = reply["_damages"].add();
  own["_challenger"]["_uid"] = visit.account.userId();
  own["_challenger"]["_summary"] = summaryOf(visit.player);
  own["_damage"] = (*raid)["_damage"].integer();
  for (const Robot& robot : membersOf(visit)) {
    Message other = reply["_damages"].add();
    other["_challenger"]["_uid"] = robot.uid;
    other["_challenger"]["_summary"] = robot.summary();
    other["_damage"] = 0;
  }
}

// Rewards. A member queues for one item at a time.

std::int64_t piecesOf(const Message& raid, std::int64_t item) {
  std::vector<std::int64_t> pool = raid["_pool"].integers();
  return std::count(pool.begin(), pool.end(), item);
}

void rewards(Visit& visit, const Request& request) {
  std::int64_t id = request.id("_raid_id");
  serveQueue(visit);
  std::int64_t wanted = guildOf(visit)["_wanted"].integer();
  std::optional<Message> raid = findRaid(visit, id);
  Message reply = visit.reply["_guild_reply"]["_instance_drop"].makeRecord();
  reply["_raid_id"] = id;
  if (wanted != 0) {
    reply["_apply_item_id"] = wanted;
    reply["_rank"] = 1;
  }
  for (int item : specialLoots(id)) {
    Message entry = reply["_items"].add();
    entry["_item_id"] = item;
    entry["_num"] = raid ? piecesOf(*raid, item) : 0;
    entry["_apply_num"] = item == wanted ? 1 : 0;
    entry["_state"] = item == wanted ? "apply" : "no_apply";
    entry["_able_app_count"] = 1;
  }
}

void describeQueue(Visit& visit, std::int64_t item, Message queue) {
  Message guild = raidsOf(visit);
  std::int64_t pieces = 0;
  for (const Message& raid : guild["_raids"].records()) pieces += piecesOf(raid, item);
  bool queues = guild["_wanted"].integer() == item;
  queue["_item_id"] = item;
  queue["_item_count"] = pieces;
  queue["_timeout"] = 0;
  queue["_rank"] = queues ? 1 : 0;
  if (queues) queue["_summary"].add(summaryOf(visit.player));
  queue["_jump_times"] = 0;
  queue["_cost_money"] = priceOfAJump;
}

// Queues for the item, moves there from another one, or withdraws.
void apply(Visit& visit, const Request& request) {
  std::int64_t item = request.id("_item_id");
  Message guild = raidsOf(visit);
  bool withdraws = guild["_wanted"].integer() == item || request.text("_type") == "cancel";
  visit.need(withdraws || qv::itemType(static_cast<int>(item)) == "equip");
  guild["_wanted"] = withdraws ? 0 : item;
  Message reply = visit.reply["_guild_reply"]["_instance_apply"].makeRecord();
  reply["_result"] = "success";
  reply["_rank"] = withdraws ? 0 : 1;
  describeQueue(visit, item, reply["_app_queue"].makeRecord());
}

void queue(Visit& visit, const Request& request) {
  std::int64_t item = request.id("_item_id");
  describeQueue(visit, item, visit.reply["_guild_reply"]["_guild_app_queue"].makeRecord());
}

// The player stands first in every queue that he joins, so there is nobody to pass.
void jump(Visit& visit, const Request&) {
  Message guild = raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_guild_jump"].makeRecord();
  reply["_result"] = "fail";
  describeQueue(visit, guild["_wanted"].integer(), reply["_app_queue"].makeRecord());
}

// What the chairman may hand out.
void pool(Visit& visit, const Request&) {
  Message guild = raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_drop_info"].makeRecord();
  for (const Message& raid : guild["_raids"].records()) {
    if (!raid.has("_pool")) continue;
    Message entry = reply["_items"].add();
    entry["_raid_id"] = raid["_id"].integer();
    Message damage = entry["_dps_list"].add();
    damage["_uid"] = visit.account.userId();
    damage["_dps"] = raid["_damage"].integer();
    for (std::int64_t item : raid["_pool"].integers()) {
      Message piece = entry["_item_info"].add();
      piece["_item_id"] = item;
      piece["_time_out_end"] = 0;
      if (guild["_wanted"].integer() == item) piece["_user_id"].add(visit.account.userId());
    }
  }
  auto add = [&](std::int64_t uid, const Message& summary) {
    Message member = reply["_members"].add();
    member["_uid"] = uid;
    member["_summary"] = summary;
  };
  add(visit.account.userId(), summaryOf(visit.player));
  for (const Robot& robot : membersOf(visit)) add(robot.uid, robot.summary());
}

void give(Visit& visit, const Request& request) {
  visit.need(isOfficer(visit), "user_not_chairman");
  std::optional<Message> raid = findRaid(visit, request.id("_raid_id"));
  std::int64_t item = request.id("_item_id");
  visit.need(raid && piecesOf(*raid, item) > 0);
  std::vector<std::int64_t> rest = (*raid)["_pool"].integers();
  rest.erase(std::find(rest.begin(), rest.end(), item));
  (*raid)["_pool"] = rest;
  std::string giver = qv::getName(visit.player);
  visit.reply["_guild_reply"]["_drop_give"]["_result"] = "success";
  if (request.id("_user_id") == visit.account.userId()) {
    return sendReward(visit, static_cast<int>(item), giver);
  }
  for (const Robot& robot : membersOf(visit)) {
    if (robot.uid == request.id("_user_id")) return handOut(visit, static_cast<int>(item), robot.name, giver);
  }
  throw Refusal{"guild_member_not_found"};
}

void history(Visit& visit, const Request&) {
  Message reply = visit.reply["_guild_reply"]["_items_history"].makeRecord();
  std::vector<Message> handed = raidsOf(visit)["_handed"].records();
  for (auto one = handed.rbegin(); one != handed.rend(); ++one) {
    Message entry = reply["_item_historys"].add();
    entry["_item_id"] = (*one)["_item"].integer();
    entry["_receiver_name"] = (*one)["_receiver"].text();
    entry["_send_time"] = (*one)["_time"].integer();
    if (one->has("_giver")) entry["_sender_name"] = (*one)["_giver"].text();
  }
}

constexpr RequestKind requests[] = {
    {"guild._instance_query", list, everywhere},      {"guild._instance_open", open, everywhere},
    {"guild._instance_detail", detail, everywhere},   {"guild._instance_prepare", prepare, everywhere},
    {"guild._instance_start", start, everywhere},     {"guild._instance_end", finish, everywhere},
    {"guild._guild_stage_rank", ranking, everywhere}, {"guild._instance_damage", damages, everywhere},
    {"guild._instance_drop", rewards, everywhere},    {"guild._instance_apply", apply, everywhere},
    {"guild._guild_app_queue", queue, everywhere},    {"guild._guild_jump", jump, everywhere},
    {"guild._drop_info", pool, everywhere},           {"guild._drop_give", give, everywhere},
    {"guild._items_history", history, everywhere},
};

}  // namespace

std::span<const RequestKind> raidRequests() {
  return requests;
}

}  // namespace practice
