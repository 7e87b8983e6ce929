/*
 * Checks the helpers that place, size and line up nodes, against numbers worked out by hand. The
 * tests build bare sprites with box, or labels and number nodes, let a helper change them, and
 * compare position, scale or content size. A fresh box has its anchor in its middle and y grows
 * upwards, so expected positions count half of the scaled size. The tests share no state.
 */
#include "view/placement.h"

#include <gtest/gtest.h>

#include "view/numbers.h"

namespace qv {
namespace {

NodePtr box(double width, double height, Point position = {}) {
  auto node = make<Sprite>();
  node->setContentSize({width, height});
  node->setPosition(position);
  return node;
}

TEST(Placement, NodesStandBesideEachOther) {
  struct Case {
    const char* name;
    void (*place)(const NodePtr& node, const NodePtr& refer, double offset);
    Point expected;
  };
  // A reference of 40 by 20 at double height, and a node of 20 by 10 at half width.
  for (const Case& each : {Case{"left2", left2, {71, 50}}, Case{"right2", right2, {129, 50}},
                           Case{"below2", below2, {100, 21}}, Case{"above2", above2, {100, 79}}}) {
    SCOPED_TRACE(each.name);
    NodePtr refer = box(40, 20, {100, 50});
    refer->setScale(1, 2);
    NodePtr node = box(20, 10);
    node->setScale(0.5, 1);
    // The reference covers 80 to 120 across and 30 to 70 upwards, and the node is 10 by 10 once
    // scaled. So left2 gives 80 - 4 - 5 = 71, and above2 gives 70 + 4 + 5 = 79.
    each.place(node, refer, 4);
    EXPECT_EQ(each.expected, node->position());
    // With either node missing the helpers do nothing, so the position from the first call must
    // stand.
    each.place(node, nullptr, 4);
    each.place(nullptr, refer, 4);
    EXPECT_EQ(each.expected, node->position());
  }
}

TEST(Placement, ANewNumberStandsAndLooksLikeTheOld) {
  NodePtr board = box(200, 100);
  auto number = getNumberNode("1", {.padding = 50});
  number->setPosition(30, 40);
  number->setAnchor(1, 0);
  board->addChild(number);
  refreshNumberNode(number, "888");
  EXPECT_EQ(number->contentSize().width, getNumberNode("888", {.padding = 50})->contentSize().width);
  EXPECT_EQ(number->position(), (Point{30, 40}));
  EXPECT_EQ(number->anchor(), (Point{1, 0}));
  ASSERT_EQ(board->children().size(), 1u);
  EXPECT_EQ(board->children()[0], number);
}

TEST(Placement, AnchorsAndSizesChangeInPlace) {
  NodePtr node = box(40, 20, {100, 100});
  // The anchor moves to the lower left corner while the picture stays: 100 - 40 / 2 = 80 and 100 -
  // 20 / 2 = 90.
  setNodeAnchor(node, {0, 0});
  EXPECT_EQ((Point{80, 90}), node->position());
  // A size of 0 leaves that direction alone, and 30 / 20 gives 1.5 for the other.
  fixNodeSize(node, {0, 30});
  EXPECT_EQ(1, node->scaleX());
  EXPECT_EQ(1.5, node->scaleY());
  // What has no size cannot be brought to one.
  scaleNodeByWidth(box(0, 0), 10);
  fixNodeSize(make<Sprite>(), {10, 10});
}

TEST(Placement, RowsAndColumnsStackScaledNodes) {
  // The gap before the first node, here 99, does not count: 30 + 5 + 40 + 5 + 50 = 130.
  std::vector<Placed> nodes{{box(30, 10), 99}, {box(40, 10), 5}, {box(50, 12), 5}};
  auto row = horizontalArrange(nodes);
  EXPECT_EQ((Size{130, 10}), row->contentSize());
  EXPECT_EQ((Point{0, 5}), nodes[0].node->position());
  EXPECT_EQ((Point{80, 5}), nodes[2].node->position());

  nodes = {{box(30, 10)}, {box(60, 20), 5}};
  auto column = verticalArrange(nodes, {.fix_width = 30});
  // The column is measured before fix_width scales its nodes: 60 wide and 10 + 5 + 20 = 35 high.
  EXPECT_EQ((Size{60, 35}), column->contentSize());
  EXPECT_EQ(0.5, nodes[1].node->scaleX());
  EXPECT_EQ((Point{0, 20}), nodes[1].node->parent()->toParent().apply(nodes[1].node->position()));
  EXPECT_EQ((Size{}), horizontalArrange({})->contentSize());
}

TEST(Placement, WordsTakeTheRoomThereIs) {
  auto name = createLabelTTF("A long name", 20);
  const double natural = name->contentSize().width;
  shrinkNodeToWidth(name, natural / 2);
  EXPECT_NEAR(name->contentSize().width, natural / 2, 1e-6);
  // What would be too small to read ends in dots.
  name->setText("A long name with more to tell");
  EXPECT_LE(name->contentSize().width, natural / 2);
  EXPECT_GT(name->contentSize().width, natural / 2 - 15);
  name->setText("A");
  EXPECT_EQ(name->shownSize(), 20);

  auto story = createLabelTTF("One word after the other until the lines no longer fit below each other", 20);
  story->setRoom({0, 60});
  story->setDimensions({150, 0});
  EXPECT_LE(story->contentSize().height, 60);
  EXPECT_GT(story->contentSize().height, 40);

  // In a row the pictures keep their size.
  auto first = createLabelTTF("Some words", 20);
  auto second = createLabelTTF("and some others", 20);
  // Picture and gaps take 30 + 10 + 5 = 45 of the 120, so the labels share 75 and shrink alike.
  auto row = horizontalArrange({{first}, {box(30, 30), 10}, {second, 5}}, {.max_width = 120});
  EXPECT_LE(row->contentSize().width, 120);
  EXPECT_GT(row->contentSize().width, 105);
  EXPECT_NEAR(first->shownSize(), second->shownSize(), 1e-6);
}

}  // namespace
}  // namespace qv
