#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/message.h"

// The shop of this desktop, which takes no money. For each payment it keeps a receipt on the disk and hands
// it to the game server, again after every sign-in until the server has said what became of it. So a payment
// outlives a lost line and the end of either program. The server books each receipt once.
//
// The setting `payment` lets it go wrong: "fail", "twice" for a receipt that is handed over two times, or a
// number of seconds that pass before the server hears of it.
namespace qv::localstore {

// Joins as the shop of this device.
void load();

// A `payment` under the seal of the store, which only those can make who know its key.
std::string seal(const Message& payment);
// Nothing for a receipt that the store has not written.
std::optional<Message> open(std::string_view receipt);

}  // namespace qv::localstore
