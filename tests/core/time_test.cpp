/*
 * Checks the clock and calendar functions for a server in another zone than the device, against
 * times worked out by hand. Before each test the fixture fills the shared server clock and puts
 * the device at the server's midnight. A test moves the device's clock through setNow and then
 * asks the time functions, which take the present from these two. Expected times are offsets from
 * newYear, so they read as hours and minutes of the server's day.
 */
#include "core/time.h"

#include <gtest/gtest.h>

#include "support/testdevice.h"

using namespace qv;

namespace {

constexpr std::int64_t hour = 3600, day = 86400;
// Midnight of 2024-01-01 in the server's zone, eight hours east of UTC.
constexpr std::int64_t newYear = 1704067200 - 8 * hour;

// A server in another zone than the device, whose clock is 100 s slow.
class Time : public testing::Test {
 protected:
  void SetUp() override {
    host::device().zone = -5 * 3600;
    serverClock() = {};
    serverClock().serverTimeZone = 8 * 3600;
    serverClock().time_diff = 100;
    setNow(newYear);
  }
  void TearDown() override { serverClock() = {}; }

  // Takes off the 100 s of time_diff, so the two numbers must change together. The quarter of a
  // second has to vanish in results of whole seconds.
  void setNow(std::int64_t serverTime) { device.now = static_cast<double>(serverTime - 100) + 0.25; }

  TestDevice device;
};

TEST_F(Time, ShowsTheServersClock) {
  setNow(newYear + 7 * hour + 5 * 60);
  EXPECT_EQ(getServerTime(), newYear + 7 * hour + 300);
  EXPECT_EQ(serverTime2HMS(), "07:05:00");
  EXPECT_EQ(getYMDHMSTime(), "2024-1-1 7:5:0");
  EXPECT_EQ(getWeekdayName(), "Monday");
  EXPECT_EQ(getPreWeekdayName(), "Sunday");
  EXPECT_EQ(getWeekdayIndex(), 1);
  EXPECT_EQ(getTodayOriginTime(), newYear);
  EXPECT_EQ(getTimeByTodayHMS("12:30"), newYear + 12 * hour + 1800);
  EXPECT_EQ(getSecondsUntil(ClockTime{7, 5, 1}), 1);
  // A clock time that is just now means tomorrow's: a full day, not 0.
  EXPECT_EQ(getSecondsUntil(ClockTime{7, 5, 0}), day);
  // Without a clock time it counts to five: from 07:05 to 05:00 are 21 h 55 min.
  EXPECT_EQ(getSecondsUntil(), 22 * hour - 300);
  EXPECT_EQ(getSecondsUntil({}, newYear), 5 * hour);
}

// The device stands in another zone, and the year is still the old one there.
TEST_F(Time, HasADateInEitherZone) {
  EXPECT_EQ(getYMDHMSTime(serverDate(newYear)), "2024-1-1 0:0:0");
  // Midnight at UTC+8 is 16:00 UTC, and five hours behind that is 11:00 of the day before.
  EXPECT_EQ(getYMDHMSTime(deviceDate(newYear)), "2023-12-31 11:0:0");
  EXPECT_EQ(getYMDHMSTime(serverDate(time2China(newYear))), "2024-1-1 0:0:0") << "moved twice";
  EXPECT_EQ(time2YMDHMS(deviceDate(newYear + 60)).minute, "01");
}

TEST_F(Time, TheGameDayTurnsAtFive) {
  auto at = [](std::int64_t h, std::int64_t m, std::int64_t s = 0) {
    return newYear + h * hour + m * 60 + s;
  };
  struct Case {
    std::int64_t first, second;
    bool reset;
  };
  // Hours 28 and 30 lie in the next day. From 6:00 to 4:00 the next morning is one game day
  // although the date changes, while 4:00 to 4:00 passes five once.
  for (const Case& c : std::vector<Case>{{at(4, 59, 59), at(5, 0), true},
                                         {at(5, 0), at(5, 30), false},
                                         {at(4, 10), at(4, 50), false},
                                         {at(6, 0), at(28, 0), false},
                                         {at(4, 0), at(28, 0), true},
                                         {at(6, 0), at(30, 0), true},
                                         {at(6, 0), at(6, 0) + 30 * day, true},
                                         {at(6, 0), at(6, 0), false}}) {
    EXPECT_EQ(checkTwoDateod(c.first, c.second), c.reset) << c.first - newYear << " " << c.second - newYear;
    EXPECT_EQ(checkTwoDateod(c.second, c.first), c.reset);
  }
  EXPECT_EQ(getGameDayKey(at(4, 59, 59)), "20231231");
  EXPECT_EQ(getGameDayKey(at(5, 0)), "20240101");
  EXPECT_TRUE(checkTwoDateom(at(-18, 0), at(6, 0)));
  // At four it is still 31 December by the game's day, so the month turns at five as well.
  EXPECT_TRUE(checkTwoDateom(at(4, 0), at(6, 0)));
  EXPECT_FALSE(checkTwoDateom(at(6, 0), at(7, 0)));
}

TEST_F(Time, TheFirstTestOfADayBeginsAtTheLastLogin) {
  serverClock().last_login = newYear + 4 * hour;
  setNow(newYear + 5 * hour);
  EXPECT_TRUE(checkTwoDateod());
  EXPECT_EQ(serverClock().lastResetTime, newYear + 4 * hour);
}

TEST_F(Time, RangesOfTheDay) {
  Value noon = Value::record({{"rangeString", Value::list({"12:00-14:00"})}});
  Value night = Value::record({{"rangeString", Value::list({"22:00-02:00"})}});
  setNow(newYear + 12 * hour);
  EXPECT_TRUE(checkTimeBetween(noon));
  setNow(newYear + 14 * hour);
  EXPECT_FALSE(checkTimeBetween(noon));
  // 22:00-02:00 ends before it begins and does not hold even at 23:00.
  setNow(newYear + 23 * hour);
  EXPECT_FALSE(checkTimeBetween(night));
  EXPECT_FALSE(checkTimeBetween({}));
  EXPECT_TRUE(isTimeAfter(23 * hour - 1));
  EXPECT_FALSE(isTimeAfter(23 * hour));
}

TEST_F(Time, LengthsOfTime) {
  EXPECT_EQ(gethmsNString(3725), "01:02:05");
  EXPECT_EQ(gethmsNString(360000), "100:00:00");
  EXPECT_EQ(getmsNString(3725), "02:05");
  EXPECT_EQ(getdhmsCString2(3605), "01:00:05");
  EXPECT_TRUE(getdhmsCString2(2 * oneDay + 1).ends_with(" 00:00:01"));
  // -30 s is -1 h + 59 min + 30 s: only the hour goes negative.
  ClockTime before = second2hms(-30);
  EXPECT_EQ(before.h, -1);
  EXPECT_EQ(before.m, 59);
  EXPECT_EQ(before.s, 30);
  // The words come from the language tables.
  std::string minutes = getdhmsCString(65);
  EXPECT_TRUE(minutes.starts_with("1")) << minutes;
  // 65 s show as one minute alone, without the 5 s.
  EXPECT_EQ(minutes.find('5'), std::string::npos);
  EXPECT_TRUE(getdhmsCString(59).starts_with("59"));
  EXPECT_TRUE(gethmsCString(3600).find('0') != std::string::npos);
}

}  // namespace
