// The help behind the player's portrait, and the thanks for following the page of the game.
#include <cstdio>

#include "core/localstring.h"
#include "core/packing.h"
#include "host/application.h"
#include "host/record.h"
#include "host/settings.h"
#include "net/request.h"
#include "road.h"

namespace qv {
namespace {

// Opens the player's profile from the hub and goes through the two things behind it, the help with
// its report of problems and the offer to follow the game's page. What leaves the game is caught
// on its way to the host, and what comes back as a gift is read from the letters stored on the
// server.
class HelpRoad : public Road {
 protected:
  void openProfile() {
    enterHub();
    tap("head_frame");
    play(0.5);
    look("profile");
  }
};

TEST_F(HelpRoad, QuestionsAreAnsweredAndProblemsReported) {
  std::vector<std::vector<std::string>> commands;
  // Collects commands instead of running them, so no mail program starts and the test can read
  // what would have been called.
  host::application().run = [&](const std::vector<std::string>& command) { commands.push_back(command); };
  host::provideSetting("support_mail", "help@example.org");
  openProfile();
  tap("help");
  play(0.5);
  look("help");
  drag({400, 120}, {400, 380});
  play(1);
  look("further-down");
  tap("report");
  play(0.3);
  look("issues");
  tap("issue2");
  play(0.6);
  ASSERT_EQ(commands.size(), 1u);
  const std::string subject = LSTR("CONFIGURE.ISSUE.CONNECTION");
  // A percent sign, two digits and the closing zero.
  char letter[4];
  // Even a plain letter is expected in this form: "C" becomes %43. The cast keeps bytes above 127
  // in two digits; as a negative number such a byte would print as eight, cut off to %FF.
  std::snprintf(letter, sizeof letter, "%%%02X", static_cast<unsigned char>(subject[0]));
  EXPECT_TRUE(commands[0].back().starts_with(std::string("mailto:help@example.org?subject=") + letter))
      << commands[0].back();
  EXPECT_EQ(host::recordedCalls().back().arguments, (std::vector<std::string>{subject, "1001"}));
  tap("closeIssueInfo");
  play(0.3);
  tap("closeRuleInfo");
  play(0.3);
  EXPECT_FALSE(find("ruleInfo"));
  tap("help");
  play(0.3);
  EXPECT_TRUE(find("ruleInfo"));
  // The setting outlasts the window, so it is taken back for the tests that follow.
  host::provideSetting("support_mail", {});
}

TEST_F(HelpRoad, FollowersAreThankedOnce) {
  openProfile();
  EXPECT_FALSE(find("support_button"));
  tap("follow_button");
  play(0.5);
  look("offer");
  tap("cancel_button");
  play(0.5);
  // Declining changed nothing: the same button is still there and asks again.
  tap("follow_button");
  play(0.5);
  tap("ok_button");
  play(0.8);
  look("followed");
  EXPECT_FALSE(find("follow_button"));
  EXPECT_TRUE(find("support_button"));

  // Reads the stored letters anew at each call, so the counts before and after can differ.
  const auto letters = [this] { return server->accounts.find("newcomer")->stored["_mails"].texts(); };
  const size_t count = letters().size();
  const Message letter = Message::parse("down", "sys_mail", letters().back()).value();
  EXPECT_EQ(letter["_diamonds"].integer(), 50);
  EXPECT_EQ(letter["_money"].integer(), 20000);
  // Item and amount are packed into one number, so a single entry stands for 20 pieces of item
  // 218.
  EXPECT_EQ(letter["_items"].integers(), std::vector<std::int64_t>{packItem(218, 20)});
  // The button is gone by now, so the message is sent by hand. The server itself must refuse to
  // thank twice, and the count of letters stays.
  Message again = upmsg("fb_attention");
  again["_fb_attention"] = 1;
  send(std::move(again), "fb_attention");
  play(0.5);
  EXPECT_EQ(letters().size(), count);
}

}  // namespace
}  // namespace qv
