/*
 * Answers what members and officers ask about guild raids: damage done, queues for special loot,
 * and the handing out of pieces. Every handler calls raidsOf before it reads raids or queues, even
 * where the result is not used, and this order has to be kept. A player waits for one item at a
 * time, with 0 meaning none, and changes to a queue are answered with its new state. Pieces lie in
 * the pools of the raids until an officer gives them away.
 */
#include <algorithm>

#include "player/account.h"
#include "player/raids.h"
#include "player/stages.h"
#include "practice/guilds.h"
#include "practice/raids.h"
#include "practice/spoils.h"
#include "practice/visit.h"

// What a guild's raids have brought: who did how much damage, who queues for what, and who gets it.
namespace practice {

namespace {

// In guild points; it is both charged by jump and shown with each queue.
constexpr int priceOfAJump = 50;

// Lists of damage

void ranking(Visit& visit, const Request& request) {
  const std::int64_t stage = request.id("_stage_id");
  // Stages of other types are refused before anything is looked up.
  visit.need(qv::stageType(static_cast<int>(stage)) == "raid");
  raidsOf(visit);
  Message reply = visit.reply["_guild_reply"]["_guild_stage_rank"].makeRecord();
  reply["_stage_id"] = stage;
  describeRecords(visit, stage, reply);
}

// Everybody who belongs to the guild, the player first.
std::vector<Message> everybody(Visit& visit) {
  std::vector<Message> members;
  const auto add = [&](std::int64_t uid, const Message& summary) {
    members.push_back(qv::downmsg("guild_member"));
    members.back()["_uid"] = uid;
    members.back()["_summary"] = summary;
  };
  // The player is no robot and so is not among membersOf; he has to be added by hand.
  add(visit.account.userId(), summaryOf(visit.player));
  for (const Robot& robot : membersOf(visit)) add(robot.uid, robot.summary());
  return members;
}

void damages(Visit& visit, const Request& request) {
  raidsOf(visit);
  const std::optional<Message> raid = findRaid(visit, request.id("_raid_id"));
  Message reply = visit.reply["_guild_reply"]["_instance_damage"].makeRecord();
  // An unknown raid is no error: the reply stays an empty record.
  if (!raid) return;
  // The order is that of the members, not of the damage. Members without a record are left out,
  // and so is damage by somebody who is no longer in the guild.
  for (const Message& member : everybody(visit)) {
    for (const Message& known : (*raid)["_damages"].records()) {
      if (known["_uid"].integer() != member["_uid"].integer()) continue;
      Message one = reply["_damages"].add();
      one["_challenger"] = member;
      one["_damage"] = known["_damage"].integer();
    }
  }
}

// Queues

int rankIn(const std::vector<std::int64_t>& waiting, std::int64_t uid) {
  // Places count from 1, and 0 means not waiting: in a queue of 7, 9, 4 the uid 9 is second, while
  // 5 gets 0.
  const auto place = std::find(waiting.begin(), waiting.end(), uid);
  return place == waiting.end() ? 0 : static_cast<int>(place - waiting.begin()) + 1;
}

void rewards(Visit& visit, const Request& request) {
  const std::int64_t id = request.id("_raid_id");
  raidsOf(visit);
  const std::optional<Message> raid = findRaid(visit, id);
  const std::int64_t wanted = wantedBy(visit, visit.account.userId());
  Message reply = visit.reply["_guild_reply"]["_instance_drop"].makeRecord();
  reply["_raid_id"] = id;
  // Somebody who waits for nothing gets neither field.
  if (wanted != 0) {
    reply["_apply_item_id"] = wanted;
    reply["_rank"] = rankIn(queueFor(visit, wanted), visit.account.userId());
  }
  // The possible loot is listed even if the guild has no such raid; it then shows no pieces.
  for (int item : specialLoots(id)) {
    const int pieces = raid ? static_cast<int>(piecesOf(*raid, item).size()) : 0;
    const int waiting = static_cast<int>(queueFor(visit, item).size());
    Message entry = reply["_items"].add();
    entry["_item_id"] = item;
    entry["_num"] = pieces;
    entry["_apply_num"] = waiting;
    entry["_state"] = item == wanted ? "apply" : "no_apply";
    // Pieces left over once all who wait are served: 3 pieces and 1 waiting leave 2, while 1 piece
    // and 4 waiting leave 0, not -3.
    entry["_able_app_count"] = std::max(0, pieces - waiting);
  }
}

void describeQueue(Visit& visit, std::int64_t item, Message queue) {
  std::vector<Message> pieces;
  // Pieces of the item are gathered from all raids of the guild, as the queue belongs to the item
  // and not to one raid.
  for (const Message& raid : guildOf(visit)["_raids"].records()) {
    for (const Message& piece : piecesOf(raid, item)) pieces.push_back(piece);
  }
  const std::vector<std::int64_t> waiting = queueFor(visit, item);
  const std::vector<Message> all = everybody(visit);
  const auto summaryOfMember = [&](std::int64_t uid) {
    // Everybody who queues has to be in the guild's list, because the summary is taken from the
    // entry found here.
    const auto member = std::find_if(all.begin(), all.end(),
                                     [uid](const Message& one) { return one["_uid"].integer() == uid; });
    return (*member)["_summary"].record();
  };
  queue["_item_id"] = item;
  queue["_item_count"] = static_cast<int>(pieces.size());
  // The time shown is that of the first piece found, or 0 if there is none.
  queue["_timeout"] = pieces.empty() ? 0 : timeoutOf(visit, pieces.front());
  queue["_rank"] = rankIn(waiting, visit.account.userId());
  for (std::int64_t uid : waiting) queue["_summary"].add(summaryOfMember(uid));
  // By priority, where that of the player may be another one than that of the rest.
  const int own = std::max(1, priorityIn(visit, item));
  // From the highest priority down, without the empty groups. If robots A and B wait around a
  // player of priority 2, the groups are first the player, then A and B, while `_summary` above
  // keeps the plain order A, player, B.
  for (int priority = qv::raids::priorities; priority >= 1; --priority) {
    std::vector<Message> members;
    for (std::int64_t uid : waiting) {
      if ((uid == visit.account.userId() ? own : 1) == priority) members.push_back(summaryOfMember(uid));
    }
    if (members.empty()) continue;
    Message detail = queue["_queue_detail"].add();
    detail["queue_type"] = qv::raids::queueName(priority);
    for (const Message& member : members) detail["_summary"].add(member);
  }
  queue["_jump_times"] = jumpsIn(visit, item);
  queue["_cost_money"] = priceOfAJump;
}

void answerQueue(Visit& visit, FieldName part, std::int64_t item) {
  Message reply = visit.reply["_guild_reply"][part].makeRecord();
  reply["_result"] = "success";
  describeQueue(visit, item, reply["_app_queue"].makeRecord());
  // The rank is copied from the finished description, so describeQueue has to run first.
  reply["_rank"] = reply["_app_queue"]["_rank"].integer();
}

// The first raid that can bring the item, or 0.
std::int64_t raidOf(std::int64_t item) {
  // Raids are numbered from 1, which leaves 0 free for "none".
  for (int raid = 1; raid <= qv::raids::lastRaid(); ++raid) {
    const std::vector<int> items = specialLoots(raid);
    if (std::count(items.begin(), items.end(), item) > 0) return raid;
  }
  return 0;
}

// Queues for the item, moves there from another one, or withdraws.
void apply(Visit& visit, const Request& request) {
  const std::int64_t item = request.id("_item_id"), self = visit.account.userId();
  raidsOf(visit);
  const std::string type = request.text("_type");
  const int priority = qv::raids::priorityOf(type);
  // Besides an explicit "cancel", asking without priority for the item already waited for
  // withdraws, so the same request switches the place on and off.
  const bool withdraws = type == "cancel" || (priority == 0 && wantedBy(visit, self) == item);
  // Withdrawing skips these checks, so a place can be given up whatever the raid or the level.
  if (!withdraws) {
    const std::int64_t raid = request.has("_raid_id") ? request.id("_raid_id") : raidOf(item);
    const std::vector<int> items = specialLoots(raid);
    // The item must be among the raid's loot before the rules of that raid are used. This also
    // stops a request that names a raid which does not bring it.
    visit.need(std::count(items.begin(), items.end(), item) > 0);
    const int chapter = raidRules(raid)->chapter;
    visit.need(visit.player.getLevel() >= qv::lookupDataTable("Chapter", "Unlock Level", chapter).integer());
  }
  if (type.empty()) {
    // The refund is worked out before queueUp changes the place it is for.
    visit.reply["_guild_reply"]["_instance_apply"]["_refund"] = refundPlace(visit);
    queueUp(visit, self, withdraws ? 0 : item);
  } else {
    // A request with a type goes through queueFirst, which gets the priority too; in both branches
    // item 0 stands for leaving.
    queueFirst(visit, withdraws ? 0 : item, priority);
  }
  // The answer is about the requested item even after a withdrawal, so the player sees the queue
  // he left.
  answerQueue(visit, "_instance_apply", item);
}

void queue(Visit& visit, const Request& request) {
  raidsOf(visit);
  describeQueue(visit, request.id("_item_id"), visit.reply["_guild_reply"]["_guild_app_queue"].makeRecord());
}

void jump(Visit& visit, const Request&) {
  raidsOf(visit);
  // The request names no item: the jump is in the queue where the player waits, and without one it
  // is refused before he pays.
  const std::int64_t item = wantedBy(visit, visit.account.userId());
  visit.need(item != 0);
  visit.pay("guildpoint", priceOfAJump);
  jumpQueue(visit, item);
  answerQueue(visit, "_guild_jump", item);
}

// What the officers hand out

void pool(Visit& visit, const Request&) {
  needOfficer(visit);
  Message reply = visit.reply["_guild_reply"]["_drop_info"].makeRecord();
  for (const Message& raid : raidsOf(visit)["_raids"].records()) {
    // Raids that have no pool yet have nothing to hand out.
    if (!raid.has("_pool")) continue;
    Message entry = reply["_items"].add();
    entry["_raid_id"] = raid["_id"].integer();
    for (const Message& known : raid["_damages"].records()) {
      Message damage = entry["_dps_list"].add();
      damage["_uid"] = known["_uid"].integer();
      damage["_dps"] = known["_damage"].integer();
    }
    for (const Message& piece : raid["_pool"].records()) {
      Message told = entry["_item_info"].add();
      told["_item_id"] = piece["_item"].integer();
      told["_time_out_end"] = timeoutOf(visit, piece);
      // The whole queue goes along in its order, so an officer sees who is next.
      told["_user_id"] = queueFor(visit, piece["_item"].integer());
    }
  }
  // Sent once for all raids; the lists above hold only uids, which are looked up here.
  for (const Message& member : everybody(visit)) reply["_members"].add(member);
}

void giveSpoils(Visit& visit, const Request& request) {
  needOfficer(visit);
  raidsOf(visit);
  const std::optional<Message> raid = findRaid(visit, request.id("_raid_id"));
  visit.need(raid.has_value());
  // Of several pieces the one that was chosen, as long as it is there.
  const std::vector<Message> pieces = piecesOf(*raid, request.id("_item_id"));
  visit.need(!pieces.empty());
  // Pieces of the same item are told apart by their time-out, which pool has sent as
  // `_time_out_end`. If none fits any more, the first piece is given instead of refusing.
  const auto chosen = std::find_if(pieces.begin(), pieces.end(), [&](const Message& piece) {
    return timeoutOf(visit, piece) == request.id("_time_out_end");
  });
  // The day's allowance is touched only after raid and piece are found, so a request for something
  // already gone does not use it up.
  visit.useToday(handingOut, handOutsADay);
  handOut(visit, *raid, chosen == pieces.end() ? pieces.front() : *chosen, request.id("_user_id"),
          qv::getName(visit.player));
  visit.reply["_guild_reply"]["_drop_give"]["_result"] = "success";
}

void listHandedOut(Visit& visit, const Request&) {
  Message reply = visit.reply["_guild_reply"]["_items_history"].makeRecord();
  std::vector<Message> handed = raidsOf(visit)["_handed"].records();
  // Walks the list backwards, so what was added last is shown first.
  for (auto one = handed.rbegin(); one != handed.rend(); ++one) {
    Message entry = reply["_item_historys"].add();
    entry["_item_id"] = (*one)["_item"].integer();
    entry["_receiver_name"] = (*one)["_receiver"].text();
    entry["_send_time"] = (*one)["_time"].integer();
    // A piece recorded without a giver is listed without a sender.
    if (one->has("_giver")) entry["_sender_name"] = (*one)["_giver"].text();
  }
}

}  // namespace

std::span<const RequestKind> spoilRequests() {
  static constexpr RequestKind requests[] = {
      {"guild._guild_stage_rank", ranking, everywhere},
      {"guild._instance_damage", damages, everywhere},
      {"guild._instance_drop", rewards, everywhere},
      {"guild._instance_apply", apply, everywhere},
      {"guild._guild_app_queue", queue, everywhere},
      {"guild._guild_jump", jump, everywhere},
      {"guild._drop_info", pool, everywhere},
      {"guild._drop_give", giveSpoils, everywhere},
      {"guild._items_history", listHandedOut, everywhere},
  };
  return requests;
}

}  // namespace practice
