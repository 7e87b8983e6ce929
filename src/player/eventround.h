#pragma once

#include <cstdint>

#include "core/time.h"

namespace qv {

// Events come back: when one round of an event is over, the next begins.
struct EventRound {
  int number = 0;  // from 0
  CalendarTime first, last;
};
// The round at that time, by the table of activities.
EventRound eventRound(const char* group, int activity, std::int64_t now);

}  // namespace qv
