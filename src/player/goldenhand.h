#pragma once

#include <cstdint>
#include <optional>

#include "player/player.h"

// Diamonds for gold, a few times a day. Each use of the day has a price and a yield of its own.
namespace qv::goldenhand {

// Of the next use; nothing when the tables hold no further one.
std::optional<int> getCost(const Player& player);
std::optional<std::int64_t> getAcquire(const Player& player);

// The uses that can be bought at once: all at one price, and no more than are left today.
struct Batch {
  int count = 0;
  int cost = 0;              // of one use
  std::int64_t acquire = 0;  // at least
};
Batch getMultiCost(const Player& player);

}  // namespace qv::goldenhand
