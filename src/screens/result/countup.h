#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace qv::ui {

// What a number that grows from 0 to its total within a second shows after so many seconds.
inline std::int64_t countedUp(std::int64_t total, double seconds) {
  return std::min(static_cast<std::int64_t>(std::floor(double(total) * seconds)), total);
}

}  // namespace qv::ui
