#pragma once

#include <cstdint>

#include "practice/robots.h"

namespace practice {

inline constexpr int crusadeFights = 15;

// Whoever waits at a fight, from 1, of a crusade that a player began at that level. The first are half as far
// as he is, the last are his equals: those who have raised many heroes well come through, with losses.
Robot crusadeEnemy(std::int64_t seed, int level, int fight);

}  // namespace practice
