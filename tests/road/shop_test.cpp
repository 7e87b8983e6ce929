// What a player buys from the merchants.
#include "core/time.h"
#include "engine/director.h"
#include "player/digest.h"
#include "player/shops.h"
#include "player/stages.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "road.h"
#include "support/windowshapes.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

class ShopRoad : public Road {
 protected:
  // As somebody who has come far, with much of every coin.
  void enterHubRich() {
    // The first visit creates the account that is made rich on the server; the client learns of
    // its wealth with the second.
    enterHub();
    Player& rich = theirs();
    rich.record()["_level"] = 60;
    for (int stage = 1; stage <= 120; ++stage) setStageStars(rich, stage, 3);
    for (const char* coin : {"gold", "diamond", "crusadepoint", "arenapoint", "guildpoint"}) {
      rich.addPoint(coin, 1000000);
    }
    enterHub();
  }
  // Calls `merchant` on the server's account, past any request. The client knows nothing of it
  // until it signs in again or is given the record. The fixed seed makes the dice fall alike in
  // every run.
  template <typename Invite>
  void invite(Invite merchant) {
    std::mt19937_64 dice(1);
    practice::Visit visit(*server->accounts.find("newcomer"), server->accounts, dice);
    merchant(visit);
  }
  // The id is a Value because shops go by numbers as well as by texts such as "starshop".
  void enterShop(const Value& id) {
    ui::openScreen("shop", Value::record({{"id", id}}));
    arrive("shop");
    play(1);
  }
  void openBoard(int slot) {
    tap("slot" + std::to_string(slot));
    play(0.5);
  }
  static Message good(int shop, int slot) {
    // Slots count from 1 and records from 0, so slot 1 is record 0. Slot 0 would wrap to a huge
    // index. What is read is the client's player, not the server's.
    return (*getShopData(player, shop))["_current_goods"].records()[static_cast<size_t>(slot) - 1];
  }
  // A good that was bought stays in its slot with an amount of 0, so the other slots keep their
  // numbers.
  static bool isSold(int shop, int slot) { return good(shop, slot)["_amount"].integer() == 0; }
};

TEST_F(ShopRoad, SellsEachSlotOnce) {
  enterHubRich();
  drag({700, 200}, {100, 200});
  play(1);
  tap("shop");
  arrive("shop");
  look("open");
  const auto talk = find("talk");
  ASSERT_TRUE(talk);
  // Less than 1 instead of 0, so that areas which merely touch or are rounded do not count as
  // hidden.
  for (const char* name : {"title", "time_title", "time"})
    EXPECT_LT(ui::shapes::surface(talk->intersection(*find(name))), 1)
        << "the merchant's words hide the " << name;
  openBoard(2);
  look("question");
  const Message wanted = good(commonShop, 2);
  const int item = wanted["_id"].int32(), before = player.getEquipAmount(item);
  // A hasty player taps twice.
  server->mischief.delay = 0.9;
  tap("buy");
  // The second tap comes after the half second in which the button is deaf, yet before the answer,
  // which is held back for 0.9. Just one purchase may come of both.
  play(0.6);
  tap("buy");
  ASSERT_TRUE(until([&] { return isSold(commonShop, 2); }));
  play(2);
  EXPECT_FALSE(find("dialog_ok")) << "an error after a success";
  EXPECT_EQ(player.getEquipAmount(item), before + 1);
  EXPECT_FALSE(find("buy"));
  look("sold");
  openBoard(2);
  EXPECT_FALSE(find("buy")) << "there is nothing left";
}

// One finger leaves while another asks for a good, whose board would lie on the next screen.
TEST_F(ShopRoad, SellsNothingOnTheWayOut) {
  enterHubRich();
  enterShop(commonShop);
  const auto touch = [](engine::TouchPhase phase, const char* name, int finger) {
    const engine::Rect area = find(name).value();
    engine::director().touch({phase, {area.x + area.width / 2, area.y + area.height / 2}, finger});
  };
  // No frame passes between the four touches, so the shop is still there when the last place is
  // looked up, and both fingers are handled before the screen can change. The finger on "back" has
  // to rise first; otherwise the good would be asked for before anybody leaves.
  touch(engine::TouchPhase::Began, "slot1", 1);
  touch(engine::TouchPhase::Began, "back", 2);
  touch(engine::TouchPhase::Ended, "back", 2);
  touch(engine::TouchPhase::Ended, "slot1", 1);
  play(1);
  arrive("main");
  EXPECT_FALSE(find("buy"));
}

TEST_F(ShopRoad, LosesNothingByARefusalOrABadLine) {
  enterHubRich();
  enterShop(commonShop);
  // A digest of the client's player, which has to be the same after the refusal: neither coins nor
  // goods may have moved.
  const std::string before = tomd5(player);
  openBoard(1);
  server->mischief.refusal = "operation_not_permit";
  tap("buy");
  expectRefusal("operation_not_permit");
  EXPECT_EQ(tomd5(player), before);
  EXPECT_FALSE(isSold(commonShop, 1));
  // The purchase is made, but its answer is lost.
  server->mischief.drop = 1;
  tap("buy");
  // Sends the purchase again that the server has already made. Were it charged twice there, client
  // and server would differ in the comparison at the end of the test.
  waitAndTap("tryAgain");
  ASSERT_TRUE(until([&] { return isSold(commonShop, 1); }));
}

TEST_F(ShopRoad, BringsNewGoodsForMoneyAndWithTime) {
  enterHubRich();
  enterShop(commonShop);
  const auto diamonds = player.rmb();
  // Read before the first refresh, as the price may rise with each.
  const int price = getShopRefreshCost(player, commonShop);
  for (int times = 1; times <= 2; ++times) {
    openBoard(3);
    tap("buy");
    // The slot is emptied first, because a full one would not show when the new goods have come.
    ASSERT_TRUE(until([&] { return isSold(commonShop, 3); }));
    play(1);
    tap("refresh");
    waitAndTap("dialog_right");
    ASSERT_TRUE(until([&] { return !isSold(commonShop, 3); }));
    play(1);
    EXPECT_EQ(getRefreshShopTimes(player, commonShop), times);
  }
  // At least twice the first price, since the second refresh may cost more: if the first costs 50,
  // 100 or more have to be gone.
  EXPECT_GE(diamonds - player.rmb(), 2 * price);

  // At midnight "tomorrow" becomes "today".
  const std::int64_t midnight = getTimeByTodayHMS("0:00") + oneDay;
  // Thirty seconds before midnight, with a wait of ten at most, the day cannot turn while
  // "Tomorrow" is looked for. The next jump leaves one second, so it turns within the wait of
  // three.
  device.now = static_cast<double>(midnight - 30);
  EXPECT_TRUE(until([] { return shows("Tomorrow  9:00"); }, 10));
  device.now = static_cast<double>(midnight - 1);
  EXPECT_TRUE(until([] { return shows("Today  9:00"); }, 3));

  // In the night nothing happens; at nine o'clock the board closes, and other goods lie there.
  openBoard(1);
  // Fetched before the clock jumps, because after nine o'clock the next point would be a later
  // one.
  const std::int64_t next = getShopNextAutoRefreshPoint(player, commonShop)->point;
  device.now = static_cast<double>(next - 5);
  const auto last = [] { return (*getShopData(player, commonShop))["_last_auto_refresh_time"].integer(); };
  // Starts five seconds early and plays three, so the board is checked about two seconds before
  // the goods change.
  play(3);
  EXPECT_TRUE(find("buy"));
  ASSERT_TRUE(until([&] { return last() >= next; }, 10));
  play(1);
  EXPECT_FALSE(find("buy"));
}

// As when the answer to a refresh was lost, and the client has fetched the whole record since.
TEST_F(ShopRoad, SellsWhatIsInSight) {
  enterHubRich();
  enterShop(commonShop);
  openBoard(1);
  invite(
      [](practice::Visit& visit) { refreshShopData(visit.player, practice::stockShop(visit, commonShop)); });
  // A copy, so that client and server do not write into the same record afterwards. markChanged()
  // then lets the open board notice that its good is gone.
  player.setup(theirs().record().copy());
  player.markChanged();
  play(1);
  EXPECT_FALSE(find("buy")) << "what was offered is gone";
  openBoard(1);
  tap("buy");
  ASSERT_TRUE(until([&] { return isSold(commonShop, 1); }));
  look("bought");  // and the server has sold the same
}

// Each one of a day is dearer than the last.
TEST_F(ShopRoad, AsksForNoRefreshBeforeItsPriceIsKnown) {
  enterHubRich();
  enterShop(commonShop);
  server->mischief.delay = 0.9;
  tap("refresh");
  waitAndTap("dialog_right");
  tap("refresh");
  // About 0.8 seconds have passed since the first refresh was confirmed, half of one in
  // waitAndTap(), and its answer takes 0.9. The second tap therefore meets a count of 0 and must
  // not open a dialog with the old price.
  play(0.2);
  EXPECT_EQ(getRefreshShopTimes(player, commonShop), 0);
  EXPECT_FALSE(find("dialog_right"));
  ASSERT_TRUE(until([] { return getRefreshShopTimes(player, commonShop) == 1; }));
  play(1);
  tap("refresh");
  play(0.5);
  EXPECT_TRUE(find("dialog_right"));
}

TEST_F(ShopRoad, OpensTheShopsOfTheModesForTheirCoins) {
  enterHubRich();
  for (int shop : {crusadeShop, arenaShop, guildShop}) {
    const std::string coin(getRefreshCoinType(shop));
    // Taken before the shop is opened, so a visit that cost something would show in the sum below
    // as well.
    const auto before = player.getPoint(coin);
    // The first visit over a bad line is only a later one.
    server->mischief.lose = shop == guildShop;
    enterShop(shop);
    if (shop == guildShop) waitAndTap("tryAgain");
    look(coin);
    openBoard(1);
    // The price is for one piece: 5 pieces at 20 cost 100. It has to be worked out before the
    // purchase, which sets the amount to 0 and would make the cost 0, too.
    const std::int64_t cost = good(shop, 1)["_price"].integer() * good(shop, 1)["_amount"].integer();
    tap("buy");
    ASSERT_TRUE(until([&] { return isSold(shop, 1); })) << coin;
    EXPECT_EQ(player.getPoint(coin), before - cost);
    play(1);
    tap("back");
    arrive("main");
  }
}

TEST_F(ShopRoad, LeavesWithTheMerchant) {
  enterHubRich();
  invite([](practice::Visit& visit) { practice::inviteMerchant(visit, 2); });
  enterHub();
  // The next stage that was won leads here.
  enterShop("2");
  look("visitor");
  openBoard(1);
  // An hour is more than this visitor stays. The shop has to notice while it is open, say so, and
  // lead back to the town.
  device.now += 3600;
  ASSERT_TRUE(until([] { return find("dialog_ok").has_value(); }, 5));
  play(0.5);
  look("gone");
  waitAndTap("dialog_ok");
  arrive("main");
  EXPECT_FALSE(checkShopValid(player, 2));
}

// Whoever pays for it has a merchant in town for good.
TEST_F(ShopRoad, CallsAMerchantToStay) {
  enterHubRich();
  // Set on the server, hence the second sign-in before the client may offer to keep the merchant.
  theirs().setRechargeSum(1000000);
  enterHub();
  drag({700, 200}, {100, 200});
  play(1);
  const auto diamonds = player.rmb();
  tap("ssshop");
  waitAndTap("dialog_right");
  ASSERT_TRUE(until([] { return checkShopValid(player, 3); }));
  EXPECT_LT(player.rmb(), diamonds);
  play(1);
  tap("ssshop");
  arrive("shop");
  look("lodger");
  // A whole day with the shop open, where the visitor of the test above is gone after an hour.
  device.now += 86400;
  play(5);
  EXPECT_EQ(currentScreen(), "shop");
  EXPECT_TRUE(checkShopValid(player, 3));
}

TEST_F(ShopRoad, EmptiesTheStarTradersCart) {
  enterHubRich();
  for (int item : itemsOf(ItemCategory::SOUL_STONE)) theirs().addEquip(item, 20);
  invite([](practice::Visit& visit) { practice::inviteStarTrader(visit); });
  enterHub();
  enterShop("starshop");
  look("boxes");
  for (int slot = 1; slot <= 3; ++slot) {
    openBoard(slot);
    tap("ok_button");
    const auto end = [] { return find("reward_label").has_value(); };
    // Waits up to three seconds for the reward, and otherwise taps one card on, by its "ok" or by
    // a place where that is missing. Twenty rounds are the limit, so a box that never ends cannot
    // hold the test up.
    for (int cards = 0; cards < 20 && !until(end, 3); ++cards) {
      find("ok") ? tap("ok") : tap(engine::Point{400, 240});
    }
    play(0.5);
    engine::director().backKey();
    play(1);
  }
  // Nothing is tapped from here on: with the third box opened, the shop has to lead back to the
  // town by itself.
  look("farewell");
  arrive("main");
}

}  // namespace
}  // namespace qv
