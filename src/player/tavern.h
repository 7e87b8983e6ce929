#pragma once

#include <string_view>

#include "player/player.h"

// The tavern's boxes, as a player has used them: "bronze", "silver", "gold" and "magic".
namespace qv {

// The record of a box; a first one is made when there is none.
Message getTavernRecord(Player& player, std::string_view box);
// Free draws left today.
int getTavernLeftTimes(const Player& player, std::string_view box);
void useFreeTavern(Player& player, std::string_view box);
// Seconds until the next free draw; below 0 when it is due.
std::int64_t tavernCooldown(const Player& player, std::string_view box);
// Whether the first single draw, or the first ten draw, of a box is still to come.
bool isFirstTavern(const Player& player, std::string_view box, bool ten);
void refreshFirstTavern(Player& player, std::string_view box, bool ten);

}  // namespace qv
