#include "tables/items.h"

#include <gtest/gtest.h>

#include "core/datatable.h"
#include "core/localstring.h"
#include "support/tables.h"
#include "tables/units.h"

using namespace qv;

namespace {

class Items : public testing::Test {
 protected:
  ~Items() override { clearDataTable(); }
};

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
  const Case cases[] = {{101, ItemCategory::PARTS, ConsumeType::NONE},
                        {247, ItemCategory::SYNTHETICS, ConsumeType::NONE},
                        {299, ItemCategory::REEL, ConsumeType::NONE},
                        {335, ItemCategory::FRAGMENT, ConsumeType::NONE},
                        {375, ItemCategory::SOUL_STONE, ConsumeType::NONE},
                        {384, ItemCategory::CONSUMABLES, ConsumeType::GARBAGE},
                        {390, ItemCategory::CONSUMABLES, ConsumeType::SWEEP_TICKET},
                        {599, ItemCategory::CONSUMABLES, ConsumeType::NONE},
                        {441, ItemCategory::SPECIAL, ConsumeType::NONE},
                        {158, std::nullopt, ConsumeType::NONE}};
  for (const Case& test : cases) {
    EXPECT_EQ(categoryOf(test.id), test.category) << test.id;
    EXPECT_EQ(consumeTypeOf(test.id), test.consumeType) << test.id;
  }
}

TEST_F(Items, TellWhatTheyGiveAndWhereTheyDrop) {
  auto scroll = itemProfile(299);
  ASSERT_TRUE(scroll);
  EXPECT_EQ(scroll->drops, (std::vector<int>{132, 154, 10047}));
  auto shoes = itemProfile(247);
  ASSERT_TRUE(shoes);
  EXPECT_EQ(shoes->attributes[Attribute::AGI], 25);
  EXPECT_EQ(shoes->gains[Attribute::AGI], 5);
  EXPECT_EQ(shoes->sellPrice, 10225);
  EXPECT_EQ(shoes->levelRequirement, 31);
}

TEST_F(Items, AreMadeOfOthers) {
  auto recipe = recipeOf(315);
  ASSERT_TRUE(recipe);
  EXPECT_FALSE(recipe->ofFragments);
  EXPECT_EQ(ids(recipe->components), (std::vector<int>{292, 292, 184, 170}));
  EXPECT_EQ(recipe->expense, 18000);
  EXPECT_FALSE(recipeOf(101));

  // Hidden products stay out, and one that needs two of the item comes once.
  EXPECT_EQ(productsOf(399), (std::vector<int>{417, 421}));
  EXPECT_EQ(productsOf(265), (std::vector<int>{411}));
  EXPECT_EQ(productsOf(250), (std::vector<int>{313}));
}

TEST_F(Items, AreComposedOfPieces) {
  auto scroll = compositionWith(323);
  ASSERT_TRUE(scroll);
  EXPECT_EQ(scroll->product, 299);
  EXPECT_EQ(scroll->count, 20);
  EXPECT_GE(scroll->universalCount, 3);
  EXPECT_EQ(scroll->expense, 6000);
  EXPECT_EQ(compositionWith(375)->product, 33);  // a soul stone makes a hero
  EXPECT_FALSE(compositionWith(335));
  EXPECT_FALSE(compositionOf(247));
}

TEST_F(Items, AreNeededByHeroesAtTheirRanks) {
  auto plan = rankPlan(20, 12);
  ASSERT_TRUE(plan);
  EXPECT_EQ(plan->items, (std::array<int, 6>{0, 414, 348, 309, 295, 422}));
  EXPECT_EQ(plan->levelRequirement, 87);
  EXPECT_FALSE(rankPlan(101, 1));
  EXPECT_FALSE(rankPlan(1, 13));
  EXPECT_EQ(ranksThatNeed(422).size(), 2 * heroIds().size());
  EXPECT_TRUE(ranksThatNeed(291).empty());
}

TEST_F(Items, AreFoundByTheirName) {
  EXPECT_EQ(itemNamed(LSTR("equip.2.0.0.038")), 405);
  EXPECT_EQ(itemNamed("405"), 0);
  EXPECT_EQ(itemNamed(LSTR("equip.2.0.0.599")), 0);
}

TEST_F(Items, OutliveTheTablesTheyWereReadFrom) {
  auto before = itemProfile(335);
  clearDataTable();
  provideTable("equip", "KN,T\nItem_ID,Name\n335,EQUIP.OTHER\n");
  EXPECT_EQ(before->name, "EQUIP.UNIVERSAL_DEBRIS");
  EXPECT_EQ(itemProfile(335)->name, "EQUIP.OTHER");
  EXPECT_FALSE(itemProfile(101));
}

}  // namespace
