/*
 * Steps the enchant bar and the held button by hand-fed seconds, so their timing is checked
 * without drawing or touches.
 */
#include <gtest/gtest.h>

#include "screens/items/enchantbar.h"
#include "screens/items/heldstepper.h"

namespace qv::ui {
namespace {

TEST(EnchantBar, ArrivesWithinASecondAndNeverCreeps) {
  struct Case {
    double from, to;
    double afterATenth;
    double seconds;  // until it arrives
  };
  // The speed is the distance per second, but at least 60: from 30 to 45 the bar gains 6 in a
  // tenth and arrives after 0.25 seconds.
  for (const Case& each : {Case{0, 600, 60, 1}, {600, 0, 540, 1}, {30, 45, 36, 0.25}, {45, 39, 39, 0.1}}) {
    EnchantBarMotion bar;
    bar.stand(each.from);
    EXPECT_FALSE(bar.update(1));
    bar.moveTo(each.to);
    bar.update(0.1);
    EXPECT_DOUBLE_EQ(bar.exp(), each.afterATenth);
    // The tiny surplus keeps rounding from leaving the bar just short of its goal.
    EXPECT_FALSE(bar.update(each.seconds - 0.1 + 1e-9));
    EXPECT_EQ(bar.exp(), each.to);
  }
}

TEST(HeldStepper, RepeatsAfterASecond) {
  HeldStepper stepper;
  stepper.press();
  EXPECT_EQ(stepper.update(0.3), 0);
  // A press let go before the first repeat still owes its single step; after repeats, nothing more
  // is owed.
  EXPECT_TRUE(stepper.releaseSteps());
  stepper.press();
  int steps = 0;
  // 1.25 seconds give 3 steps and 1.15 give 2, which fits a first step after one second and
  // another each tenth.
  for (int frame = 0; frame < 125; ++frame) steps += stepper.update(0.01);
  EXPECT_EQ(steps, 3);
  EXPECT_FALSE(stepper.releaseSteps());
  stepper.press();
  EXPECT_EQ(stepper.update(1.15), 2) << "a long frame";
}

}  // namespace
}  // namespace qv::ui
