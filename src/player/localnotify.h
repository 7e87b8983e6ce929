#pragma once

#include <cstdint>

#include "player/player.h"

// The seven reminders that the device shows while the game is not running: meals, shop and arena at fixed
// hours, and the moments when vitality and skill points are full. Each has a switch; they count from 1 to 7.
namespace qv::localnotify {

// Registers every reminder that is due and switched on, in place of those before.
void refresh(Player& player);

bool getSwitch(int reminder);
void setSwitch(Player& player, int reminder);

// When a reminder is due: seconds from now for the fixed hours, a server time for the others, 0 for never.
std::int64_t getNotifyDate(Player& player, int reminder);

}  // namespace qv::localnotify
