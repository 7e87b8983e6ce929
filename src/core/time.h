#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"
#include "host/device.h"

// The clocks and the calendar of the game. The game day turns at 05:00 in the server's zone.
//
// A server time counts seconds since 1970 UTC by the server's clock; everything that the server sends is one.
// It has two dates: `serverDate` in the zone of the server, `deviceDate` in that of the device.
//
// In the names "China" and "eight zone" (UTC+8) stand for the zone of whichever server one plays on.
namespace qv {

// What the client knows of the server's clock. The player's record fills it in.
struct ServerClock {
  std::int64_t time_diff = 0;  // server clock minus host clock
  int serverTimeZone = 0;      // seconds east of UTC
  std::int64_t last_login = 0;
  std::optional<std::int64_t> lastResetTime;  // when the daily counters last started anew

  // Learns the server's time of this moment; 0 when the server did not say.
  void setServerTime(std::int64_t now);
};
ServerClock& serverClock();

constexpr std::int64_t oneDay = 86400;  // in seconds

// A time of the day, or a length of time.
struct ClockTime {
  int h = 0, m = 0, s = 0;
};

// A date and time in numbers.
struct CalendarTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  int weekday = 1;  // 1 for Monday to 7 for Sunday
};

// The same as texts of two digits each, four for the year.
struct CalendarTexts {
  std::string year, month, day, hour, minute, second;
};

// Clocks.
host::HostTime getTime();
std::int64_t getSystemTime();  // the device's clock in whole seconds
double getMillionTime();       // the same with its fraction, to measure how long something takes
std::int64_t getServerTime();  // now, as the server counts

// Zones.
int getEightZoneDiff();    // the server's zone, in seconds east of UTC
int getCurrentZoneDiff();  // the device's
int getDiff2China();       // from the device's zone to the server's

// A server time moved by what lies between the zones, so that the device's calendar shows the server's date.
// A server time becomes one by itself, and none becomes a server time again: nothing is moved twice.
struct ShiftedTime {
  ShiftedTime(std::int64_t serverTime) : seconds(serverTime + getDiff2China()) {}

  std::int64_t seconds;
};
ShiftedTime serverTime2China();  // now
ShiftedTime time2China(std::optional<std::int64_t> serverTime = std::nullopt);

// Dates.
CalendarTime serverDate(ShiftedTime t = serverTime2China());
CalendarTime deviceDate(std::int64_t time);
CalendarTexts time2YMDHMS(const CalendarTime& date = serverDate());  // the parts as texts
std::string getYMDHMSTime(const CalendarTime& date = serverDate());  // "2024-1-9 7:5:0" at 7:05:00
std::string dateText(const CalendarTime& date);                      // as the player's language writes it
std::string serverTime2HMS();                                        // "07:05:00"
std::string getWeekdayName();                                        // "Monday" to "Sunday"

// The clock of the day in the server's zone.
int hms2Second(int h, int m, int s);
ClockTime hmsNString2HMS(std::string_view text);  // "12:30" is 12 h 30 m 0 s
std::int64_t getTodayOriginTime();                // the server time of today's 00:00:00
std::int64_t getTimeByTodayHMS(ClockTime t);
std::int64_t getTimeByTodayHMS(std::string_view text);
// Seconds from a server time (now without one) until the clock next shows `t`, or until the game day turns.
std::int64_t getSecondsUntil(std::optional<ClockTime> t = std::nullopt,
                             std::optional<std::int64_t> serverTime = std::nullopt);
bool isTimeAfter(int secondOfDay);
bool isTimeBefore(int secondOfDay);

// "Before or after": where a time of the day (now without one) lies beside a reference (the daily reset
// without one). Only hours and minutes count, and the reference itself is "after".
enum class BeforeOrAfter { before, after };
BeforeOrAfter checkBOA(std::optional<ClockTime> t = std::nullopt,
                       std::optional<ClockTime> refer = std::nullopt);

// True when the clock lies in one of the ranges, such as "12:00-14:00", of the list `rangeString`.
bool checkTimeBetween(const Value& param);

// "Two dates, other day": true when a daily reset lies between the two server times, after the earlier and
// not after the later one. Without them: between the last reset and now.
bool checkTwoDateod(std::optional<std::int64_t> lt = std::nullopt,
                    std::optional<std::int64_t> nt = std::nullopt);
// The time less the hours before the reset, so that its date is that of the game day.
ShiftedTime getGameTime(ShiftedTime t = serverTime2China());
std::string getGameDayKey(ShiftedTime t = serverTime2China());  // "20240109"

// Lengths of time, from seconds. The letters in a name tell the parts, "N" has them in numbers alone, "C"
// with their words.
ClockTime second2hms(std::int64_t seconds);
std::string gethmsNString(std::int64_t seconds);    // "01:02:05"
std::string getmsNString(std::int64_t seconds);     // "02:05"
std::string getdhmsCString(std::int64_t seconds);   // days, hours and minutes with their words
std::string getdhmsCString2(std::int64_t seconds);  // "2 d 01:00:05", or "01:00:05" on the last day
std::string gethmsCString(
    std::int64_t seconds);  // hours and minutes, or minutes and seconds, with their words

// Dormant, all that follows.
std::string systemTime2hms();                                     // the device's clock as "07:05:00"
std::string getYMDTime(const CalendarTime& date = serverDate());  // "2024-1-9"
std::string getMDYTime(const CalendarTime& date = serverDate());  // "1-9-2024"
CalendarTexts getDateByStr(std::string_view yyyymmdd);            // year, month and day of "20240109"
std::string getNextWeekdayName();
std::string getPreWeekdayName();  // yesterday's
int getWeekdayIndex();            // 1 for Monday to 7 for Sunday
bool isTimeBetween(int first, int last);
// "Other month": as `checkTwoDateod`, and the later time falls on the first day of a month.
bool checkTwoDateom(std::optional<std::int64_t> lt = std::nullopt,
                    std::optional<std::int64_t> nt = std::nullopt);
bool checkTodayom();  // whether today is such a day

}  // namespace qv
