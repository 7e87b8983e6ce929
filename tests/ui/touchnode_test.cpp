/*
 * Drives the touch handling of one TouchNode without a screen. The fixture takes the node's main
 * touch handler once and feeds it hand-made touches, while the tests register handlers, rectangles
 * and buttons on the node under string keys. What the handlers do is gathered in one string or a
 * counter, so both the order and the number of calls are compared. Time comes from a fake clock
 * that moves when a test changes it.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "host/device.h"
#include "ui/basetouchnode.h"

using namespace qv;
using namespace qv::ui;

namespace {

class TouchNodeTest : public testing::Test {
 protected:
  void SetUp() override {
    // Every reading of the device clock now returns the fixture's own time, so a test can place
    // two taps half a second apart without waiting.
    host::device().clock = [this] { return now; };
    // Taken before anything is registered, so this handler has to see each later registration and
    // removal on the node.
    handler = node.btGetMainTouchHandler();
  }
  // The clock function holds a pointer to this fixture and would dangle if it outlived the test.
  void TearDown() override { host::device().clock = nullptr; }

  void touch(TouchPhase phase, Point point) { handler({phase, point}); }
  void tap(Point point) {
    touch(TouchPhase::Began, point);
    touch(TouchPhase::Ended, point);
  }
  // The returned handler writes on Ended alone, so a whole tap leaves one entry; the "!" tells
  // that it was passed pressed as true. It gives the same answer in both phases.
  TouchFunction recorder(const std::string& name, bool claims) {
    return [this, name, claims](const Touch& touch, bool pressed) {
      if (touch.phase == TouchPhase::Ended) calls += name + (pressed ? "! " : " ");
      return claims;
    };
  }

  double now = 1000;
  TouchNode node;
  engine::TouchHandler handler;
  std::string calls;
};

// The lowest priority hears the touch first. It claims nothing, so the touch goes on to level 0,
// where both handlers are called although the first one claims; level 1 then hears nothing.
TEST_F(TouchNodeTest, AClaimHidesTheTouchFromHigherLevels) {
  node.btRegisterHandler({.key = "low", .priority = -5}, recorder("low", false));
  node.btRegisterHandler({.key = "a"}, recorder("a", true));
  node.btRegisterHandler({.key = "b"}, recorder("b", true));
  node.btRegisterHandler({.key = "high", .priority = 1}, recorder("high", true));
  tap({0, 0});
  EXPECT_EQ(calls, "low a! b! ");
}

// The tap at (5,5) lies in the frame and does nothing. The one at (55,5) is beside the frame, but
// the strip claims it, so the frame stays open. At (30,5) nothing else claims, and the click
// beside the frame counts.
TEST_F(TouchNodeTest, ATapBesideAFrameCountsWhenNothingElseThereClaimsIt) {
  node.btRegisterOutClick({.key = "beside"},
                          {.clickHandler = [this] { calls += "closed "; }, .rectArea = Rect{0, 0, 10, 10}});
  node.btRegisterRectClick({.key = "strip"},
                           {.rect = {50, 0, 10, 10}, .clickHandler = [this](Point) { calls += "paged "; }});
  for (Point point : {Point{5, 5}, Point{55, 5}, Point{30, 5}}) tap(point);
  EXPECT_EQ(calls, "paged closed ");
}

// The second registration is dropped silently, the forced one takes over, and after the removal
// the third tap finds no handler.
TEST_F(TouchNodeTest, AKeyKeepsItsHandlerUnlessForced) {
  node.btRegisterHandler({.key = "k"}, recorder("first", true));
  node.btRegisterHandler({.key = "k"}, recorder("second", true));
  tap({0, 0});
  node.btRegisterHandler({.key = "k", .force = true}, recorder("third", true));
  tap({0, 0});
  node.btRemoveMainTouchHandler("k");
  tap({0, 0});
  EXPECT_EQ(calls, "first! third! ");
}

TEST_F(TouchNodeTest, AHandlerRemovedDuringATouchIsNotCalled) {
  node.btRegisterHandler({.key = "a"}, [this](const Touch&, bool) {
    node.btRemoveMainTouchHandler("b");
    return true;
  });
  node.btRegisterHandler({.key = "b"}, recorder("b", true));
  tap({0, 0});
  EXPECT_EQ(calls, "");
}

// The scene is needed because the button's visibility depends on what it stands in: hiding the
// scene at the end stops the click although the button itself was not hidden.
TEST_F(TouchNodeTest, AButtonClicksOnLiftAndNotTooOften) {
  auto scene = make<engine::Scene>();
  auto button = make<Node>(), press = make<Node>();
  button->setContentSize({100, 40});
  scene->addChild(button);
  button->addChild(press);
  press->setVisible(false);
  int clicks = 0;
  node.btRegisterButtonClick({.key = "button"},
                             {.button = button, .press = press, .clickHandler = [&] { ++clicks; }});
  touch(TouchPhase::Began, {10, 10});
  EXPECT_TRUE(press->visible());
  touch(TouchPhase::Ended, {200, 10});  // lifted beside it
  EXPECT_FALSE(press->visible());
  EXPECT_EQ(clicks, 0);

  // The click at 1001 blocks the tap 0.5 later but not the one 0.6 later. The refused tap at
  // 1001.5 does not start the wait again, or 1001.6 would be refused too.
  for (auto [time, expected] : std::vector<std::pair<double, int>>{{1001, 1}, {1001.5, 1}, {1001.6, 2}}) {
    now = time;
    tap({10, 10});
    EXPECT_EQ(clicks, expected) << time;
  }
  now = 2000;
  scene->setVisible(false);
  tap({10, 10});
  EXPECT_EQ(clicks, 2);
}

TEST_F(TouchNodeTest, AButtonIsReleasedWhenItsTouchGoesElsewhere) {
  auto scene = make<engine::Scene>();
  auto button = make<Node>(), press = make<Node>();
  button->setContentSize({100, 40});
  scene->addChild(button);
  scene->addChild(press);
  int clicks = 0;
  node.btRegisterButtonClick({.key = "button"},
                             {.button = button, .press = press, .clickHandler = [&] { ++clicks; }});
  // Each loss must hide the pressed picture at once, and the lift that follows inside the button
  // must not click, as the press it belonged to is over.
  const std::pair<const char*, std::function<void()>> losses[] = {
      {"the layer lost the touch",
       [&] {
         touch(TouchPhase::Cancelled, {10, 10});
       }},
      {"another finger came down", [&] {
         handler({TouchPhase::Began, {300, 300}, 1});
       }}};
  for (const auto& [what, lose] : losses) {
    touch(TouchPhase::Began, {10, 10});
    EXPECT_TRUE(press->visible());
    lose();
    EXPECT_FALSE(press->visible()) << what;
    touch(TouchPhase::Ended, {10, 10});
    EXPECT_EQ(clicks, 0) << what;
  }
}

TEST_F(TouchNodeTest, AHandlerMayEndItsNode) {
  auto window = std::make_unique<TouchNode>();
  auto touches = window->btGetMainTouchHandler();
  for (const char* key : {"a", "b"}) {
    window->btRegisterHandler({.key = key}, [&](const Touch&, bool) {
      // The handler destroys the node that is calling it. The second key must then not be called,
      // and the handler kept in "touches" must do nothing on the later Ended.
      calls += "closed ";
      window = nullptr;
      return true;
    });
  }
  touches({TouchPhase::Began, {}});
  touches({TouchPhase::Ended, {}});
  EXPECT_EQ(calls, "closed ");
}

}  // namespace
