#include "sameplayer.h"

#include <cmath>
#include <map>

#include "core/packing.h"
#include "core/value.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"

namespace qv {

namespace {

// The record as it reads at that moment. Some of it is written down late, and by one side before the other.
// All of that is told here: whatever else differs is a fault.
Message recordOf(const Player& who, std::int64_t now) {
  Player settled;
  settled.announce = nullptr;
  settled.clock = [now] { return now; };
  settled.dailyJobClock = who.dailyJobClock;
  settled.record() = who.record().copy();
  Message& record = settled.record();

  // Vitality and skill points come back with time, and are counted when somebody asks.
  growWithTime(settled);
  // What is too much experience for the last level goes when somebody asks for the level.
  settled.checkLevelMax();
  // The free lines of the chat are those of the day once somebody looks at them.
  getChatFreeTime(settled);
  record["_chat"]["_last_reset_world_chat_time"].clear();
  for (Message job : record["_dailyjob"].records()) {
    // So are the daily jobs, one of which is to be there.
    job["_task_target"] = getDailyjobCount(settled, job["_id"].int32());
    // The client says of a new month card that it was claimed a day ago, the server that it never was.
    if (settled.dayTurned(job["_last_rewards_time"].integer())) job.clear("_last_rewards_time");
  }
  // Skills are paid before the server hears of them.
  record["_money"] = who.money() + who.spentAhead;
  // Lessons are told with the next request, and the client begins those anew that somebody has left.
  record.clear("_tutorial");
  // The client hears at the next login that a line of tasks is over. Its last task says so until then.
  record.clear("_task_finished");
  return record;
}

bool isPlainList(const Value& value) {
  return value.size() > 0 && value.entries().front().key.isNumber() &&
         !value.entries().front().value.isTable();
}

// As in "1, 21, 41", or "5 of 169, 1 of 101" for items.
std::string textOfList(const Value& list, bool holdsItems) {
  std::string text;
  for (const auto& [position, value] : list.entries()) {
    if (!text.empty()) text += ", ";
    const ItemAmount item = analyzeItem(static_cast<std::int64_t>(value.number()));
    text += holdsItems ? std::to_string(item.amount) + " of " + std::to_string(item.id) : textOf(value);
  }
  return text;
}

using Fields = std::map<std::string, Value>;

// Every field that is set, by its place: "_heroes 3 (18) _level" belongs to the third hero, whose id is 18.
void addFields(const Value& record, const std::string& place, Fields& fields) {
  for (const auto& [key, value] : record.entries()) {
    std::string name = place + textOf(key);
    if (isPlainList(value)) {
      fields[name] = textOfList(value, name == "_items");
    } else if (value.isTable()) {
      if (key.isNumber() && value.size() > 0) name += " (" + textOf(value.entries().front().value) + ")";
      addFields(value, name + " ", fields);
    } else if (value != Value(0) && value != Value("")) {  // as which an absent one reads
      fields[name] = value;
    }
  }
}

// Seconds that an answer takes at most: the server writes down when it was asked, the client when it heard.
constexpr int longestAnswer = 16;

bool isSame(const Value& one, const Value& other) {
  const auto isMoment = [](const Value& value) { return value.number() > 1e9; };
  return one == other ||
         (isMoment(one) && isMoment(other) && std::abs(one.number() - other.number()) <= longestAnswer);
}

std::string differencesAt(std::int64_t now, const Player& client, const Player& server) {
  Fields here, there;
  addFields(recordOf(client, now).value(), "", here);
  addFields(recordOf(server, now).value(), "", there);
  Fields all = here;
  all.insert(there.begin(), there.end());
  std::string found;
  for (const auto& [name, value] : all) {
    if (isSame(here[name], there[name])) continue;
    found += "  " + name + ": " + textOf(here[name]) + " on the client, " + textOf(there[name]) +
             " on the server\n";
  }
  return found;
}

}  // namespace

std::string differences(const Player& client, const Player& server) {
  const std::string found = differencesAt(client.now(), client, server);
  // What comes back with time may have done so for one side alone, and does for the other in a moment.
  return found.empty() ? "" : differencesAt(client.now() + longestAnswer, client, server);
}

}  // namespace qv
