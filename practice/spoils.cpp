/*
 * Shares what guild raids have dropped among the members who wait for it. Pieces lie in "_pool" of
 * their raid, and for each item the guild keeps a queue of user ids in "_queues"; queueUp() sees
 * to it that a member waits in one queue at most. Once a piece has lain there for an hour,
 * shareDueSpoils() gives it to the first who waits. Both this and a gift by hand end in handOut(),
 * which takes the piece from the pool and the receiver from the queue, and notes the matter in
 * "_handed".
 */
#include "practice/spoils.h"

#include <algorithm>

#include "player/account.h"
#include "player/raids.h"
#include "practice/guilds.h"
#include "practice/letters.h"
#include "practice/raids.h"

namespace practice {

namespace {

constexpr std::int64_t officersTime = 3600;
constexpr size_t keptRewards = 30, longestQueue = 5;
constexpr int percentWhoQueue = 60, robotsPriority = 1;

// Without those who have left the guild meanwhile.
std::vector<std::int64_t> stillThere(Visit& visit, std::vector<std::int64_t> uids) {
  const std::vector<Robot> members = membersOf(visit);
  std::erase_if(uids, [&](std::int64_t uid) {
    // The player is asked for separately, because the list of members consists of robots.
    return uid != visit.account.userId() &&
           std::none_of(members.begin(), members.end(), [&](const Robot& one) { return one.uid == uid; });
  });
  return uids;
}

// What is found stands for the stored queue, and callers change the queue through it.
std::optional<Message> findQueue(Visit& visit, std::int64_t item) {
  for (const Message& queue : guildOf(visit)["_queues"].records()) {
    if (queue["_item"].integer() == item) return queue;
  }
  return std::nullopt;
}

void note(Visit& visit, std::int64_t item, std::string_view receiver, std::string_view giver) {
  Message guild = guildOf(visit);
  Message handed = guild["_handed"].add();
  handed["_item"] = item;
  handed["_time"] = visit.now();
  handed["_receiver"] = receiver;
  // Without a giver the piece was shared by its queue, and the field stays away.
  if (!giver.empty()) handed["_giver"] = giver;
  guild["_handed"].keepLast(keptRewards);
}

void sendPiece(Visit& visit, int item, std::string_view giver) {
  std::vector<Gap> gaps = {words(qv::getGuildName(visit.player)), itemIcon(item), number(1)};
  // The giver is the second gap of the other letter, between the guild and the item.
  if (!giver.empty()) gaps.insert(gaps.begin() + 1, words(giver));
  sendLetter(visit, giver.empty() ? Letter::raidShare : Letter::raidShareGiven, gaps,
             {{"_items", qv::Value::list({qv::packItem(item, 1)})}});
}

}  // namespace

std::vector<int> specialLoots(std::int64_t raid) {
  std::vector<int> items;
  const auto rules = raidRules(raid);
  for (const int item : rules->specialLoots) {
    // A zero is an empty place in the table.
    if (item != 0) items.push_back(item);
  }
  return items;
}

void addSpoils(Visit& visit, Message raid, int item) {
  raid["_pool"].add().set(qv::Value::record({{"_item", item}, {"_since", visit.now()}}));
}

std::vector<Message> piecesOf(const Message& raid, std::int64_t item) {
  std::vector<Message> pieces;
  for (const Message& piece : raid["_pool"].records()) {
    if (piece["_item"].integer() == item) pieces.push_back(piece);
  }
  return pieces;
}

std::int64_t timeoutOf(const Visit& visit, const Message& piece) {
  // 0 means that the time is over: a piece from 1000 gives 4600 until then, and 0 from 4600 on.
  const std::int64_t end = piece["_since"].integer() + officersTime;
  return end > visit.now() ? end : 0;
}

void shareDueSpoils(Visit& visit) {
  for (const Message& raid : guildOf(visit)["_raids"].records()) shareSpoils(visit, raid, true);
}

void shareSpoils(Visit& visit, const Message& raid, bool onlyDue) {
  // The loop runs over a list of its own, so handOut() may take pieces from the pool meanwhile.
  for (const Message& piece : raid["_pool"].records()) {
    if (onlyDue && timeoutOf(visit, piece) != 0) continue;
    // Asked anew for each piece, since handOut() has just taken the last receiver out. Two equal
    // pieces thus go to the first two who wait. Where nobody waits, the piece stays in the pool.
    const std::vector<std::int64_t> waiting = queueFor(visit, piece["_item"].integer());
    if (!waiting.empty()) handOut(visit, raid, piece, waiting.front(), "");
  }
}

void joinSomeQueue(Visit& visit) {
  const std::vector<Robot> members = membersOf(visit);
  const std::vector<Message> raids = guildOf(visit)["_raids"].records();
  // The empty lists have to be ruled out first, because oneOf() cannot choose from nothing.
  if (members.empty() || raids.empty() || !visit.chance(percentWhoQueue)) return;
  const auto oneOf = [&](const auto& all) {
    return all[static_cast<size_t>(visit.roll(1, static_cast<int>(all.size()))) - 1];
  };
  const Robot robot = oneOf(members);
  const std::vector<int> items = specialLoots(oneOf(raids)["_id"].integer());
  // A robot who waits already stays where he is; queueUp() would take him out of his old queue.
  if (items.empty() || wantedBy(visit, robot.uid) != 0) return;
  const int item = oneOf(items);
  if (queueFor(visit, item).size() < longestQueue) queueUp(visit, robot.uid, item);
}

std::vector<std::int64_t> queueFor(Visit& visit, std::int64_t item) {
  const std::optional<Message> queue = findQueue(visit, item);
  return queue ? stillThere(visit, (*queue)["_waiting"].integers()) : std::vector<std::int64_t>();
}

// Gives 0 for somebody who waits nowhere, the same number that tells queueUp() to join no queue.
std::int64_t wantedBy(Visit& visit, std::int64_t uid) {
  for (const Message& queue : guildOf(visit)["_queues"].records()) {
    const std::vector<std::int64_t> waiting = queue["_waiting"].integers();
    if (std::count(waiting.begin(), waiting.end(), uid) > 0) return queue["_item"].integer();
  }
  return 0;
}

void queueUp(Visit& visit, std::int64_t uid, std::int64_t item) {
  // Takes the member out of every queue before he joins the end of the new one; with item 0 he
  // just leaves. Those who have left the guild go out of the lists on the way.
  for (Message queue : guildOf(visit)["_queues"].records()) {
    std::vector<std::int64_t> waiting = stillThere(visit, queue["_waiting"].integers());
    std::erase(waiting, uid);
    queue["_waiting"] = waiting;
    // "_jumps" and "_priority" belong to the player alone, so the moves of a robot leave them as
    // they are.
    if (uid != visit.account.userId()) continue;
    queue.clear("_jumps");
    queue.clear("_priority");
  }
  if (item == 0) return;
  std::optional<Message> queue = findQueue(visit, item);
  if (!queue) {
    queue = guildOf(visit)["_queues"].add();
    (*queue)["_item"] = item;
  }
  (*queue)["_waiting"].add(qv::Value(uid));
}

int refundPlace(Visit& visit) {
  // Has to run before queueUp(), which clears the priority that tells what was paid. Somebody who
  // waits nowhere counts as priority 0.
  const int paid = qv::raids::applyCost(priorityIn(visit, wantedBy(visit, visit.account.userId())));
  visit.player.addPoint("guildpoint", paid);
  return paid;
}

void queueFirst(Visit& visit, std::int64_t item, int priority) {
  const std::int64_t self = visit.account.userId();
  // The old place is paid back before the new one is paid for, so a change costs the difference:
  // from 50 points to 80 it is 30.
  refundPlace(visit);
  queueUp(visit, self, item);
  if (item == 0) return;
  visit.pay("guildpoint", qv::raids::applyCost(priority));
  Message queue = findQueue(visit, item).value();
  queue["_priority"] = priority;
  if (priority <= robotsPriority) return;
  std::vector<std::int64_t> waiting = queueFor(visit, item);
  // queueUp() has just put the player last, and this turns him to the front while the others keep
  // their order: a, b, self becomes self, a, b.
  std::rotate(waiting.begin(), waiting.end() - 1, waiting.end());
  queue["_waiting"] = waiting;
}

int priorityIn(Visit& visit, std::int64_t item) {
  const std::optional<Message> queue = findQueue(visit, item);
  return queue ? (*queue)["_priority"].int32() : 0;
}

void jumpQueue(Visit& visit, std::int64_t item) {
  Message queue = findQueue(visit, item).value();
  std::vector<std::int64_t> waiting = queueFor(visit, item);
  const auto own = std::find(waiting.begin(), waiting.end(), visit.account.userId());
  // Whoever is first already has nobody to pass, and without this check the swap would reach
  // before the beginning of the list.
  visit.need(own != waiting.end() && own != waiting.begin());
  std::iter_swap(own, own - 1);
  queue["_waiting"] = waiting;
  queue["_jumps"] = queue["_jumps"].integer() + 1;
}

int jumpsIn(Visit& visit, std::int64_t item) {
  const std::optional<Message> queue = findQueue(visit, item);
  return queue ? (*queue)["_jumps"].int32() : 0;
}

void handOut(Visit& visit, Message raid, const Message& piece, std::int64_t receiver,
             std::string_view giver) {
  const int item = piece["_item"].int32();
  // Equal pieces cannot be told apart by their contents, so the flag stops after the first match
  // and the others stay in the pool.
  bool given = false;  // there may be others like it
  raid["_pool"].removeIf(
      [&](const Message& one) { return !given && (given = one.serialize() == piece.serialize()); });
  // Whoever was waiting for it does not any more.
  if (wantedBy(visit, receiver) == item) queueUp(visit, receiver, 0);
  // The player gets his piece in a letter. For a robot the note is all that happens, as he has no
  // bag to fill.
  if (receiver == visit.account.userId()) {
    sendPiece(visit, item, giver);
    return note(visit, item, qv::getName(visit.player), giver);
  }
  for (const Robot& robot : membersOf(visit)) {
    if (robot.uid == receiver) return note(visit, item, robot.name, giver);
  }
  throw Refusal{"guild_member_not_found"};
}

}  // namespace practice
