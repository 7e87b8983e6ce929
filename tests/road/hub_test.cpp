// The hub and its windows, tapped as a player does, and what the server then holds.
#include "engine/director.h"
#include "engine/textinput.h"
#include "host/application.h"
#include "net/game.h"
#include "player/account.h"
#include "player/shops.h"
#include "player/tavern.h"
#include "road.h"
#include "screens/events/activitywindow.h"
#include "screens/frame/uires.h"
#include "screens/hub/mainscene.h"
#include "screens/load.h"
#include "support/touches.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"
#include "ui/report.h"
#include "view/geometry.h"

namespace qv::ui {
namespace {

// Drives the hub frame by frame instead of through the taps of Road. SetUp() loads the tables
// before it signs in, and each test calls enterHub() itself, often after changing theirs() and
// signing in again. touch() sends a tap and returns at once, for tests about what happens while a
// request is open; tap() also waits for the answer. The results are then compared between player
// and theirs().
class HubRoadTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    loadHub();
    loadSettings();
    loadDailylogin();
    loadOffers();
    signIn();
  }
  void TearDown() override {
    // The scene is let go before the game ends, and failures is compared last so that those from
    // closing down count too.
    hub = nullptr;
    endGame();
    GameTest::TearDown();
    EXPECT_EQ(failures, std::vector<std::string>());
  }

  void enterHub() {
    hub = createMainScene();
    pushScene(hub);
    frames(30);
  }
  // One frame moves the clock, the scenes, the server and the client's network by one step, so 30
  // of them make a second. It calls hub->update(), so enterHub() has to come first.
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      time += 1.0 / 30;
      engine::director().step(1.0 / 30);
      hub->update(1.0 / 30);
      server->poll();
      proc_net(0.00001);
    }
  }
  // The topmost visible node of that name, and nothing else.
  static void touch(const std::string& name) {
    const auto area = Road::find(name);
    ASSERT_TRUE(area) << "no " << name << " to tap";
    tapScreen(area->x + area->width / 2, area->y + area->height / 2);
  }
  // The same, and sees what follows.
  void tap(const std::string& name) {
    // A failed ASSERT in touch() leaves touch() alone; the frames below still run.
    touch(name);
    frames(20);
    ASSERT_TRUE(settle());
    frames(20);
  }

  std::shared_ptr<MainScene> hub;
};

TEST_F(HubRoadTest, TheRewardOfTheDayIsTakenOnce) {
  enterHub();
  const auto before = player.equip_qunty();
  tap("dailylogin");
  EXPECT_TRUE(getPopWindow("dailylogin"));
  for (int click = 0; click < 2; ++click) {
    touch("day1");  // while the server thinks
    // Steps the director alone: neither server nor network is polled, so no answer can arrive
    // between the two clicks.
    for (int frame = 0; frame < 20; ++frame) engine::director().step(1.0 / 30);
  }
  // The second click found the first request under way and sent none of its own.
  ASSERT_EQ(openRequests(), 1);
  ASSERT_TRUE(settle());
  frames(20);
  EXPECT_NE(player.equip_qunty(), before);
  EXPECT_EQ(player.equip_qunty(), theirs().equip_qunty());
  EXPECT_EQ(getLoginRewardStatus(player), "received");
  EXPECT_EQ(getLoginRewardStatus(theirs()), "received");
  const auto after = player.equip_qunty();
  engine::director().backKey();  // closes the notice
  frames(20);
  tap("day1");
  EXPECT_EQ(player.equip_qunty(), after);
}

TEST_F(HubRoadTest, TheRewardIsToldToWhoClosedTheCalendarMeanwhile) {
  enterHub();
  tap("dailylogin");
  touch("day1");
  // The calendar goes while its request is still open, so the answer has to find another window to
  // tell of the reward.
  getPopWindow("dailylogin")->destroy({}, true);
  ASSERT_TRUE(settle());
  EXPECT_TRUE(getPopWindow("announce"));
  EXPECT_EQ(getLoginRewardStatus(player), "received");
}

TEST_F(HubRoadTest, EventsOpenWhereTheyWereAskedFor) {
  loadEvents();
  enterHub();
  openScreen("activity");
  ASSERT_TRUE(settle());
  auto window = getPopWindow("activitywindow");
  ASSERT_TRUE(window);
  window->destroy({}, true);
  // Lets go of the closed window, so that this pointer does not keep it alive during the second
  // part.
  window = nullptr;
  openScreen("activity");
  // The scene changes before the answer is in, and the window must not appear over the new one.
  pushScene(std::make_shared<BaseScene>("elsewhere"));
  ASSERT_TRUE(settle());
  EXPECT_FALSE(getPopWindow("activitywindow"));
}

TEST_F(HubRoadTest, TheCalendarFollowsTheMonth) {
  pass(1769860800 - time);  // until 2026-01-31 12:00 UTC
  signIn();
  enterHub();
  tap("dailylogin");
  // Three long strokes of 300 each bring the last days into reach; the 60 frames after each let
  // the scrolling run out.
  for (int stroke = 0; stroke < 3; ++stroke) {
    engine::director().touch({engine::TouchPhase::Began, {400, 60}});
    for (int y = 60; y <= 360; y += 30) {
      engine::director().touch({engine::TouchPhase::Moved, {400, double(y)}});
      frames(1);
    }
    engine::director().touch({engine::TouchPhase::Ended, {400, 360}});
    frames(60);
  }
  // Noon of the first of February, while the open calendar was built for January.
  pass(86400);
  tap("day31");  // which February lacks
  // Still "common", so the tap on a day that no longer exists has taken nothing.
  EXPECT_EQ(getLoginRewardStatus(player), "common");
  tap("day1");
  EXPECT_EQ(getLoginRewardStatus(player), "received");
}

TEST_F(HubRoadTest, TheTeamGetsANameAndLaterPaysForAnother) {
  enterHub();
  const auto diamonds = player.rmb();
  // Returns false when the window for the name does not open, which is how the third attempt is
  // turned down. Otherwise it leaves the profile open, hence the tap on "close" between two calls.
  auto rename = [this](const char* name) {
    tap("head_frame");
    tap("change_name");
    if (!getPopWindow("bename")) return false;
    tap("roll");
    tap("name_bg");
    // The roll has filled in a name of unknown length, which must go before the new one is typed.
    for (int i = 0; i < 20; ++i) engine::EditBox::typeBackspace();
    engine::EditBox::typeText(name);
    tap("ok");
    return true;
  };
  EXPECT_TRUE(rename("First"));
  EXPECT_EQ(getName(theirs()), "First");
  EXPECT_EQ(player.rmb(), diamonds);
  tap("close");
  time += 2;
  EXPECT_TRUE(rename("Second"));
  tap("dialog_right");  // yes, for diamonds
  EXPECT_EQ(getName(theirs()), "Second");
  EXPECT_EQ(getName(player), "Second");
  EXPECT_EQ(player.rmb(), diamonds - 100);
  EXPECT_EQ(theirs().rmb(), player.rmb());
  tap("close");
  EXPECT_FALSE(rename("Third"));  // not within a week
  EXPECT_EQ(getName(theirs()), "Second");
}

TEST_F(HubRoadTest, MailThatComesWhileTheMailboxIsOpenStaysAnnounced) {
  enterHub();
  // An empty mailbox and one announced mail, set on the client by hand: closing the mailbox must
  // not wipe out the announcement.
  refreshMailData(player, {});
  setNewMailAmount(player, 1);
  FireEvent("mailboxClosed");
  frames(2);
  EXPECT_TRUE(checkNewMail(player));
}

TEST_F(HubRoadTest, OneNewSignInIsToldOnce) {
  ListenEvent("SDKLogin", [] {});  // somebody listens for the whole run
  enterHub();
  // The hub is covered and uncovered three times. If each return added another listener, the one
  // event below would be told several times.
  for (int visit = 0; visit < 3; ++visit) {
    pushScene(std::make_shared<BaseScene>("shop"));
    frames(2);
    popScene();
    frames(2);
  }
  FireEvent("SDKLogin", {1});
  frames(20);
  tap("dialog_ok");
  // Reads the wish to exit and takes it back in one go, so that it does not outlast this check.
  EXPECT_TRUE(std::exchange(host::application().exitWanted, false));
  EXPECT_FALSE(hub->scene->childByName("dialog_ok"));
}

TEST_F(HubRoadTest, TheGuildIsLeftInTheProfile) {
  setGuild(theirs(), 3, "Salt and Iron");
  signIn();
  enterHub();
  tap("head_frame");
  tap("quit_society");
  tap("dialog_right");
  EXPECT_EQ(getGuildId(player), 0);
  EXPECT_EQ(getGuildId(theirs()), 0);
  EXPECT_TRUE(getPopWindow("configure"));
}

TEST_F(HubRoadTest, AFreeChestIsMarkedWhenItsTimeHasCome) {
  const auto isMarked = [this] { return hub->scene->childByName("tavern_tag")->visible(); };
  // With both free chests used up, the hub has nothing to mark at first.
  for (const char* box : {"bronze", "gold"}) useFreeTavern(theirs(), box);
  signIn();
  enterHub();
  EXPECT_FALSE(isMarked());
  time += 86400;
  // 61 seconds of frames, a little over a minute for the hub to notice that the day has passed.
  frames(61 * 30);
  EXPECT_TRUE(isMarked());
}

TEST_F(HubRoadTest, TheOpenMenuCoversNeitherMailNorMerchant) {
  for (const double width : {1280, 1152}) {
    engine::director().setFrameSize({width, 768});
    enterHub();
    // The left edge of the open menu, whose middle lies 40 inside the right edge. With the right
    // edge at 800 and a board 80 wide this gives 800 - 40 - 40 = 720.
    const double menu = getDisplayVertex().right - 40 - uires::shortcut_board_width / 2;
    for (const char* building : {"mailbox", "mailbox_tag", "shop"}) {
      const auto title = Road::find(building);
      ASSERT_TRUE(title) << building;
      EXPECT_LT(title->x + title->width, menu) << building << " at " << width;
    }
  }
  // Back to the usual frame, since other tests tap fixed points.
  engine::director().setFrameSize({800, 480});
}

// Wherever the map stands, the building behind the button stays closed.
TEST_F(HubRoadTest, TheOffersButtonKeepsItsTap) {
  std::string clicked;
  // Collects the key of each building that reports a click; the text stays empty as long as the
  // button keeps its taps to itself.
  reportListener() = [&](std::string_view, std::string_view key, const Value& what) {
    if (key == "clickMainButton") clicked += what["key"].text() + " ";
  };
  enterHub();
  // 36 positions of the map, 30 apart, so that different buildings come to lie behind the button.
  for (double x = -840; x <= 210; x += 30) {
    hub->bgHorizontalScroll(x, 0);
    frames(3);
    tap("icon1");
    tap("cExit");
  }
  EXPECT_EQ(clicked, "");
}

TEST_F(HubRoadTest, AMerchantIsCalledForDiamonds) {
  theirs().setRechargeSum(1000000);
  theirs().addrmb(100000);
  signIn();
  enterHub();
  hub->bgHorizontalScroll(200, 0);
  frames(3);
  // The merchant must not be there beforehand, or the check after the call would prove nothing.
  EXPECT_FALSE(checkShopValid(player, 2));
  const auto diamonds = player.rmb();
  tap("sshop");
  tap("dialog_right");
  EXPECT_TRUE(checkShopValid(player, 2));
  EXPECT_LT(player.rmb(), diamonds);
  EXPECT_EQ(player.rmb(), theirs().rmb());
}

}  // namespace
}  // namespace qv::ui
