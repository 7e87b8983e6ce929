#pragma once

#include <cstdint>
#include <vector>

#include "core/packing.h"
#include "player/player.h"

// Selling items to the merchant, who pays the "Sell Price" of each.
namespace qv {

// How many of an item the player can mean by that number: at least one, at most what he holds now.
int boundSellAmount(const Player& player, int item, int wanted);

// All that he holds and that serves for nothing but its price, the dearest first.
std::vector<ItemAmount> getGarbageData(const Player& player);

// The gold that they bring; with 0 there is nothing to offer.
std::int64_t getIncome(const std::vector<ItemAmount>& items);

}  // namespace qv
