/*
 * Runs actions on a node in the stage's scene and compares the node, or what calls wrote down,
 * with values worked out by hand. run only hands an action over; the frames that follow start it
 * and then give it time. frame makes one step, while pass also gets waiting actions started before
 * its time counts, so pass(0.1) brings an action of 0.2 s to its half.
 */
#include "engine/action.h"

#include <cmath>

#include "engine/sprite.h"
#include "stage.h"

namespace engine {
namespace {

class ActionTest : public StageTest {
 protected:
  ActionTest() { scene->addChild(node); }
  NodePtr node = make<Sprite>();
};

TEST_F(ActionTest, StartsInTheNextFrameAndCountsNoTimeThen) {
  int calls = 0;
  node->run(call([&] { calls++; }));
  node->run(moveBy(1, {100, 0}));
  frame(0.1);
  EXPECT_EQ(0, calls);
  frame(0.1);
  EXPECT_EQ(1, calls);
  // This frame only started the move. Its time counts from the next one, where 0.1 of 1 s gives 10
  // of 100.
  EXPECT_EQ(0, node->position().x);
  frame(0.1);
  EXPECT_EQ(1, calls);
  EXPECT_NEAR(10, node->position().x, 1e-9);
}

TEST_F(ActionTest, ReachesItsTarget) {
  struct Case {
    const char* name;
    ActionPtr action;
    std::function<double(const Node&)> value;
    double half;
    double end;
  };
  auto x = [](const Node& node) { return node.position().x; };
  auto scaleX = [](const Node& node) { return node.scaleX(); };
  auto scaleY = [](const Node& node) { return node.scaleY(); };
  auto turn = [](const Node& node) { return node.rotation(); };
  auto opacity = [](const Node& node) { return static_cast<double>(node.opacity()); };
  auto red = [](const Node& node) { return static_cast<double>(node.color().r); };
  // Each case starts at x 10, scale 2, 270 degrees, opacity 100 and white, as set in the loop.
  // Rotating to -90 passes 90 halfway, so it does not take the shorter way. Fading in from 100
  // gives 177.5, rounded to 178. Easing out by 2 takes the square root of the time.
  std::vector<Case> cases = {
      {"move to", moveTo(0.2, {30, 0}), x, 20, 30},
      {"move by", moveBy(0.2, {30, 0}), x, 25, 40},
      {"scale to", scaleTo(0.2, 4), scaleX, 3, 4},
      {"mirror", scaleTo(0.2, 2, -1), scaleY, 0.5, -1},
      {"scale by", scaleBy(0.2, 0.5), scaleX, 1.5, 1},
      {"rotate to", rotateTo(0.2, -90), turn, 90, -90},
      {"rotate by", rotateBy(0.2, 720), turn, 630, 990},
      {"fade out", fadeOut(0.2), opacity, 50, 0},
      {"fade in", fadeIn(0.2), opacity, 178, 255},
      {"tint", tintTo(0.2, {55, 0, 0}), red, 155, 55},
      {"at once", moveTo(0, {7, 0}), x, 7, 7},
      {"all at once", spawn({moveTo(0.1, {20, 0}), fadeOut(0.2)}), x, 20, 20},
      {"eased", easeOut(spawn({moveTo(0.2, {20, 0}), fadeOut(0.2)}), 2), x, 10 + 10 * std::sqrt(0.5), 20},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    node->stopAllActions();
    node->setPosition(10, 0);
    node->setScale(2);
    node->setRotation(270);
    node->setOpacity(100);
    node->setColor({255, 255, 255});
    node->run(each.action);
    pass(0.1);
    EXPECT_NEAR(each.half, each.value(*node), 1e-9);
    // 0.1 + 0.125 s is more than the 0.2 s, so this also shows that nothing overshoots.
    frame(0.125);
    EXPECT_NEAR(each.end, each.value(*node), 1e-9);
    EXPECT_EQ(0, node->runningActions());
  }
}

TEST_F(ActionTest, ASequenceCarriesTimeOverAndCountsAsOne) {
  std::string order;
  int whileCalled = 0;
  node->run(sequence({delay(0.15), call([&] { order += "a"; }), moveTo(0.1, {10, 0}), call([&] {
                        order += "b";
                        whileCalled = node->runningActions();
                      })}));
  pass(0.2);
  EXPECT_EQ("a", order);
  // 0.2 s less the delay of 0.15 leaves 0.05 s for the move, half of its way.
  EXPECT_NEAR(5, node->position().x, 1e-9);
  frame(0.1);
  EXPECT_EQ("ab", order);
  EXPECT_EQ(1, whileCalled);
  EXPECT_EQ(0, node->runningActions());
}

TEST_F(ActionTest, WhatRemovesTheNodeEndsEverythingElse) {
  std::string order;
  // The call holds the node weakly, as an owning capture could keep node and action alive through
  // each other.
  std::weak_ptr<Node> weak = node;
  node->run(sequence({call([&] {
                        order += "a";
                        weak.lock()->removeFromParent();
                      }),
                      call([&] { order += "b"; })}));
  node->run(call([&] { order += "c"; }));
  node->run(spawn({removeSelf(), call([&] { order += "d"; })}));
  // From here the test no longer holds the node, so its removal has to free it.
  node = nullptr;
  pass(1);
  EXPECT_EQ("a", order);
  EXPECT_TRUE(weak.expired());
}

TEST_F(ActionTest, AStoppedActionStartsFromItsBeginning) {
  int ends = 0;
  ActionPtr action = sequence({moveTo(0.2, {10, 0}), call([&] { ends++; })});
  node->run(action);
  pass(0.1);
  node->stopAction(action);
  pass(1);
  EXPECT_EQ(0, ends);
  node->run(action);
  // Had the 0.1 s of the first run been kept, the action would end here.
  pass(0.1);
  EXPECT_EQ(0, ends);
  frame(0.1);
  EXPECT_EQ(1, ends);

  // Also from its own last call.
  int rounds = 0;
  ActionPtr again;
  again = sequence({delay(0.1), call([&] {
                      if (++rounds < 3) node->run(again);
                    })});
  node->run(again);
  pass(2);
  EXPECT_EQ(3, rounds);
  again = nullptr;
}

TEST_F(ActionTest, RepeatsForEverWithoutLosingTime) {
  int rounds = 0;
  node->run(repeatForever(sequence({delay(0.04), call([&] { rounds++; })})));
  pass(0.9);
  // 0.9 / 0.04 is 22.5. Time left over from one round goes to the next; waiting for a new frame in
  // each round would give fewer.
  EXPECT_EQ(22, rounds);

  int frames = 0;
  // An action without length has to give way to the next frame, or the first one would never end.
  node->run(repeatForever(call([&] { frames++; })));
  pass(0);
  frame();
  EXPECT_EQ(3, frames);
}

TEST_F(ActionTest, WaitsOutsideTheRunningScene) {
  NodePtr apart = make<Node>();
  int calls = 0;
  apart->run(sequence({delay(0.1), call([&] { calls++; })}));
  pass(1);
  EXPECT_EQ(0, calls);
  scene->addChild(apart);
  // A scene below another does not run, so the delay stands still there too.
  director().push(make<Scene>());
  pass(1);
  EXPECT_EQ(0, calls);
  director().pop();
  pass(0.1);
  EXPECT_EQ(1, calls);
}

TEST_F(ActionTest, GoesOnWhenItsNodeComesBack) {
  auto node = make<Node>();
  scene->addChild(node);
  std::string heard;
  // false keeps the actions with the node. The second call has no delay, yet it waits until the
  // node is in the scene again.
  node->run(sequence({call([&] { node->removeFromParent(false); }), call([&] { heard = "back"; })}));
  pass(0.1);
  EXPECT_EQ(heard, "");
  scene->addChild(node);
  pass(0.1);
  EXPECT_EQ(heard, "back");
}

TEST_F(ActionTest, EasesStartAndEndExactly) {
  struct Case {
    const char* name;
    ActionPtr (*ease)(ActionPtr);
    double early;  // at a quarter of the time, by hand
  };
  // At a quarter of the time, sine out gives sin(22.5 degrees) = 0.3827, in by 3 gives 0.25 cubed
  // and out by 2 gives its square root. The lambdas fill in a second argument, since a function
  // pointer carries no default.
  std::vector<Case> cases = {
      {"back out", easeBackOut, 0.8174},
      {"back in", easeBackIn, -0.0641},
      {"back in-out", easeBackInOut, -0.0997},
      {"sine in", easeSineIn, 0.0761},
      {"sine out", easeSineOut, 0.3827},
      {"sine in-out", easeSineInOut, 0.1464},
      {"exponential", easeExponentialOut, 0.8232},
      {"elastic", [](ActionPtr action) { return easeElasticOut(action); }, 0.9116},
      {"in", [](ActionPtr action) { return easeIn(action, 3); }, 0.0156},
      {"out", [](ActionPtr action) { return easeOut(action, 2); }, 0.5},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    node->setPosition(0, 0);
    node->run(each.ease(moveTo(0.4, {1, 0})));
    pass(0);
    EXPECT_EQ(0, node->position().x);
    frame(0.1);
    EXPECT_NEAR(each.early, node->position().x, 1e-4);
    for (int i = 0; i < 4; i++) frame(0.1);
    EXPECT_EQ(1, node->position().x);
  }
}

TEST_F(ActionTest, AFailingCallEndsAlone) {
  int after = 0;
  node->run(sequence({call([] { throw std::runtime_error("broken"); }), call([&] { after++; })}));
  pass(0);
  EXPECT_EQ(1, after);
}

}  // namespace
}  // namespace engine
