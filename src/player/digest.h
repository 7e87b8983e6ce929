#pragma once

#include <string>

#include "player/player.h"

namespace qv {

// The digest of what a player owns: gold, diamonds, heroes and items. It goes with every battle start, so
// that the server can tell whether both sides count alike.
std::string tomd5(const Player& player);

}  // namespace qv
