/*
 * Opens dialogs, windows and notices over one screen and checks which of them gets the tap or the
 * back key. overlays() holds one entry for each way of opening something, and the tests run
 * through that list, alone or in pairs. tapOnTop() finds a button only in the last child of the
 * scene, so a wrong order fails there before a tap is made. The last tests cover a window without
 * a way out and a list that scrolls inside a window.
 */
#include "engine/stage.h"
#include "host/protect.h"
#include "screens/announce/announce.h"
#include "screens/login/errornet.h"
#include "ui/confirmdialog.h"
#include "ui/dialog.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"
#include "ui/toast.h"

namespace qv::ui {
namespace {

using OnAnswer = std::function<void()>;

// Something that opens over a screen, and the button by which the player answers it.
struct Overlay {
  // The name is looked up below the topmost child of the scene. It also tells the tests which kind
  // they have, such as "go" for a window that they must remove themselves.
  const char* button;
  std::function<void(const OnAnswer&)> open;
};

// A window with one button in its middle, at one of the heights that screens ask for.
Overlay windowAt(double z) {
  // The height is captured by value, because the function stays in the list of overlays long after
  // windowAt() has returned.
  return {"go", [z](const OnAnswer& answer) {
            auto window = makeWindow<PopWindow>("stands at " + std::to_string(z), WindowOptions{.z = z});
            auto button = make<Node>();
            button->setContentSize({100, 40});
            button->setPosition(350, 220);
            window->container->addChild(button);
            // The button is registered under its name before leaveBy() refers to that name, and
            // both come before popWindow(), since a window that opens without a way out is
            // reported as a failure.
            window->ui.set("go", button);
            window->leaveBy("go", answer);
            window->popWindow();
          }};
}

const std::vector<Overlay>& overlays() {
  // The list is built once, but each call of open makes a new overlay, so an entry can also lie
  // over itself. The scroll dialog has no handler for its button here; its answer is heard when it
  // is destroyed.
  static const std::vector<Overlay> all = {
      {"dialog_ok", [](const OnAnswer& answer) { showAlertDialog({.text = "a", .handler = answer}); }},
      {"dialog_left",
       [](const OnAnswer& answer) { showConfirmDialog({.text = "b", .leftHandler = answer}); }},
      {"right_button",
       [](const OnAnswer& answer) { popConfirmDialog({.text = "c", .rightHandler = answer}); }},
      {"ok_button", [](const OnAnswer& answer) { popScrollDialog("d")->destroyCallback = answer; }},
      {"ok", [](const OnAnswer& answer) { announce(announcement::GetProp{.callback = answer}); }},
      {"tryAgain", [](const OnAnswer& answer) { errorNet::showError(answer); }},
      windowAt(150),
      windowAt(200),
      windowAt(500),
  };
  return all;
}

class OverlapTest : public engine::StageTest {
 protected:
  // The screen is declared further down but already exists here, as members are made before the
  // body of the constructor runs.
  OverlapTest() {
    pushScene(screen);
    frame();
  }

  // Taps the middle of the button on whatever is drawn on top.
  void tapOnTop(const char* button) {
    pass(0.3);
    const NodePtr node = screen->scene->children().back()->childByName(button);
    // ASSERT_TRUE leaves only this helper, not the test that called it. A loop that should stop
    // has to ask HasFatalFailure() itself.
    ASSERT_TRUE(node) << "something else lies on top";
    const Point middle =
        node->convertToWorld({node->contentSize().width / 2, node->contentSize().height / 2});
    tap(middle.x, middle.y);
    pass(0.3);
  }

  std::shared_ptr<BaseScene> screen = std::make_shared<BaseScene>("overlaps");
};

TEST_F(OverlapTest, WhatOpenedLastLiesOnTopAndTakesTheTap) {
  for (const Overlay& below : overlays()) {
    for (const Overlay& above : overlays()) {
      // There is one of the kind at a time, or they wait for each other.
      const std::string_view kind = above.button;
      // The addresses tell whether it is the same entry; names would not do, as three windows
      // share "go". Of the 81 pairs, this leaves out two.
      if (&below == &above && (kind == "tryAgain" || kind == "ok")) continue;
      SCOPED_TRACE(std::string(above.button) + " over " + below.button);
      std::string answers;
      below.open([&] { answers += "below "; });
      above.open([&] { answers += "above "; });
      tapOnTop(above.button);
      // Only one answer may be there, so the tap must not have reached the overlay below as well.
      EXPECT_EQ(answers, "above ");
      // And what it covered is in use again.
      if (std::string_view(above.button) == "go") screen->scene->children().back()->removeFromParent();
      tapOnTop(below.button);
      EXPECT_EQ(answers, "above below ");
      if (std::string_view(below.button) == "go") screen->scene->children().back()->removeFromParent();
      if (HasFatalFailure()) return;
    }
  }
}

TEST_F(OverlapTest, WhatOpensAsAScreenLeavesLiesOnTheOneThatStays) {
  for (const Overlay& each : overlays()) {
    SCOPED_TRACE(each.button);
    pushScene(std::make_shared<BaseScene>("leaves"));
    frame();
    // No frame runs between this and the opening, so the overlay comes while the change of scene
    // is still fresh. tapOnTop() searches only the screen that stays and would not find it on the
    // other.
    popScene();
    bool heard = false;
    each.open([&] { heard = true; });
    tapOnTop(each.button);
    EXPECT_TRUE(heard);
    if (std::string_view(each.button) == "go") screen->scene->children().back()->removeFromParent();
  }
  const size_t before = screen->scene->children().size();
  pushScene(std::make_shared<BaseScene>("leaves"));
  frame();
  popScene();
  // A toast has no button to tap, so it is found by the one child that it adds to the screen.
  showToast("Gone");
  pass(0.5);
  EXPECT_EQ(screen->scene->children().size(), before + 1);
}

TEST_F(OverlapTest, TheBackKeyLeavesWhatLiesOnTopAlone) {
  // The screen needs a hub below it, so that the back key has somewhere to go once nothing lies on
  // top.
  const auto hub = std::make_shared<BaseScene>("main", ScreenOptions{.place = StackPlace::hub});
  replaceAllScenes(hub);
  pushScene(screen);
  frame();
  const auto& shown = screen->scene->children();
  const size_t before = shown.size();
  for (const Overlay& each : overlays()) {
    SCOPED_TRACE(each.button);
    each.open([] {});
    pass(0.3);
    engine::director().backKey();
    pass(0.5);
    EXPECT_EQ(getCurrentScene(), screen);
    // These two have no button that closes them.
    const std::string_view button = each.button;
    const bool stays = button == "go" || button == "tryAgain";
    // The bool counts as 0 or 1: an overlay that stays leaves one child more. It is then removed
    // by hand, or the next round would start with the wrong number.
    EXPECT_EQ(shown.size(), before + stays);
    if (stays) shown.back()->removeFromParent();
  }
  engine::director().backKey();
  frame();
  EXPECT_EQ(getCurrentScene(), hub);
  // On the hub, the key does not leave the scene but opens a dialog.
  engine::director().backKey();
  EXPECT_TRUE(isDialogOpen());
}

TEST_F(OverlapTest, NobodyIsCaughtInAWindow) {
  std::string told;
  host::setFailureHandler([&](const std::string& failure) { told = failure; });
  makeWindow<PopWindow>("trap")->popWindow();
  pass(0.1);
  EXPECT_EQ(told, "the window trap does not say how the player leaves it");
}

TEST_F(OverlapTest, AListInAWindowNeedsNoNumberToScroll) {
  auto window = makeWindow<PopWindow>("rows");
  auto list = DragList::create({.cliprect = {0, 0, 100, 100}}, window->container);
  // Rows of 300 in a view of 100 leave 200 to scroll; a list that fits would have no reason to
  // move.
  list->initListHeight(300);
  window->popWindow();
  frame();
  const double before = list->getListPos().y;
  touch(TouchPhase::Began, 50, 20);
  for (double y : {40, 60, 80}) touch(TouchPhase::Moved, 50, y);
  // The position is read before the finger lifts, so it shows the drag itself and not a movement
  // after it.
  EXPECT_GT(list->getListPos().y, before);
  touch(TouchPhase::Ended, 50, 80);
}

}  // namespace
}  // namespace qv::ui
