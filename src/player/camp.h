#pragma once

#include <cstdint>

#include "player/player.h"

// The mercenary camp, where members of a guild station heroes for others to hire. Client and server share the
// rules.
namespace qv::guilds {

// How many heroes the player may have there at once.
int campPlaces(const Player& player);
// The seconds until a hero who has come at that time can be recalled; 0 or less when he can.
std::int64_t untilRecall(std::int64_t stationed, std::int64_t now);

}  // namespace qv::guilds
