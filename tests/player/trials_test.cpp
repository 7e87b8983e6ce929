/*
 * Checks which trial groups are open on each day of the week and when their entries count anew.
 * The day changes at five in the morning by the server's clock, so the hours before belong to the
 * day before. The fixture sets the device and the server thirteen hours apart, and setTime moves
 * the device's time to a moment of the server's week.
 */
#include <gtest/gtest.h>

#include "core/time.h"
#include "player/stages.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv {
namespace {

// A week of a server that is eight hours east of Greenwich, seen from New York.
class TrialDays : public testing::Test {
 protected:
  TrialDays() {
    host::device().zone = -5 * 3600;
    serverClock().serverTimeZone = 8 * 3600;
    player.announce = nullptr;
    player.setup(downmsg("user"));
  }
  ~TrialDays() override {
    // The clock and the tables are shared with other tests, so both are put back.
    serverClock() = {};
    clearDataTable();
  }
  // Days after Monday, the 13th of November 2023.
  void setTime(int day, int hour, int minute) {
    // Midnight comes eight hours earlier in the east. Day 0 at 5:00 is still Sunday, 16:00, in New
    // York, so a mix-up of the zones would show.
    device.now = 1699833600 - 8 * 3600 + day * 86400 + hour * 3600 + minute * 60;
  }
  std::string open() {
    std::string groups;
    for (int group = 20001; group <= 20005; ++group) {
      if (isActOpen(player, group)) groups += std::to_string(group - 20000);
    }
    return groups;
  }

  TestDevice device;
  Player player;
};

struct Moment {
  int day, hour, minute;
  const char* open;
};

TEST_F(TrialDays, OpenTheirGroupsFromFiveOClock) {
  // Monday at 4:59 still has Sunday's five groups, and Tuesday keeps Monday's 1 and 3 until five.
  for (const Moment& moment : {Moment{0, 4, 59, "12345"},
                               {0, 5, 0, "13"},
                               {1, 0, 0, "13"},
                               {1, 4, 59, "13"},
                               {1, 5, 0, "24"},
                               {2, 12, 0, "15"},
                               {3, 12, 0, "23"},
                               {4, 12, 0, "14"},
                               {5, 23, 59, "25"},
                               {6, 4, 59, "25"},
                               {6, 5, 0, "12345"}}) {
    setTime(moment.day, moment.hour, moment.minute);
    EXPECT_EQ(open(), moment.open) << moment.day << " " << moment.hour << ":" << moment.minute;
  }
}

TEST_F(TrialDays, MayOpenEveryGroup) {
  // A value counts for its own date alone. Tuesday the 14th opens all groups until Wednesday at
  // five; Wednesday has no column and Thursday a 0, so both follow the week.
  provideTable("DailyActivity", "KS,N,N\nActivity,20231114,20231116\nopen_all_exercise,1,0\n");
  for (const Moment& moment :
       {Moment{1, 4, 59, "13"}, {1, 5, 0, "12345"}, {2, 4, 59, "12345"}, {2, 5, 0, "15"}, {3, 12, 0, "23"}}) {
    setTime(moment.day, moment.hour, moment.minute);
    EXPECT_EQ(open(), moment.open) << moment.day << " " << moment.hour << ":" << moment.minute;
  }
}

TEST_F(TrialDays, CountAnewFromFiveOClock) {
  setTime(5, 6, 0);
  // Two entries a day are allowed, so the second one closes the group.
  addActTimes(player, 20002);
  EXPECT_TRUE(mayEnterAct(player, 20002));
  addActTimes(player, 20002);
  EXPECT_FALSE(mayEnterAct(player, 20002));
  setTime(6, 4, 59);
  EXPECT_EQ(getActTimes(player, 20002), 2);
  setTime(6, 5, 0);
  EXPECT_EQ(getActTimes(player, 20002), 0);
  EXPECT_TRUE(mayEnterAct(player, 20002));
}

}  // namespace
}  // namespace qv
