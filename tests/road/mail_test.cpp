// The mailbox on the hub: letters that come, bring something, and are claimed once.
#include <algorithm>

#include "engine/director.h"
#include "net/request.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "practice/letters.h"
#include "road.h"
#include "screens/tutorial/steptable.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

using namespace practice;

// Brings the player to an open mailbox and lets the server write to him while he looks at it.
// Tests go through enterMailbox(), then openFirst(), then claim(), and compare the diamonds or
// items before and after. A letter counts as claimed by what the player holds and by the
// "read_mail" requests in the device's log, so a request sent twice shows even if it pays once.
// Letters and the claim button are tapped by their place on the screen, so a change of layout has
// to be followed here.
class MailRoad : public Road {
 protected:
  void openMailbox() {
    tap("mailbox");
    ASSERT_TRUE(until([] { return ui::getPopWindow("mailbox") != nullptr; }, 3));
    play(1);
  }
  void enterMailbox() {
    enterHub();
    play(1);
    // Moves the hub 600 to the left, as the mailbox is tapped by name and has to be in view.
    drag({700, 200}, {100, 200});
    play(1);
    openMailbox();
  }
  // Something happens for which the server writes to the player.
  void write(const std::function<void(Visit& visit)>& happen) {
    // A fixed seed, so that whatever is drawn for the letters is the same in every run.
    std::mt19937_64 dice(1);
    Visit visit(*server->accounts.find("newcomer"), server->accounts, dice);
    happen(visit);
    // Pushed without a request from the game, as news that comes while the player is doing
    // something else.
    server->push("newcomer", visit.reply);
  }
  void openFirst() {
    tap(engine::Point{400, 355});
    ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") != nullptr; }, 3));
    play(0.5);
  }
  void claim() { tap(engine::Point{400, 63}); }
  // Counts over the whole log of the device, not since the last call. The end of the line is
  // compared, so a longer request name that merely begins this way does not count.
  long sent() {
    return std::count_if(device.log.begin(), device.log.end(),
                         [](const std::string& line) { return line.ends_with("send]: read_mail"); });
  }
};

TEST_F(MailRoad, BringsWhatIsAttachedOnce) {
  enterMailbox();
  look("mailbox");
  openFirst();
  look("letter");
  const std::int64_t diamonds = player.rmb();
  // The second tap falls before the answer has been waited for. It must neither send another
  // request nor pay again: 300 diamonds, not 600.
  claim();
  claim();
  ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") == nullptr; }));
  EXPECT_EQ(sent(), 1);
  EXPECT_EQ(player.rmb(), diamonds + 300);
  look("claimed");
}

TEST_F(MailRoad, ShowsWhatComesMeanwhile) {
  enterMailbox();
  const size_t before = player.mail_list->size();
  write([](Visit& visit) {
    sendLetter(visit, Letter::joinedGuild, {words("The Lantern Bearers")});
    sendLetter(visit, Letter::lostAlone,
               {textOfKey("EXCAVATETREASURE.FEW_DIAMOND_MINES"),
                words("Sable Ashdown"),
                mineIcon(1),
                number(70),
                mineIcon(1),
                number(20),
                mineIcon(1),
                number(50),
                heroIcon(1),
                heroIcon(2),
                {},
                {},
                {},
                historyButton()},
               {{"_diamonds", 50}});
  });
  // Both letters have to be in before the first is opened, since the places in the list shift as
  // they arrive. The one with 50 diamonds is then on top.
  ASSERT_TRUE(until([&] { return player.mail_list->size() == before + 2; }, 5));
  play(0.5);
  look("three");
  openFirst();
  look("lost");
  for (const char* words : {"Sable Ashdown", "70", "20"}) EXPECT_TRUE(shows(words)) << words;
  // The back key leaves, as a tap beside the letter does: what is attached stays there.
  engine::director().backKey();
  ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") == nullptr; }, 2));
  EXPECT_EQ(sent(), 0);
  // A letter that brings nothing is read by that, and goes below the others.
  tap(engine::Point{400, 255});
  play(0.5);
  look("joined");
  tap(engine::Point{30, 300});
  ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") == nullptr; }, 3));
  play(0.5);
  look("read");
  // Just the letter that brought nothing has left the count. The one with 50 diamonds was closed
  // unclaimed and still waits, as does the one from before.
  EXPECT_EQ(getMailAmount(player), 2);
  engine::director().backKey();
  play(0.5);
  EXPECT_EQ(ui::getPopWindow("mailbox"), nullptr);
  EXPECT_EQ(currentScreen(), "main");
}

TEST_F(MailRoad, ARefusalOrALostAnswerTakesNothingTwice) {
  enterMailbox();
  openFirst();
  const std::int64_t diamonds = player.rmb();
  server->mischief.refusal = "operation_not_permit";
  claim();
  expectRefusal("operation_not_permit");
  // The refused claim leaves the letter open, so the next one is made without opening it again.
  EXPECT_EQ(player.rmb(), diamonds);
  // One answer is lost after the claim. The repeated request must end in a single payment, so the
  // sum below is 300 and not 600.
  server->mischief.drop = 1;
  claim();
  waitAndTap("tryAgain", 40);
  ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") == nullptr; }));
  EXPECT_EQ(player.rmb(), diamonds + 300);
}

// The game starts again within the program, or the choice of servers comes back.
TEST_F(MailRoad, AClaimThatWasGivenUpCanBeMadeAgain) {
  enterMailbox();
  // A game that has started by itself has its tutorial, too.
  for (const tutorial::Step& step : tutorial::allSteps()) setTutorialRecord(theirs(), step.id, step.count);
  const std::int64_t diamonds = player.rmb();
  // Each round ends with the mailbox open again, which the next openFirst() and the claim after
  // the loop rely on.
  for (const int reason : {9, 6}) {
    openFirst();
    server->mischief.errorCode = reason;
    claim();
    waitAndTap("dialog_ok");
    arrive("serverlogin");
    tap("entergame");
    arrive("main");
    play(1);
    drag({700, 200}, {100, 200});
    play(1);
    openMailbox();
  }
  // Two claims were made and neither was paid, so the letter must still be whole for the third.
  EXPECT_EQ(player.rmb(), diamonds);
  openFirst();
  claim();
  ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") == nullptr; }));
  EXPECT_EQ(player.rmb(), diamonds + 300);
}

TEST_F(MailRoad, WarnsOfAFullBag) {
  enterHub();
  // 995 leaves room for four up to the 999 expected at the end. It is added on the server's side,
  // and enterMailbox() enters the hub again so that the game knows of it.
  theirs().addEquip(390, 995);
  enterMailbox();
  openFirst();
  claim();
  play(0.5);
  look("full");
  // The warning comes before anything is sent, so declining it costs nothing.
  EXPECT_EQ(sent(), 0);
  tap("right_button");
  play(0.5);
  ASSERT_TRUE(ui::getPopWindow("mailcontent")) << "nothing is claimed yet";
  claim();
  play(0.5);
  tap("left_button");
  ASSERT_TRUE(until([] { return ui::getPopWindow("mailcontent") == nullptr; }, 3));
  EXPECT_EQ(player.getEquipAmount(390), 999);
}

}  // namespace
}  // namespace qv
