// Diamonds bought by taps, over good lines and bad ones. After each purchase both sides have the same.
#include "core/datatable.h"
#include "core/literal.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "host/record.h"
#include "host/settings.h"
#include "player/account.h"
#include "player/dailyjobs.h"
#include "road.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

// Buys goods through the recharge screen and follows the diamonds on both sides. Each test keeps
// the expected total in a local variable, raises it by the table's amount for a purchase, and lets
// hasDiamonds() wait for the client to reach it and compare the client with the server. The
// payment setting and the server's mischief make payments fail, repeat or lose their answer, and
// enterHub() then lets the client catch up.
class RechargeRoad : public Road {
 protected:
  // The setting belongs to the host and not to the test, so it is cleared even when a test stops
  // early.
  ~RechargeRoad() override { host::provideSetting("payment", {}); }

  void enterRecharge() {
    showHandyDialog(HandyDialog::toRecharge);
    play(0.5);
    tap("dialog_right");
    play(1);
  }
  // The first of the goods are beyond the left edge.
  void showFirst() {
    drag({150, 200}, {700, 200});
    play(1);
    drag({150, 200}, {700, 200});
    play(1);
  }
  // Returns right after the confirmation, without waiting for the payment; callers wait with
  // hasDiamonds() or until().
  void buy(const char* product) {
    tap(product);
    play(0.5);
    look("question");
    tap("ok_button");
  }
  static std::int64_t diamondsOf(int product) {
    return lookupDataTable("Recharge", "Get Diamond", product).integer();
  }
  // The amount is the whole balance, not the gain. It returns as soon as the balance fits, so
  // where nothing may change, callers play on first; otherwise the old balance would pass at once.
  bool hasDiamonds(std::int64_t amount) {
    return until([&] { return player.rmb() == amount; }, 10) && differencesFromServer().empty();
  }
};

TEST_F(RechargeRoad, SellsDiamondsAndTheMonthCard) {
  enterHub();
  std::int64_t diamonds = player.rmb();
  enterRecharge();
  look("goods");
  tap("product_10401");
  play(0.5);
  engine::director().backKey();
  play(2);
  EXPECT_TRUE(hasDiamonds(diamonds));
  buy("product_10401");
  // The sum grows inside the argument, so each later check builds on the purchases before it.
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10401)));
  showFirst();
  buy("product_10300");
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10300)));
  EXPECT_EQ(player.record()["_recharge_sum"].integer(),
            lookupDataTable("Recharge", "VIP Exp", 10401).integer() +
                lookupDataTable("Recharge", "VIP Exp", 10300).integer());
  // One more within the second of the purchase.
  EXPECT_NEAR(getMonthCardLeftTimes(player, 10300), 30.5, 0.5);
  look("richer");
  EXPECT_TRUE(shows(T(LSTR("RECHARGE.MONTH_CARD_IS_IN_EFFECT_THE_REMAINING_D_DAYS"),
                      getMonthCardLeftTimes(player, 10300))));
  tap("product_10300");  // runs on for long
  play(0.5);
  EXPECT_FALSE(find("ok_button"));
  buy("product_10500");
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10500)));
  tap("product_10500");  // is sold once
  play(0.5);
  EXPECT_FALSE(find("ok_button"));
  engine::director().backKey();
  // The goods must be gone before they are opened again, or the next steps would meet the old
  // list.
  EXPECT_TRUE(until([] { return !find("product_10500"); }, 2));
  enterRecharge();
  showFirst();
  EXPECT_TRUE(find("product_10510"));
}

TEST_F(RechargeRoad, TheMonthCardPaysEachDay) {
  enterHub();
  std::int64_t diamonds = player.rmb();
  enterRecharge();
  showFirst();
  buy("product_10300");
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10300)));
  engine::director().backKey();
  play(1);
  const std::int64_t daily = lookupDataTable("Todolist", "Task Reward 1 Amount", 16).integer();
  // The first claim pays, the second on the same day pays nothing, and after the clock has moved a
  // day the third pays again.
  for (std::int64_t reward : {daily, std::int64_t(0), daily}) {
    ui::openScreen("dailyTask");
    play(1);
    ASSERT_TRUE(find("task0_16"));
    const engine::Rect board = *find("task0_16");
    tap(engine::Point{584, board.y + board.height / 2});
    play(2);
    EXPECT_TRUE(hasDiamonds(diamonds += reward));
    look("day");
    // The next game day; a reward that was claimed stays so until then.
    if (reward == 0) device.now += 86400;
    enterHub();
  }
  // This fits 30 days, less the one that has passed, less today's, which is already claimed.
  EXPECT_EQ(getMonthCardLeftTimes(player, 10300), 28);
}

TEST_F(RechargeRoad, ARenewedMonthCardTellsItsNewDays) {
  // Far down in the list, among what is done for today.
  const auto tellsDays = [this] {
    // Each try drags the list a little further before it looks. The text is built from the present
    // count, so a row that still shows the old days does not match.
    return until([this] {
      drag({400, 100}, {400, 380});
      return shows(T(LSTR("TASK.CLAIMED_REMAINING_TIME___D_DAY"), getMonthCardLeftTimes(player, 10300)));
    });
  };
  enterHub();
  theirs().setRechargeSum(1000000);  // so that no other job changes with the VIP level
  enterHub();
  enterRecharge();
  showFirst();
  buy("product_10300");
  ASSERT_TRUE(until([] { return getMonthCardLeftTimes(player, 10300) > 0; }));
  // 30 days less these 28 leave 2, and the claim below takes one more, which gives the 1 expected
  // there.
  device.now += 28 * 86400;
  enterHub();
  ui::openScreen("dailyTask");
  play(1);
  const engine::Rect board = find("task0_16").value();
  tap(engine::Point{584, board.y + board.height / 2});
  play(2);
  waitAndTap("ok");
  play(1);
  look("last_day");
  EXPECT_EQ(getMonthCardLeftTimes(player, 10300), 1);
  EXPECT_TRUE(tellsDays());
  enterRecharge();
  showFirst();
  buy("product_10300");
  ASSERT_TRUE(until([] { return getMonthCardLeftTimes(player, 10300) > 1; }));
  // The list of jobs was not opened anew after the purchase, so it has to bring its own row up to
  // date.
  engine::director().backKey();
  play(1);
  look("renewed");
  EXPECT_TRUE(tellsDays());
}

TEST_F(RechargeRoad, TellsSomeStoresOfTheCharge) {
  enterHub();
  std::int64_t diamonds = player.rmb();
  enterRecharge();
  using Names = std::vector<std::string>;
  for (const auto& [store, calls] :
       std::initializer_list<std::pair<int, Names>>{{0, {"KorvaxBuyDiamond"}},
                                                    {3, {"KorvaxBuyDiamond", "KorvaxBuyDiamond"}},
                                                    {117, {"KorvaxBuyDiamond", "KorvaxAndroidPurchase"}}}) {
    host::device().KorvaxSDKType = store;
    // Cleared for each store, so that the names compared below come from this purchase alone, in
    // their order.
    host::recordedCalls().clear();
    buy("product_10401");
    EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10401)));
    Names names;
    for (const host::HostCall& call : host::recordedCalls()) {
      if (call.name.starts_with("KorvaxBuy") || call.name.starts_with("KorvaxAndroid"))
        names.push_back(call.name);
    }
    EXPECT_EQ(names, calls) << store;
  }
  // The calls of the last round are still recorded, so this is the order sent with store 117.
  const Value order = readJson(host::recordedCalls().back().arguments.front());
  EXPECT_EQ(order.size(), 9u);
  EXPECT_EQ(order["item"].integer(), 10401);
}

TEST_F(RechargeRoad, LosesNoPayment) {
  enterHub();
  std::int64_t diamonds = player.rmb();
  enterRecharge();
  host::provideSetting("payment", "fail");
  buy("product_10400");
  play(3);
  EXPECT_TRUE(hasDiamonds(diamonds));
  host::provideSetting("payment", "twice");
  // Paid twice but credited once. A late second credit would show in the server's balance checked
  // after the next purchase.
  buy("product_10400");
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10400)));
  // The client ends before the server hears of the payment, and before its answer arrives.
  host::provideSetting("payment", "30");
  buy("product_10400");
  play(1);
  EXPECT_EQ(theirs().rmb(), diamonds);
  enterHub();
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10400)));
  host::provideSetting("payment", {});
  enterRecharge();
  server->mischief.drop = 1;
  buy("product_10400");
  // Asks the server's balance, because the answer to the client is lost. The expected total is
  // raised only after the client has entered again.
  EXPECT_TRUE(until([&] { return theirs().rmb() == diamonds + diamondsOf(10400); }, 5));
  enterHub();
  EXPECT_TRUE(hasDiamonds(diamonds += diamondsOf(10400)));
  // Time for a repeated credit to arrive; the balance must still be the same.
  play(5);
  EXPECT_TRUE(hasDiamonds(diamonds));
}

}  // namespace
}  // namespace qv
