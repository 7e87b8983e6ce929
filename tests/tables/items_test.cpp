/*
 * Checks the questions that can be asked about items: their family, values and drops, what they
 * are made of and go into, which heroes wear them, and which id belongs to a name. The answers are
 * put together from four tables, and the fixture provides all of them before each test and clears
 * them after it. The rows refer to each other by id, so a changed row can alter the answers of
 * several tests.
 */
#include "tables/items.h"

#include <gtest/gtest.h>

#include "core/datatable.h"
#include "core/localstring.h"
#include "support/tables.h"
#include "tables/units.h"

using namespace qv;

namespace {

// A few items, what they are made of, and two heroes who wear them.
class Items : public testing::Test {
 protected:
  // The rows hold the special cases on purpose: 103 is hidden, 104 has a gap among its drops, 109
  // has no consume type, and 110 is of a category outside the usual families. Product 1 in the
  // fragment table is a hero and not an item.
  Items() {
    provideTable(
        "equip",
        "KN,T,T,T,N,N,N,N,N,N,N,B\n"
        "Item_ID,Name,Category,Consume Type,AGI,+AGI,Sell Price,Level Requirement,Drop 1,Drop 2,Drop 3,Hide\n"
        "101,EQUIP.BRANCH,EQUIP.PARTS,,,,,,,,,\n"
        "102,EQUIP.SHOE,EQUIP.SYNTHETICS,,25,5,10225,31,,,,\n"
        "103,EQUIP.SHOE,EQUIP.SYNTHETICS,,,,,,,,,yes\n"
        "104,,EQUIP.REEL,,,,,,132,,10047,\n"
        "105,,EQUIP.FRAGMENT,,,,,,,,,\n"
        "106,,EQUIP.SOUL_STONE,,,,,,,,,\n"
        "107,,EQUIP.CONSUMABLES,EQUIP.GARBAGE,,,,,,,,\n"
        "108,,EQUIP.CONSUMABLES,EQUIP.SWEEP_TICKET,,,,,,,,\n"
        "109,,EQUIP.CONSUMABLES,,,,,,,,,\n"
        "110,,EQUIP.GOLD,,,,,,,,,\n"
        "599,EQUIP.BUCKLER,EQUIP.CONSUMABLES,,,,,,,,,\n");
    provideTable("equipcraft",
                 "KN,N,N,N,N,N,N\n"
                 "Item_ID,Components,Component1,Component2,Component3,Component2 Count,Expense\n"
                 "102,3,104,101,101,,18000\n"
                 "103,1,101,,,,\n"
                 "110,2,101,104,,2,\n");
    provideTable("fragment",
                 "KN,N,N,N,N\n"
                 "Product ID,Fragment ID,Fragment Count,Universal Fragment Count,Expense\n"
                 "1,106,30,,50000\n"
                 "104,105,20,3,6000\n");
    provideTable("hero_equip",
                 "KN,KN,N,N,N,N,N,N,N\n"
                 "Hero_ID,Quality,Equip1 ID,Equip2 ID,Equip3 ID,Equip4 ID,Equip5 ID,Equip6 ID,LvReq\n"
                 "1,1,101,101,101,101,101,101,2\n"
                 "1,2,,102,101,101,101,101,31\n"
                 "2,1,101,101,101,101,101,102,2\n");
  }
  ~Items() override { clearDataTable(); }
};

// Keeps order and repeats, so a component that is needed twice stands there twice.
std::vector<int> ids(const std::vector<Recipe::Component>& components) {
  std::vector<int> ids;
  for (const Recipe::Component& component : components) ids.push_back(component.id);
  return ids;
}

TEST_F(Items, BelongToFamilies) {
  struct Case {
    int id;
    std::optional<ItemCategory> category;
    ConsumeType consumeType;
  };
  // 111 has no row: it gets no category at all, but its consume type is still NONE, the same
  // answer as for a consumable without one.
  const Case cases[] = {{101, ItemCategory::PARTS, ConsumeType::NONE},
                        {102, ItemCategory::SYNTHETICS, ConsumeType::NONE},
                        {104, ItemCategory::REEL, ConsumeType::NONE},
                        {105, ItemCategory::FRAGMENT, ConsumeType::NONE},
                        {106, ItemCategory::SOUL_STONE, ConsumeType::NONE},
                        {107, ItemCategory::CONSUMABLES, ConsumeType::GARBAGE},
                        {108, ItemCategory::CONSUMABLES, ConsumeType::SWEEP_TICKET},
                        {109, ItemCategory::CONSUMABLES, ConsumeType::NONE},
                        {110, ItemCategory::SPECIAL, ConsumeType::NONE},
                        {111, std::nullopt, ConsumeType::NONE}};
  for (const Case& test : cases) {
    EXPECT_EQ(categoryOf(test.id), test.category) << test.id;
    EXPECT_EQ(consumeTypeOf(test.id), test.consumeType) << test.id;
  }
}

TEST_F(Items, TellWhatTheyGiveAndWhereTheyDrop) {
  auto scroll = itemProfile(104);
  ASSERT_TRUE(scroll);
  // The empty second drop is skipped and leaves no 0 behind.
  EXPECT_EQ(scroll->drops, (std::vector<int>{132, 10047}));
  auto shoes = itemProfile(102);
  ASSERT_TRUE(shoes);
  EXPECT_EQ(shoes->attributes[Attribute::AGI], 25);
  EXPECT_EQ(shoes->gains[Attribute::AGI], 5);
  EXPECT_EQ(shoes->sellPrice, 10225);
  EXPECT_EQ(shoes->levelRequirement, 31);
}

TEST_F(Items, AreMadeOfOthers) {
  auto recipe = recipeOf(102);
  ASSERT_TRUE(recipe);
  // 102 is made after a row of equipcraft, so its recipe is not one of fragments. 101 has a row
  // neither there nor among the fragments, hence no recipe.
  EXPECT_FALSE(recipe->ofFragments);
  EXPECT_EQ(ids(recipe->components), (std::vector<int>{104, 101, 101}));
  EXPECT_EQ(recipe->expense, 18000);
  EXPECT_FALSE(recipeOf(101));

  // Hidden products stay out, and one that needs two of the item comes once.
  EXPECT_EQ(productsOf(101), (std::vector<int>{102, 110}));
}

TEST_F(Items, AreComposedOfPieces) {
  // compositionWith looks up by the piece and compositionOf by the product. 102 is a product of
  // equipcraft alone, so the latter finds nothing for it.
  auto scroll = compositionWith(105);
  ASSERT_TRUE(scroll);
  EXPECT_EQ(scroll->product, 104);
  EXPECT_EQ(scroll->count, 20);
  EXPECT_EQ(scroll->universalCount, 3);
  EXPECT_EQ(scroll->expense, 6000);
  EXPECT_EQ(compositionWith(106)->product, 1);  // a soul stone makes a hero
  EXPECT_FALSE(compositionWith(101));
  EXPECT_FALSE(compositionOf(102));
}

TEST_F(Items, AreNeededByHeroesAtTheirRanks) {
  auto plan = rankPlan(1, 2);
  ASSERT_TRUE(plan);
  // An empty place stays as 0, so the index keeps telling which of the six places an item belongs
  // to.
  EXPECT_EQ(plan->items, (std::array<int, 6>{0, 102, 101, 101, 101, 101}));
  EXPECT_EQ(plan->levelRequirement, 31);
  EXPECT_FALSE(rankPlan(3, 1));
  EXPECT_FALSE(rankPlan(1, 3));
  const auto ranks = ranksThatNeed(102);
  // The size is asserted because the next lines index into the result, which would be out of
  // bounds if it were shorter.
  ASSERT_EQ(ranks.size(), 2u);
  EXPECT_EQ(std::pair(ranks[0].hero, ranks[0].rank), std::pair(1, 2));
  EXPECT_EQ(std::pair(ranks[1].hero, ranks[1].rank), std::pair(2, 1));
  EXPECT_TRUE(ranksThatNeed(104).empty());
}

TEST_F(Items, AreFoundByTheirName) {
  EXPECT_EQ(itemNamed(LSTR("EQUIP.BRANCH")), 101);
  // An id written as text is no name, and 0 stands for nothing found.
  EXPECT_EQ(itemNamed("101"), 0);
  EXPECT_EQ(itemNamed(LSTR("EQUIP.BUCKLER")), 0) << "the gold item has no name to go by";
}

TEST_F(Items, OutliveTheTablesTheyWereReadFrom) {
  auto before = itemProfile(101);
  clearDataTable();
  provideTable("equip", "KN,T\nItem_ID,Name\n101,EQUIP.OTHER\n");
  EXPECT_EQ(before->name, "EQUIP.BRANCH");
  // A lookup after the clearing must read the new row and not a record kept from the old table.
  EXPECT_EQ(itemProfile(101)->name, "EQUIP.OTHER");
  EXPECT_FALSE(itemProfile(102));
}

}  // namespace
