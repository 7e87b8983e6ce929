/*
 * Chooses materials from a pack for one item and follows the points, the level and the price that
 * the choice leads to. A batch needs setItem and openPack before anything can be added, and then
 * counts on from the item's present points. Paying in one click goes by item and points alone and
 * leaves the batch aside. The tables are small enough to work out every price by hand.
 */
#include "player/enchanting.h"

#include <gtest/gtest.h>

#include "support/tables.h"

namespace qv {
namespace {

using Added = EnchantBatch::Added;

// A blade that takes 50 and 100 points, a twig that can't be enchanted, and materials of 0, 20 and 200.
class EnchantingTest : public testing::Test {
 protected:
  void SetUp() override {
    provideTable("equip",
                 "KN,T,T,N,N\nItem_ID,Name,Category,Quality,Enhance Value\n101,Blade,EQUIP.PARTS,2,60\n"
                 "102,Twig,EQUIP.PARTS,1,0\n103,Dust,EQUIP.PARTS,2,20\n104,Gem,EQUIP.PARTS,2,200\n");
    // The blade is full at 50 + 100 = 150 points. A point costs 100 in money, or 3 when bought in
    // one click.
    provideTable("enhancement",
                 "KN,N,N,N,N,N\nQuality,Max Level,Price 1,Price 2,Unit Price,One-Click Unit Price\n"
                 "1,0,,,,\n2,2,50,100,100,3\n");
    provideTable("VIP", "KN,N,B\nLevel,Recharge,Item One-Click-Upgrade\n0,0,\n1,100,yes\n");
    player.announce = nullptr;
    player.setup(downmsg("user"));
    player.addEquip(102, 1);
    player.addEquip(103, 2);
    player.addEquip(104, 2);
    // The blade starts with 30 points, so 120 are left to the top.
    batch.setItem(101, 30);
    batch.openPack(player);  // twig, dust, gems
  }
  void TearDown() override { clearDataTable(); }

  std::vector<std::pair<int, int>> sent() {
    std::vector<std::pair<int, int>> words;
    for (const ItemAmount& material : batch.mts()) words.emplace_back(material.id, material.amount);
    return words;
  }

  Player player;
  EnchantBatch batch;
};

// Positions in the opened pack, not item numbers. They hold as long as no entry is used up.
constexpr size_t twig = 0, dust = 1, gem = 2;

TEST_F(EnchantingTest, TheChoiceShowsWhereItLeadsAndWhatItCosts) {
  struct Step {
    size_t entry;
    Added added;
    int level, progress, needed, cost;
  };
  // The steps build on each other. Dust lifts 30 to 50, which is level 1 with nothing over, and
  // costs 20 * 100 = 2000. The gem would lead to 270 but stops at 150, so just 120 points are
  // paid: 12000. A full level 2 shows 100 of 100.
  for (const Step& step : {Step{twig, Added::yes, 0, 30, 50, 0},
                           {dust, Added::yes, 1, 0, 100, 2000},
                           {dust, Added::yes, 1, 20, 100, 4000},
                           {dust, Added::usedUp, 1, 20, 100, 4000},
                           {gem, Added::yes, 2, 100, 100, 12000},
                           {gem, Added::maxedOut, 2, 100, 100, 12000}}) {
    EXPECT_EQ(batch.addMaterial(step.entry), step.added);
    const readequip::EnchantLevel level = readequip::enchantLevel(101, batch.targetExp());
    EXPECT_EQ(std::tuple(level.level, level.exp, level.next),
              std::tuple(step.level, step.progress, step.needed));
    EXPECT_EQ(batch.moneyCost(), step.cost);
  }
  EXPECT_TRUE(batch.deleteMaterial(gem));
  EXPECT_FALSE(batch.deleteMaterial(gem));
  EXPECT_EQ(batch.moneyCost(), 4000);
  // An entry that was chosen and taken back stays in the list with amount 0, until
  // initMaterialData empties it.
  EXPECT_EQ(sent(), (std::vector<std::pair<int, int>>{{102, 1}, {103, 2}, {104, 0}}));
  batch.initMaterialData();
  EXPECT_FALSE(batch.hasMaterial());
  EXPECT_TRUE(sent().empty());
}

TEST_F(EnchantingTest, EachPaymentNamesWhatIsInItsWay) {
  EXPECT_EQ(batch.check(player), EnchantObstacle::noMaterial);
  batch.addMaterial(twig);
  EXPECT_EQ(batch.check(player), EnchantObstacle::noMaterial) << "it gives nothing";
  batch.addMaterial(dust);
  // One dust costs 2000, so 1999 is the last amount that falls short.
  player.addMoney(1999);
  EXPECT_EQ(batch.check(player), EnchantObstacle::money);
  player.addMoney(1);
  EXPECT_EQ(batch.check(player), EnchantObstacle::none);

  // The 120 points up to the top, at 3 each.
  EXPECT_EQ(getFastStrenCost(101, 30), 360) << "whatever is chosen";
  EXPECT_EQ(checkFastStren(player, 101, 30), EnchantObstacle::locked);
  // A recharge of 100 reaches VIP level 1, the first with the one-click upgrade in the table.
  player.setRechargeSum(100);
  player.setrmb(359);
  EXPECT_EQ(checkFastStren(player, 101, 30), EnchantObstacle::rmb);
  player.addrmb(1);
  EXPECT_EQ(checkFastStren(player, 101, 30), EnchantObstacle::none);

  // Exactly full, far beyond full, and an item whose quality allows no level. The top level is
  // reported even though no material is chosen.
  for (auto [item, exp] : {std::pair(101, 150), {101, 999}, {102, 0}}) {
    batch.setItem(item, exp);
    EXPECT_EQ(batch.addMaterial(gem), Added::maxedOut);
    EXPECT_EQ(batch.check(player), EnchantObstacle::topLevel);
    EXPECT_EQ(checkFastStren(player, item, exp), EnchantObstacle::topLevel);
    EXPECT_EQ(getFastStrenCost(item, exp), 0);
  }
}

TEST_F(EnchantingTest, WhatWasSpentLeavesThePack) {
  batch.addMaterial(dust);
  batch.addMaterial(dust);
  batch.addMaterial(gem);
  const std::vector<ItemAmount> used = batch.mts();
  // Meanwhile the player has chosen for another slot.
  batch.setItem(101, 0);
  batch.addMaterial(dust);
  // Both pieces of dust go and their entry with them, so the gem moves up to position 1 with one
  // piece left. The new choice of dust has nothing to stand on and is gone too.
  batch.spend(used);
  ASSERT_EQ(batch.pack().size(), 2u);
  EXPECT_EQ(batch.pack()[1].material.id, 104);
  EXPECT_EQ(batch.pack()[1].material.amount, 1);
  EXPECT_FALSE(batch.hasMaterial());
}

}  // namespace
}  // namespace qv
