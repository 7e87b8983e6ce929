/*
 * Checks the recharge window and its dialogs: first how their texts fit, then which products and
 * privileges are listed. The screen tests use the player that check has just set up. The other two
 * bring small tables of their own and clear them at the end, so that later tests don't read them.
 */
#include "core/localstring.h"
#include "player/account.h"
#include "player/dailyjobs.h"
#include "screens/recharge/buyconfirm.h"
#include "screens/recharge/newrecharge.h"
#include "screens/recharge/privileges.h"
#include "screens/recharge/products.h"
#include "screens/roomforwords.h"
#include "support/tables.h"
#include "support/touches.h"

namespace qv::ui::recharge {
namespace {

void lend(int days) {
  Message card = downmsg("month_card");
  card["_id"] = 10300;
  card["_expire_time"] = player.now() + days * 86400;
  refreshMonthCardData(player, card);
}

TEST_F(RoomForWords, Recharge) {
  check([] {
    player.setRechargeSum(199999);
    lend(30);
    openRecharge();
    settle();
    const auto window = getPopWindow("recharge");
    expectRoom(window->ui["mRechargeListNode"]);
    // Each alone, wherever it stands in the strip.
    engine::director().setFrameSize(visibleSize());
    for (const Product& product : getItems(player)) {
      expectRoom(window->ui["product_" + std::to_string(product.id)]);
    }
    // Back from the highest level, and what VIP 1 brings in the end.
    tapScreen(650, 400);
    // A page is looked at before the tap that leads to the next lower one, so 13 rounds see 14
    // down to 2; page 1 is left to the look that check takes afterwards.
    for (int page = 14; page > 1; --page) {
      settle(1);
      expectRoom(window);
      tapScreen(108, 220);
    }
  });
}
TEST_F(RoomForWords, RechargeConfirmation) {
  check([] {
    for (const Product& product : getItems(player)) {
      openBuyConfirm(product);
      settle();
      if (product.isCard()) expectRoom(getPopWindow("buyconfirm"));
      // The dialog of 10401 stays open, so that check still has one to look at in the end.
      if (product.id != 10401) getPopWindow("buyconfirm")->destroy();
    }
  });
}

TEST(Recharge, OffersOnePackOfTheChainAfterAnother) {
  provideTable("Recharge",
               "KN,S,N,N,N,N,N,N,N,N\n"
               "ID,Type,Basic,Get Diamond,VIP Exp,Order,Limit,Replace ID,Days,DailyReward\n"
               "10300,MonthlyCard,500,500,300,1,,,30,120\n10401,Instant,67,97,30,24,,,,\n"
               "10404,Instant,9875,12875,3000,20,,,,\n10500,Instant,355,710,150,11,1,,,\n"
               "10501,Instant,1640,3280,600,11,1,10510,,\n10510,Instant,750,1500,300,11,1,10500,,\n");
  Player player;
  player.setup(downmsg("user"));
  const auto offered = [&] {
    std::vector<int> ids;
    for (const Product& product : getItems(player)) ids.push_back(product.id);
    return ids;
  };
  std::vector<std::int64_t> bought;
  // Replace ID names the pack to be bought before: 10510 waits for 10500, and 10501 for 10510. The
  // 0 stands for the end of the chain, when its place is gone.
  for (int next : {10500, 10510, 10501, 0}) {
    std::vector<int> expected = {10300, next, 10404, 10401};
    if (next == 0) expected.erase(expected.begin() + 1);
    EXPECT_EQ(offered(), expected) << next;
    // The id lies in the lower 16 bits and a count of one above them: 10500 | 65536 = 76036.
    bought.push_back(next | 1 << 16);
    syncRechargeLimit(player, bought);
  }
  EXPECT_EQ(offerOf(player, {.id = 10500}), Offer::gone);
  EXPECT_EQ(offerOf(player, {.id = 10401}), Offer::open);
  const auto amounts = [](int id) {
    const Amounts of = amountsOf(id);
    return std::vector<int>{of.basic, of.bonus, of.total, of.vippoint};
  };
  // The card's total is 500 and 30 days of 120, thus 4100; an instant pack's bonus is its total
  // less the basic amount, 12875 - 9875 = 3000.
  EXPECT_EQ(amounts(10300), (std::vector<int>{500, 120, 4100, 300}));
  EXPECT_EQ(amounts(10404), (std::vector<int>{9875, 3000, 12875, 3000}));
  clearDataTable();
}

TEST(Recharge, TellsWhatIsNewOnALevel) {
  provideTable("VIP",
               "KN,N,N,B,N,N\nVIP Level,Recharge,Midas,Speed,Raids,Hidden\n0,0,5,,2,\n1,60,5,yes,3,1\n"
               "2,300,5,yes,3,2\n3,1000,10,yes,,3\n");
  provideTable("Privilege",
               "KN,S,B,S,S,S\nID,Name,Display,Pre Display,Mid Display,Post Display\n"
               "1,Recharge,yes,sum ,%d,!\n2,Hidden,,hidden ,%d,\n3,Speed,yes,speed,,\n"
               "4,Midas,yes,midas ,%d,\n29,Raids,yes,raids ,%d,%\n");
  struct Case {
    int vip;
    std::vector<std::string> lines;
  };
  // A level lists the displayed columns whose value differs from the level before. Level 1 thus
  // omits midas, which is still 5, and level 2 has only its new sum and the line on what it
  // includes. An empty cell, such as Raids on level 3, gives no line, and level 4 has no row at
  // all.
  for (const Case& each :
       std::initializer_list<Case>{{0, {"midas 5", "raids 2%"}},
                                   {1, {"sum 60!", "speed", "raids 3%"}},
                                   {2, {"sum 300!", T(LSTR("RECHARGE.INCLUDE"), 1)}},
                                   {3, {"sum 1,000!", T(LSTR("RECHARGE.INCLUDE"), 2), "midas 10"}},
                                   {4, {}}}) {
    std::vector<std::string> lines;
    for (const PrivilegeLine& line : getDetail(each.vip)) {
      std::string& text = lines.emplace_back();
      for (const SentencePart& part : line) text += part.text;
    }
    EXPECT_EQ(lines, each.lines) << each.vip;
  }
  clearDataTable();
}

}  // namespace
}  // namespace qv::ui::recharge
