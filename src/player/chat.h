#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "player/player.h"

// What client and server both know of the chat.
namespace qv {

// The channels, as messages name them.
inline constexpr const char* worldChannel = "world_channel";
inline constexpr const char* guildChannel = "guild_channel";
inline constexpr const char* personalChannel = "personal_channel";

// Who may tell the world something, and for how many diamonds, once the free lines of the day are used up.
bool mayTellWorld(const Player& player);
inline constexpr int worldCost = 5;
// Seconds between two lines of a player to the world.
inline constexpr int worldPause = 10;

// The `_content_type` of a line.
inline constexpr int plainLine = 1, lineWithLink = 2;
// How a link stands in a line: one to a battle shows words, one to a treasure the number of its kind.
inline constexpr const char* battleLink = "pvp";
inline constexpr const char* treasureLink = "excavate";
std::string linkMarkup(const std::string& link, const std::string& shown);
// What it leads to: a stored battle of the arena, one of the crusade or the mines, or a `DefendLink`.
inline constexpr const char* arenaReplay = "pvp_replay";
inline constexpr const char* carriedReplay = "binary_replay";
inline constexpr const char* defendCall = "binary";

// A treasure and who asks for defenders.
struct DefendLink {
  std::int64_t uid = 0, treasure = 0;
};
std::string formatDefendLink(const DefendLink& link);
// Nothing for any other text.
std::optional<DefendLink> parseDefendLink(const std::string& text);

}  // namespace qv
