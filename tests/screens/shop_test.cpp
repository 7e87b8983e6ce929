/*
 * Opens the shop windows with long names and large numbers to see whether their words fit, and
 * checks the rules for shop times, the merchant's talk and the price of the golden hand. Goods
 * travel as a record that is booked into the shared player, and only then does a scene, a clock or
 * the talk read them. The timing tests move the device's clock by hand, so what they find depends
 * on where an earlier run left it. The golden hand is reckoned from small tables with a player of
 * its own.
 */
#include "screens/shop/shop.h"

#include <set>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "player/dailycounts.h"
#include "player/goldenhand.h"
#include "player/shops.h"
#include "screens/roomforwords.h"
#include "screens/shop/merchanttalk.h"
#include "screens/shop/midas.h"
#include "screens/shop/shopclock.h"
#include "screens/shop/starshopbuywindow.h"
#include "support/tables.h"

namespace qv::ui {
namespace {

TEST_F(RoomForWords, GoldenHand) {
  check([] { openMidas(); });
}
TEST_F(RoomForWords, TiredGoldenHand) {
  check([] {
    // Spends the uses first, so that the window opens with none left.
    useMidasTimes(player, getMidasMaxTimes(player));
    openMidas();
  });
}

TEST_F(RoomForWords, StarBox) {
  check([] { openStarShopBuyWindow({.slot = 1, .type = "stone_purple", .stone = 126, .amount = 999}, {}); });
}

Message shopRecord(int shop, const std::vector<int>& items) {
  Message record = downmsg("shop");
  record["_id"] = shop;
  for (int item : items) {
    Message good = record["_current_goods"].add();
    good["_id"] = item;
    good["_type"] = std::string(getRefreshCoinType(shop));
    good["_price"] = 123456;
    good["_amount"] = 20;
    good["_is_sale"] = 1;
  }
  return record;
}
Message starRecord() {
  Message record = downmsg("star_shop");
  for (const char* box : {"stone_green", "stone_blue", "stone_purple"}) {
    Message good = record["_star_goods"].add();
    good["_type"] = box;
    good["_stone_id"] = 126;
    good["_stone_amount"] = 999;
    // One box has nothing left, so that this state is seen beside the two that can be bought.
    good["_amount"] = good["_type"] == "stone_blue" ? 0 : 1;
  }
  return record;
}

TEST_F(RoomForWords, Merchants) {
  for (int shop : {commonShop, 2, 3, crusadeShop, arenaShop, guildShop}) {
    check(
        [shop] {
          // The first good is down to 0 while the other five keep 20, so one window shows both
          // states.
          Message record = shopRecord(shop, std::vector<int>(6, longestOf("equip", "Name")));
          (*record["_current_goods"].records().begin())["_amount"] = 0;
          record[shop == 2 ? FieldName("_expire_time") : "_last_auto_refresh_time"] = player.now() + 3600;
          refreshShopData(player, record);
          pushScene(std::make_shared<Shop>(shop));
        },
        3);
  }
}
TEST_F(RoomForWords, StarTrader) {
  check(
      [] {
        Message record = starRecord();
        record["_expire_time"] = player.now() + 3600;
        refreshStarShopData(player, record);
        pushScene(std::make_shared<Shop>(starShop));
      },
      3);
}
class ShopTime : public testing::Test {
 protected:
  ShopTime() {
    player.setup(downmsg("user"));
    provideTable("Shop", "KN,AS\nShop ID,Refresh Times\n1,9:00;12:00\n2,9:00\n");
  }
  ~ShopTime() override { clearDataTable(); }
  // Returns the seconds, counted from 1, at which this event came; others are dropped. The
  // ShopClock is new in each call, but device.now stays moved on afterwards.
  std::vector<int> secondsOf(ShopClock::Event event, int seconds) {
    ShopClock clock(commonShop);
    std::vector<int> found;
    for (int second = 1; second <= seconds; ++second) {
      device.now += 1;
      if (clock.advance(player, 1) == event) found.push_back(second);
    }
    return found;
  }
  void setTime(FieldName field, std::int64_t time) {
    Message record = shopRecord(commonShop, {101});
    record[field] = time;
    refreshShopData(player, record);
  }

  TestDevice device;
};

TEST_F(ShopTime, AsksForNewGoodsOnceAMinute) {
  const std::int64_t nine = getTimeByTodayHMS("9:00");
  setTime("_last_auto_refresh_time", nine - 1000);
  device.now = static_cast<double>(nine - 10);
  // Nine o'clock is second 10. The first request follows three seconds later, at 13, and is
  // repeated after 60 while the goods stay old: 73, 133, and the next would be 193.
  EXPECT_EQ(secondsOf(ShopClock::Event::ask, 150), (std::vector{13, 73, 133}));
  // The first run moved the clock on by 150 seconds; without setting it back nine would already be
  // past.
  device.now = static_cast<double>(nine - 10);
  EXPECT_EQ(secondsOf(ShopClock::Event::due, 60), std::vector{10});
}

TEST_F(ShopTime, SeesTheMerchantLeave) {
  setTime("_expire_time", player.now() + 5);
  // At second 5 the time is reached but not yet over, so he leaves at 6.
  EXPECT_EQ(secondsOf(ShopClock::Event::left, 6), std::vector{6});
}

TEST_F(ShopTime, FindsTheMerchantInTheMoodToTalk) {
  std::set<std::string> lines;
  std::string last;
  for (int tap = 0; tap < 100; ++tap, device.now += 1) {
    const std::string line = getTalkContent(commonShop, "Touch");
    // As `last` starts empty, this also demands that the first tap gets an answer.
    EXPECT_NE(line, last);
    lines.insert(last = line);
  }
  EXPECT_EQ(lines.size(), 4u);
  EXPECT_EQ(getTalkContent(commonShop, "Purchase"), "");
  // He speaks otherwise to those who pay for his stay.
  const auto welcome = [](FieldName field) {
    // Only the field that is set tells the two visits apart: an expiry time makes a guest, a
    // refresh time alone a lodger.
    Message record = shopRecord(2, {101});
    record[field] = player.now();
    refreshShopData(player, record);
    return getTalkContent(2, "Welcome");
  };
  const std::string guest = welcome("_expire_time"), lodger = welcome("_last_auto_refresh_time");
  EXPECT_NE(guest, lodger);
  EXPECT_TRUE(lodger == T(LSTR("MERCHANTTALK.BUY_MORE_SINCE_YOU_HAVE_SUMMONED_ME")) ||
              lodger == T(LSTR("MERCHANTTALK.IT_IS_NICE_TO_BE_NURTURED")));
}

TEST(GoldenHand, BuysAtOnceWhatHasOnePrice) {
  provideTable("GradientPrice", "KN,N\nTimes,Midas\n1,10\n2,10\n3,20\n4,20\n");
  provideTable("Midas", "KN,N\nTimes,Yield 1\n1,1\n2,1.5\n3,2\n");
  provideTable("PlayerLevel", "KN,N\nLevel,Midas Money\n1,301\n");
  provideTable("VIP", "KN,N,N\nVIP Level,Recharge,Midas\n0,0,3\n");
  Player player;
  player.setup(downmsg("user"));
  player.record()["_level"] = 1;
  std::vector<std::vector<std::int64_t>> batches;
  for (int use = 0; use < 4; ++use) {
    const goldenhand::Batch batch = goldenhand::getMultiCost(player);
    batches.push_back({batch.count, batch.cost, batch.acquire});
    useMidasTimes(player);
  }
  // The cost is that of one use, and a batch ends where the price changes or the uses run out. At
  // first uses 1 and 2 both cost 10, and the yield of the first counts for both: 2 x 301 = 602.
  // Next, use 2 stands alone with 301 x 1.5 = 451.5, cut to 451. Use 4 would cost 20 like use 3,
  // but VIP 0 allows three, so the last batch is empty.
  EXPECT_EQ(batches,
            (std::vector<std::vector<std::int64_t>>{{2, 10, 602}, {1, 10, 451}, {1, 20, 602}, {0, 20, 0}}));
  // There is no fixture here to take the tables away again.
  clearDataTable();
}

}  // namespace
}  // namespace qv::ui
