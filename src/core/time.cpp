/*
 * Derives the server's time from the device's clock and answers questions about dates, hours and
 * the game day. setServerTime stores the difference between both clocks, and getServerTime adds it
 * to each reading. Calendar fields come from serverDate, which goes through deviceDate. The game
 * day turns at reset_time, not at midnight, and the checks for a new day compare the keys from
 * getGameDayKey. The last functions write lengths of time, either as digits or in the player's
 * language.
 */
#include "core/time.h"

#include <array>
#include <cstdlib>
#include <ctime>
#include <vector>

#include "core/localstring.h"
#include "core/text.h"

namespace qv {

namespace {

constexpr ClockTime reset_time{5, 0, 0};

int minuteOf(ClockTime time) {
  // Seconds are left out, so comparisons made with this are exact to the minute only.
  return 60 * time.h + time.m;
}

// The clock of the server's zone now.
ClockTime clockNow() {
  CalendarTime now = serverDate();
  return {now.hour, now.minute, now.second};
}

int secondOfDay() {
  ClockTime now = clockNow();
  return hms2Second(now.h, now.m, now.s);
}

std::string weekdayName(std::int64_t serverTime) {
  constexpr std::array<const char*, 7> names = {"Monday", "Tuesday",  "Wednesday", "Thursday",
                                                "Friday", "Saturday", "Sunday"};
  // Relies on weekdays from 1 for Monday to 7 for Sunday, as deviceDate gives them.
  return names[static_cast<size_t>(serverDate(serverTime).weekday) - 1];
}

// The runs of digits in a text, as numbers.
std::vector<int> numbersIn(std::string_view text) {
  std::vector<int> numbers;
  bool inside = false;
  for (char letter : text) {
    bool digit = letter >= '0' && letter <= '9';
    if (digit && !inside) numbers.push_back(0);
    // Further digits are dropped once the number has nine, which keeps it inside an int.
    // "10:00-12:30" gives 10, 0, 12 and 30.
    if (digit && numbers.back() < 100000000) numbers.back() = numbers.back() * 10 + (letter - '0');
    inside = digit;
  }
  return numbers;
}

std::string amount(int number, const char* key) {
  return T(LSTR(key), number);
}

void add(std::string& text, int number, const char* key) {
  text += (text.empty() ? "" : " ") + amount(number, key);
}

}  // namespace

void ServerClock::setServerTime(std::int64_t now) {
  // A time of 0 clears the difference, and the device's own clock then counts as the server's.
  time_diff = now == 0 ? 0 : now - getSystemTime();
}

ServerClock& serverClock() {
  static ServerClock clock;
  return clock;
}

host::HostTime getTime() {
  return host::KorvaxTime();
}
std::int64_t getSystemTime() {
  return getTime().time;
}
double getMillionTime() {
  return getTime().million;
}

std::string systemTime2hms() {
  host::HostTime now = getTime();
  return fillPatterns("%02d:%02d:%02d", {now.hour, now.minute, now.second});
}

std::int64_t getServerTime() {
  return getSystemTime() + serverClock().time_diff;
}

int getEightZoneDiff() {
  return serverClock().serverTimeZone;
}
int getCurrentZoneDiff() {
  return host::zoneOffset();
}
int getDiff2China() {
  // deviceDate adds the device's offset again, so seconds moved by this difference come out in the
  // server's zone: with the server at 28800 and the device at 3600, 25200 + 3600 = 28800.
  return getEightZoneDiff() - getCurrentZoneDiff();
}
ShiftedTime serverTime2China() {
  return time2China();
}

ShiftedTime time2China(std::optional<std::int64_t> serverTime) {
  return serverTime.value_or(getServerTime());
}

CalendarTime serverDate(ShiftedTime t) {
  return deviceDate(t.seconds);
}

CalendarTime deviceDate(std::int64_t time) {
  // The offset is added by hand and the sum read as UTC, so the C library applies no zone of its
  // own.
  const std::time_t seconds = time + getCurrentZoneDiff();
  std::tm fields{};
  gmtime_r(&seconds, &fields);
  return {fields.tm_year + 1900,
          fields.tm_mon + 1,
          fields.tm_mday,
          fields.tm_hour,
          fields.tm_min,
          fields.tm_sec,
          fields.tm_wday == 0 ? 7 : fields.tm_wday};
}

CalendarTexts time2YMDHMS(const CalendarTime& date) {
  return {fillPatterns("%04d", {date.year}),   fillPatterns("%02d", {date.month}),
          fillPatterns("%02d", {date.day}),    fillPatterns("%02d", {date.hour}),
          fillPatterns("%02d", {date.minute}), fillPatterns("%02d", {date.second})};
}

std::string getYMDHMSTime(const CalendarTime& date) {
  // Without leading zeros: 2024-3-5 7:5:9.
  return fillPatterns("%d-%d-%d %d:%d:%d",
                      {date.year, date.month, date.day, date.hour, date.minute, date.second});
}

std::string getYMDTime(const CalendarTime& date) {
  return fillPatterns("%d-%d-%d", {date.year, date.month, date.day});
}

std::string getMDYTime(const CalendarTime& date) {
  return fillPatterns("%d-%d-%d", {date.month, date.day, date.year});
}

std::string dateText(const CalendarTime& date) {
  const auto digits = [](int number) { return fillPatterns("%02d", {number}); };
  return T(LSTR("TIME.DATE"), digits(date.year), digits(date.month), digits(date.day));
}

CalendarTexts getDateByStr(std::string_view yyyymmdd) {
  auto part = [&](size_t from, size_t count) {
    // Checked first because substr throws when it starts beyond the end. "202403" gives the year
    // and month and leaves the day empty.
    return std::string(from < yyyymmdd.size() ? yyyymmdd.substr(from, count) : "");
  };
  CalendarTexts texts;
  texts.year = part(0, 4);
  texts.month = part(4, 2);
  texts.day = part(6, 2);
  return texts;
}

std::string serverTime2HMS() {
  ClockTime now = clockNow();
  return fillPatterns("%02d:%02d:%02d", {now.h, now.m, now.s});
}

std::string getWeekdayName() {
  return weekdayName(getServerTime());
}
std::string getNextWeekdayName() {
  return weekdayName(getServerTime() + oneDay);
}
std::string getPreWeekdayName() {
  return weekdayName(getServerTime() - oneDay);
}
int getWeekdayIndex() {
  return serverDate().weekday;
}

int hms2Second(int h, int m, int s) {
  return 3600 * h + 60 * m + s;
}

ClockTime hmsNString2HMS(std::string_view text) {
  std::vector<int> numbers = numbersIn(text);
  // Missing numbers become 0 and surplus ones are dropped, so "5:30" means 5:30:00.
  numbers.resize(3);
  return {numbers[0], numbers[1], numbers[2]};
}

std::int64_t getTodayOriginTime() {
  // Midnight in the server's zone, not the reset hour.
  return getServerTime() - secondOfDay();
}

std::int64_t getTimeByTodayHMS(ClockTime t) {
  return getTodayOriginTime() + hms2Second(t.h, t.m, t.s);
}
std::int64_t getTimeByTodayHMS(std::string_view text) {
  return getTimeByTodayHMS(hmsNString2HMS(text));
}

std::int64_t getSecondsUntil(std::optional<ClockTime> t, std::optional<std::int64_t> serverTime) {
  const ClockTime then = t.value_or(reset_time);
  const CalendarTime now = serverDate(time2China(serverTime));
  const int left = hms2Second(then.h, then.m, then.s) - hms2Second(now.hour, now.minute, now.second);
  // At the very second of the target a whole day is left, never 0. One hour past it, the result is
  // oneDay - 3600.
  return left > 0 ? left : left + oneDay;
}

bool isTimeAfter(int second) {
  return secondOfDay() > second;
}
bool isTimeBefore(int second) {
  return secondOfDay() < second;
}
bool isTimeBetween(int first, int last) {
  // Both ends are excluded, and `first` must be the smaller one: a range across midnight matches
  // no second.
  return isTimeAfter(first) && isTimeBefore(last);
}

BeforeOrAfter checkBOA(std::optional<ClockTime> t, std::optional<ClockTime> refer) {
  // An equal minute counts as after. An empty `t` stands for now, an empty `refer` for the reset
  // time.
  bool after = minuteOf(t ? *t : clockNow()) >= minuteOf(refer.value_or(reset_time));
  return after ? BeforeOrAfter::after : BeforeOrAfter::before;
}

bool checkTimeBetween(const Value& param) {
  for (const Value::Entry& entry : param["rangeString"].entries()) {
    std::vector<int> numbers = numbersIn(entry.value.text());
    if (numbers.size() < 2) continue;
    ClockTime start{numbers[0], numbers[1]};
    ClockTime end = numbers.size() < 4 ? reset_time : ClockTime{numbers[2], numbers[3]};
    // The start belongs to the range and the end does not: "10:00-12:30" holds from 10:00:00 to
    // 12:29:59. One matching range is enough.
    if (checkBOA({}, start) == BeforeOrAfter::after && checkBOA({}, end) == BeforeOrAfter::before)
      return true;
  }
  return false;
}

bool checkTwoDateod(std::optional<std::int64_t> lt, std::optional<std::int64_t> nt) {
  ServerClock& clock = serverClock();
  // Filled from the login once, and not moved on here. Without `lt`, the answer stays true after a
  // reset until other code sets a later time.
  if (!clock.lastResetTime) clock.lastResetTime = clock.last_login;
  std::int64_t first = lt.value_or(*clock.lastResetTime);
  std::int64_t second = nt.value_or(getServerTime());
  if (std::abs(first - second) > oneDay) return true;
  // 04:00 and 06:00 of one date lie on two game days; 06:00 and 04:00 of the next morning lie on
  // the same one.
  return getGameDayKey(first) != getGameDayKey(second);
}

bool checkTwoDateom(std::optional<std::int64_t> lt, std::optional<std::int64_t> nt) {
  std::int64_t first = lt.value_or(getServerTime());
  std::int64_t second = nt.value_or(getServerTime());
  // The 1st is judged by the calendar date of the later time, the change of day by the reset hour.
  return serverDate(std::max(first, second)).day == 1 && checkTwoDateod(first, second);
}

bool checkTodayom() {
  // Times a full day apart always differ in their game day, so only the date decides here.
  return checkTwoDateom(getServerTime() - oneDay, getServerTime());
}

ShiftedTime getGameTime(ShiftedTime t) {
  // Moving the time back by the reset hour lets the plain calendar date serve as the game day:
  // 04:59 on the 2nd becomes 23:59 on the 1st.
  t.seconds -= hms2Second(reset_time.h, reset_time.m, 0);
  return t;
}

std::string getGameDayKey(ShiftedTime t) {
  const CalendarTime date = serverDate(getGameTime(t));
  return fillPatterns("%04d%02d%02d", {date.year, date.month, date.day});
}

ClockTime second2hms(std::int64_t seconds) {
  // Kept from 0 to 3599 even for negative input, so only the hours can be negative: -1 gives -1,
  // 59, 59. Hours are not cut at 24.
  std::int64_t rest = ((seconds % 3600) + 3600) % 3600;
  return {static_cast<int>((seconds - rest) / 3600), static_cast<int>(rest / 60),
          static_cast<int>(rest % 60)};
}

std::string gethmsNString(std::int64_t seconds) {
  ClockTime time = second2hms(seconds);
  return fillPatterns("%02d:%02d:%02d", {time.h, time.m, time.s});
}

std::string getmsNString(std::int64_t seconds) {
  ClockTime time = second2hms(seconds);
  // Whole hours are dropped: 3725 seconds give "02:05".
  return fillPatterns("%02d:%02d", {time.m, time.s});
}

std::string getdhmsCString(std::int64_t seconds) {
  ClockTime time = second2hms(seconds);
  std::string text;
  if (time.h >= 24) add(text, time.h / 24, "TIME.DAY");
  if (time.h % 24 > 0) add(text, time.h % 24, "TIME.HOUR");
  if (time.m > 0) add(text, time.m, "TIME.MINUTE");
  // Parts that are 0 are left out, and seconds appear only when there is nothing larger to show.
  return text.empty() ? amount(time.s, "TIME.SECOND") : text;
}

std::string getdhmsCString2(std::int64_t seconds) {
  const std::int64_t days = seconds / oneDay;
  // The days are taken off first, so the clock part stays below 24 hours.
  return (days > 0 ? amount(static_cast<int>(days), "TIME.DAY") + " " : "") + gethmsNString(seconds % oneDay);
}

std::string gethmsCString(std::int64_t seconds) {
  ClockTime time = second2hms(seconds);
  std::string text;
  if (time.h > 0) add(text, time.h, "TIME.HOUR");
  // From one hour up, minutes are shown even when they are 0, and seconds are not: 3600 gives 1
  // hour and 0 minutes, 65 gives 1 minute and 5 seconds.
  if (time.h > 0 || time.m > 0) add(text, time.m, "TIME.MINUTE");
  if (time.h == 0) add(text, time.s, "TIME.SECOND");
  return text;
}

}  // namespace qv
