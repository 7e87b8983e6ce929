#pragma once

#include <string>
#include <string_view>

#include "core/message.h"

// Which reply answers which request. Most are named alike; this knows the others.
//
// A key is the reply's field in the envelope. Requests of the large modes hold one part, and their replies
// do, too: their key has the part of the request behind it, as in "_guild_reply._kick".
namespace qv {

// The key of the reply that the request will get; "" for reports, to which the server answers nothing.
std::string replyKeyOf(std::string_view type, const Message& request);

// True when the parts of that reply answer requests of their own.
bool hasParts(std::string_view replyField);

// The key that a part of a reply answers.
std::string replyKeyOfPart(std::string_view replyField, std::string_view part);

}  // namespace qv
