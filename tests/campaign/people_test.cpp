#include "tools/campaign/people.h"

#include <gtest/gtest.h>

namespace campaign {
namespace {

const Habit& steady = habits[1];

// What a measurement says about a change must not come from the dice.
TEST(People, TheSameSeedGivesTheSameDays) {
  const Diary first = live(steady, 2, 1), again = live(steady, 2, 1);
  EXPECT_EQ(first.days, again.days);
  EXPECT_NE(first.days, live(steady, 2, 2).days);
}

}  // namespace
}  // namespace campaign
