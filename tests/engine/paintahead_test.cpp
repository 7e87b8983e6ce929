/*
 * Checks that the pictures of a scene to come are made while another scene is drawn, so that
 * showing it later makes nothing new. The maker inside each texture counts its calls in made, and
 * the test compares that count after each draw.
 */
#include "engine/paintahead.h"

#include "engine/pixelrenderer.h"
#include "engine/sprite.h"
#include "stage.h"

namespace engine {
namespace {

class PaintAheadTest : public StageTest {
 protected:
  SpriteFramePtr picture() {
    auto texture = std::make_shared<Texture>("", Size{10, 10}, [this](double density) {
      ++made;
      return Image(int(10 * density), int(10 * density));
    });
    return std::make_shared<SpriteFrame>(texture, Rect{0, 0, 10, 10});
  }

  int made = 0;
};

// Without any time to spend, one picture a frame.
TEST_F(PaintAheadTest, MakesEachPictureOnceAndAFewAFrame) {
  auto next = make<Scene>();
  const SpriteFramePtr twice = picture();
  // Four sprites share three pictures, so progress goes 1/3, 2/3, 1, and the third draw leaves
  // nothing unfinished.
  for (const SpriteFramePtr& frame : {twice, picture(), twice, picture()}) {
    auto sprite = make<Sprite>(frame);
    sprite->setPosition(100, 100);
    next->addChild(sprite);
  }
  auto ahead = make<PaintAhead>(next, 0);
  scene->addChild(ahead);
  EXPECT_FALSE(ahead->takeUnfinished());  // nothing is drawn, so nothing is waited for
  PixelRenderer renderer(800, 480);
  for (int frame = 1; frame <= 3; ++frame) {
    director().draw(renderer);
    EXPECT_EQ(made, frame);
    EXPECT_NEAR(ahead->progress(), frame / 3.0, 1e-9);
    EXPECT_EQ(ahead->takeUnfinished(), frame < 3);
  }
  ahead->removeFromParent();
  scene->addChild(next);
  director().draw(renderer);
  EXPECT_EQ(made, 3);
}

}  // namespace
}  // namespace engine
