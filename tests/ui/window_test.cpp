/*
 * Plays windows and dialogs over a real screen and taps on them through the director. The main
 * concern is timing: opening and closing take several frames, during which taps must neither act
 * nor fall through to the screen below. A frame steps the director and then updates the first
 * screen, and a tap is a touch down and up at one point. Results are read from the string of calls
 * and from the number of layers left on the first screen.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "support/touches.h"
#include "ui/back.h"
#include "ui/dialog.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui {
namespace {

// Windows and dialogs over a screen, and fingers on them.
class WindowTest : public testing::Test {
 protected:
  void SetUp() override {
    pushScene(scene);
    frames(1);
  }
  void TearDown() override { engine::director().reset(); }

  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      engine::director().step(1.0 / 60);
      // The first screen is updated here by hand, even while a test has pushed another one on top
      // of it.
      scene->update(1.0 / 60);
    }
  }
  void touch(TouchPhase phase, Point point) { engine::director().touch({phase, point}); }
  void tap(Point point) {
    aim();
    touch(TouchPhase::Began, point);
    touch(TouchPhase::Ended, point);
  }
  // A window on which a tap anywhere calls the function.
  std::shared_ptr<PopWindow> open(std::function<void(PopWindow&)> tapped) {
    auto window = makeWindow<PopWindow>("herodetail");
    window->btRegisterClick({.key = "tap"},
                            {.clickHandler = [tapped, raw = window.get()](Point) { tapped(*raw); }});
    markWayOut(window->container);
    window->popWindow();
    return window;
  }
  // Counted on the first screen whichever one is showing, so a window or dialog left behind there
  // shows up as a larger number.
  size_t layersOnScreen() const { return scene->scene->children().size(); }

  std::shared_ptr<BaseScene> scene = std::make_shared<BaseScene>("windows");
  std::string calls;
};

// The second tap comes three frames into the closing: the window no longer answers, yet the screen
// below hears nothing either. Once "closed" has been called, the third tap reaches the screen.
TEST_F(WindowTest, AClosingWindowHoldsTouchesBackButTakesNone) {
  scene->btRegisterClick({.key = "below"}, {.clickHandler = [&](Point) { calls += "below "; }});
  open([&](PopWindow& window) {
    calls += "window ";
    window.destroy([&] { calls += "closed "; });
  });
  tap({100, 100});
  frames(3);
  tap({100, 100});
  EXPECT_EQ(calls, "window ");
  frames(20);
  tap({100, 100});
  EXPECT_EQ(calls, "window closed below ");
}

TEST_F(WindowTest, AWindowTakesNoTapBeforeItStands) {
  open([&](PopWindow&) { calls += "window "; })->show();
  frames(3);
  tap({100, 100});
  EXPECT_EQ(calls, "");
  frames(20);
  tap({300, 100});
  EXPECT_EQ(calls, "window ");
}

// Only a weak pointer is held here, so the window must survive closing itself inside its show
// callback and still be freed afterwards. The drag list in its container must not keep it alive.
TEST_F(WindowTest, AWindowMayCloseInItsOwnCallback) {
  std::weak_ptr<PopWindow> window = open([](PopWindow&) {});
  DragList::create({.cliprect = {0, 0, 100, 100}}, window.lock()->container);
  window.lock()->show([&] { window.lock()->destroy({}, true); });
  frames(20);
  EXPECT_TRUE(window.expired());
}

// Both windows share a name and a handler key. After the first is destroyed, its late cleanup must
// not remove the handler of the second, and its own handler must be silent. Two frames pass before
// a handler's first call, so three frames give one "a" and four give "bb".
TEST_F(WindowTest, TheHandlersOfAClosedWindowLeaveThoseOfTheNextAlone) {
  const auto count = [&](const std::string& name) {
    auto window = open([](PopWindow&) {});
    window->registerUpdateHandler("count", [this, name](double) { calls += name; });
    return window;
  };
  auto first = count("a");
  frames(3);
  first->destroy({}, true);
  EXPECT_EQ(getPopWindow("herodetail"), nullptr);
  first = nullptr;
  count("b");
  frames(4);
  EXPECT_EQ(calls, "abb");
}

TEST_F(WindowTest, ADialogActsOnceAndNotWhileItOpens) {
  ConfirmInfo question{.text = "Buy?"};
  question.rightHandler = [&] { calls += "bought "; };
  // Written as "gone" when the dialog no longer counts as open by the time this runs, so the
  // handler could open another dialog itself.
  question.rightDestroyHandler = [&] { calls += isDialogOpen() ? "open" : "gone"; };
  showConfirmDialog(question);
  const Point right{480, 170};
  frames(5);
  tap(right);
  EXPECT_EQ(calls, "");
  frames(15);
  tap(right);
  // The second tap falls on a dialog that is already closing and must not buy twice.
  tap(right);
  frames(20);
  EXPECT_EQ(calls, "bought gone");
}

// Neither beside the panel nor on its button, and not while the dialog comes or goes.
TEST_F(WindowTest, NoTouchGetsThroughADialog) {
  scene->btRegisterClick({.key = "below"}, {.clickHandler = [&](Point) { calls += "below "; }});
  const Point beside{20, 20}, button{400, 170};
  showAlertDialog({.text = "Go", .handler = [&] { calls += "gone "; }});
  // One tap before each frame covers the whole opening, from the moment the dialog is asked for.
  for (int frame = 0; frame < 20; ++frame) {
    tap(beside);
    frames(1);
  }
  tap(button);
  tap(beside);
  EXPECT_EQ(calls, "gone ");
  frames(20);
  tap(beside);
  EXPECT_EQ(calls, "gone below ");
}

// The next screen covers this one while the dialog is still closing. The closing must be finished
// all the same, or the dialog would stand there again after popScene.
TEST_F(WindowTest, ADialogThatLeadsToAnotherScreenIsGoneWhenThePlayerComesBack) {
  const size_t before = layersOnScreen();
  showAlertDialog({.text = "Go", .handler = [] { pushScene(std::make_shared<BaseScene>("next")); }});
  frames(20);
  tap({400, 170});
  frames(3);
  EXPECT_NE(getCurrentScene(), scene);
  popScene();
  frames(1);
  EXPECT_EQ(layersOnScreen(), before);
}

// Not when he comes back, and not when the game begins anew.
TEST_F(WindowTest, WhatThePlayerHasChosenIsDoneWhenAnotherScreenComesFirst) {
  // Two ways to leave something to be done after closing: a dialog's destroy handler and a
  // window's destroy callback.
  const std::function<void()> choices[] = {
      [&] {
        showConfirmDialog({.text = "Buy?", .rightDestroyHandler = [&] { calls += "done "; }});
        frames(20);
        tap({480, 170});
      },
      [&] {
        open([&](PopWindow& window) { window.destroy([&] { calls += "done "; }); });
        tap({100, 100});
      }};
  const size_t before = layersOnScreen();
  for (const auto& choose : choices) {
    calls.clear();
    choose();
    frames(2);
    EXPECT_EQ(calls, "");
    // After two frames the closing still runs. The new screen cuts it short and the callback is
    // made within one frame, then not repeated after the return.
    pushScene(std::make_shared<BaseScene>("next"));
    frames(1);
    EXPECT_EQ(calls, "done ");
    popScene();
    frames(20);
    EXPECT_EQ(calls, "done ");
    EXPECT_EQ(layersOnScreen(), before);
  }
  calls.clear();
  for (const auto& choose : choices) choose();
  frames(2);
  // A reset drops the callbacks still waiting instead of running them, as what they refer to
  // belongs to the game that ended.
  engine::director().reset();
  EXPECT_EQ(calls, "");
}

// One layer for three presses: while the question is open or opening, a further press adds no
// second one.
TEST_F(WindowTest, TheBackKeyAsksOnceWhetherToQuit) {
  const size_t before = layersOnScreen();
  for (int i = 0; i < 3; ++i) {
    engine::director().backKey();
    frames(1);
  }
  EXPECT_EQ(layersOnScreen(), before + 1);
}

}  // namespace
}  // namespace qv::ui
