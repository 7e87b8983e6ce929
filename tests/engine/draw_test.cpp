/*
 * Draws node trees with a renderer that paints nothing and writes down the calls it gets, so that
 * order, colours, sizes and corners can be compared without pixels. Nodes are visited directly
 * with a fresh draw state and need no scene; only the shaken scene goes through the director. The
 * records grow over several draws, so a test clears them or looks at the last entry.
 */
#include <gtest/gtest.h>

#include "engine/clip.h"
#include "engine/director.h"
#include "engine/renderer.h"
#include "engine/sprite.h"

namespace engine {
namespace {

// Writes down what is drawn.
class Recorder : public Renderer {
 public:
  void begin(Color3) override {}
  void end() override {}
  void drawTexture(Texture& texture, std::span<const Quad> pieces, const Transform& transform, Color4 color,
                   const std::string& shader, double) override {
    order += texture.path() + " ";
    // Only the pieces of the latest picture stay, while the other records get one entry for each
    // picture.
    quads.assign(pieces.begin(), pieces.end());
    // Where the origin of the first piece lands after all transforms.
    corners.push_back(transform.apply(pieces[0].target.origin()));
    colors.push_back(color);
    shaders.push_back(shader);
  }
  void fillRect(const Rect&, const Transform&, Color4) override {}
  void pushClip(const Rect& rect) override { clips.push_back(rect); }
  void popClip() override { order += "| "; }
  void pushStencil(const std::function<void()>& drawStencil, double) override {
    order += "( ";
    // The pictures of the stencil are recorded, between the brackets, only because this is called
    // here.
    drawStencil();
    order += ") ";
  }
  void popStencil() override { order += "| "; }
  Image capture() override { return {}; }

  std::string order;
  std::vector<Quad> quads;
  std::vector<Point> corners;
  std::vector<Color4> colors;
  std::vector<std::string> shaders;
  std::vector<Rect> clips;
};

SpriteFramePtr frame(const std::string& name, double width, double height) {
  auto texture = std::make_shared<Texture>(name, static_cast<int>(width), static_cast<int>(height));
  return std::make_shared<SpriteFrame>(texture, Rect{0, 0, width, height});
}

class DrawTest : public ::testing::Test {
 protected:
  void draw(Node& node) { node.visit(recorder, DrawState{}); }
  Recorder recorder;
};

TEST_F(DrawTest, OrderAndWhatCascades) {
  auto body = make<Sprite>(frame("body", 10, 10));
  auto shadow = make<Sprite>(frame("shadow", 10, 10));
  auto hat = make<Sprite>(frame("hat", 10, 10));
  body->addChild(hat, 0);
  body->addChild(shadow, -1);
  body->setOpacity(51);
  body->setColor({255, 0, 0});
  draw(*body);
  EXPECT_EQ("shadow body hat ", recorder.order);
  EXPECT_EQ((Color4{255, 0, 0, 51}), recorder.colors[1]);
  EXPECT_EQ((Color4{255, 255, 255, 255}), recorder.colors[2]);

  body->setCascadeOpacity(true);
  hat->setOpacity(100);
  shadow->setVisible(false);
  draw(*body);
  // 51 of 255 is a fifth, and a fifth of 100 is 20.
  EXPECT_EQ((Color4{255, 255, 255, 20}), recorder.colors.back());
  body->setOpacity(0);
  recorder.order.clear();
  // With the cascade, opacity 0 leaves out the children too.
  draw(*body);
  EXPECT_EQ("", recorder.order);
}

TEST_F(DrawTest, TheMiddleOfANineSliceStretches) {
  struct Case {
    const char* name;
    Rect insets;
    Size size;
    size_t pieces;
    Rect middle;  // on the screen
  };
  // The picture is 30 x 15, so "wide" has borders of 10 and 5. In a width of 10 both side borders
  // halve to 5 and the middle column goes. Insets of 90 are cut to the picture, which leaves no
  // right and no lower border: two columns by two rows, the last piece starting at y 0.
  for (const Case& each : {
           Case{"wide", {10, 5, 10, 5}, {100, 15}, 9, {10, 5, 80, 5}},
           Case{"borders shrink evenly", {10, 5, 10, 5}, {10, 15}, 6, {0, 5, 5, 5}},
           Case{"insets beyond the picture", {10, 5, 90, 90}, {100, 15}, 4, {10, 0, 90, 10}},
       }) {
    SCOPED_TRACE(each.name);
    auto slice = make<NineSlice>(frame("slice", 30, 15), each.insets);
    EXPECT_EQ((Size{30, 15}), slice->contentSize());
    slice->setContentSize(each.size);
    draw(*slice);
    ASSERT_EQ(each.pieces, recorder.quads.size());
    // The middle piece of nine, the first of the middle row of six, the last of four.
    Rect middle = recorder.quads[each.pieces == 9 ? 4 : each.pieces == 6 ? 2 : 3].target;
    EXPECT_EQ(each.middle, middle) << middle.x << ", " << middle.y << ", " << textOf(middle.size());
  }
}

TEST_F(DrawTest, ANineSliceKeepsItsSizeWithANewFrame) {
  auto slice = make<NineSlice>();
  slice->setFrame(frame("normal", 30, 15));
  EXPECT_EQ((Size{30, 15}), slice->contentSize());
  slice->setContentSize({80, 20});
  // The first frame gave the size. Once a size is set, the 32 x 16 of a new frame does not change
  // it.
  slice->setFrame(frame("pressed", 32, 16));
  EXPECT_EQ((Size{80, 20}), slice->contentSize());
}

TEST_F(DrawTest, PartsOfATextureAreMeasuredInPoints) {
  director().setContentScale(2);
  auto sprite = make<Sprite>(frame("picture", 300, 100));
  // In points: with 2 pixels to a point the source doubles and the target does not.
  sprite->setTextureRect({19, 10, 200, 8});
  EXPECT_EQ((Size{200, 8}), sprite->contentSize());
  draw(*sprite);
  director().setContentScale(1);
  EXPECT_EQ((Rect{38, 20, 400, 16}), recorder.quads[0].source);
  EXPECT_EQ((Rect{0, 0, 200, 8}), recorder.quads[0].target);
}

TEST_F(DrawTest, LayersOfAPictureStandFromItsUpperLeft) {
  auto map = make<MultiSprite>(frame("map", 100, 50));
  map->setBackgroundScale(2);
  map->setAnchor(0, 0);
  map->setShader("Blur", 1);
  auto dot = make<Sprite>(frame("dot", 10, 10));
  dot->setPosition(30, 20);
  map->setMultiSprite({dot});
  draw(*map);
  EXPECT_EQ("map dot ", recorder.order);
  // The map is 100 high after scaling, so 20 below its top is 80. The centre of dot stands there,
  // its corner at 30 - 5 and 80 - 5: neither its place nor its size is scaled.
  EXPECT_EQ((Point{25, 75}), recorder.corners[1]);
  EXPECT_EQ("Blur", recorder.shaders[1]);
}

TEST_F(DrawTest, ClipRectanglesMoveAlongButKeepTheirSize) {
  auto window = make<Node>();
  window->setPosition(100, 50);
  window->setScale(0.5);
  auto clip = make<ClipLayer>();
  clip->setContentSize({0, 0});
  clip->setPosition(20, 20);
  clip->setClipRect({5, 5, 60, 40});
  clip->addChild(make<Sprite>(frame("row", 10, 10)));
  window->addChild(clip);
  draw(*window);
  EXPECT_EQ("row | ", recorder.order);
  // The node lands at 100 + 0.5 * 20 = 110 and at 60; the offset of 5 and the size are added
  // unscaled.
  EXPECT_EQ((Rect{115, 65, 60, 40}), recorder.clips[0]);
  clip->setClipRect({0, 0, 60, 0});
  draw(*window);
  // An empty rectangle draws no children and sets no clip.
  EXPECT_EQ("row | ", recorder.order);
}

TEST_F(DrawTest, AStencilCutsByItsOwnOpacityAlone) {
  auto head = make<ClippingNode>(make<Sprite>(frame("mask", 10, 10)));
  head->addChild(make<Sprite>(frame("face", 10, 10)));
  head->setOpacity(100);
  draw(*head);
  EXPECT_EQ("( mask ) face | ", recorder.order);
  // The node's opacity reaches the face but not the mask, or a fading head would also change its
  // outline.
  EXPECT_EQ(255, recorder.colors[0].a);
  EXPECT_EQ(100, recorder.colors[1].a);
}

TEST_F(DrawTest, AShakenSceneStillFillsTheScreen) {
  auto scene = make<Scene>();
  for (const Point& corner : {Point{0, 0}, Point{800, 480}}) {
    auto mark = make<Sprite>(frame("mark", 10, 10));
    mark->setAnchor(0, 0);
    mark->setPosition(corner);
    scene->addChild(mark);
  }
  director().push(scene);
  director().step(0);
  director().shakeVertical(10, 0.4, 2);
  for (const bool up : {true, false}) {
    director().step(0.1);
    recorder.corners.clear();
    director().draw(recorder);
    const Point low = recorder.corners.at(0), high = recorder.corners.at(1);
    // Unmoved, the two heights add up to 480. The scene has to be enlarged as well as moved, or
    // one of its edges would come inside the screen.
    EXPECT_EQ(low.y + high.y > 480, up) << "it moves";
    EXPECT_LE(low.x, 1e-9);
    EXPECT_LE(low.y, 1e-9);
    EXPECT_GE(high.x, 800 - 1e-9);
    EXPECT_GE(high.y, 480 - 1e-9);
    director().step(0.1);
  }
  director().reset();
}

}  // namespace
}  // namespace engine
