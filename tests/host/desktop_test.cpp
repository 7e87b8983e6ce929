/*
 * Tests what the host layer does on a desktop: clock, web pages, reminders, sign-in, payments, the
 * developer's console and the log. TestDevice supplies a clock the tests can set and collects log
 * lines. Programs are not started; the fixture replaces the function that would do it and notes
 * the commands. Sign-ins and payments show as events in a queue, which takeEvents empties.
 */
#include <gtest/gtest.h>

#include "host/application.h"
#include "host/console.h"
#include "host/hostevents.h"
#include "host/log.h"
#include "host/notifications.h"
#include "host/signin.h"
#include "host/store.h"
#include "support/testdevice.h"

namespace {

// Notes the programs that would have been started.
struct Desktop {
  TestDevice device;
  std::vector<std::vector<std::string>> started;
  // Copied before the constructor replaces run, so the destructor can put it back. That is needed
  // because the replacement points into this object.
  host::Application before = host::application();

  Desktop() {
    host::application().run = [this](const std::vector<std::string>& command) { started.push_back(command); };
  }
  ~Desktop() { host::application() = before; }
};

TEST(Desktop, TheClockNeverRunsBackwards) {
  double last = host::KorvaxTime().million;
  for (int i = 0; i < 1000; ++i) {
    double now = host::KorvaxTime().million;
    ASSERT_GE(now, last);
    last = now;
  }
  TestDevice device;
  device.now = 86399.5;
  // With an hour added, 86399 becomes 89999 seconds, which is 00:59:59 on the second day. The
  // field time itself stays without the zone.
  host::device().zone = 3600;
  host::HostTime time = host::KorvaxTime();
  EXPECT_EQ(time.time, 86399);
  EXPECT_EQ(time.day, 2);
  EXPECT_EQ(time.hour, 0);
  EXPECT_EQ(time.minute, 59);
}

TEST(Desktop, OpensWebPagesAndNothingElse) {
  Desktop desktop;
  host::KorvaxOpenURL("https://example.org/?a=b&c");
  // Neither a local file nor something that looks like an option may reach the program.
  host::KorvaxOpenURL("file:///etc/passwd");
  host::KorvaxOpenURL("--help");
  ASSERT_EQ(desktop.started.size(), 1u);
  EXPECT_EQ(desktop.started[0], (std::vector<std::string>{"xdg-open", "https://example.org/?a=b&c"}));
}

TEST(Desktop, ShowsRemindersWhenTheyAreDue) {
  Desktop desktop;
  host::KorvaxAddNotification("am_vit", "old", "day", 60);
  // The same name replaces the earlier reminder, so "old" is not shown.
  host::KorvaxAddNotification("am_vit", "lunch", "day", 60);
  host::KorvaxAddNotification("vit_full", "full", "", 5000);
  host::showDueReminders(4999);
  EXPECT_TRUE(desktop.started.empty());
  desktop.device.now += 60;
  host::showDueReminders(5000);
  host::showDueReminders(5001);
  ASSERT_EQ(desktop.started.size(), 2u);
  EXPECT_EQ(desktop.started[0].back(), "lunch");
  EXPECT_EQ(desktop.started[1].back(), "full");
  // A day later the daily reminder comes again and makes three; the other one was shown once and
  // is done.
  desktop.device.now += 86400;
  host::showDueReminders(5002);
  EXPECT_EQ(desktop.started.size(), 3u);
  host::KorvaxCancelNotification();
  EXPECT_TRUE(host::reminders().empty());
}

TEST(Desktop, TellsOfSignInsAndPayments) {
  Desktop desktop;
  // Throws away events left by earlier tests, so the list below holds only what happens here.
  host::takeEvents();
  host::Platform platform;
  // login() calls this function, which signs in the first user. Changing to the second reports a
  // sign-out before the new sign-in.
  platform.accountService = [&] { platform.switchUsers({"first", "Anna", "proof"}); };
  platform.login();
  platform.switchUsers({"second", "Otto", "other proof"});
  EXPECT_EQ(platform.loginUin(), "second");
  EXPECT_EQ(platform.nickName(), "Otto");
  // No store is set yet, so this purchase leaves no event; only the one made with the store does.
  host::KorvaxBuyDiamond(1, 1, "60 diamonds", "p60", "7", "0.99", 1);
  host::setStore({.pay = [](const host::Purchase& purchase) {
    if (purchase.productId == "p60") host::reportPayment();
  }});
  host::KorvaxBuyDiamond(1, 1, "60 diamonds", "p60", "7", "0.99", 1);
  host::setStore({});
  std::vector<std::string> names;
  for (const auto& event : host::takeEvents()) names.push_back(event.name);
  EXPECT_EQ(names, (std::vector<std::string>{"SDKLogin", "SDKLogOut", "SDKLogin", "91PayResult"}));
}

// What was typed at the terminal, or piped into the game, whose writer has gone since.
TEST(Desktop, HandsOutEveryLineOfADeveloper) {
  TestDevice device;
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  // Keeps the real standard input, which is put back at the end for the tests that follow.
  const int terminal = dup(STDIN_FILENO);
  dup2(ends[0], STDIN_FILENO);
  ASSERT_EQ(write(ends[1], "p\nhelp\n", 7), 7);
  // Standard input is now the only reading end, and no writer is left, so the end of the input
  // follows the two lines.
  close(ends[0]);
  close(ends[1]);
  EXPECT_EQ(host::KorvaxGetScriptString(), std::nullopt);  // a player's build
  host::device().QVFLAGWIN32 = true;
  std::vector<std::string> lines;
  // Each call hands out one line. The calls after the second must give nothing, though the input
  // has ended.
  for (int frame = 0; frame < 5; ++frame) {
    if (const auto line = host::KorvaxGetScriptString()) lines.push_back(*line);
  }
  EXPECT_EQ(lines, (std::vector<std::string>{"p", "help"}));
  dup2(terminal, STDIN_FILENO);
  close(terminal);
}

// A player's terminal stays clean while a library looks for a sound card; afterwards errors show again.
TEST(Desktop, KeepsWhatLibrariesComplainOfInTheLog) {
  TestDevice device;
  testing::internal::CaptureStderr();
  {
    // Redirects standard error for as long as the object lives. The end of the block restores it,
    // so the next message comes out as usual.
    const host::ErrorsToLog errors;
    std::fputs("no card\nno server\n", stderr);
  }
  std::fputs("an error", stderr);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "an error");
  EXPECT_EQ(device.log, (std::vector<std::string>{"no card", "no server"}));
}

}  // namespace
