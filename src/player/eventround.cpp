/*
 * Finds the round of a repeating event for a given time, by dividing the game days since its first
 * date by the length of a round.
 */
#include "player/eventround.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "core/datatable.h"

namespace qv {

namespace {

using namespace std::chrono;

sys_days dayOf(int yyyy, int mm, int dd) {
  return year(yyyy) / month(static_cast<unsigned>(mm)) / day(static_cast<unsigned>(dd));
}

CalendarTime dateOf(sys_days day) {
  const year_month_day date(day);
  return {.year = static_cast<int>(date.year()),
          .month = static_cast<int>(static_cast<unsigned>(date.month())),
          .day = static_cast<int>(static_cast<unsigned>(date.day()))};
}

}  // namespace

EventRound roundSince(std::string_view start, int length, std::int64_t now) {
  const int date = std::atoi(std::string(start).c_str());
  const sys_days first = dayOf(date / 10000, date / 100 % 100, date % 100);
  const CalendarTime today = serverDate(getGameTime(now));
  const int since = static_cast<int>((dayOf(today.year, today.month, today.day) - first).count());
  // A start of 20211002 and a length of 7, asked on 20 October: 18 days have passed, so number is
  // 2, first is 16 October and last is 23 October. Before the start this is round 0, with its
  // begin still ahead.
  const int number = std::max(since / length, 0);
  // From the next turn of the day back over today and the earlier days of this round: 18 - 14 + 1
  // = 5 days.
  const std::int64_t begin = now + getSecondsUntil({}, now) - (since - number * length + 1) * oneDay;
  return {.number = number,
          .first = dateOf(first + days(number * length)),
          .last = dateOf(first + days((number + 1) * length)),
          .begin = begin,
          .end = begin + length * oneDay};
}

EventRound eventRound(const char* group, int activity, std::int64_t now) {
  const auto table = getDataTable("activity/ActivityConfig");
  const DataRow* row = table->row(group, activity);
  if (!row) return {};
  // At least 1, as roundSince divides by it.
  return roundSince(row->text("start_time"), std::max(std::atoi(row->text("during_time").c_str()), 1), now);
}

}  // namespace qv
