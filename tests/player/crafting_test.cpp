/*
 * Plans the crafting of items from a small recipe table and a pack that the tests fill step by
 * step. A plan lists the parts with the amounts owned, and craftableFirst then looks in that plan
 * for a missing part that could itself be made.
 */
#include "player/crafting.h"

#include <gtest/gtest.h>

#include "support/tables.h"

namespace qv {
namespace {

// A blade of two equal bars, a sword of blade and hilt, and a shield of fragments.
class CraftingTest : public testing::Test {
 protected:
  void SetUp() override {
    provideTable(
        "equip",
        "KN,T,T,N\nItem_ID,Name,Category,Quality\n101,Bar,EQUIP.PARTS,1\n102,Blade,EQUIP.SYNTHETICS,1\n"
        "103,Hilt,EQUIP.PARTS,1\n104,Sword,EQUIP.SYNTHETICS,1\n105,Piece,EQUIP.FRAGMENT,1\n"
        "106,Shield,EQUIP.PARTS,1\n");
    provideTable("equipcraft",
                 "KN,N,N,N,N,N,N,T\nItem_ID,Components,Component1,Component1 Count,Component2,Component2 "
                 "Count,Expense,Category\n102,2,101,1,101,1,50,EQUIPCRAFT.OTHER\n"
                 "104,2,102,1,103,1,,EQUIPCRAFT.OTHER\n106,1,105,20,0,0,10,EQUIPCRAFT.SYNTHETIC_FRAGMENTS\n");
    player.setup(downmsg("user"));
  }
  void TearDown() override { clearDataTable(); }

  // The plan is used unchecked, so the item must have a recipe.
  std::vector<int> owned(int item) {
    std::vector<int> amounts;
    const std::optional<CraftPlan> plan = craftPlan(player, item);
    for (const CraftPart& part : plan->parts) amounts.push_back(part.owned);
    return amounts;
  }

  Player player;
};

TEST_F(CraftingTest, APartThatIsNeededTwiceCountsOnce) {
  player.addEquip(101, 1);
  // One bar can't serve both places, so the second part shows 0. With two bars each part shows the
  // whole stock of 2.
  EXPECT_EQ(owned(102), (std::vector<int>{1, 0}));
  EXPECT_TRUE(craftPlan(player, 102)->isShort());
  player.addEquip(101, 1);
  EXPECT_EQ(owned(102), (std::vector<int>{2, 2}));
  EXPECT_FALSE(craftPlan(player, 102)->isShort());
  EXPECT_FALSE(craftPlan(player, 101));
}

TEST_F(CraftingTest, PointsToThePartThatCanBeMadeFirst) {
  player.addEquip(101, 2);
  // Two bars make the blade, which is part 0 of the sword. The hilt has no recipe.
  EXPECT_EQ(craftableFirst(player, *craftPlan(player, 104)), 0u);
  player.consumeEquip(101, 1);
  EXPECT_EQ(craftableFirst(player, *craftPlan(player, 104)), std::nullopt);
  player.addEquip(105, 7);
  // Seven of twenty pieces are too few, and a piece has no recipe to fall back on.
  EXPECT_EQ(craftableFirst(player, *craftPlan(player, 106)), std::nullopt);
}

}  // namespace
}  // namespace qv
