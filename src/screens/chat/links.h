#pragma once

#include <cstdint>
#include <string>

#include "core/message.h"

// Where the links in messages lead: to a battle of the arena, or to a treasure that needs defenders.
namespace qv::ui::chat {

// Asks for what a link stands for, and opens it.
void fetchLink(const std::string& channel, std::int64_t chatId);
// Opens what a message carries. What is incomplete, unknown or forged opens nothing.
void showLink(const Message& accessory);

}  // namespace qv::ui::chat
