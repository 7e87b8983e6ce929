/*
 * Checks how a scrolling list reads a finger: as a tap, a drag, a long press or a pull beyond its
 * ends. The list tests send touches through the director and step it frame by frame, since gliding
 * and springing back happen over time. The hooks of the fixture write into calls what the list
 * made of the touches. The rules for damping and for the places in a grid are checked by
 * themselves at the end, without a scene.
 */
#include "ui/draglist.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/wheelfinger.h"
#include "ui/controllers/scrollview.h"

using namespace qv;
using namespace qv::ui;
using engine::Touch;
using engine::TouchPhase;

namespace {

// A list of a hundred points that can be seen of three hundred, on a running scene.
class DragListTest : public testing::Test {
 protected:
  // The window is 100 high and the content 300, so the position of the list ranges from 0 to 200.
  // The 7 returned by doPressIn comes back to doClickIn, which is how a click knows the item that
  // was pressed.
  void SetUp() override {
    auto scene = make<engine::Scene>();
    engine::director().push(scene);
    DragListInfo info{.cliprect = {100, 100, 200, 100}};
    info.hooks.doPressIn = [this](Point) {
      calls += "press ";
      return 7;
    };
    info.hooks.cancelPressIn = [this](Point, int) { calls += "release "; };
    info.hooks.doClickIn = [this](Point, int item) { calls += "click" + std::to_string(item) + " "; };
    list = DragList::create(info, scene);
    list->initListHeight(300);
    frames(2);
  }
  void TearDown() override { engine::director().reset(); }

  void frames(int count) {
    for (int i = 0; i < count; ++i) engine::director().step(1.0 / 60);
  }
  void touch(TouchPhase phase, double y) { engine::director().touch({phase, {150, y}}); }
  // Leaves the finger down: whoever calls this sends Ended himself, or goes on with the same
  // touch. From 110 to 170 in 6 steps makes 10 points a frame.
  void drag(double from, double to, int steps) {
    touch(TouchPhase::Began, from);
    for (int i = 1; i <= steps; ++i) {
      touch(TouchPhase::Moved, from + (to - from) * i / steps);
      frames(1);
    }
  }

  std::shared_ptr<DragList> list;
  std::string calls;
};

TEST_F(DragListTest, ATapPressesAndClicksAndADragDoesNot) {
  touch(TouchPhase::Began, 150);
  touch(TouchPhase::Moved, 157);  // still within the tolerance
  touch(TouchPhase::Ended, 157);
  // The press is released before the click is told.
  EXPECT_EQ(calls, "press release click7 ");
  EXPECT_EQ(list->getListPos().y, 0);

  calls.clear();
  drag(110, 170, 6);
  touch(TouchPhase::Moved, 110);  // coming back does not make it a tap again
  touch(TouchPhase::Ended, 110);
  EXPECT_EQ(calls, "press release ");
}

TEST_F(DragListTest, FollowsTheFingerAndGlidesOnWithinItsRange) {
  drag(110, 170, 6);
  EXPECT_EQ(list->getListPos().y, 50);  // the first ten points turned the touch into a drag
  touch(TouchPhase::Ended, 170);
  // 130 frames are a little over two seconds, time enough for the glide to carry the list on past
  // 60.
  frames(130);
  EXPECT_GT(list->getListPos().y, 60);
  EXPECT_LE(list->getListPos().y, 200);
}

TEST_F(DragListTest, ResistsBeyondItsEndsAndSpringsBack) {
  drag(190, 110, 8);
  double pulled = list->getListPos().y;
  // Of the 80 points, 10 go into recognising the drag. The other 70 would give -70 without
  // resistance.
  EXPECT_LT(pulled, -10);
  EXPECT_GT(pulled, -70);
  touch(TouchPhase::Ended, 110);
  frames(40);
  EXPECT_DOUBLE_EQ(list->getListPos().y, 0);
}

TEST_F(DragListTest, StaysWhereItIsWhenItGrowsItemByItem) {
  list->setListPos({0, 120});
  // With false the list keeps its position. Content of 80 fits into the window of 100, so then
  // there is nothing to drag and the position is 0.
  list->initListHeight(400, false);
  EXPECT_EQ(list->getListPos().y, 120);
  list->initListHeight(80);
  drag(110, 170, 6);
  EXPECT_EQ(list->getListPos().y, 0);
  EXPECT_FALSE(list->dragMode());
}

TEST_F(DragListTest, FollowsOneFinger) {
  drag(110, 170, 6);
  // The last number is the finger. Neither the moves of finger 1 nor its end may touch what the
  // first finger holds.
  engine::director().touch({TouchPhase::Began, {150, 190}, 1});
  engine::director().touch({TouchPhase::Moved, {150, 110}, 1});
  EXPECT_EQ(list->getListPos().y, 50);
  engine::director().touch({TouchPhase::Ended, {150, 110}, 1});
  EXPECT_TRUE(list->isPressing());
}

TEST_F(DragListTest, SpringsBackWhenItsTouchIsTakenAway) {
  drag(190, 110, 8);
  // No Ended comes for this finger; the new scene on top ends the touch. The list has to release
  // what it pressed and, once it is back, return to its start without a click.
  engine::director().push(make<engine::Scene>());
  frames(2);
  EXPECT_FALSE(list->isPressing());
  engine::director().pop();
  frames(40);
  EXPECT_DOUBLE_EQ(list->getListPos().y, 0);
  EXPECT_EQ(calls, "press release ");
}

TEST_F(DragListTest, MayBeEmptiedUnderAFinger) {
  list->setListPos({0, 200});
  touch(TouchPhase::Began, 150);
  list->clearList();
  // 150 points of content leave a range of 50, while the list still stands at 200 and must come
  // back by itself. The pressed item is gone with the clearing, so neither release nor click
  // follows.
  list->initListHeight(150, false);
  touch(TouchPhase::Ended, 150);
  EXPECT_EQ(calls, "press ");
  frames(60);
  EXPECT_DOUBLE_EQ(list->getListPos().y, 50);  // no empty space stays below the end
}

TEST_F(DragListTest, AnEmptyListSaysWhatWillStandThere) {
  list->sayWhenEmpty("No letters");
  const auto saysSo = [&] {
    return std::any_of(list->children().begin(), list->children().end(), [](const NodePtr& node) {
      const auto label = std::dynamic_pointer_cast<Label>(node);
      return label && label->visible() && label->text() == "No letters";
    });
  };
  EXPECT_TRUE(saysSo());
  auto letter = make<Node>();
  list->addItem(letter);
  EXPECT_FALSE(saysSo());
  // A hidden item does not count, so the list is empty again although it still holds a child.
  letter->setVisible(false);  // as a page of another kind does
  list->initListHeight(0);
  EXPECT_TRUE(saysSo());
}

TEST_F(DragListTest, ALongPressMayEndItself) {
  list->registerLongPressHandler(
      "a", [&](Point) { list->clearLongPressHandler(); }, 0.1);
  list->registerLongPressHandler(
      "b", [&](Point) { calls += "long "; }, 0.1);
  touch(TouchPhase::Began, 150);
  // Ten frames last about 0.17 s, longer than the delay of 0.1 s. Handler a calls
  // clearLongPressHandler during its own run, and b is expected to be heard once all the same.
  frames(10);
  touch(TouchPhase::Ended, 150);
  EXPECT_EQ(calls, "press long release ");  // and no click
}

TEST_F(DragListTest, TheWheelScrollsAndPressesNothing) {
  engine::WheelFinger wheel;
  wheel.turn({150, 150}, -1);
  for (int i = 0; i < 60; ++i) {
    // The wheel spreads one turn over several frames and needs its own update before each step of
    // the director.
    wheel.update(1.0 / 60);
    frames(1);
  }
  EXPECT_GT(list->getListPos().y, 30);
  EXPECT_LT(list->getListPos().y, 70);
  EXPECT_EQ(calls, "");
}

TEST(DragAxis, DampsByHowFarItWasPulled) {
  DragAxis axis{0, 200, 300, true};
  EXPECT_DOUBLE_EQ(axis.step(100, 30), 30);
  // Beyond the start a step of 30 shrinks to 30 × 0.4 = 12, and at 50 of 300 further to 12 × 5/6 =
  // 10.
  EXPECT_DOUBLE_EQ(axis.step(-50, 30), 30 * 0.4 * (1 - 50.0 / 300));
  // Whoever is beyond the start comes to rest at 0, however large the second value is; from
  // inside, the end at 200 is the limit.
  EXPECT_DOUBLE_EQ(axis.restingPlace(-50, 1000), 0);
  EXPECT_DOUBLE_EQ(axis.restingPlace(50, 100), 100);
  EXPECT_DOUBLE_EQ(axis.restingPlace(50, 1000), 200);
}

TEST(GridShape, FillsEndlesslyOrPageByPage) {
  // Places count from 1. A page of 3 by 2 fills column by column, and place 7 opens the next page
  // below, in row 2.
  GridShape pages{.across = 3, .down = 2, .downFirst = true};
  std::vector<GridSlot> expected = {{0, 0}, {0, 1}, {1, 0}, {1, 1}, {2, 0}, {2, 1}, {0, 2}, {0, 3}};
  for (int place = 1; place <= 8; ++place) EXPECT_EQ(pages.slot(place), expected[place - 1]) << place;
  EXPECT_EQ((GridShape{.across = 6}.slot(7)), (GridSlot{0, 1}));
  EXPECT_EQ((GridShape{.horizontal = true, .down = 2}.slot(4)), (GridSlot{1, 1}));
}

}  // namespace
