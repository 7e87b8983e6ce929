// Many people click everything twice. The second click reaches only what they saw when they aimed.
#include <gtest/gtest.h>

#include "engine/director.h"
#include "support/touches.h"
#include "ui/basescene.h"
#include "ui/ontop.h"
#include "ui/popwindow.h"

namespace qv::ui {
namespace {

// Puts a scene with buttons on the director and clicks at x = 50, where the buttons under test lie
// or come to lie. What the handlers write into calls tells which clicks got through. Time passes
// only as the tests step it, so the gaps between clicks do not depend on the speed of the machine.
class DoubleClickTest : public testing::Test {
 protected:
  // The members are initialised before this body runs, so the scene exists although it is declared
  // further down.
  DoubleClickTest() {
    engine::director().reset();
    engine::director().push(scene->ccScene());
    engine::director().step(0);
  }
  // The director lets go of the scene here, while the members that the handlers use are still
  // alive.
  ~DoubleClickTest() override { engine::director().reset(); }

  // The handler keeps the bare pointer to the name, so give a literal or a text that outlives the
  // button. With this clickInterval the button itself does not hold back a quick second tap: one
  // after 0.1 s still counts.
  std::shared_ptr<Node> addButton(Surface& surface, const NodePtr& parent, const char* name, double x) {
    auto button = make<Node>();
    button->setContentSize({100, 40});
    button->setPosition(x, 100);
    parent->addChild(button);
    surface.onTap(name, [this, name] { calls += std::string(name) + " "; },
                  {.button = button, .clickInterval = {}});
    return button;
  }
  // A button, and a window that it opens with another one in its place.
  void addOffer() {
    auto opener = addButton(*scene, scene->mainLayer, "open", 0);
    const auto open = [this] {
      offer = makeWindow<PopWindow>("bought", WindowOptions{.zooms = false});
      // At x = 20 the button covers the point 50 where the opener was hit, so a second click that
      // got through would buy.
      addButton(*offer, offer, "buy", 20);
      offer->leaveBeside({.area = offer->container});
      offer->popWindow();
      offer->show();
    };
    // The same name once more puts this handler in the place of the one from addButton.
    scene->onTap("open", open, {.button = opener});
  }
  // Answers what the second click has done.
  std::string secondClick(double gap, double x = 50) {
    // The calls are cleared after the first click, so the answer holds the work of the second
    // alone. The gap passes in steps of 0.05 s, as frames would, to let windows and touches move
    // on in between.
    aim();
    click(50);
    calls.clear();
    for (double passed = 0; passed < gap; passed += 0.05) engine::director().step(0.05);
    click(x);
    return calls;
  }
  void click(double x) {
    engine::director().touch({TouchPhase::Began, {x, 120}});
    engine::director().touch({TouchPhase::Ended, {x, 120}});
  }

  std::shared_ptr<BaseScene> scene = std::make_shared<BaseScene>("clicks");
  std::shared_ptr<PopWindow> offer;
  std::string calls;
};

TEST_F(DoubleClickTest, IsLostOnAWindowThatHasJustCome) {
  // 0.45 merely divides the cases: clicks after 0.1 and 0.3 s are lost, those after 0.5 and 1.1 s
  // buy.
  for (double gap : {0.1, 0.3, 0.5, 1.1}) {
    addOffer();
    EXPECT_EQ(secondClick(gap), gap < 0.45 ? "" : "buy ") << gap;
    EXPECT_TRUE(offer->isRunning()) << gap;
    // Without this the window would still cover the opener in the next round.
    offer->destroy({}, true);
  }
}

TEST_F(DoubleClickTest, IsLostWithAThirdOneThatComesAsSoon) {
  addOffer();
  EXPECT_EQ(secondClick(0.2), "");
  // The clicks come 0.4 and 0.6 s after the one that opened the window. The first of them is lost,
  // the other heard, so a lost click does not start the wait anew.
  for (const char* heard : {"", "buy "}) {
    for (int frame = 0; frame < 4; ++frame) engine::director().step(0.05);
    click(50);
    EXPECT_EQ(calls, heard);
  }
}

TEST_F(DoubleClickTest, ClosesNoWindowThatTheFirstClickHasMovedAside) {
  const auto window = makeWindow<PopWindow>("aside", WindowOptions{.zooms = false});
  const auto board = addButton(*window, window, "board", 0);
  window->onTap("board", [&] { board->setPosition(300, 100); }, {.button = board});
  // The board is the area that counts as inside. Once it has moved to 300, a click at 50 falls
  // beside it and would close the window.
  window->leaveBeside({.area = board});
  window->popWindow();
  window->show();
  engine::director().step(0.05);
  secondClick(0.3);
  EXPECT_TRUE(isOnTop(window));
  aim();
  click(50);
  EXPECT_FALSE(isOnTop(window));
}

TEST_F(DoubleClickTest, IsLostOnALayerThatItsFirstClickShows) {
  const auto page = make<engine::Layer>();
  page->setVisible(false);
  page->setTouchHandler([&](const Touch&) {
    if (page->visible()) calls += "page ";
    return page->visible();
  });
  scene->mainLayer->addChild(page);
  const auto view = addButton(*scene, scene->mainLayer, "view", 0);
  scene->onTap("view", [&] { page->setVisible(true); }, {.button = view});
  EXPECT_EQ(secondClick(0.3), "");
  // The handler refers to the local page, while the layer itself lives on in the scene after this
  // test has ended.
  page->removeTouchHandler();
}

TEST_F(DoubleClickTest, CountsWhenTheFirstOneMetAWindowThatWasStillOpening) {
  offer = makeWindow<PopWindow>("opening");
  addButton(*offer, offer->container, "buy", 0);
  offer->leaveBeside({.area = offer->container});
  offer->popWindow();
  offer->show();
  engine::director().step(0.05);
  // The aiming inside moves only the clock of the touches and not the director, so the first click
  // still meets the window 0.05 s after it was shown.
  EXPECT_EQ(secondClick(0.5), "buy ");
}

TEST_F(DoubleClickTest, IsLostOnAButtonThatComesToRestUnderThePointer) {
  const auto view = addButton(*scene, scene->mainLayer, "view", 0);
  const auto buy = addButton(*scene, scene->mainLayer, "buy", 300);
  scene->onTap("view",
               [&] {
                 view->setPosition(300, 100);
                 buy->setPosition(0, 100);
               },
               {.button = view});
  EXPECT_EQ(secondClick(0.3), "");
  aim();
  click(50);
  EXPECT_EQ(calls, "buy ");
}

TEST_F(DoubleClickTest, CountsOnWhatWasThereAndElsewhere) {
  addButton(*scene, scene->mainLayer, "plus", 0);
  addButton(*scene, scene->mainLayer, "other", 200);
  EXPECT_EQ(secondClick(0.1), "plus ");
  EXPECT_EQ(secondClick(0.1, 250), "other ");
}

// Golden hands are used again and again; a chest that stands where the last one's cards lay is not bought.
TEST_F(DoubleClickTest, PaysOnceWhereWhoTapsOnPaysNowAndThen) {
  struct Case {
    int clicks;
    double gap;
    bool comesLater;  // the button, by the first click
    int paid;
  };
  for (const Case& one :
       {Case{2, 0.6, false, 1}, {3, 0.3, false, 1}, {5, 0.6, false, 3}, {8, 0.6, true, 0}}) {
    int paid = 0;
    const auto pay = [&] {
      // The handler runs for taps of doubtful intent as well; it has to ask for the intent itself
      // and pays only when that is clear.
      paid += engine::director().touches().intent() == engine::TouchDispatcher::Intent::clear;
    };
    const auto button = addButton(*scene, scene->mainLayer, "pay", one.comesLater ? 300 : 0);
    scene->onTap("pay", pay, {.button = button, .clickInterval = {}});
    aim();
    for (int tap = 0; tap < one.clicks; ++tap) {
      click(50);
      // For a button that comes later, the first click hits nothing and this brings it under the
      // pointer. The seven clicks that follow reach it and still pay nothing. In the other cases
      // it stands there already.
      button->setPosition(0, 100);
      for (double passed = 0; passed < one.gap; passed += 0.05) engine::director().step(0.05);
    }
    EXPECT_EQ(paid, one.paid) << one.clicks << " clicks, " << one.gap << " s apart";
    button->removeFromParent();
  }
}

TEST_F(DoubleClickTest, CountsOnAButtonThatIsMadeAnewAtEachTap) {
  // The function is named so that the handler can call it again; the handler holds a reference to
  // it, so it must live as long as the buttons are tapped.
  std::function<void()> make = [&] {
    const auto button = addButton(*scene, scene->mainLayer, "more", 0);
    button->setName("more");
    scene->onTap("more",
                 [this, button, &make] {
                   calls += "more ";
                   button->removeFromParent();
                   make();
                 },
                 {.button = button, .clickInterval = {}});
  };
  make();
  EXPECT_EQ(secondClick(0.1), "more ");
}

}  // namespace
}  // namespace qv::ui
