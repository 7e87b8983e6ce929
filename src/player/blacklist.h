#pragma once

#include <cstdint>
#include <vector>

#include "player/player.h"

// Players whom this one does not want to hear in the chat. The server keeps the list.
namespace qv {

std::vector<std::int64_t> getBlacklistData(const Player& player);
bool isInBlacklist(const Player& player, std::int64_t uid);
void addBlacklist(Player& player, std::int64_t uid);
void deleteBlacklist(Player& player, std::int64_t uid);

}  // namespace qv
