// What the battle screen decides without drawing: bars, popups, and which buttons there are.
#include <gtest/gtest.h>

#include "screens/battle/barmotion.h"
#include "screens/battle/battlemode.h"
#include "screens/battle/clock.h"
#include "screens/battle/crowd.h"
#include "screens/battle/popups.h"

namespace qv::ui {
namespace {

// chase takes the value to show and the seconds passed. On a loss fore jumps while trail follows
// at speed, 1 - 0.5 * 0.2 = 0.9, and stops at fore however long the step is.
TEST(BarMotion, ShowsALossAtOnceAndAGainSlowly) {
  BarMotion bar{.speed = 0.5, .fore = 1, .trail = 1};
  bar.chase(0.7, 0.2);
  EXPECT_DOUBLE_EQ(bar.fore, 0.7);
  EXPECT_DOUBLE_EQ(bar.trail, 0.9);
  EXPECT_DOUBLE_EQ(bar.hideTimer, BarMotion::lingering);
  bar.chase(0.7, 1);
  EXPECT_DOUBLE_EQ(bar.trail, 0.7);
  // On a gain fore itself moves at speed, 0.7 + 0.5 * 0.2 = 0.8, and trail goes along, so the two
  // do not part.
  bar.chase(1, 0.2);
  EXPECT_DOUBLE_EQ(bar.fore, 0.8);
  EXPECT_DOUBLE_EQ(bar.trail, 0.8);
}

// A smaller shield keeps the old maximum, a larger one raises it, and 0 forgets it, so the 100
// that follows is not measured against 450.
TEST(ShieldMaximum, IsTheMostSinceThereWasNone) {
  ShieldMaximum maximum;
  for (auto [value, expected] : {std::pair{300, 300}, {150, 300}, {450, 450}, {0, 0}, {100, 100}}) {
    EXPECT_EQ(maximum.after(value), expected) << value;
  }
}

TEST(BossLayers, EmptyBeforeTheNextOneShows) {
  BossLayers bar(10, 1);
  EXPECT_EQ(BossLayers::colorOf(1, 10), "red");
  EXPECT_EQ(BossLayers::colorOf(2, 10), "blue");
  EXPECT_EQ(BossLayers::colorOf(10, 10), "red");

  // A quarter of the health: the first layer runs out, the second is never seen.
  bar.update(0.75, 0.1);
  EXPECT_EQ(bar.shown(), 1);
  EXPECT_EQ(bar.fore(), 0);
  // Health 0.75 leaves 7.5 of ten layers, so the third one is half full, but the first must empty
  // before it shows. Trail loses 0.03 in a step of 0.1 seconds; from 0.97 it is used up after 33
  // more.
  EXPECT_NEAR(bar.trail(), 0.97, 1e-9);
  for (int i = 0; i < 33; ++i) bar.update(0.75, 0.1);
  EXPECT_EQ(bar.shown(), 3);
  EXPECT_NEAR(bar.fore(), 0.5, 1e-6);
  EXPECT_GT(bar.trail(), 0.9);

  // Healed into the second: the third fills, then the second starts empty.
  for (int i = 0; i < 18; ++i) bar.update(0.85, 0.1);
  EXPECT_EQ(bar.shown(), 2);
  // Health 0.85 means half of layer 2. After 18 steps that layer has only begun to fill, and the
  // next 20 bring it to 0.5.
  EXPECT_LT(bar.fore(), 0.2);
  for (int i = 0; i < 20; ++i) bar.update(0.85, 0.1);
  EXPECT_NEAR(bar.fore(), 0.5, 1e-6);
}

// The mode alone does not decide: a pve stage gets the automatic and speed buttons with 3 stars
// but not with 2. Of the modes listed, only the guild instance goes on to the next wave by itself.
TEST(BattleControls, FollowTheKindOfBattle) {
  using enum ScreenMode;
  using Auto = ScreenControls::Auto;
  struct Case {
    ScreenMode mode;
    int stars;
    bool pause;
    Auto automatic;
    bool speed, markers, clock, nextByItself;
  };
  for (const Case& each : {Case{pve, 2, true, Auto::Hidden, false, true, true, false},
                           Case{pve, 3, true, Auto::Toggle, true, true, true, false},
                           Case{act, 0, true, Auto::Toggle, false, true, true, false},
                           Case{crusade, 0, true, Auto::Toggle, false, false, true, false},
                           Case{guildInstance, 0, false, Auto::Toggle, false, true, true, true},
                           Case{excavate, 0, false, Auto::Toggle, false, false, true, false},
                           Case{arena, 0, false, Auto::Locked, false, false, true, false},
                           Case{replay, 0, true, Auto::Hidden, false, false, false, false}}) {
    SCOPED_TRACE(static_cast<int>(each.mode));
    const ScreenControls offered = controlsOf(each.mode, each.stars);
    EXPECT_EQ(offered.pause, each.pause);
    EXPECT_EQ(offered.automatic, each.automatic);
    EXPECT_EQ(offered.speed, each.speed);
    EXPECT_EQ(offered.markers, each.markers);
    EXPECT_EQ(offered.waveMark, each.markers);
    EXPECT_EQ(offered.clock, each.clock);
    EXPECT_EQ(offered.nextWaveByItself, each.nextByItself);
  }
}

TEST(Crowd, LetsNobodyHideAnother) {
  // Five in one column, named from the middle outwards, and one who stands apart.
  const std::vector<battle::Point> places = {{300, 0},  {302, 40},  {298, -40},
                                             {300, 80}, {301, -80}, {500, 0}};
  // Steps are subtracted from x. Two fighters are far enough apart with more than 40 between them
  // across or more than 75 in height.
  const std::vector<double> steps = stepsBack(places);
  for (size_t a = 0; a < places.size(); ++a) {
    for (size_t b = 0; b < a; ++b) {
      const double across = std::abs(places[a].x - steps[a] - places[b].x + steps[b]);
      EXPECT_TRUE(across > 40 || std::abs(places[a].y - places[b].y) > 75) << a << " and " << b;
    }
  }
  EXPECT_EQ(steps.back(), 0);
}

TEST(Crowd, ShowsWhoStandsAtAnEdgeWholeAndKeepsTheOrder) {
  EXPECT_GE(keepInView(0), 35);
  EXPECT_LE(keepInView(800), 765);
  for (double x : {-200.0, 400.0, 1000.0}) EXPECT_EQ(keepInView(x), x);
  // The pull at the edges must not swap two fighters or put them on one spot, so a larger x has to
  // stay strictly larger, from beyond the left edge to beyond the right.
  for (double x = -150; x < 950; x += 10) EXPECT_LT(keepInView(x), keepInView(x + 10)) << x;
}

TEST(PopupPlaces, LetWhatRisesOverNeighboursBeRead) {
  constexpr Size number{70, 22};
  // In the crowd, at either edge, and right under the clock.
  for (const Point at : {Point{400, 380}, {10, 380}, {760, 430}}) {
    SCOPED_TRACE(at.x);
    const std::vector<Rect> bars{{at.x - 27, at.y - 10, 54, 8}};
    PopupPlaces places;
    std::vector<PopupPlaces::Place> held;
    for (int hit = 0; hit < 3; ++hit) {
      // Neighbours 40 apart ask for boxes 70 wide. At equal height they would share 30 by 22, or
      // 660, which is more than the third of a box, about 513, allowed below.
      for (const double neighbour : {0, 40}) {
        held.push_back(places.take(number, {at.x + neighbour, at.y}, bars));
      }
    }
    for (size_t one = 0; one < held.size(); ++one) {
      const Rect& box = *held[one];
      EXPECT_TRUE(box.x >= 0 && box.x + box.width <= 800 && box.y + box.height <= 418) << one;
      for (size_t other = 0; other < one; ++other) {
        const Rect both = box.intersection(*held[other]);
        EXPECT_LT(both.width * both.height, number.width * number.height / 3) << other << " and " << one;
      }
    }
    // What has been read makes room.
    const Rect first = *held.front();
    // A place stays taken while its handle in held lives. The first box was copied beforehand, and
    // once the handles are gone the same request gets that box again.
    held.clear();
    EXPECT_EQ(*places.take(number, at, bars), first);
  }
}

}  // namespace
}  // namespace qv::ui
