#pragma once

#include <cstdint>
#include <string_view>

#include "core/time.h"

namespace qv {

// Events come back: when one round of an event is over, the next begins. They change with the game day.
struct EventRound {
  int number = 0;            // from 0
  CalendarTime first, last;  // the dates on which it begins and ends
  std::int64_t begin = 0;    // the same as server times; at its end the next one has begun
  std::int64_t end = 0;
};

// The round at that time of an event that first began on a date such as "20211002".
EventRound roundSince(std::string_view start, int days, std::int64_t now);
// The same by the table of activities.
EventRound eventRound(const char* group, int activity, std::int64_t now);

}  // namespace qv
