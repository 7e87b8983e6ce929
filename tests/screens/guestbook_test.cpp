/*
 * Plays a guest book with two entries through taps and typed text, and looks at the list behind
 * it. The taps go by fixed coordinates, so they depend on the layout of the screen and on frames
 * having passed in between.
 */
#include "screens/tools/guestbook.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/textinput.h"
#include "support/testdevice.h"
#include "support/touches.h"
#include "ui/popwindow.h"

using namespace qv;
using namespace qv::ui;

namespace {

// Taps through the example screen as a player does.
class GuestBookTest : public testing::Test {
 protected:
  void SetUp() override {
    book = std::make_shared<GuestBook>();
    book->write("Lina", "UI/HERO/Lina.jpg", "First");
    book->write("Tiny", "UI/HERO/Tiny.jpg", "Second");
    pushScene(book);
    frames(3);
  }

  void frames(int count) {
    for (int i = 0; i < count; ++i) engine::director().step(1.0 / 60);
    device.now += count / 60.0;
  }
  void tap(double x, double y) {
    tapScreen(x, y);
    frames(20);
  }

  TestDevice device;
  std::shared_ptr<GuestBook> book;
};

TEST_F(GuestBookTest, AFieldStaysOpenAfterARefusalAndEnterPressesItsButton) {
  const auto list = book->control<ListView>("entries");
  tap(300, 70);
  // The press is refused, yet the field stays open; that is why typing works below without another
  // tap on it.
  tap(590, 70);  // nothing is written yet
  ASSERT_EQ(list->getListDataNum(), 2);
  engine::EditBox::typeText("Third");
  engine::EditBox::typeReturn();
  ASSERT_EQ(list->getListDataNum(), 3);
  // List data is numbered from 1, so 3 is the newest entry.
  EXPECT_EQ(list->getListData(3)->extraData["words"].text(), "Third");
}

TEST_F(GuestBookTest, IsSignedReadAndErased) {
  auto list = book->control<ListView>("entries");
  tap(300, 70);
  engine::EditBox::typeText("Third");
  tap(590, 70);
  ASSERT_EQ(list->getListDataNum(), 3);
  EXPECT_EQ(list->getListData(3)->extraData["words"].text(), "Third");

  tap(300, 370);
  auto window = getPopWindow("explainwindow");
  ASSERT_TRUE(window && window->isRunning());
  tap(20, 20);  // beside the window
  // This pointer would keep the closed window alive, so it is let go before the window is asked
  // for again.
  window = nullptr;
  EXPECT_EQ(getPopWindow("explainwindow"), nullptr);

  tap(614, 370);  // erase the first
  tap(480, 170);  // yes
  frames(20);
  EXPECT_EQ(list->getListDataNum(), 2);
  EXPECT_EQ(list->getListData(1)->extraData["words"].text(), "Second");
}

}  // namespace
