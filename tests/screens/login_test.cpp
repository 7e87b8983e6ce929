/*
 * Covers the way into the game: reading and choosing servers, the network error, announcements,
 * and the login with its version check. The server tests work on plain text and lists. The screen
 * tests run on a test device, where frames moves the clock and the director together, taps go to
 * fixed points, and sent logins are counted from the device's log.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/offscreen.h"
#include "host/application.h"
#include "host/preferences.h"
#include "host/updater.h"
#include "net/requestentry.h"
#include "screens/login/devicenews.h"
#include "screens/login/errornet.h"
#include "screens/login/logo.h"
#include "screens/login/platformlogo.h"
#include "screens/login/servergroups.h"
#include "screens/login/servers.h"
#include "support/testdevice.h"
#include "support/touches.h"
#include "ui/confirmdialog.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

std::vector<std::string> namesOf(const ServerList& list) {
  std::vector<std::string> names;
  for (const ServerRecord& server : list) names.push_back(server.name);
  return names;
}

TEST(Servers, AreReadFromTheTextOfTheHost) {
  using Names = std::vector<std::string>;
  struct Case {
    const char* text;
    Names names;
    bool whole;
  };
  // An entry has six fields parted by underscores, and a colon ends or separates entries. Reading
  // stops at the first entry with another number of fields, keeps those before it, and reports the
  // text as not whole. One closing colon is allowed.
  const Case cases[] = {
      {"", {}, true},
      {"1_A_ip_1_0_1:2_B_ip_2_1_2:", {"A", "B"}, true},
      {"1_A_ip_1_0_1::2_B_ip_2_1_2", {"A"}, false},   // an empty entry
      {"1_A_ip_1_0_1:2_B_C_ip_2_1_2", {"A"}, false},  // a name with a line in it
      {"1_A_ip_1_0_1:2_B_ip_2_1_", {"A"}, false},     // the last field is missing
      {"1__ip_1_0_1:2_B_ip_2_1_2", {"", "B"}, true},  // an empty name
      {"1_A_ip_x_y_1", {"A"}, true},                  // no numbers
  };
  for (const Case& it : cases) {
    const ParsedServers parsed = parseServerString(it.text);
    EXPECT_EQ(namesOf(parsed.list), it.names) << it.text;
    EXPECT_EQ(parsed.whole, it.whole) << it.text;
  }
  // Letters in place of numbers do not spoil an entry: the port comes out as unset or zero, and
  // the state still leads to a text that can be shown.
  const ServerRecord odd = parseServerString("7_A_ip_x_y_1").list.front();
  EXPECT_EQ(odd.id, "7");
  EXPECT_FALSE(odd.port);
  EXPECT_STREQ(serverState(odd.state).textKey, "SERVERLOGIN.RECOMMEND");
}

TEST(Servers, AreReadFromTheFallbackFileAsData) {
  // The second entry has no address and is left out. The first has no id and gets "0". A script
  // instead of the data gives an empty list and is not run.
  const ServerList list =
      parseServerFile(R"([{"name": "A", "ip": "1.2.3.4", "port": 9, "color": 255}, {"name": "nowhere"}])");
  ASSERT_EQ(list.size(), 1u);
  EXPECT_EQ(list[0].id, "0");
  EXPECT_EQ(list[0].port, 9);
  EXPECT_EQ(list[0].color, 255);
  EXPECT_TRUE(parseServerFile("os.execute('x')").empty());
}

TEST(Servers, TheOneToBeginWith) {
  const ServerList list = parseServerString("7_A_ip_1_0_1:8_B_ip_1_0_1:9_C_ip_1_0_1").list;
  // A remembered name wins over the id. Without a name the id decides, and an unknown id leads to
  // the last server. A name that is no longer listed leads to the first one, even though id 9
  // would have matched C. An empty list gives an empty name.
  EXPECT_EQ(chooseServer(list, "B", "7"), "B");
  EXPECT_EQ(chooseServer(list, "", "7"), "A");
  EXPECT_EQ(chooseServer(list, "", "5"), "C");
  EXPECT_EQ(chooseServer(list, "gone", "9"), "A");
  EXPECT_EQ(chooseServer({}, "B", "7"), "");
}

TEST(ServerGroups, CountFromTheEndOfTheList) {
  // Groups hold ten servers and the highest numbers come first, so 25 servers give 21 to 25, then
  // 11 to 20, then 1 to 10. Exactly 20 must not leave an empty third group.
  const auto groups = servergroups::groupsOf(25);
  ASSERT_EQ(groups.size(), 3u);
  EXPECT_EQ(groups.front().label().substr(0, 8), "021--025");
  EXPECT_EQ(groups.back().header(), "服务器 1-10");
  EXPECT_EQ(servergroups::groupsOf(20).size(), 2u);
  // The list runs from the newest server down, so number 1 is its last entry. A last server that
  // is gone is replaced by the first entry, C.
  const ServerList list = parseServerString("3_C_ip_1_0_1:2_B_ip_1_0_1:1_A_ip_1_0_1").list;
  EXPECT_EQ(servergroups::serverOfNumber(list, 1).name, "A");
  EXPECT_EQ(servergroups::lastServer(list, "gone").name, "C");
}

// Screens without a server behind them.
class LoginScreens : public testing::Test {
 protected:
  LoginScreens() {
    auto first = [] { return std::make_shared<ui::BaseScene>("first"); };
    start({first, first});
    frames(2);
  }
  // The updater is shared by the whole process, so a code set in one test has to be cleared before
  // the next.
  ~LoginScreens() override { host::updater() = {}; }
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      // The clock goes on with the frames; stepping the director alone would leave time-based
      // waits standing.
      device.now += 1.0 / 30;
      engine::director().step(1.0 / 30);
    }
  }
  bool shows(const char* name) { return engine::director().runningScene()->childByName(name) != nullptr; }
  int logins() const {
    return int(std::count(device.log.begin(), device.log.end(), "[request.cpp|send]: login"));
  }

  TestDevice device;
};

TEST_F(LoginScreens, TheNetworkErrorGoesWithItsScreenAndRunsTheLastRetry) {
  int first = 0, second = 0;
  // Without anything to retry, no dialog is shown.
  errorNet::showError(nullptr);
  EXPECT_FALSE(shows("tryAgain"));
  errorNet::showError([&] { ++first; });
  // A later error takes over the retry of the one already on screen, so the tap runs only the
  // second. It throws on purpose: the dialog has to close even when the retry fails.
  errorNet::showError([&] {
    ++second;
    throw std::runtime_error("no way");
  });
  frames(1);
  tapScreen(400, 198);
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
  EXPECT_FALSE(shows("tryAgain"));

  errorNet::showError([&] { ++first; });
  // The dialog belongs to the scene it was shown on. After a change of scene, by replacing or by
  // pushing, a new error must appear on the new one and not be taken for already shown.
  for (auto leave : {replaceScene, pushScene}) {
    leave(std::make_shared<ui::BaseScene>("other"));
    frames(2);
    errorNet::showError([&] { ++first; });
    EXPECT_TRUE(shows("tryAgain"));
  }
}

TEST_F(LoginScreens, AnnouncementsOpenWhenTheySaySomething) {
  const auto opens = [](const std::string& document) {
    showAnnouncement(document);
    const auto window = ui::getPopWindow("scrolldialog");
    // A window may still be found by name after it has left the scene, so only one with a parent
    // counts as open. It is removed again to give the next document a clean start.
    const bool open = window && window->parent();
    if (open) window->removeFromParent();
    return open;
  };
  // The broken documents below may report failures; this keeps them quiet, and the handler is
  // reset at the end because it outlives the test.
  host::setFailureHandler([](const std::string&) {});
  EXPECT_TRUE(opens(R"({"announcementConfig":[{"Title":"News","Msg":"Hello"}]})"));
  EXPECT_TRUE(opens(R"({"announcementConfig":[{"Msg":""}]})"));
  EXPECT_FALSE(opens(R"({"announcementConfig":[]})"));
  EXPECT_FALSE(opens(R"({"announcementConfig":[{"Title":"News"}]})"));
  EXPECT_FALSE(opens("no document"));
  host::setFailureHandler({});
}

TEST_F(LoginScreens, AnAnnouncementGoesWithTheFingerOnItsLink) {
  showAnnouncement2("<a id=1001>Take me along</a><br>Not me");
  frames(10);
  const auto list = std::dynamic_pointer_cast<ui::ScrollWindow>(ui::getPopWindow("scrolldialog"))->draglist;
  // The announcement's text is the last child of the list's layer.
  const auto label = list->listLayer->children().back();
  bool scrolls = false;
  const auto drag = [&](Point from, Point way) {
    const Point start = label->convertToWorld(from);
    engine::director().touch({engine::TouchPhase::Began, start});
    engine::director().touch({engine::TouchPhase::Moved, start + way});
    // Read while the finger is still down, since the list is no longer pressed once the touch has
    // ended.
    scrolls = list->isPressing();
    engine::director().touch({engine::TouchPhase::Ended, start + way});
  };
  const double height = label->contentSize().height;
  const Point before = label->position();
  // Heights count from the bottom, so 16 hits the second line, without a link: the list takes the
  // drag and the label keeps its place within it.
  drag({30, 16}, {12, 9});
  EXPECT_EQ(label->position(), before);
  EXPECT_TRUE(scrolls);
  // Near the top lies the link. There the label itself follows the finger by 12 and 9, and the
  // list does not scroll.
  drag({30, height - 16}, {12, 9});
  EXPECT_EQ(label->position(), (before + Point{12, 9}));
  EXPECT_FALSE(scrolls);
}

TEST_F(LoginScreens, AnUpdatedClientLogsInAgain) {
  // With the latest version stored beforehand, the answer that the client is up to date leads to a
  // second login and not to the dialog.
  host::preferences().setText("latest-version", "1.0.0");
  replaceScene(std::make_shared<ui::Logo>());
  frames(5);
  EXPECT_EQ(logins(), 1);
  host::updater().code = host::Updater::UpToDate;
  frames(5);
  EXPECT_EQ(logins(), 2);
  EXPECT_FALSE(shows("dialog_ok"));
}

TEST_F(LoginScreens, AFailedLoginLeadsBackToTheChoiceOfServers) {
  replaceScene(std::make_shared<ui::Logo>());
  frames(5);
  Message message = downmsg("down_msg");
  // The failure leaves the logo scene in place until its message is tapped away; only then does
  // the choice of servers follow, a frame or two later.
  message["_login_reply"]["_result"] = "fail";
  dispatch(message);
  frames(30);
  EXPECT_EQ(getCurrentScene()->identity, "logo");
  tapScreen(400, 165);
  frames(2);
  EXPECT_EQ(getCurrentScene()->identity, "serverlogin");
}

TEST_F(LoginScreens, AnotherVersionThanTheLatestCannotBePlayed) {
  replaceScene(std::make_shared<ui::Logo>());
  host::updater().code = host::Updater::UpToDate;
  frames(30);
  ASSERT_TRUE(shows("dialog_ok"));
  // The button of the dialog leaves the player one way on, which is to quit the application.
  tapScreen(400, 165);
  EXPECT_TRUE(host::application().exitWanted);
}

TEST(PlatformLogo, SomeStoresShowTheirOwnLogo) {
  // Store 0 shows a single logo, while 105 and 106 put a logo of their own in front.
  EXPECT_EQ(ui::PlatformLogo::logosFor(0).size(), 1u);
  EXPECT_EQ(ui::PlatformLogo::logosFor(105).front(), "installer/team_logo.png");
  EXPECT_EQ(ui::PlatformLogo::logosFor(106).front(), "installer/platform_logo.png");
}

}  // namespace
}  // namespace qv
