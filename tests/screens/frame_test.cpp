/*
 * Checks the frame around a screen: the player's figures, the board of shortcuts that slides open,
 * and the way back. BoardMotion is stepped by itself, without a screen, while most other tests
 * push a Framework onto the scene stack and tap it by coordinates. The fixture's clock moves on
 * with the director's frames, so a test has to let enough of them pass before it looks at the
 * outcome.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "net/request.h"
#include "screens/frame/framework.h"
#include "support/tables.h"
#include "support/testdevice.h"
#include "support/touches.h"

namespace qv::ui {
namespace {

// The slots that a board lets go or takes in, and how long that takes.
struct Slide {
  std::vector<int> slots;
  double seconds = 0;
  double longest = 0, shortest = 1000;
};
// Steps its own copy of the motion to the end. The limit of 2 seconds keeps a motion that does not
// finish from hanging the test.
Slide slide(BoardMotion motion, double dt) {
  Slide result;
  while (!motion.done() && result.seconds < 2) {
    for (int slot : motion.step(dt)) result.slots.push_back(slot);
    result.seconds += dt;
    result.longest = std::max(result.longest, motion.height());
    result.shortest = std::min(result.shortest, motion.height());
  }
  // The first slot tells the direction: 1 means opening, which ends at 460, and another means
  // closing, which ends at 40. At least one slot must have been reported for this.
  EXPECT_EQ(motion.height(), result.slots.front() == 1 ? 460 : 40);
  return result;
}

TEST(BoardMotion, SwingsPastItsEndAndPassesTheButtons) {
  for (double dt : {1.0 / 60, 1.0 / 30, 0.125}) {
    Slide out = slide({BoardMotion::Direction::Opening, 40}, dt);
    EXPECT_EQ(out.slots, (std::vector{1, 2, 3, 4, 5})) << dt;
    // Time is counted in whole steps, hence dt in the tolerance: at 0.125 a motion of 0.38 seconds
    // ends after four steps, at 0.5, which is off by 0.12 and within 0.175.
    EXPECT_NEAR(out.seconds, 0.38, 0.05 + dt) << dt;
    EXPECT_GT(out.longest, 460);
    EXPECT_LT(out.longest, 560);
    Slide in = slide({BoardMotion::Direction::Closing, 460}, dt);
    EXPECT_EQ(in.slots.front(), 5) << dt;
    EXPECT_EQ(in.slots.size(), 5u) << dt;
    EXPECT_NEAR(in.seconds, 0.2, 0.03 + dt) << dt;
    EXPECT_GE(in.shortest, 32);
  }
}

const FrameOptions hub{.screen = {.place = StackPlace::hub}, .isHub = true};

class FrameTest : public testing::Test {
 protected:
  FrameTest() {
    auto first = [] { return std::make_shared<BaseScene>("first"); };
    start({first, first});
    // These rows set the limit of the vitality: 100 at level 1 and 20 more at VIP level 0, so 120
    // together.
    provideTable("PlayerLevel", "KN,N,N,AS\nLevel,Exp,Max Vitality,Unlock\n1,10,100,Midas\n");
    provideTable("VIP", "KN,N,N,N\nVIP Level,Recharge,Buy Vit Max,User Vitality Max\n0,0,2,20\n");
    Message user = downmsg("user");
    user["_level"] = 1;
    user["_money"] = 1234567;
    user["_vitality"]["_current"] = 100;
    user["_vitality"]["_lastchange"] = device.now - 160;
    player.setup(user);
    player.initialized = true;
  }
  ~FrameTest() override { clearDataTable(); }

  void open(const std::string& identity, const FrameOptions& options = {}, const Value& addition = {}) {
    frame = std::make_shared<Framework>(identity, options, addition);
    pushScene(frame);
    frames(3);
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      device.now += 1.0 / 60;
      engine::director().step(1.0 / 60);
    }
  }
  // Sixty frames are one second, longer than the 0.38 seconds or so that the board takes to open,
  // so it has come to rest when the next tap lands.
  void tap(double x, double y) {
    tapScreen(x, y);
    frames(60);
  }

  TestDevice device;
  std::shared_ptr<Framework> frame;
};

TEST_F(FrameTest, TellsWhenTheVitalityIsBack) {
  const std::string text = getVitalityPromptText(player);
  // One point takes 360 seconds. 160 of them have passed, so 200 are left, 00:03:20; the 20 points
  // up to 120 take 7200 - 160 = 7040 seconds, 01:57:20.
  EXPECT_NE(text.find("00:03:20"), std::string::npos) << text;
  EXPECT_NE(text.find("01:57:20"), std::string::npos) << text;
  // Above the limit of 120 nothing has to come back, so the countdown is gone.
  player.record()["_vitality"]["_current"] = 130;
  EXPECT_EQ(getVitalityPromptText(player).find("00:03:20"), std::string::npos);
  const auto& figures = barFigures();
  EXPECT_EQ(figureDigits(figures.back(), player), "main_blue");
  EXPECT_EQ(figureText(figures.front(), player.money()), "1,234,567");
  EXPECT_EQ(sbGetInfoBarType("shop", "pvp"), InfoBarType::pvpShop);
  EXPECT_EQ(sbGetInfoBarType("tavern", "pvp"), InfoBarType::common);
}

// The board takes every touch while it is open, and a tap beside it closes it.
TEST_F(FrameTest, TheBoardCoversOtherScreensThanTheHub) {
  open("tavern");
  EXPECT_TRUE(frame->backButton());
  tap(760, 440);
  tap(44, 440);  // the way back, under the shade
  EXPECT_TRUE(getCurrentScene() == frame);
  // The tap before was used up by closing the board; this one reaches the way back.
  tap(44, 440);
  EXPECT_FALSE(getCurrentScene() == frame);
}

TEST_F(FrameTest, AnOpenBoardIsClosedWhenThePlayerComesBack) {
  for (int framesBefore : {5, 60}) {
    open("tavern");
    // open() puts the next screen into frame, so the first one is kept here to be recognised.
    const auto tavern = frame;
    tapScreen(760, 440);
    frames(framesBefore);  // on its way, or open
    open("task");
    popScene();
    frames(5);
    ASSERT_TRUE(getCurrentScene() == tavern);
    tap(44, 440);
    EXPECT_FALSE(getCurrentScene() == tavern) << framesBefore;
  }
}

TEST_F(FrameTest, TheHubStaysInsideAWindowThatChangesItsSize) {
  open("main", hub);
  for (const Size window :
       {Size{1920, 960}, Size{1280, 720}, Size{960, 640}, Size{600, 900}, Size{800, 480}}) {
    engine::director().setFrameSize(window);
    const auto toPixels = engine::director().toPixels();
    for (const char* name : {"head_frame", "chat", "down", "money_bg", "vit_bg"}) {
      SCOPED_TRACE(engine::textOf(window) + " " + name);
      const auto area = getNodeSize(frame->scene->childByName(name));
      ASSERT_TRUE(area);
      // Pixels count from the top downwards, so the lower corner has the greater y and is compared
      // with the window's height.
      const Point low = toPixels.apply(area->origin());
      const Point high = toPixels.apply({area->x + area->width, area->y + area->height});
      EXPECT_GE(low.x, 0);
      EXPECT_LE(low.y, window.height);
      EXPECT_LE(high.x, window.width);
      EXPECT_GE(high.y, 0);
    }
  }
}

TEST_F(FrameTest, TheFrameFollowsItsScreen) {
  open("crusade", {.hidesBoard = true});
  EXPECT_FALSE(frame->shortcutLayer->visible());
  open("shop", {}, Value::record({{"shopName", "guild"}}));
  EXPECT_TRUE(frame->shortcutLayer->visible());
  open("main", hub);
  EXPECT_FALSE(frame->backButton());
  popScene();  // nobody leaves the hub
  EXPECT_TRUE(getCurrentScene() == frame);
}

}  // namespace
}  // namespace qv::ui
