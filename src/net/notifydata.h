#pragma once

#include <string_view>

#include "core/value.h"

// The notices that the server pushed last, for the dots and screens that open later. Screens that are open
// hear of a notice through the event of its type: "PvpNotifyData", "ChatNotifyData", "GuildDropNotifyData"
// and "activityNotify".
namespace qv {

// The last notice of a type, or nil.
Value queryNotifyData(std::string_view type);

// Changes a field of a notice, or without a key the whole, and announces it. Nothing happens before there is
// one.
void changeNotifyData(std::string_view type, std::string_view key, const Value& value);

// True while the notice holds a number above 0.
bool getNotifyDataValue(std::string_view type);

namespace notifydata {
// Listens to the server's notices.
void load();
}  // namespace notifydata

}  // namespace qv
