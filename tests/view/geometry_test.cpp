/*
 * Checks the arithmetic of the view helpers with numbers that can be worked out by hand. The first
 * test maps window sizes to the visible part of the 800 by 480 design, the second does hit tests
 * on nested, scaled nodes, and the last builds rows of digit pictures of known size.
 */
#include "view/geometry.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "pictures.h"
#include "view/numbers.h"

namespace qv {
namespace {

TEST(Geometry, TheScreenShowsPartOfTheDesign) {
  struct Case {
    Size frame;
    double left, right, top, bottom;
  };
  // 1280x720 is scaled by 1.6 to fill the width, leaving 450 of 480 in height, so 15 are cut at
  // each edge. 960x640 is scaled by 4/3, leaving 720 of 800 in width, 40 cut a side. The narrower
  // 1024x768 cuts nothing.
  for (const Case& each : {Case{{1280, 720}, 0, 800, 465, 15}, Case{{960, 640}, 40, 760, 480, 0},
                           Case{{1024, 768}, 0, 800, 480, 0}, Case{{1000, 600}, 0, 800, 480, 0}}) {
    SCOPED_TRACE(engine::textOf(each.frame));
    engine::director().setFrameSize(each.frame);
    DisplayVertex vertex = getDisplayVertex();
    EXPECT_NEAR(each.left, vertex.left, 1e-9);
    EXPECT_NEAR(each.right, vertex.right, 1e-9);
    EXPECT_NEAR(each.top, vertex.top, 1e-9);
    EXPECT_NEAR(each.bottom, vertex.bottom, 1e-9);
  }
  // The director is shared with other tests, so the design's own size is put back.
  engine::director().setFrameSize({800, 480});
}

TEST(Geometry, HitTestsUseTheNodesOwnScaleAndItsMessageRectangle) {
  auto parent = make<Node>();
  parent->setPosition(300, 140);
  parent->setScale(0.5);
  auto node = make<Sprite>();
  parent->addChild(node);
  node->setPosition(200, 200);
  node->setContentSize({100, 40});
  node->setScale(2);
  // The centre is at 300 + 200 * 0.5 = 400 and 140 + 200 * 0.5 = 240. The size takes the node's
  // scale of 2 but not the parent's 0.5, giving 200 by 80 around that centre.
  EXPECT_EQ((Rect{300, 200, 200, 80}), getNodeSize(node));
  EXPECT_TRUE(containsPoint(node, {500, 280}));
  EXPECT_FALSE(containsPoint(node, {501, 280}));
  node->setMessageRect({70, 10, 100, 80});
  // The message rectangle counts when asked for, its 100 by 80 doubled by the node's scale.
  EXPECT_EQ((Rect{300, 170, 200, 160}), getNodeSize(node, true));
  EXPECT_EQ((Rect{300, 200, 200, 80}), getNodeSize(node));
  EXPECT_FALSE(containsPoint(nullptr, {0, 0}));

  auto layer = make<Layer>();
  parent->addChild(layer);
  EXPECT_EQ((Point{300, 140}), getNodeSize(layer)->origin());

  // Here both scales count and cancel out: the node's corner is at (350,220), so the rectangle
  // ends at (400,260), edge included.
  EXPECT_TRUE(isPointInRect({0, 0, 50, 40}, {400, 260}, node));
  EXPECT_FALSE(isPointInRect({0, 0, 50, 40}, {401, 260}, node));
  node->setScale(2, 3);
  // The radius grows by the node's own horizontal scale alone, 40 * 2 = 80, without the parent's
  // half.
  EXPECT_TRUE(isPointInCircle({0, 0}, 40, node->convertToWorld({0, 0}) + Point{80, 0}, node));
  EXPECT_FALSE(isPointInCircle({0, 0}, 40, node->convertToWorld({0, 0}) + Point{81, 0}, node));

  parent->setVisible(false);
  EXPECT_FALSE(checkVisible(node));
  EXPECT_EQ((Color3{241, 193, 113}), toColor3(0xF1C171));
}

TEST(Numbers, DigitsStandInARow) {
  for (const char* name : {"1", "2", "slash"}) {
    providePicture(std::string("UI/alpha/HVGA/digits/white/") + name + ".png", 10, 16);
  }
  providePicture("UI/alpha/HVGA/pvp/pvp_rank_2nd.png", 50, 40);

  // Each digit takes 10 - 1 = 9, the last one too, so three make 27 and the second starts at 9.
  auto number = getNumberNode("1/2", {.padding = -1});
  EXPECT_EQ((Size{27, 16}), number->contentSize());
  EXPECT_EQ((Point{9, 8}), number->children()[1]->position());

  auto parent = make<Node>();
  parent->addChild(number);
  number->setAnchor(1, 0);
  number->setPosition(5, 6);
  // The digits change inside the same node, so its place, anchor and parent stay.
  refreshNumberNode(number, "2");
  ASSERT_EQ(1u, parent->children().size());
  EXPECT_EQ(number, parent->children()[0]);
  EXPECT_EQ((Point{5, 6}), number->position());
  EXPECT_EQ((Point{1, 0}), number->anchor());

  // The row runs to the left in steps of 10 - 2 = 8: the first child is centred at -4, the next at
  // -12.
  EXPECT_EQ((Size{16, 16}), createNumbers(parent, "12", -2, true));
  EXPECT_EQ((Point{-4, 0}), parent->children()[0]->position());
  EXPECT_EQ((Point{-12, 0}), parent->children()[1]->position());
  EXPECT_EQ((Size{50, 40}), createNumbers(parent, "2", 0, false, "big_pvp1"));
  // The earlier row was cleared, otherwise its two digits would still be counted.
  EXPECT_EQ(1u, parent->children().size());
}

}  // namespace
}  // namespace qv
