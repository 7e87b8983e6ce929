#pragma once

#include <vector>

#include "player/player.h"

// Where items come from.
namespace qv {

// The stages that drop the item, in the order of its record, without chapters that are not released.
std::vector<int> getItemSources(int item);

// A stage that drops something can be looked for on the map: the player has stars on it, or on the one
// before, and his team the level of its chapter.
bool isSourceOpen(const Player& player, int stage);

}  // namespace qv
