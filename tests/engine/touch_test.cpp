/*
 * Sends finger events and key presses to the layers of a scene and compares the exact order in
 * which handlers are called. Listeners append to one shared string, so a single comparison shows
 * who was asked, who claimed the touch and who heard its end. The menu tests build on the same
 * fixture and count taps, with a plain listener below the menu to show which touches get through.
 */
#include "engine/menu.h"
#include "stage.h"

namespace engine {
namespace {

class TouchTest : public StageTest {
 protected:
  TouchTest() { scene->addChild(screen); }

  // A layer that writes down the first letter of each phase behind its name.
  std::shared_ptr<Layer> listener(const std::string& name, int priority, bool claims, bool swallows) {
    // A handler that returns claims hears the rest of the touch; swallows decides whether layers
    // behind it are still asked once it has claimed. The layer is added to the screen and also
    // returned, so tests can move or remove it.
    auto layer = make<Layer>();
    layer->setTouchHandler(
        [this, name, claims](const Touch& touch) {
          // The phase picks a letter: 0 gives b for Began, 1 m for Moved, 2 e for Ended and 3 c
          // for Cancelled. This depends on the order of the enum.
          heard += name + "bmec"[static_cast<int>(touch.phase)] + " ";
          return claims;
        },
        priority, swallows);
    screen->addChild(layer);
    return layer;
  }
  std::string heardOf(std::function<void()> events) {
    // Emptied first, so that the result covers only these events.
    heard.clear();
    events();
    return heard;
  }
  std::string heardOfATap(int finger = 0) {
    return heardOf([&] {
      aim();
      touch(TouchPhase::Began, 1, 1, finger);
      touch(TouchPhase::Moved, 2, 2, finger);
      touch(TouchPhase::Ended, 2, 2, finger);
    });
  }
  const NodePtr screen = make<Node>();
  std::string heard;
};

TEST_F(TouchTest, PriorityDecidesWithinAScreenAndWhatLiesOnTopAmongEquals) {
  // Lower numbers are asked first, and among equals the layer added last. Here "front" claims
  // without swallowing, "second" swallows without claiming and so hears no more, and "first" does
  // both, which is why "back" hears nothing.
  auto first = listener("first", 0, true, true);
  listener("second", 0, false, true);
  auto front = listener("front", -5, true, false);
  listener("back", 3, true, true);
  // A claim alone hides nothing, and swallowing without a claim neither.
  EXPECT_EQ("frontb secondb firstb frontm firstm fronte firste ", heardOfATap());

  first->removeFromParent();
  // With 7 it comes after "back", which has 3 and now takes the touch before it.
  first = listener("first", 7, true, true);
  EXPECT_EQ("frontb secondb backb frontm backm fronte backe ", heardOfATap());

  first->removeFromParent();
  first = listener("first", -9, true, true);
  // Being invisible does not stop a plain layer from taking touches; only setTouchEnabled(false)
  // below does.
  first->setVisible(false);
  EXPECT_EQ("firstb firstm firste ", heardOfATap());
  first->setTouchEnabled(false);
  front->removeFromParent();
  EXPECT_EQ("secondb backb backm backe ", heardOfATap());
}

TEST_F(TouchTest, WhatLiesOnTopOfTheSceneIsAskedFirst) {
  auto low = listener("low", -900, true, true);
  auto list = listener("list", 5, true, false);
  auto high = listener("high", 0, true, true);
  // Moves the layer from the screen into the scene itself. The order of children there outranks
  // priorities, so -900 does not help "low" against a layer above it.
  scene->addChild(high, 2);
  scene->addChild(low, 1);
  // Whatever their numbers, a window and the list in it are below the upper window, and the list comes before
  // the window that holds it.
  low->addChild(list);
  EXPECT_EQ("highb highm highe ", heardOfATap());
  high->removeFromParent();
  EXPECT_EQ("listb lowb listm lowm liste lowe ", heardOfATap());
}

TEST_F(TouchTest, EachFingerHasItsOwnClaims) {
  auto layer = listener("a", 0, true, true);
  // Finger 2 begins and ends while finger 1 is still down. Its move after the end is not heard,
  // since its claim is gone, while finger 1 keeps its own.
  EXPECT_EQ("ab ab am ae am ae ", heardOf([&] {
              touch(TouchPhase::Began, 0, 0, 1);
              touch(TouchPhase::Began, 0, 0, 2);
              touch(TouchPhase::Moved, 0, 0, 2);
              touch(TouchPhase::Ended, 0, 0, 2);
              touch(TouchPhase::Moved, 0, 0, 1);
              touch(TouchPhase::Moved, 0, 0, 2);
              touch(TouchPhase::Ended, 0, 0, 1);
            }));
}

TEST_F(TouchTest, LayersThatAreSwitchedOffOrLeaveHearThatTheirTouchIsCancelled) {
  auto layer = listener("a", 0, true, true);
  EXPECT_EQ("ab ac ", heardOf([&] {
              touch(TouchPhase::Began, 0, 0);
              // Switching off cancels the touch at once. Switching on again does not bring it
              // back, so the end is not heard.
              layer->setTouchEnabled(false);
              layer->setTouchEnabled(true);
              touch(TouchPhase::Ended, 0, 0);
            }));
  EXPECT_EQ("ab ac ", heardOf([&] {
              touch(TouchPhase::Began, 0, 0);
              // Leaving the scene cancels as well, even if the layer returns before the finger is
              // lifted.
              layer->removeFromParent(false);
              scene->addChild(layer);
              touch(TouchPhase::Ended, 0, 0);
            }));
  // The change of scene waits for the next frame, yet touches already stop reaching the old scene.
  // After pop() and another frame they arrive again.
  director().push(make<Scene>());
  EXPECT_EQ("", heardOfATap()) << "what it opened now would lie on the next scene";
  frame();
  EXPECT_EQ("", heardOfATap());
  director().pop();
  frame();
  EXPECT_EQ("ab am ae ", heardOfATap());
}

TEST_F(TouchTest, HandlersMayChangeTheLayersOfTheEventUnderWay) {
  // Weak, so that only the scene keeps the layer alive and expired() can tell whether it is really
  // gone.
  std::weak_ptr<Layer> window = listener("window", 1, true, true);
  auto off = listener("off", 2, true, false);
  auto last = listener("last", 3, true, false);
  auto breaker = make<Layer>();
  // The layer owns its handler, so a strong pointer in the capture would keep both alive for ever.
  std::weak_ptr<Layer> self = breaker;
  scene->addChild(breaker);
  breaker->setTouchHandler([&, self](const Touch&) -> bool {
    // Removes the layer whose handler is running. The scene holds its only strong pointer, because
    // breaker is cleared before the tap.
    self.lock()->removeFromParent();
    window.lock()->removeFromParent();
    off->setTouchEnabled(false);
    listener("new", 0, true, false);
    // An exception counts as no claim, and the touch goes on to the next layer. Of the others,
    // "window" is gone, "off" is switched off and "new" came too late for this touch, so "last"
    // alone hears it.
    throw std::runtime_error("broken");
  });
  breaker = nullptr;
  EXPECT_EQ("lastb lastm laste ", heardOfATap());
  EXPECT_TRUE(self.expired() && window.expired());
  EXPECT_EQ("newb lastb newm lastm newe laste ", heardOfATap());
}

TEST_F(TouchTest, TheBackKeyReachesLayersOfTheRunningSceneOnly) {
  auto layer = make<Layer>();
  layer->setKeyHandler([&](std::string_view event) { heard += event; });
  // The layer is not in the scene yet, so this press must leave no trace in heard.
  director().backKey();
  scene->addChild(layer);
  director().backKey();
  EXPECT_EQ("backClicked", heard);
}

class MenuTest : public TouchTest {
 protected:
  // An item with this look at (100, 100) covers 80 to 120 across and 90 to 110 upwards.
  static NodePtr look() {
    NodePtr node = make<Sprite>();
    node->setContentSize({40, 20});
    return node;
  }
  std::shared_ptr<MenuItem> item(double x, std::function<void()> tapped) {
    auto result = make<MenuItem>(look(), look(), look());
    result->setPosition(x, 100);
    result->setHandler(std::move(tapped));
    return result;
  }
};

TEST_F(MenuTest, ALiftInsideTapsTheFirstItemThatCan) {
  int taps = 0, others = 0;
  auto first = item(100, [&] { taps++; });
  auto second = item(110, [&] { others++; });
  auto panel = make<Node>();
  scene->addChild(panel);
  panel->addChild(make<Menu>(std::vector{first, second}));
  listener("under", 0, true, false);

  // The point lies in both items, since the second covers 90 to 130. The first in the list gets
  // the tap, and the listener below hears nothing.
  tap(119, 109);
  EXPECT_EQ("1 0 ", std::to_string(taps) + " " + std::to_string(others) + " " + heard);
  touch(TouchPhase::Began, 100, 100);
  touch(TouchPhase::Moved, 300, 100);
  // The finger went down on an item but is lifted outside, so no tap counts.
  touch(TouchPhase::Ended, 300, 100);
  EXPECT_EQ(1, taps);
  first->setEnabled(false);
  tap(119, 109);
  EXPECT_EQ(1, others);
  // The look of the second begins at 90, so the tap at 20 can hit only through this wider
  // rectangle.
  second->setTouchRect({-100, -10, 200, 40});
  tap(20, 100);
  EXPECT_EQ(2, others);
  EXPECT_EQ("", heard);

  // Hiding a parent takes the menu out of play, unlike a plain layer, and the touch reaches the
  // listener below.
  panel->setVisible(false);
  tap(119, 109);
  EXPECT_EQ("underb undere ", heard);
  EXPECT_EQ(2, others);
}

TEST_F(MenuTest, ATapMayCloseTheWindowOfItsMenu) {
  std::weak_ptr<Node> window;
  int taps = 0;
  {
    auto panel = make<Node>();
    window = panel;
    scene->addChild(panel);
    // The handler removes the window that holds the menu, the item and this very function. It then
    // still uses its capture to count, so the function has to outlive the removal until it
    // returns.
    panel->addChild(make<Menu>(std::vector{item(100, [&] {
      window.lock()->removeFromParent();
      taps++;
    })}));
  }
  tap(100, 100);
  tap(100, 100);
  EXPECT_EQ(1, taps);
  EXPECT_TRUE(window.expired());
}

TEST_F(MenuTest, AMenuThatLostItsTouchTakesTheNext) {
  int taps = 0;
  auto menu = make<Menu>(std::vector{item(100, [&] { taps++; })});
  scene->addChild(menu);
  touch(TouchPhase::Began, 100, 100);
  // The menu loses its touch halfway and does not hear the end. It must forget the pressed item,
  // or the tap below would not count.
  menu->setTouchEnabled(false);
  touch(TouchPhase::Ended, 100, 100);
  menu->setTouchEnabled(true);
  tap(100, 100);
  EXPECT_EQ(1, taps);
}

TEST_F(MenuTest, AFingerWhoseEndWasNeverToldStillTaps) {
  int taps = 0;
  scene->addChild(make<Menu>(std::vector{item(100, [&] { taps++; })}));
  // No end follows. The next Began of the same finger starts afresh, so both taps count.
  touch(TouchPhase::Began, 100, 100);
  tap(100, 100);
  tap(100, 100);
  EXPECT_EQ(2, taps);
}

TEST_F(MenuTest, AToggleChangesBeforeItsFunctionRuns) {
  auto toggle = make<MenuToggle>(MenuToggle::State{look(), look()}, MenuToggle::State{look(), nullptr});
  toggle->setPosition(100, 100);
  std::vector<int> states;
  // The handler runs after the change, so it notes the new state. The capture is weak because the
  // toggle owns the handler.
  toggle->setHandler([&, weak = std::weak_ptr(toggle)] { states.push_back(weak.lock()->selected()); });
  scene->addChild(make<Menu>(std::vector<std::shared_ptr<MenuItem>>{toggle}));
  tap(100, 100);
  // Setting the state from code does not call the handler, so nothing is noted; the two taps after
  // it note 1 and 0.
  toggle->select(0);
  tap(100, 100);
  tap(100, 100);
  // Comes right after a tap and is ignored as a second click; otherwise a fourth state would be
  // noted.
  touch(TouchPhase::Began, 100, 100);
  touch(TouchPhase::Ended, 100, 100);
  EXPECT_EQ((std::vector<int>{1, 1, 0}), states) << "by a double click";
}

}  // namespace
}  // namespace engine
