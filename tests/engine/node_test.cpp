/*
 * Checks how nodes in a tree sort their children, map points to the world, hear of entering and
 * leaving, and live or die with their owners. The tests build small trees and hang them into the
 * running scene of the fixture, whose frame and pass move time on. Adding and removing nodes shows
 * at once, while a pushed or popped scene waits for the next frame.
 */
#include "engine/node.h"

#include "stage.h"

namespace engine {
namespace {

using NodeTest = StageTest;

std::vector<int> tags(const Node& node) {
  std::vector<int> result;
  for (const NodePtr& child : node.children()) result.push_back(child->tag());
  return result;
}

void expectPoint(Point expected, Point point) {
  EXPECT_NEAR(expected.x, point.x, 1e-9);
  EXPECT_NEAR(expected.y, point.y, 1e-9);
}

TEST_F(NodeTest, ChildrenStandByDepthThenByTheOrderOfAdding) {
  NodePtr parent = make<Node>();
  std::vector<NodePtr> nodes;
  for (double z : {0.0, 5.0, -1.5, 0.0, -1.25}) {
    nodes.push_back(make<Node>());
    parent->addChild(nodes.back(), z, static_cast<int>(nodes.size()));
  }
  EXPECT_EQ((std::vector<int>{3, 5, 1, 4, 2}), tags(*parent));

  // A detour to depth 9 must not cost node 1 its place: back at 0 it stands before node 4 again,
  // as the order of adding counts and not that of setZ.
  nodes[0]->setZ(9);
  EXPECT_EQ((std::vector<int>{3, 5, 4, 2, 1}), tags(*parent));
  nodes[0]->setZ(0);
  EXPECT_EQ((std::vector<int>{3, 5, 1, 4, 2}), tags(*parent));
}

TEST_F(NodeTest, SpacesFollowEveryParent) {
  NodePtr parent = make<Node>();
  parent->setPosition(100, 50);
  parent->setScale(2, -1);
  parent->setRotation(90);
  // The anchor lies at (10, 10) of the child, so its corner is at (30 - 10, 0 - 10). Scaling makes
  // (20, -10) into (40, 10), the turn makes that (10, -40), and the parent's position gives (110,
  // 10).
  NodePtr child = make<Node>();
  child->setContentSize({10, 20});
  child->setAnchor(1, 0.5);
  child->setPosition(30, 0);
  parent->addChild(child);

  // The child's lower left corner is at (20, -10) of the parent; a turn to the right sends x down.
  expectPoint({110, 10}, child->convertToWorld({0, 0}));
  expectPoint({3, 4}, child->convertToNode(child->convertToWorld({3, 4})));

  auto layer = make<Layer>();
  layer->setPosition(10, 20);
  expectPoint({10, 20}, layer->convertToWorld({0, 0}));
  // A layer scales about its middle, here (400, 240), which therefore moves by the position alone;
  // scaled from the corner it would land at (210, 140).
  layer->setScale(0.5);
  expectPoint({410, 260}, layer->convertToWorld({400, 240}));
}

TEST_F(NodeTest, EventsRunFromTheParentDownAndBackUp) {
  std::string heard;
  auto listen = [&](const NodePtr& node, char name) {
    node->setNodeEventHandler([&heard, name](NodeEvent event) {
      heard += event == NodeEvent::Enter ? name : static_cast<char>(name - 'a' + 'A');
    });
  };
  NodePtr parent = make<Node>(), front = make<Node>(), back = make<Node>();
  listen(parent, 'p');
  listen(front, 'f');
  listen(back, 'b');
  parent->addChild(front, 1);
  parent->addChild(back, -1);
  EXPECT_EQ("", heard);
  scene->addChild(parent);
  EXPECT_EQ("pbf", heard);

  heard.clear();
  director().push(make<Scene>());
  EXPECT_EQ("", heard);
  frame();
  EXPECT_EQ("BFP", heard);
  director().pop();
  frame();
  EXPECT_EQ("BFPpbf", heard);

  heard.clear();
  parent->removeFromParent();
  EXPECT_EQ("BFP", heard);
  EXPECT_FALSE(front->isRunning());
}

TEST_F(NodeTest, RemovedNodesAreGoneUnlessHeld) {
  std::weak_ptr<Node> gone, held;
  NodePtr holder = make<Node>();
  {
    NodePtr first = make<Node>(), second = make<Node>();
    scene->addChild(first);
    scene->addChild(second);
    holder = second;
    gone = first;
    held = second;
  }
  scene->removeAllChildren();
  EXPECT_TRUE(gone.expired());
  ASSERT_FALSE(held.expired());
  EXPECT_EQ(nullptr, holder->parent());
  holder->removeFromParent();
}

TEST_F(NodeTest, AHandlerMayRemoveItsOwnParents) {
  std::weak_ptr<Node> window;
  {
    NodePtr panel = make<Node>(), button = make<Node>();
    window = panel;
    panel->addChild(button);
    // The handler owns a copy of the text, so reading it after the removal shows that a running
    // handler is not destroyed under its own feet.
    std::string text = "still here";
    button->setNodeEventHandler([&window, text](NodeEvent event) {
      if (event != NodeEvent::Enter) return;
      window.lock()->removeFromParent();
      EXPECT_EQ("still here", text);
      EXPECT_FALSE(window.expired());
    });
    scene->addChild(panel);
  }
  EXPECT_TRUE(window.expired());
  EXPECT_TRUE(scene->children().empty());
}

TEST_F(NodeTest, CleanUpEndsActionsAndLeavingWithoutItKeepsThem) {
  NodePtr panel = make<Node>(), child = make<Node>();
  panel->addChild(child);
  scene->addChild(panel);
  child->run(moveBy(1, {10, 0}));
  pass(0.5);
  // The action stands still outside the scene and goes on from 5 when the panel is back: a quarter
  // second more gives 7.5.
  panel->removeFromParent(false);
  pass(1);
  EXPECT_NEAR(5, child->position().x, 1e-9);
  scene->addChild(panel);
  pass(0.25);
  EXPECT_NEAR(7.5, child->position().x, 1e-9);
  panel->removeFromParent();
  EXPECT_EQ(0, child->runningActions());
}

}  // namespace
}  // namespace engine
