/*
 * Tests the director's stack of scenes, its fit to a window, the resting of shaded nodes and its
 * scheduler. Pushes, pops and replacements are collected and take effect when a frame ends, so the
 * tests look at the running scene before and after frame. The director is shared, so the window
 * size and the switch for resting are put back by the tests that change them.
 */
#include "engine/director.h"

#include "engine/animation.h"
#include "stage.h"

namespace engine {
namespace {

using DirectorTest = StageTest;

TEST_F(DirectorTest, ScenesChangeAtTheEndOfTheFrameAndOnlyTheTopEnters) {
  std::string heard;
  auto listening = [&](char name) {
    auto scene = make<Scene>();
    scene->setNodeEventHandler([&heard, name](NodeEvent event) {
      // Entering writes the small letter, another event the capital.
      heard += event == NodeEvent::Enter ? name : static_cast<char>(name - 'a' + 'A');
    });
    return scene;
  };
  auto first = listening('a'), second = listening('b'), third = listening('c');
  director().push(first);
  director().replace(second);
  director().push(third);
  EXPECT_EQ(scene, director().runningScene());
  // The count follows the requests at once: first was replaced, so the stage's scene, second and
  // third remain.
  EXPECT_EQ(3u, director().sceneCount());
  frame();
  EXPECT_EQ("c", heard);
  third->run(moveBy(1, {1, 0}));
  director().pop();
  frame();
  EXPECT_EQ("cCb", heard);
  EXPECT_EQ(0, third->runningActions());
  // These are more pops than scenes, and the last scene stays.
  for (int i = 0; i < 4; i++) director().pop();
  frame();
  EXPECT_EQ(scene, director().runningScene());
  EXPECT_EQ(1u, director().sceneCount());
}

TEST_F(DirectorTest, TheScreenFitsTheWindow) {
  struct Case {
    Size frame;
    Point origin, leftBottom;
  };
  // Shapes near 800 x 480 fill the window and lose a strip; the others get borders. 1600 x 920
  // scales by 2 and lacks 40 of 960 pixels, 10 points at each end, so the corner lies at 920 + 20.
  // 1024 x 768 scales by 1.28 to a height of 614.4, which leaves 76.8 pixels below.
  std::vector<Case> cases = {
      {{800, 480}, {0, 0}, {0, 480}},   {{1280, 768}, {0, 0}, {0, 768}},    {{1920, 960}, {0, 0}, {160, 960}},
      {{1600, 920}, {0, 10}, {0, 940}}, {{1500, 960}, {25, 0}, {-50, 960}}, {{1024, 768}, {0, 0}, {0, 691.2}},
      {{480, 800}, {0, 0}, {0, 544}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(textOf(each.frame));
    director().setFrameSize(each.frame);
    EXPECT_NEAR(each.origin.x, director().visibleOrigin().x, 1e-9);
    EXPECT_NEAR(each.origin.y, director().visibleOrigin().y, 1e-9);
    Point corner = director().toPixels().apply({0, 0});
    EXPECT_NEAR(each.leftBottom.x, corner.x, 1e-9);
    EXPECT_NEAR(each.leftBottom.y, corner.y, 1e-9);
  }
  director().setFrameSize({800, 480});
}

TEST_F(DirectorTest, WhatOnlyIdlesBehindAWindowRests) {
  auto cloud = make<Node>(), clock = make<Node>(), arrow = make<Node>();
  auto window = make<Layer>();
  window->addChild(make<ColorLayer>(Color4{0, 0, 0, 150}), -1);
  auto fire = make<SpineContainer>("spine/fire", "fire");
  int ticks = 0;
  cloud->run(repeatForever(moveBy(10, {10, 0})));
  clock->run(repeatForever(sequence({delay(0.1), call([&ticks] { ++ticks; })})));
  arrow->run(repeatForever(moveBy(10, {10, 0})));
  fire->playAnimation("Loop");
  window->setTouchHandler([](const Touch&) { return true; }, 0, true);
  window->addChild(arrow);
  // Order 1 puts the window above the others, although it is added first.
  scene->addChild(window, 1);
  for (const NodePtr& node : {cloud, clock, NodePtr(fire)}) scene->addChild(node);
  // clock has a call in its loop and must go on. cloud and fire only idle, so they move or rest
  // together. The result tells whether cloud moved.
  const auto passes = [&](bool rests) {
    director().letShadedRest(rests);
    const double before = cloud->position().x, burnt = fire->actionElapsed(), beside = arrow->position().x;
    const int counted = ticks;
    pass(0.5);
    EXPECT_GT(ticks, counted) << "what does something goes on";
    EXPECT_GT(arrow->position().x, beside) << "so does the window";
    EXPECT_EQ(cloud->position().x == before, fire->actionElapsed() == burnt);
    return cloud->position().x > before;
  };
  EXPECT_TRUE(passes(false));
  EXPECT_FALSE(passes(true));
  window->setVisible(false);
  EXPECT_TRUE(passes(true));
  director().letShadedRest(false);
}

TEST_F(DirectorTest, SchedulerEntriesOutliveScenesAndEndThemselves) {
  Scheduler& scheduler = director().scheduler();
  std::string heard;
  Scheduler::Id once = scheduler.schedule([&](double) {
    heard += "o";
    scheduler.unschedule(once);
    // The entry removes itself twice, adds another and throws, and none of this may disturb the
    // rest.
    scheduler.unschedule(once);
    scheduler.schedule([&](double) { heard += "n"; });
    throw std::runtime_error("broken");
  });
  std::vector<double> waits;
  scheduler.schedule([&](double waited) { waits.push_back(waited); }, 0.25);
  frame(0.1);
  EXPECT_EQ("", heard);
  director().replace(make<Scene>());
  frame(0.1);
  EXPECT_EQ("o", heard);
  frame(0.1);
  EXPECT_EQ("on", heard);
  for (int i = 0; i < 3; i++) frame(0.1);
  // Late calls do not make the next one later.
  ASSERT_EQ(2u, waits.size());
  // The first frame counts no time. The 0.25 s are over at 0.3, and the next call is due at 0.5,
  // not at 0.55.
  EXPECT_NEAR(0.3, waits[0], 1e-9);
  EXPECT_NEAR(0.2, waits[1], 1e-9);
}

TEST_F(DirectorTest, AStallCountsAsAnEighthOfASecond) {
  double passed = 0;
  director().scheduler().schedule([&](double dt) { passed += dt; });
  frame(5);
  frame(5);
  // The first frame only starts the entry; the second counts 0.125 of its 5 s.
  EXPECT_EQ(0.125, passed);
}

}  // namespace
}  // namespace engine
