/*
 * Checks the hub map's arithmetic without a scene: how layers follow the ground, how a drag turns
 * into a glide, and how long buildings pause between their motions.
 */
#include <gtest/gtest.h>

#include "screens/hub/mainres.h"
#include "screens/hub/mapmotion.h"

namespace qv::ui {
namespace {

TEST(HubMap, LayersFollowTheGround) {
  const MapBounds bounds{-844, 212};
  const MapPositions start = bounds.at(-300);
  // From a ground at -300 the layers move by 0.4, 0.3 and 0.9 of it. Positions outside the bounds
  // are held at the nearer end.
  EXPECT_DOUBLE_EQ(start.middle, -120);
  EXPECT_DOUBLE_EQ(start.bottom, -90);
  EXPECT_DOUBLE_EQ(start.verytop, -270);
  EXPECT_EQ(bounds.at(500).top, 212);
  EXPECT_EQ(bounds.at(-5000).top, -844);
}

TEST(HubMap, GoesWithTheFingerAndGlidesOnAfterAFlick) {
  MapDrag drag;
  drag.began({400, 100}, -300, 1);
  EXPECT_EQ(drag.moved({405, 104}, 1.02), std::nullopt);  // still a tap
  // The distance counts from where the finger came down, so 420 less 400 moves the map from -300
  // to -280.
  EXPECT_EQ(drag.moved({420, 90}, 1.04), -280);
  EXPECT_EQ(drag.moved({440, 90}, 1.06), -260);
  // The last two moves ran at 750 and 1000 a second; their mean of 875 times 0.3 gives a glide of
  // 262.5.
  EXPECT_NEAR(drag.ended(1.08), 0.3 * (15 / 0.02 + 20 / 0.02) / 2, 1e-6);
  // A finger that rests before it lifts leaves the map where it is.
  EXPECT_EQ(drag.ended(1.2), 0);
}

TEST(MainRes, BuildingsStirAtTheirTimes) {
  // These take the place of the random draw and return either end of its range, which makes the
  // shortest and longest gap exact.
  auto low = [](int first, int) { return first; };
  auto high = [](int, int last) { return last; };
  const auto& shop = *mainres::building("shop")->replay;
  EXPECT_NEAR(mainres::drawGap(shop, low), 6.17, 1e-9);
  EXPECT_NEAR(mainres::drawGap(shop, high), 13.01, 1e-9);
  EXPECT_EQ(mainres::drawGap(*mainres::building("mailbox")->replay, high), 6);
  EXPECT_EQ(mainres::building("lightning"), nullptr);
}

}  // namespace
}  // namespace qv::ui
