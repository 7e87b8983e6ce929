#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "player/account.h"
#include "player/stages.h"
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
  return guildOf(visit)["_chairman"].flag();
}

int entriesToday(const Visit& visit, const Message& raid) {
  return visit.player.dayTurned(raid["_entered"].integer()) ? 0
                                                            : static_cast<int>(raid["_entries"].integer());
}

int entriesLeft(const Visit& visit, const Message& raid) {
  return lookupDataTable("VIP", "Raid Enter Times", visit.player.vipLevel()).integer() -
         entriesToday(visit, raid);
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

void list(Visit& visit, const Message&) {
  Message guild = raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_instance_query"].makeRecord();
  reply["_current_raid_id"] = guild["_highest_raid"].integer();
  for (const Message& raid : guild["_raids"].records()) describeRaid(visit, raid, reply["_summary"].add());
}

void open(Visit& visit, const Message& request) {
  std::int64_t id = request["_instance_open"]["_raid_id"].integer();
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

void detail(Visit& visit, const Message& request) {
  std::int64_t stage = request["_instance_detail"]["_stage_id"].integer();
  Message reply = visit.reply["_guild_reply"]["_instance_detail"].makeRecord();
  reply["_stage"] = stage;
  for (const Message& raid : raidsOf(visit)["_raids"].records()) {
    if (raid["_stage"].integer() != stage || raid["_progress"].integer() == whole) continue;
    reply["_wave"] = raid["_wave"].integer();
    reply["_hp"] = healthOf(raid);
    return;
  }
  // Won already, or not reached yet.
  reply["_wave"] = waves;
  reply["_hp"] = std::vector<std::int64_t>(5);
}

void prepare(Visit& visit, const Message& request) {
  Message raid = raidAt(visit, request["_instance_prepare"]["_stage_id"].integer());
  Message reply = visit.reply["_guild_reply"]["_instance_prepare"].makeRecord();
  reply["_result"] = entriesLeft(visit, raid) > 0 ? "success" : "fail";
  reply["_left_time"] = secondsToPrepare;
}

void start(Visit& visit, const Message& request) {
  Message raid = raidAt(visit, request["_instance_start"]["_stage_id"].integer());
  visit.need(entriesLeft(visit, raid) > 0, "start_raid_instance_daily_full");
  raid["_entries"] = entriesToday(visit, raid) + 1;
  raid["_entered"] = visit.now();
  guildOf(visit)["_fighting"] = raid["_id"].integer();
  visit.record.refreshCommonRecord("enterRaid");
  Message reply = visit.reply["_guild_reply"]["_instance_start"].makeRecord();
  reply["_rseed"] = visit.seed();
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
  sendMail(visit, visit.account, "The Quartermaster", "Your share of the raid",
           "The guild thanks you for your fights.", {{"_items", qv::Value::list({qv::packItem(item, 1)})}});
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

void finish(Visit& visit, const Message& request) {
  const Field end = request["_instance_end"];
  Message guild = raidsOf(visit);
  std::optional<Message> raid = findRaid(visit, guild["_fighting"].integer());
  visit.need(raid && guild["_fighting"].integer() != 0, "not_in_stage");
  guild["_fighting"] = 0;
  std::vector<qv::HeroPtr> team = fighters(visit, end["_heroes"], visit.account.stored["_lent"].integer());
  visit.account.stored.clear("_lent");
  Message reply = visit.reply["_guild_reply"]["_instance_end"].makeRecord();
  constexpr int quit = 2;
  if (end["_result"].integer() == quit) {
    reply["_result"] = "canceled";
    return describeRaid(visit, *raid, reply["_summary"].makeRecord());
  }
  reply["_result"] = "success";
  reply["_stage_old_progress"] = (*raid)["_stage_progress"].integer();
  int stage = static_cast<int>((*raid)["_stage"].integer());
  std::int64_t damage = std::max<std::int64_t>(end["_damage"].integer(), 0);
  (*raid)["_damage"] = (*raid)["_damage"].integer() + damage;
  (*raid)["_attackers"] = end["_heroes"].integers();
  bool won = end["_result"].integer() == 0;
  if (won) {
    finishStage(visit, *raid, reply);
  } else {
    (*raid)["_wave"] = std::clamp<std::int64_t>(end["_wave"].integer(), 1, waves);
    (*raid)["_hp"] = end["_hp_info"].integers();
    (*raid)["_stage_progress"] = std::clamp<std::int64_t>(end["_stage_progress"].integer(), 0, whole - 1);
  }
  if ((*raid)["_progress"].integer() < whole)
    (*raid)["_progress"] = std::clamp<std::int64_t>(end["_progress"].integer(), 0, whole - 1);
  describeRaid(visit, *raid, reply["_summary"].makeRecord());

  visit.player.addMoney(qv::raidGold(visit.player, damage));
  if (won) visit.player.addPoint("guildpoint", qv::raidStagePoints);
  qv::takeStageReward(visit.player, stage, std::nullopt, team, {});
  serveQueue(visit);
}

// Lists of damage

void ranking(Visit& visit, const Message& request) {
  std::int64_t stage = request["_guild_stage_rank"]["_stage_id"].integer();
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

void damages(Visit& visit, const Message& request) {
  std::optional<Message> raid = findRaid(visit, request["_instance_damage"]["_raid_id"].integer());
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

void rewards(Visit& visit, const Message& request) {
  std::int64_t id = request["_instance_drop"]["_raid_id"].integer();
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
void apply(Visit& visit, const Message& request) {
  const Field wanted = request["_instance_apply"];
  std::int64_t item = wanted["_item_id"].integer();
  Message guild = raidsOf(visit);
  bool withdraws = guild["_wanted"].integer() == item || wanted["_type"] == "cancel";
  visit.need(withdraws || qv::itemType(static_cast<int>(item)) == "equip");
  guild["_wanted"] = withdraws ? 0 : item;
  Message reply = visit.reply["_guild_reply"]["_instance_apply"].makeRecord();
  reply["_result"] = "success";
  reply["_rank"] = withdraws ? 0 : 1;
  describeQueue(visit, item, reply["_app_queue"].makeRecord());
}

void queue(Visit& visit, const Message& request) {
  std::int64_t item = request["_guild_app_queue"]["_item_id"].integer();
  describeQueue(visit, item, visit.reply["_guild_reply"]["_guild_app_queue"].makeRecord());
}

// The player stands first in every queue that he joins, so there is nobody to pass.
void jump(Visit& visit, const Message&) {
  Message guild = raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_guild_jump"].makeRecord();
  reply["_result"] = "fail";
  describeQueue(visit, guild["_wanted"].integer(), reply["_app_queue"].makeRecord());
}

// What the chairman may hand out.
void pool(Visit& visit, const Message&) {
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

void give(Visit& visit, const Message& request) {
  const Field wanted = request["_drop_give"];
  visit.need(isOfficer(visit), "user_not_chairman");
  std::optional<Message> raid = findRaid(visit, wanted["_raid_id"].integer());
  std::int64_t item = wanted["_item_id"].integer();
  visit.need(raid && piecesOf(*raid, item) > 0);
  std::vector<std::int64_t> rest = (*raid)["_pool"].integers();
  rest.erase(std::find(rest.begin(), rest.end(), item));
  (*raid)["_pool"] = rest;
  std::string giver = qv::getName(visit.player);
  visit.reply["_guild_reply"]["_drop_give"]["_result"] = "success";
  if (wanted["_user_id"].integer() == visit.account.userId()) {
    return sendReward(visit, static_cast<int>(item), giver);
  }
  for (const Robot& robot : membersOf(visit)) {
    if (robot.uid == wanted["_user_id"].integer())
      return handOut(visit, static_cast<int>(item), robot.name, giver);
  }
  throw Refusal{"guild_member_not_found"};
}

void history(Visit& visit, const Message&) {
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
    {"guild._instance_query", list},      {"guild._instance_open", open},
    {"guild._instance_detail", detail},   {"guild._instance_prepare", prepare},
    {"guild._instance_start", start},     {"guild._instance_end", finish},
    {"guild._guild_stage_rank", ranking}, {"guild._instance_damage", damages},
    {"guild._instance_drop", rewards},    {"guild._instance_apply", apply},
    {"guild._guild_app_queue", queue},    {"guild._guild_jump", jump},
    {"guild._drop_info", pool},           {"guild._drop_give", give},
    {"guild._items_history", history},
};

}  // namespace

std::span<const RequestKind> raidRequests() {
  return requests;
}

}  // namespace practice
