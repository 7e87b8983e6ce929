// What the events give, claimed by taps.
#include <algorithm>

#include "core/datatable.h"
#include "engine/director.h"
#include "engine/label.h"
#include "host/settings.h"
#include "road.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

// Opens the events page and claims what it gives by taps. `player` is what the game knows and
// theirs() what the server knows; a test that gives something to theirs() enters again so that the
// game learns of it.
class EventsRoad : public Road {
 protected:
  void enterEvents() {
    enterHub();
    openEvents();
  }
  void openEvents() {
    ui::openScreen("activity");
    ui::openScreen("activity");  // a hasty player
    ASSERT_TRUE(until([] { return find("mActivePageBG").has_value(); }, 5));
    play(1);
  }
  // Leaves the page as it was, with the reward closed, so that the next tap reaches the page. The
  // name of the box also marks a failure.
  void openBox(const char* box) {
    tap(box);
    ASSERT_TRUE(until([] { return find("reward_label").has_value(); }, 8)) << box;
    look(box);
    engine::director().backKey();
    ASSERT_TRUE(until([] { return !find("reward_label"); }, 3)) << box;
    play(0.5);
  }
  static bool reads(const std::string& words,
                    const engine::NodePtr& from = engine::director().runningScene()) {
    // Searches the whole tree below `from` and stops at the first label with the words. Visibility
    // is not asked, so a hidden label counts, too.
    const auto label = std::dynamic_pointer_cast<engine::Label>(from);
    return (label && label->text().find(words) != std::string::npos) ||
           std::ranges::any_of(from->children(), [&](const auto& child) { return reads(words, child); });
  }
  // The status bar's diamonds, which are another node when they have changed.
  static engine::NodePtr diamondsInTheBar() {
    // Tests compare the nodes themselves, not their text. Whoever keeps the returned pointer keeps
    // the old node alive, so a new one cannot turn up at the same address.
    const engine::NodePtr board = engine::director().topScene()->childByName("rmb_bg");
    return board ? board->children().back() : nullptr;
  }
};

TEST_F(EventsRoad, ThePiggyBankPaysBackWhatItSaved) {
  enterEvents();
  const std::int64_t before = player.rmb();
  tap("OpenServerActivity1");
  play(1);
  look("empty");
  tap("mExplainBtn");
  play(0.5);
  look("rules");
  tap("ok_button");
  play(0.5);
  tap("mRechargeBtn");
  play(1);
  tap("product_10402");
  play(0.5);
  tap("ok_button");
  // The purchase is answered some time later. Only then is the difference what it brought, from
  // which the payout is reckoned below.
  ASSERT_TRUE(until([&] { return player.rmb() > before; }, 10));
  const std::int64_t bought = player.rmb() - before;
  tap("mclose");
  play(3);
  look("saved");

  // After seven days the same button claims the savings instead of leading to the shop.
  device.now += 7 * 86400;
  enterEvents();
  tap("OpenServerActivity1");
  play(1);
  look("pays");
  const std::int64_t rich = player.rmb();
  const auto claim = [&] {
    tap("mRechargeBtn");
    play(1);
    tap("dialog_right");
    play(1);
  };
  // A refused claim may neither pay nor use up the savings, as the next one has to pay in full.
  server->mischief.refusal = "operation_not_permit";
  claim();
  expectRefusal("operation_not_permit");
  EXPECT_EQ(player.rmb(), rich);
  claim();
  look("paid");
  // The division drops the remainder: 300 bought diamonds pay 10, and 310 pay 10 as well. The
  // claim after it must add nothing.
  EXPECT_EQ(player.rmb(), rich + bought / 30);
  claim();
  EXPECT_EQ(player.rmb(), rich + bought / 30);
}

TEST_F(EventsRoad, OpenOneWindow) {
  enterEvents();
  // One tap has to be enough, although openEvents() asked for the screen twice.
  tap("close");
  EXPECT_TRUE(until([] { return !find("mActivePageBG"); }, 2));
}

TEST_F(EventsRoad, ALuckyDrawBringsDiamonds) {
  enterEvents();
  look("wheels");
  const std::int64_t before = player.rmb();
  const engine::NodePtr shown = diamondsInTheBar();
  tap("mEnterBtn");
  tap("mEnterBtn");
  play(2);
  look("spinning");
  // player.rmb() has the result already, while the bar must keep its old node until the wheels
  // stand.
  EXPECT_EQ(diamondsInTheBar(), shown) << "the wheels have yet to tell";
  // Adds the price of 50 back. From 100 to 120 diamonds means 120 - 100 + 50 = 70 won. The two
  // quick taps may cost only one draw.
  const std::int64_t won = player.rmb() - before + 50;
  EXPECT_GE(won, 35);
  EXPECT_LE(won, 150);
  ASSERT_TRUE(until([] { return find("dialog_ok").has_value(); }, 10));
  play(0.5);
  look("won");
  EXPECT_NE(diamondsInTheBar(), shown);
  tap("dialog_ok");
  play(1);
  // Both sides are emptied, so that the game and the server agree on there being nothing to pay
  // with.
  for (Player* who : {&player, &theirs()}) who->setrmb(0);
  tap("mEnterBtn");
  play(1);
  look("too-poor");
  EXPECT_EQ(player.rmb(), 0);
}

// A round ends while its page is open: nobody pays another price than he sees.
TEST_F(EventsRoad, TheNextRoundBeginsOnTheOpenPage) {
  enterEvents();
  tap("mEnterBtn");
  waitAndTap("dialog_ok");
  const std::int64_t before = player.rmb();
  device.now += 7 * 86400;
  // The first tap in the new round may only renew the page. The next one, with the new price in
  // sight, draws.
  tap("mEnterBtn");
  play(3);
  look("next-round");
  EXPECT_EQ(player.rmb(), before);
  tap("mEnterBtn");
  play(1);
  EXPECT_NE(player.rmb(), before);
  // Whoever leaves before the wheels stand sees all of his diamonds at once.
  const engine::NodePtr shown = diamondsInTheBar();
  tap("ChristmasActivity1");
  play(1);
  EXPECT_NE(diamondsInTheBar(), shown);
}

// The next page already asks what the draw costs now.
TEST_F(EventsRoad, NobodyDrawsOnAPageThatHeLeaves) {
  enterEvents();
  const std::int64_t before = player.rmb();
  // Keeps the next page's answer away for half a second, so that the tap on "mEnterBtn" falls into
  // the change of pages.
  server->mischief.delay = 0.5;
  tap("NearActivity1");
  tap("mEnterBtn");
  play(3);
  EXPECT_EQ(player.rmb(), before);
  tap("mEnterBtn");
  play(1);
  EXPECT_NE(player.rmb(), before);
}

TEST_F(EventsRoad, ADrawWhoseAnswerIsLostIsPaidOnce) {
  enterEvents();
  const std::int64_t before = player.rmb();
  // One answer gets lost. The player is asked to try again, and the result of the draw must still
  // be shown.
  server->mischief.drop = 1;
  tap("mEnterBtn");
  waitAndTap("tryAgain", 30);
  ASSERT_TRUE(until([] { return find("dialog_ok").has_value(); }, 12));
  look("after-all");
  EXPECT_NE(player.rmb(), before);
}

TEST_F(EventsRoad, ANewDayBringsNewBoxesToTheOpenPage) {
  enterEvents();
  theirs().addrmb(1000);
  enterEvents();
  tap("ChristmasActivity1");
  play(1);
  openBox("mGiftPackageBtn1");
  tap("mResetBtn");
  play(1);
  tap("dialog_right");
  play(1);
  openBox("mGiftPackageBtn1");
  tap("mResetBtn");  // for 200 now
  play(1);
  const std::int64_t before = player.rmb();
  // The day ends while the question with yesterday's price is open. Saying yes to it must not cost
  // anything.
  device.now += 86400;
  play(2);
  tap("dialog_right");
  play(1);
  look("next-day");
  EXPECT_EQ(player.rmb(), before);
}

TEST_F(EventsRoad, TheBigPackageHasThreeBoxesADay) {
  enterEvents();
  tap("ChristmasActivity1");
  play(1);
  look("boxes");
  const std::int64_t before = player.rmb();
  tap("mResetBtn");
  play(1);
  look("all-shut");
  EXPECT_FALSE(find("dialog_right")) << "new boxes for none";
  const int tickets = player.getEquipAmount(390);
  openBox("mGiftPackageBtn2");
  EXPECT_GT(player.getEquipAmount(390), tickets);
  tap("mGiftPackageBtn2");
  play(0.5);
  look("twice");
  server->mischief.refusal = "operation_not_permit";
  tap("mGiftPackageBtn1");
  expectRefusal("operation_not_permit");
  openBox("mGiftPackageBtn1");
  tap("mResetBtn");
  play(1);
  look("more");
  // Boxes 2 and 1 are open by now, so new ones would cost the player the one that is left.
  EXPECT_TRUE(reads("lose 1 unopened box"));
  tap("dialog_right");
  play(1);
  EXPECT_EQ(player.rmb(), before - 100);
  openBox("mGiftPackageBtn2");
  tap("mResetBtn");  // costs more than there is
  play(1);
  look("too-dear");
}

TEST_F(EventsRoad, ACardTurnsIntoOneReward) {
  enterEvents();
  // Two cards, so that one is left after the first turn and a wrongly taken second one would show.
  theirs().addEquip(471, 2);
  enterEvents();
  tap("ChristmasActivity2");
  play(1);
  look("cards");
  tap("mSilverCardBtn");
  play(1);
  tap("mOpenBtn");  // there is none
  play(1);
  look("none");
  tap("dialog_left");
  play(1);
  tap("close");
  play(1);
  const auto turnOver = [&] {
    tap("mGoldenCardBtn");
    play(1);
    look("card");
    tap(engine::Point{434, 298});  // tells about a reward until the next touch
    play(0.5);
    look("prize");
    // The first touch ends what is told about the reward, and the second turns the card over.
    tap("mOpenBtn");
    play(0.5);
    tap("mOpenBtn");
  };
  turnOver();
  ASSERT_TRUE(until([] { return find("reward_label").has_value(); }, 8));
  look("reward");
  EXPECT_EQ(player.getEquipAmount(471), 1);
  engine::director().backKey();
  play(1);
  server->mischief.refusal = "operation_not_permit";
  turnOver();
  expectRefusal("operation_not_permit");
  EXPECT_EQ(player.getEquipAmount(471), 1);
  // Whoever has left meanwhile learns it, too.
  server->mischief.delay = 0.8;
  turnOver();
  play(0.3);
  tap("close");
  // 0.3 s have passed since the tap, and at most 0.4 s more are allowed, so the window is gone
  // before the answer comes at 0.8 s. The card is still counted until then, and the reward appears
  // without the page.
  ASSERT_TRUE(until([] { return !find("mActivePageBG"); }, 0.4));
  EXPECT_EQ(player.getEquipAmount(471), 1);
  ASSERT_TRUE(until([] { return find("reward_label").has_value(); }, 8));
}

TEST_F(EventsRoad, APurchaseBringsTheRewardsOfItsDay) {
  enterEvents();
  const std::int64_t gold = player.money();
  const int cards = player.getEquipAmount(471);
  const auto days = getDataTable("activity/ContinueChargeConfig");
  // The expected gold is read from the table, so the test follows a change of the rewards. The
  // item 471 of the first day is in "count2".
  const int first = days->row(1)->integer("count4"), second = days->row(2)->integer("count4");
  // Goes all the way from the event to the shop and back, and then both sides must agree, whether
  // or not the purchase succeeded.
  const auto buy = [&](const char* product) {
    tap("OpenServerActivity2");
    play(1);
    tap("mRechargeBtn");
    play(1);
    tap(product);
    play(0.5);
    tap("ok_button");
    play(3);
    tap("mclose");
    play(1);
    EXPECT_EQ(differencesFromServer(), "") << product;
  };
  buy("product_10401");  // 0.99
  look("first-day");
  EXPECT_EQ(player.money(), gold + first);
  EXPECT_EQ(player.getEquipAmount(471), cards + days->row(1)->integer("count2"));
  EXPECT_TRUE(find("mReceivedPic1"));
  EXPECT_TRUE(find("mExpectingPic2"));
  // A second purchase on the same day may not give the reward again, nor that of the next day.
  buy("product_10401");
  EXPECT_EQ(player.money(), gold + first);

  // The second day wants more.
  device.now += 86400;
  enterEvents();
  buy("product_10401");
  EXPECT_EQ(player.money(), gold + first);
  // A failed payment must not count for the day, even for the product that would be enough. The
  // same product then brings the reward once payments work again.
  host::provideSetting("payment", "fail");
  buy("product_10400");
  EXPECT_EQ(player.money(), gold + first);
  host::provideSetting("payment", {});
  buy("product_10400");
  EXPECT_EQ(player.money(), gold + first + second);
  tap(engine::Point{420, 265});
  play(0.5);
  look("reward");
}

}  // namespace
}  // namespace qv
