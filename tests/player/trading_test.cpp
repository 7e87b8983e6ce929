/*
 * Checks the sums behind selling and composing: how many items a sale offers, what junk brings,
 * and what stands in the way of a composition. The fixture provides the prices and recipes, and
 * the tests change what the player owns and ask again. composePlan finds the recipe by its
 * fragment; the plan's check then weighs it against the player's goods, money and heroes.
 */
#include <gtest/gtest.h>

#include "player/composing.h"
#include "player/selling.h"
#include "support/tables.h"

namespace qv {
namespace {

// Junk of several prices, a shield of ten fragments, and the hero 3 of ten soul stones.
class TradingTest : public testing::Test {
 protected:
  void SetUp() override {
    provideTable(
        "equip",
        "KN,T,T,T,N\nItem_ID,Name,Category,Consume Type,Sell Price\n"
        "101,Shield,EQUIP.PARTS,,25\n102,Splinter,EQUIP.FRAGMENT,,1\n103,Stone,EQUIP.SOUL_STONE,,1\n"
        "371,Gear,EQUIP.CONSUMABLES,EQUIP.GARBAGE,5000\n374,Deed,EQUIP.CONSUMABLES,EQUIP.GARBAGE,500000\n"
        "384,Parts,EQUIP.CONSUMABLES,EQUIP.GARBAGE,2000\n335,Any,EQUIP.FRAGMENT,,1\n");
    provideTable("fragment",
                 "KN,N,N,N,N\nProduct ID,Fragment ID,Fragment Count,Universal Fragment Count,Expense\n"
                 "3,103,10,0,500\n101,102,10,5,100\n");
    provideTable("Unit", "KN,N,N\nID,Initial Rank,Initial Stars\n3,1,1\n");
    player.announce = nullptr;
    player.setup(downmsg("user"));
  }
  void TearDown() override { clearDataTable(); }

  Player player;
};

TEST_F(TradingTest, ASaleOffersWhatIsThere) {
  // The amount is cut to what is owned and then raised to at least 1. The lower bound wins, so
  // with nothing owned the answer is still 1 and does not prove that there is something to sell.
  for (auto [owned, wanted, bound] :
       {std::tuple(0, 5, 1), {1, 0, 1}, {10, 11, 10}, {10, 4, 4}, {10, -3, 1}}) {
    player.consumeEquip(101, player.getEquipAmount(101));
    player.addEquip(101, owned);
    EXPECT_EQ(boundSellAmount(player, 101, wanted), bound);
  }
  EXPECT_EQ(getIncome({{101, 4}}), 100);
}

TEST_F(TradingTest, TheQuickSaleIsForJunkAlone) {
  player.addEquip(101, 3);
  EXPECT_EQ(getIncome(getGarbageData(player)), 0);
  player.addEquip(371, 3);
  player.addEquip(374, 1);
  const std::vector<ItemAmount> junk = getGarbageData(player);
  ASSERT_EQ(junk.size(), 2u);
  EXPECT_EQ(std::tuple(junk[0].id, junk[0].amount), std::tuple(374, 1)) << "the dearest first";
  EXPECT_EQ(std::tuple(junk[1].id, junk[1].amount), std::tuple(371, 3));
  // 1 * 500000 + 3 * 5000.
  EXPECT_EQ(getIncome(junk), 515000);
}

TEST_F(TradingTest, UniversalFragmentsStandInForMissingOnes) {
  // Exactly the expense of the shield, so that money is never the obstacle below.
  player.addMoney(100);
  struct Case {
    int own, universal;
    ComposeObstacle obstacle;
    int lack, ownUsed, universalUsed;
  };
  using enum ComposeObstacle;
  // The shield takes 10 fragments, up to 5 of them universal. With 7 of its own 3 are missing, and
  // 2 universal ones are too few. With 2 of its own 8 are missing: universalUsed names all 8,
  // lackAmount stops at 5, and the plan fails however many there are.
  for (const Case& each : {Case{12, 0, none, 0, 10, 0},
                           {7, 2, fragments, 3, 7, 3},
                           {7, 3, none, 3, 7, 3},
                           {7, 10, none, 3, 7, 3},
                           {2, 20, fragments, 5, 2, 8}}) {
    // addEquip adds to what is there, so both amounts go back to zero before each case.
    player.consumeEquip(102, player.getEquipAmount(102));
    player.consumeEquip(335, player.getEquipAmount(335));
    player.addEquip(102, each.own);
    player.addEquip(335, each.universal);
    const ComposePlan plan = *composePlan(player, 102);
    EXPECT_EQ(std::tuple(plan.check(player), plan.lackAmount(), plan.fragmentsUsed(), plan.universalUsed()),
              std::tuple(each.obstacle, each.lack, each.ownUsed, each.universalUsed))
        << each.own << " and " << each.universal;
  }
  // 101 is what the recipe makes, and a plan starts from the fragment.
  EXPECT_FALSE(composePlan(player, 101));
}

TEST_F(TradingTest, AHeroIsComposedOnce) {
  // The hero is owned from the start, yet this is reported last: fragments are checked first, then
  // money, then the hero.
  player.addHero(3);
  player.addEquip(103, 9);
  EXPECT_EQ(composePlan(player, 103)->check(player), ComposeObstacle::fragments);
  // One stone is missing, but the recipe allows 0 universal ones.
  EXPECT_EQ(composePlan(player, 103)->lackAmount(), 0) << "nothing can stand in for them";
  player.addEquip(103, 1);
  EXPECT_EQ(composePlan(player, 103)->check(player), ComposeObstacle::money);
  player.addMoney(500);
  EXPECT_EQ(composePlan(player, 103)->check(player), ComposeObstacle::heroOwned);
}

}  // namespace
}  // namespace qv
