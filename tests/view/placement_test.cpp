#include "view/placement.h"

#include <gtest/gtest.h>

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
    each.place(node, refer, 4);
    EXPECT_EQ(each.expected, node->position());
    each.place(node, nullptr, 4);
    each.place(nullptr, refer, 4);
    EXPECT_EQ(each.expected, node->position());
  }
}

TEST(Placement, AnchorsAndSizesChangeInPlace) {
  NodePtr node = box(40, 20, {100, 100});
  setNodeAnchor(node, {0, 0});
  EXPECT_EQ((Point{80, 90}), node->position());
  fixNodeSize(node, {0, 30});
  EXPECT_EQ(1, node->scaleX());
  EXPECT_EQ(1.5, node->scaleY());
  // What has no size cannot be brought to one.
  scaleNodeByWidth(box(0, 0), 10);
  fixNodeSize(make<Sprite>(), {10, 10});
}

TEST(Placement, RowsAndColumnsStackScaledNodes) {
  std::vector<Placed> nodes{{box(30, 10), 99}, {box(40, 10), 5}, {box(50, 12), 5}};
  auto row = horizontalArrange(nodes);
  EXPECT_EQ((Size{130, 10}), row->contentSize());
  EXPECT_EQ((Point{0, 5}), nodes[0].node->position());
  EXPECT_EQ((Point{80, 5}), nodes[2].node->position());

  nodes = {{box(30, 10)}, {box(60, 20), 5}};
  auto column = verticalArrange(nodes, {.fix_width = 30});
  EXPECT_EQ((Size{60, 35}), column->contentSize());
  EXPECT_EQ(0.5, nodes[1].node->scaleX());
  EXPECT_EQ((Point{0, 20}), nodes[1].node->parent()->toParent().apply(nodes[1].node->position()));
  EXPECT_EQ((Size{}), horizontalArrange({})->contentSize());
}

}  // namespace
}  // namespace qv
