/*
 * Draws generated pictures into memory and compares single pixels. add puts a picture into the
 * stage's scene, draw lets the director paint it and at reads a colour back. Director and renderer
 * both measure 800 x 480, so a point is a pixel and a sprite of 40 x 20 at 100, 100 covers 80 to
 * 120 in width. One test compares partial redrawing with whole frames, and the last two cover
 * scripted gestures.
 */
#include <random>

#include "engine/clip.h"
#include "engine/offscreen.h"
#include "engine/pixelrenderer.h"
#include "engine/shader.h"
#include "engine/sprite.h"
#include "stage.h"

namespace engine {
namespace {

constexpr Color3 red{255, 0, 0};
constexpr Color3 blue{0, 0, 255};
constexpr Color3 black{0, 0, 0};

// The left half in one colour, the right half in another.
SpriteFramePtr halves(double width, double height, Color3 left, Color3 right, int opacity = 255) {
  // The pixels are made on demand for the density asked for, so they can be dropped and made
  // again.
  auto texture = std::make_shared<Texture>("", Size{width, height}, [=](double density) {
    Image image(int(width * density), int(height * density));
    for (int y = 0; y < image.height; ++y) {
      for (int x = 0; x < image.width; ++x) {
        const Color3 color = x < image.width / 2 ? left : right;
        // Colours are multiplied by the opacity beforehand: red at opacity 100 is stored as 100,
        // not as 255.
        const auto part = [&](int channel) { return uint32_t(channel * opacity / 255); };
        image.row(y)[x] = part(color.r) | part(color.g) << 8 | part(color.b) << 16 | uint32_t(opacity) << 24;
      }
    }
    return image;
  });
  return std::make_shared<SpriteFrame>(texture, Rect{0, 0, width, height});
}

class DrawingTest : public StageTest {
 protected:
  std::shared_ptr<Sprite> add(const SpriteFramePtr& picture, double x, double y) {
    auto sprite = make<Sprite>(picture);
    sprite->setPosition(x, y);
    scene->addChild(sprite);
    return sprite;
  }
  void draw() { director().draw(renderer); }
  // The colour at a point, y up.
  Color3 at(double x, double y) {
    // Rows count from the top: y 100 is row 379. Red lies in the lowest byte, and the opacity is
    // left out.
    const uint32_t pixel = renderer.frame().row(479 - int(y))[int(x)];
    return {uint8_t(pixel), uint8_t(pixel >> 8), uint8_t(pixel >> 16)};
  }

  PixelRenderer renderer{800, 480};
};

TEST_F(DrawingTest, PlacesFlipsTurnsAndFadesPictures) {
  const SpriteFramePtr picture = halves(40, 20, red, blue);
  add(picture, 100, 100);
  add(picture, 200, 100)->setFlipX(true);
  add(picture, 300, 100)->setScale(-1, 1);
  add(picture, 400, 100)->setRotation(90);  // clockwise: the left end points up
  add(picture, 500, 100)->setScale(3);
  add(picture, 600, 100)->setOpacity(128);
  add(picture, 700, 100)->setColor({128, 128, 128});
  draw();
  EXPECT_EQ(at(85, 100), red);
  EXPECT_EQ(at(115, 100), blue);
  EXPECT_EQ(at(125, 100), black);
  EXPECT_EQ(at(185, 100), blue);
  EXPECT_EQ(at(285, 100), blue);
  EXPECT_EQ(at(400, 115), red);
  EXPECT_EQ(at(400, 85), blue);
  // Turned, the picture is only 20 wide and ends at 410.
  EXPECT_EQ(at(415, 100), black);
  EXPECT_EQ(at(445, 125), red);
  EXPECT_NEAR(at(585, 100).r, 128, 2);
  EXPECT_NEAR(at(685, 100).r, 128, 2);
}

TEST_F(DrawingTest, ClipRectanglesMoveButDoNotScale) {
  auto layer = make<ClipLayer>();
  layer->setPosition(100, 100);
  layer->setAnchor(0, 0);
  layer->setScale(2);
  layer->setClipRect({0, 0, 50, 50});
  auto inner = make<ClipLayer>();
  inner->setClipRect({0, 0, 500, 20});
  inner->addChild(make<Sprite>(halves(200, 200, red, red)));
  layer->addChild(inner);
  scene->addChild(layer);
  draw();
  EXPECT_EQ(at(110, 110), red);
  // The rectangle ends at 150; scaled by 2 it would reach 200.
  EXPECT_EQ(at(155, 110), black) << "outside of the outer rectangle";
  EXPECT_EQ(at(110, 130), black) << "outside of the inner rectangle";
}

TEST_F(DrawingTest, StencilsCutByTheirOpacityAndFollowTransforms) {
  const auto clipped = [&](const SpriteFramePtr& stencil, double threshold, double x) {
    auto node = make<ClippingNode>(make<Sprite>(stencil), threshold);
    node->addChild(make<Sprite>(halves(100, 100, red, red)));
    node->setPosition(x, 200);
    scene->addChild(node);
    return node;
  };
  // Each stencil covers 20 points on either side of its node, times the scale. Opacity 100 is
  // about 0.39: below a threshold of 0.5 nothing shows, above 0.02 the content does.
  clipped(halves(40, 40, blue, blue), 0.5, 100);
  clipped(halves(40, 40, blue, blue), 0.5, 300)->setScale(2);
  clipped(halves(40, 40, blue, blue, 100), 0.5, 500);
  clipped(halves(40, 40, blue, blue, 100), 0.02, 600);
  auto outer = clipped(halves(40, 40, blue, blue), 0.5, 700);
  auto nested = make<ClippingNode>(make<Sprite>(halves(40, 40, blue, blue)), 0.5);
  // The nested stencil covers 700 to 740 and the outer one 680 to 720, so both hold only from 700
  // to 720.
  nested->setPosition(20, 0);
  nested->addChild(make<Sprite>(halves(100, 100, blue, blue)));
  outer->addChild(nested);
  draw();
  EXPECT_EQ(at(110, 200), red);
  EXPECT_EQ(at(130, 200), black);
  EXPECT_EQ(at(335, 200), red) << "a stencil grows with its node";
  EXPECT_EQ(at(345, 200), black);
  EXPECT_EQ(at(500, 200), black) << "fainter than the threshold";
  EXPECT_EQ(at(600, 200), red);
  EXPECT_EQ(at(690, 200), red);
  EXPECT_EQ(at(710, 200), blue) << "where both stencils are";
  EXPECT_EQ(at(730, 200), black);
}

TEST_F(DrawingTest, ShadersAreLooksOfTheSamePicture) {
  KorvaxLoadShader("GrayScalingShader");
  KorvaxLoadShader("InvisibleShader");
  auto sprite = add(halves(40, 40, red, red), 100, 100);
  add(sprite->frame(), 200, 100)->setShader("GrayScalingShader");
  add(sprite->frame(), 300, 100)->setShader("InvisibleShader");
  add(sprite->frame(), 400, 100)->setShader("NoSuchShader");
  draw();
  EXPECT_EQ(at(100, 100), red);
  const Color3 gray = at(200, 100);
  EXPECT_EQ(gray.r, gray.g);
  // Gray is weighted by brightness: pure red gives 76, where a plain average would give 85.
  EXPECT_NEAR(gray.r, 76, 2);
  EXPECT_NEAR(at(300, 100).r, 85, 2);
  EXPECT_EQ(at(400, 100), red);
}

TEST_F(DrawingTest, AWideWindowHasBlackBordersAndSharpPictures) {
  director().setFrameSize({800, 600});
  PixelRenderer wide(800, 600);
  add(halves(800, 480, red, red), 400, 240);
  director().draw(wide);
  director().setFrameSize({800, 480});
  // 480 of the 600 rows are used, so 60 stay black above and below. 0xFF0000FF is opaque red, as
  // red is the lowest byte.
  EXPECT_EQ(wide.frame().row(30)[400], 0xFF000000);
  EXPECT_EQ(wide.frame().row(300)[400], 0xFF0000FF);
}

TEST_F(DrawingTest, WhatIsDrawnAgainInPartLooksLikeAWholeNewFrame) {
  // A fixed seed gives the same numbers on every run, so a failing frame can be found again.
  std::minstd_rand dice(7);
  const auto below = [&](int limit) { return int(dice() % unsigned(limit)); };
  // Where see-through pictures overlap, a part painted twice or left out beneath changes the
  // colour.
  const SpriteFramePtr picture = halves(90, 60, red, blue, 200);
  std::vector<NodePtr> nodes;
  for (int i = 0; i < 20; i++) nodes.push_back(add(picture, below(800), below(480)));
  auto stencil = make<ClippingNode>(make<Sprite>(halves(60, 90, red, red)), 0.5);
  stencil->addChild(make<Sprite>(picture));
  scene->addChild(stencil);
  nodes.push_back(stencil);
  PixelRenderer whole(800, 480);
  for (int frame = 0; frame < 100; frame++) {
    Node& node = *nodes[size_t(below(int(nodes.size())))];
    node.setPosition(below(800), below(480));
    node.setRotation(below(2) * below(360));
    node.setScale(0.5 + below(3), 1 + below(2));
    draw();
    // Without this, whole could redraw in part as well and share the mistake it is meant to show.
    whole.drawAll();
    director().draw(whole);
    ASSERT_TRUE(renderer.frame().pixels == whole.frame().pixels) << "frame " << frame;
  }
}

TEST_F(DrawingTest, PicturesNotSeenForLongLoseTheirPixels) {
  std::vector<std::shared_ptr<Sprite>> sprites;
  for (int i = 0; i < 8; i++) {
    // 16 MB each.
    sprites.push_back(add(halves(2000, 2000, red, blue), 400, 240));
    draw();
    // Hidden pictures are not drawn in later rounds and grow old. The eight need 128 MB together.
    sprites.back()->setVisible(false);
  }
  const auto hasPixels = [&](int i) { return !sprites[i]->frame()->texture->surfaces().empty(); };
  EXPECT_FALSE(hasPixels(0));
  EXPECT_TRUE(hasPixels(7));
  sprites[0]->setVisible(true);
  draw();
  // Shown again, the first picture gets its pixels made anew.
  EXPECT_EQ(at(300, 240), red);
  EXPECT_TRUE(hasPixels(0));
}

TEST(Gestures, AreReadLineByLine) {
  const auto gestures = readGestures("0.5 100 200\n# a remark\n\n1 10 20 30 40 0.5\n2 text #1, two words\n");
  // Remarks and empty lines give no gesture, but a # within a text stays.
  ASSERT_EQ(gestures.size(), 3u);
  EXPECT_EQ(gestures[0].from, (Point{100, 200}));
  EXPECT_EQ(gestures[1].to, (Point{30, 40}));
  EXPECT_EQ(gestures[1].duration, 0.5);
  EXPECT_EQ(gestures[2].text, "#1, two words");
  // Too few numbers, no time in front, four numbers where three or six fit, and a text without
  // words.
  for (const char* wrong : {"1 2", "here 1 2", "1 2 3 4", "1 text"})
    EXPECT_THROW(readGestures(wrong), std::runtime_error) << wrong;
}

TEST_F(DrawingTest, OffscreenRunsDragAtAnEvenPace) {
  auto layer = make<Layer>();
  std::vector<double> places;
  layer->setTouchHandler([&](const Touch& touch) {
    places.push_back(touch.point.x);
    return true;
  });
  scene->addChild(layer);
  OffscreenRun run;
  run.seconds = 1;
  // From x 100 to 200 in 0.3 s, beginning at 0.2 s, well within the second that runs.
  run.gestures = readGestures("0.2 100 100 200 100 0.3");
  runOffscreen(run);
  ASSERT_GT(places.size(), 8u);
  EXPECT_EQ(places.front(), 100);
  EXPECT_EQ(places.back(), 200);
  // places[0] is where the touch begins, so the pace is measured between later steps.
  EXPECT_NEAR(places[2] - places[1], places[3] - places[2], 0.01);
}

}  // namespace
}  // namespace engine
