#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/message.h"

// Where the links in messages lead: to a battle of the arena, or to a treasure that needs defenders.
namespace qv::ui::chat {

// What the links to stored battles carry.
inline constexpr const char* arenaReplay = "pvp_replay";
inline constexpr const char* carriedReplay = "binary_replay";

// Asks for what a link stands for, and opens it.
void fetchLink(const std::string& channel, std::int64_t chatId);
// Opens what a message carries. What is incomplete, unknown or forged opens nothing.
void showLink(const Message& accessory);

// A treasure and who asks for defenders.
struct DefendLink {
  std::int64_t uid = 0, treasure = 0;
};
std::string formatDefendLink(const DefendLink& link);
std::optional<DefendLink> parseDefendLink(const std::string& text);

}  // namespace qv::ui::chat
