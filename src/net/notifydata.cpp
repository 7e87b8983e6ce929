/*
 * Keeps the last notice of each type in a map that belongs to the player, and fires the type as an
 * event when a notice comes or changes. Pushes arrive through the listener that `notifydata::load`
 * sets, and `updateNotifyMsgData` picks the part that counts. Later readers use `queryNotifyData`
 * or `getNotifyDataValue`.
 */
#include "net/notifydata.h"

#include <map>
#include <string>

#include "core/message.h"
#include "event/event.h"
#include "player/player.h"

namespace qv {

namespace {

struct Notices {
  // `std::less<>` lets `find` take a `string_view` without building a string.
  std::map<std::string, Value, std::less<>> last;
};
std::map<std::string, Value, std::less<>>& notices() {
  return player.remembered<Notices>().last;
}

void store(std::string_view type, Value notice) {
  // Stored before the event fires, so a listener that queries the type already sees the new
  // notice.
  notices()[std::string(type)] = notice;
  FireEvent(type, {notice});
}

// Only the first kind of notice that a push carries counts.
void updateNotifyMsgData(const Message& push) {
  if (push.has("_ladder_notify")) {
    store("PvpNotifyData",
          Value::record({{"_is_attacked", push["_ladder_notify"]["_is_attacked"].integer()}}));
  } else if (push.has("_personal_chat")) {
    store("ChatNotifyData", push["_personal_chat"].value());
  } else if (push.has("_activity_notify")) {
    // This kind is only announced and not stored, so a later query for it finds nil.
    FireEvent("activityNotify", {push["_activity_notify"].value()});
  } else if (push.has("_guild_drop")) {
    store("GuildDropNotifyData", push["_guild_drop"].value());
  }
}

}  // namespace

Value queryNotifyData(std::string_view type) {
  auto found = notices().find(type);
  return found == notices().end() ? Value() : found->second;
}

void changeNotifyData(std::string_view type, std::string_view key, const Value& value) {
  auto found = notices().find(type);
  // A nil value changes nothing, so it cannot be used to remove a notice.
  if (found == notices().end() || value.isNil()) return;
  if (key.empty()) {
    found->second = value;
  } else {
    found->second.set(key, value);
  }
  FireEvent(type, {found->second});
}

bool getNotifyDataValue(std::string_view type) {
  Value notice = queryNotifyData(type);
  if (notice.isNumber()) return notice.number() > 0;
  // Only the fields directly in the notice are looked at: one `_is_attacked` of 1 is enough for
  // true.
  for (const Value::Entry& entry : notice.entries()) {
    if (entry.value.number() > 0) return true;
  }
  return false;
}

void notifydata::load() {
  ListenEvent("NotifyMsgRsp", [](const EventArguments& arguments) {
    if (const Message* push = arguments.object.as<Message>()) updateNotifyMsgData(*push);
  });
}

}  // namespace qv
