/*
 * Checks when a drawing that follows the player is done again. An answer only marks the player as
 * changed; the drawing comes with the next step, which updates the current scene and then the
 * director. It ends when its node leaves the scene.
 */
#include "ui/followplayer.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "player/player.h"
#include "support/testdevice.h"
#include "ui/basescene.h"

namespace qv::ui {
namespace {

class FollowPlayer : public testing::Test {
 protected:
  FollowPlayer() {
    start({first, first});
    player.initialized = true;
    step();
  }
  static SceneObjectPtr first() { return std::make_shared<BaseScene>("first"); }
  static void step() {
    getCurrentScene()->update(0.1);
    engine::director().step(0.1);
  }
  static void answer() {
    player.markChanged();
    step();
  }

  // Its clock is moved by hand. As a member it stands ready before the constructor starts the
  // scenes.
  TestDevice device;
};

TEST_F(FollowPlayer, DrawsAfterEachAnswerAndInTheMorning) {
  int drawn = 0, asked = 0;
  const NodePtr node = make<Node>();
  currentBaseScene()->mainLayer->addChild(node);
  followPlayer(node, [&] { ++drawn; });
  onNewDay(node, [&] { ++asked; });
  step();
  EXPECT_EQ(drawn, 1);
  answer();
  EXPECT_EQ(drawn, 2);
  EXPECT_EQ(asked, 0);
  // A whole day passes, which draws once more and also calls what waits for a new day.
  device.now += 86400;
  step();
  EXPECT_EQ(drawn, 3);
  EXPECT_EQ(asked, 1);
  node->removeFromParent();
  answer();
  EXPECT_EQ(drawn, 3);
}

TEST_F(FollowPlayer, CatchesUpWhenTheScreenComesBack) {
  int drawn = 0;
  followPlayer(currentBaseScene()->mainLayer, [&] { ++drawn; });
  pushScene(std::make_shared<BaseScene>("above"));
  step();
  answer();
  answer();
  EXPECT_EQ(drawn, 1);
  popScene();
  step();
  step();
  // Two answers came while the screen was covered, and one drawing makes up for both.
  EXPECT_EQ(drawn, 2);
}

TEST_F(FollowPlayer, LeavesAloneWhatLooksTheSame) {
  std::vector<int> drawn;
  int look = 1;
  // The first function gives the look, and the second draws when that value differs from the last
  // one drawn. The third answer leaves it at 2, so nothing is drawn.
  followPlayer(
      currentBaseScene()->mainLayer, [&] { return look; }, [&](int now) { drawn.push_back(now); });
  answer();
  look = 2;
  answer();
  answer();
  EXPECT_EQ(drawn, (std::vector{1, 2}));
}

}  // namespace
}  // namespace qv::ui
