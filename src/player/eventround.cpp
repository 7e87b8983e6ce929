#include "player/eventround.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "core/datatable.h"

namespace qv {

namespace {

CalendarTime dateOf(std::chrono::sys_days day) {
  const std::chrono::year_month_day date(day);
  return {.year = static_cast<int>(date.year()),
          .month = static_cast<int>(static_cast<unsigned>(date.month())),
          .day = static_cast<int>(static_cast<unsigned>(date.day()))};
}

}  // namespace

EventRound eventRound(const char* group, int activity, std::int64_t now) {
  using namespace std::chrono;
  const auto table = getDataTable("activity/ActivityConfig");
  const DataRow* row = table->row(group, activity);
  if (!row) return {};
  const int start = std::atoi(row->text("start_time").c_str());
  const days length(std::max(std::atoi(row->text("during_time").c_str()), 1));
  const sys_days first = year(start / 10000) / month(start / 100 % 100) / day(start % 100);
  const days since = floor<days>(sys_seconds(seconds(now))) - first;
  const int number = std::max(static_cast<int>(since / length), 0);
  return {number, dateOf(first + number * length), dateOf(first + (number + 1) * length)};
}

}  // namespace qv
