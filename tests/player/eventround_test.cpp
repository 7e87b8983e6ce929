/*
 * Computes the round of a repeating event for moments on both sides of its borders. Rounds last 90
 * days and join without a gap: the end of one is the beginning of the next.
 */
#include "player/eventround.h"

#include <gtest/gtest.h>

namespace qv {
namespace {

// Rounds change when the game day turns, at 05:00.
TEST(EventRound, FollowsOnTheLastOne) {
  constexpr std::int64_t start = 1633737600 + 5 * 3600, day = 86400;  // 2021-10-09
  struct Case {
    std::int64_t now;
    int number, month, day;
  };
  // Before the start round 0 is already given. Ninety days after October 9 is January 7, so last
  // names the date on which the round ends.
  for (const Case& each : std::initializer_list<Case>{{start - 1, 0, 1, 7},
                                                      {start, 0, 1, 7},
                                                      {start + 90 * day - 1, 0, 1, 7},
                                                      {start + 90 * day, 1, 4, 7}}) {
    const EventRound round = eventRound("ChristmasActivity", 1, each.now);
    EXPECT_EQ(round.number, each.number) << each.now;
    EXPECT_EQ(round.last.month, each.month) << each.now;
    EXPECT_EQ(round.last.day, each.day) << each.now;
    EXPECT_EQ(round.end, start + (each.number + 1) * 90 * day) << each.now;
    EXPECT_EQ(round.begin, round.end - 90 * day) << each.now;
  }
}

}  // namespace
}  // namespace qv
