/*
 * Checks the questions that screens ask about items and heroes: enchant levels, descriptions,
 * fragments, bag lists, summoning, stars and empty slots. The fixture first provides small tables
 * and then a player who owns the hero 3, and each test changes the bag, the hero's data or the
 * configuration and asks again. The answers are worked out from the tables and the player
 * together, so an expected number can be traced to a table row and to what the test has added. The
 * tables are cleared after each test.
 */
#include "player/readequip.h"

#include <gtest/gtest.h>

#include "core/localstring.h"
#include "core/message.h"
#include "player/heroslots.h"
#include "player/readhero.h"
#include "support/tables.h"

namespace qv {
namespace {

// A player in a small world: gear 101 to 105, a scroll 110 with its fragment 111, a banned and an invisible
// item, and soul stones for the heroes 3 (of one star), 7 (of two) and 9 (not offered).
class QueriesTest : public testing::Test {
 protected:
  void SetUp() override {
    provideTable("equip",
                 "KN,S,S,N,S,B,B,N,N,N,N,N,N,N,N,N,N,N,N,N,N\n"
                 "Item_ID,Name,Category,Quality,Consume Type,Invisible,Hide,Display Level,Enhance Value,"
                 "Level Requirement,STR,INT,AGI,HP,ARM,CDR,+STR,+INT,+AGI,+HP,+GS\n"
                 "101,A,EQUIP.PARTS,2,,,,1,4,1,4,4,4,0,-10,0,1,1,1,0,2\n"
                 "102,B,EQUIP.SYNTHETICS,3,,,,80,8,20,3,6,3,100,0,15,1,1,1,10,5\n"
                 "103,C,EQUIP.PARTS,1,,,,81,1,1,5,0,0,0,0,0,0,0,0,0,0\n"
                 "104,D,EQUIP.PARTS,1,,,yes,1,1,1,5,0,0,0,0,0,0,0,0,0,0\n"
                 "105,E,EQUIP.PARTS,1,,yes,,1,2,1,5,0,0,0,0,0,0,0,0,0,0\n"
                 "110,F,EQUIP.REEL,3,,,,1,20,1,,,,,,,,,,,\n"
                 "111,G,EQUIP.FRAGMENT,3,,,,1,1,1,,,,,,,,,,,\n"
                 "120,H,EQUIP.SOUL_STONE,3,,,,1,6,1,,,,,,,,,,,\n"
                 "121,I,EQUIP.SOUL_STONE,3,,,,1,6,1,,,,,,,,,,,\n"
                 "122,J,EQUIP.SOUL_STONE,3,,,,1,6,1,,,,,,,,,,,\n"
                 "130,K,EQUIP.CONSUMABLES,2,EQUIP.ENCHANTING,,,1,60,1,,,,,,,,,,,\n"
                 "131,L,EQUIP.CONSUMABLES,2,EQUIP.TONIC_PILLS,,,1,0,1,,,,,,,,,,,\n"
                 "335,EQUIP.UNIVERSAL_DEBRIS,EQUIP.FRAGMENT,3,,,,1,0,1,,,,,,,,,,,\n");
    // A universal count of 0 means that universal fragments cannot stand in, as for the soul
    // stones of the three heroes. The scroll 110 takes 5 fragments, of which up to 2 may be
    // universal.
    provideTable(
        "fragment",
        "KN,N,N,N,N\nProduct ID,Fragment ID,Fragment Count,Universal Fragment ID,Universal Fragment Count\n"
        "3,120,10,335,0\n7,121,30,335,0\n9,122,10,335,0\n110,111,5,335,2\n");
    // The prices are the experience that each level takes, not a running total: quality 3 needs
    // 10, then 20, then 30, so 60 in all.
    provideTable(
        "enhancement",
        "KN,N,N,N,N\nQuality,Max Level,Price 1,Price 2,Price 3\n1,0,0,0,0\n2,2,10,20,0\n3,3,10,20,30\n");
    provideTable("equipcraft", "KN,N\nItem_ID,Components\n102,2\n");
    provideTable(
        "hero_equip",
        "KN,KN,N,N,N,N,N,N\nHero_ID,Quality,Equip1 ID,Equip2 ID,Equip3 ID,Equip4 ID,Equip5 ID,Equip6 ID\n"
        "3,1,101,102,103,110,0,0\n7,1,101,101,0,0,0,0\n");
    // The two fragment columns are read from different rows. Summoning looks at the row of the
    // hero's initial stars, an upgrade at the row of the star to be reached. The hero 7 starts
    // with two stars and costs 30 stones; the hero 3, who has one star, needs the 20 from that
    // same row.
    provideTable("HeroStars",
                 "KN,N,N,N\nStars,Summon Fragments,Summon Price,Upgrade Fragments\n"
                 "1,10,100,0\n2,30,200,20\n3,80,300,50\n4,0,0,100\n5,0,0,150\n");
    provideTable(
        "Unit",
        "KN,B,N,N,S,S,N,N,N\n"
        "ID,Enable,Initial Stars,Initial Rank,Position Type,Hero Type,+STR2,+INT2,+AGI2\n"
        "3,yes,1,1,UNIT.REAR_ROW,HERO_EQUIP.INTELLIGENCE,1.5,2.5,3.5\n"
        "7,yes,2,1,UNIT.FRONT_ROW,HERO_EQUIP.STRENGTH,,,\n9,,1,1,UNIT.FRONT_ROW,HERO_EQUIP.AGILITY,,,\n"
        "101,,0,0,,,,,\n");
    provideTable("SkillGroup", "KN,KN,N\nCaster ID,Slot,Init Level\n3,1,1\n");
    who.announce = nullptr;
    who.setup(downmsg("user"));
    // The hero is added after the tables are in place, so that it belongs to this small world.
    who.addHero(3);
    hero = who.getHero(3);
  }
  // The tables do not belong to the fixture, so without this they would still be there for the
  // next test.
  void TearDown() override { clearDataTable(); }

  Player who;
  HeroPtr hero;
};

TEST_F(QueriesTest, ExperienceBecomesEnchantLevels) {
  struct Case {
    int exp;
    readequip::EnchantLevel expected;
  };
  // Item 102 has quality 3. Of 35 experience, 10 and 20 pay for two levels and 5 remain towards
  // the next 30. At the last level the experience stays at the full price, 30 of 30, and whatever
  // goes beyond 60 is dropped.
  for (const Case& each : {Case{0, {0, 0, 3, 10}},
                           {10, {1, 0, 3, 20}},
                           {35, {2, 5, 3, 30}},
                           {60, {3, 30, 3, 30}},
                           {999, {3, 30, 3, 30}}}) {
    readequip::EnchantLevel level = readequip::enchantLevel(102, each.exp);
    EXPECT_EQ(std::tuple(level.level, level.exp, level.maxLevel, level.next),
              std::tuple(each.expected.level, each.expected.exp, each.expected.maxLevel, each.expected.next))
        << each.exp;
    EXPECT_EQ(level.full(), each.exp >= 60) << each.exp;
  }
  // Nothing can be enhanced in an empty slot, so it counts as being at the maximum. That is why a
  // hero without gear has nothing to enhance.
  EXPECT_TRUE(readequip::checkMaxLevel(hero, 1));  // an empty slot
  EXPECT_FALSE(readequip::canHeroItemsEnhance(hero));
  // One short of the 60 that the three levels take, so the item can still be enhanced; the next
  // point ends that.
  hero->setItem(1, 102, 59);
  EXPECT_TRUE(readequip::canHeroItemsEnhance(hero));
  hero->setItem(1, 102, 60);
  EXPECT_FALSE(readequip::canHeroItemsEnhance(hero));
  // This asks something else than canHeroItemsEnhance: it holds for an item at its last level too.
  EXPECT_TRUE(readequip::checkEquipEnchant(hero));
}

TEST_F(QueriesTest, ItemsDescribeTheirAttributes) {
  const auto read = [](int id, int level) {
    std::string all;
    for (const readequip::AttributeLine& line : readequip::getDescription(id, level))
      all += line.text + "[" + line.bonus + "]" + line.suffix + "; ";
    return all;
  };
  const std::string three = LSTR("BASERES.STRENGTH_INTELLIGENCE_AGILITY");
  const std::string strength = LSTR("HERO_EQUIP.STRENGTH"), wits = LSTR("HERO_EQUIP.INTELLIGENCE"),
                    agility = LSTR("HERO_EQUIP.AGILITY"), health = LSTR("BASERES.MAXIMUM_HP"),
                    armour = LSTR("BASERES.PHYSICAL_ARMOR"),
                    saving = LSTR("BASERES.REDUCE_ENERGY_CONSUMPTION");
  // Strength, intelligence and agility are equal here, 4 each with the same bonus, so they share
  // one line. Level 3 gives 3 * 1 although quality 2 ends at level 2: the level is used as it is
  // given. A negative value brings its own sign, and the health of 0 gets no line.
  EXPECT_EQ(read(101, 3), three + " +4[+3]; " + armour + "-10[]; ");
  EXPECT_EQ(read(101, 0), three + " +4[]; " + armour + "-10[]; ");
  // Intelligence differs from the other two, so each has its own line, and there the bonus starts
  // with a space. Level 2 adds 2 * 1 to each and 2 * 10 to the health; the 15 percent have no
  // bonus.
  EXPECT_EQ(read(102, 2), strength + " +3[ +2]; " + wits + " +6[ +2]; " + agility + " +3[ +2]; " + health +
                              " +100[ +20]; " + saving + " +15%[]; ");
  // Nothing is merged here: strength, intelligence, agility and armour count one by one.
  EXPECT_EQ(readequip::getAttDesc(101).size(), 4u);
}

TEST_F(QueriesTest, FragmentsKnowWhatTheyMake) {
  EXPECT_EQ(readequip::getComposedID(111), 110);
  EXPECT_EQ(readequip::getComposedID(101), 0);
  who.addEquip(111, 4);
  who.addEquip(335, 9);
  readequip::FragmentAmount amount = readequip::getFragmentAmount(who, 111);
  // ufcan is the smaller of what the recipe allows and what the player has: of 9 universal
  // fragments 2 may be used.
  EXPECT_EQ(std::tuple(amount.need, amount.ufneed, amount.uftotal, amount.ufcan), std::tuple(5, 2, 9, 2));
  EXPECT_FALSE(readequip::isFragmentEnough(who, 111));  // universal ones do not count here
  who.addEquip(111, 1);
  EXPECT_TRUE(readequip::isFragmentEnough(who, 111));
  // Far more than the 10 stones that the hero costs, so the refusal cannot come from a lack of
  // them.
  who.addEquip(120, 500);
  EXPECT_FALSE(readequip::canCompose(who, 3)) << "the hero is there already";
}

template <typename Entry>
std::vector<int> ids(const std::vector<Entry>& list) {
  std::vector<int> all;
  for (const Entry& entry : list) all.push_back(entry.id);
  return all;
}

TEST_F(QueriesTest, TheBagIsSortedAndLeavesOutWhatIsClosed) {
  for (int id : {101, 105, 110, 111, 120, 130, 131, 335, 102}) who.addEquip(id, 2);
  readequip::BagLists bag = readequip::classify(who);
  // 105 is invisible and missing, and the fragments 111 and 335 have lists of their own.
  EXPECT_EQ(ids(bag.items.all), (std::vector<int>{102, 131, 130, 120, 110, 101}));
  EXPECT_EQ(ids(bag.items.equip), (std::vector<int>{102, 101}));
  EXPECT_EQ(ids(bag.items.consume), (std::vector<int>{131, 130}));
  EXPECT_EQ(ids(bag.items.stone), (std::vector<int>{120}));
  // The universal fragment makes nothing by itself and is filed with the equipment; 111 goes with
  // the scrolls because its product 110 is one.
  EXPECT_EQ(ids(bag.fragments.equip), (std::vector<int>{335}));
  ASSERT_EQ(ids(bag.fragments.scroll), (std::vector<int>{111}));
  EXPECT_EQ(bag.fragments.scroll[0].makeId, 110);
  EXPECT_EQ(bag.fragments.scroll[0].needAmount, 5);

  // 131 and 335 have an enhance value of 0 and are no material. The soul stone 120 is left out in
  // spite of its 6, and so is the invisible 105. Behind 130 the values rise: 1, 4, 8, 20.
  EXPECT_EQ(ids(readequip::getMaterialList(who)), (std::vector<int>{130, 111, 101, 102, 110}));
  // Unlike the bag, this list does hold the invisible 105.
  EXPECT_EQ(ids(readequip::classifyEquip(who).at("ALL")), (std::vector<int>{101, 105, 102}));
  EXPECT_EQ(ids(readequip::classifyEquip(who).at("HP")), (std::vector<int>{102}));

  Message config = downmsg("global_config");
  config["_module_switch"]["_ban_item"] = std::vector<std::int64_t>{101, 130};
  who.global_config = config;
  // A ban hides what the player owns from the lists without taking it away. Of the two banned
  // items 130 is no equipment, so the last list loses 101 alone.
  EXPECT_EQ(ids(readequip::classify(who).items.all), (std::vector<int>{102, 131, 120, 110}));
  EXPECT_EQ(ids(readequip::getMaterialList(who)), (std::vector<int>{111, 102, 110}));
  EXPECT_EQ(ids(readequip::classifyEquip(who).at("ALL")), (std::vector<int>{105, 102}));
}

TEST_F(QueriesTest, SoulStonesLeadToHeroesAndStars) {
  EXPECT_EQ(readhero::getStoneNeed(who, 3), 20);
  EXPECT_EQ(readhero::getStoneNeed(who, 7), 30);
  EXPECT_EQ(readhero::getSummonCost(7), 200);
  // The hero 9 is not enabled and has no stones yet, so he is not listed as missing.
  EXPECT_EQ(readhero::getMissList(who), (std::vector<int>{7}));
  EXPECT_FALSE(readhero::canSummonHero(who));
  // Ten stones are the price of a hero of one star. They let the hero 9 be summoned although he is
  // not enabled, while 12 of 30 are too few for the hero 7.
  who.addEquip(122, 10);
  who.addEquip(121, 12);
  EXPECT_EQ(readhero::getStoneLack(who, 7), 18);
  EXPECT_TRUE(readhero::canSummonHero(who));
  // Brings the money to one less than the price, whatever the player had before.
  who.addMoney(readhero::getSummonCost(9) - who.money() - 1);
  EXPECT_FALSE(readhero::canPaySummon(who));
  who.addMoney(1);
  EXPECT_TRUE(readhero::canPaySummon(who));

  std::vector<int> order;
  for (const readhero::HeroEntry& entry : readhero::getAllListWithMiss(who)) order.push_back(entry.tid);
  EXPECT_EQ(order, (std::vector<int>{9, 3, 7})) << "those who can be summoned, the own ones, the others";

  who.addEquip(120, 999);
  EXPECT_TRUE(readhero::canEvolve(who, *hero));
  // There is no row for a sixth star, so no need can be named, and 999 stones do not help.
  hero->data["_stars"] = 5;
  EXPECT_EQ(readhero::getStoneNeed(who, 3), std::nullopt);
  EXPECT_FALSE(readhero::canEvolve(who, *hero));
}

TEST_F(QueriesTest, HeroesAskForWhatWouldImproveThem) {
  const std::vector<HeroPtr> team{hero};
  EXPECT_FALSE(readhero::canHeroWearEquip(who, team));
  who.addEquip(102, 1);
  EXPECT_FALSE(readhero::canHeroWearEquip(who, team)) << "it needs level 20";
  hero->data["_level"] = 20;
  EXPECT_TRUE(readhero::canHeroWearEquip(who, team));
  // The fragment 111 leads to the scroll 110, which the hero 3 has in the fourth place of his row.
  EXPECT_EQ(readequip::getEquipableHeroList(who, 111), team) << "for the scroll that it makes";
  // 35 experience make level 2, and the slot that asked for 102 is filled now.
  hero->setItem(2, 102, 35);
  EXPECT_FALSE(readhero::canHeroWearEquip(who, team));
  // Two levels with a +GS of 5 each. The item's own 100 health is not part of the next sum either.
  EXPECT_DOUBLE_EQ(readhero::getHeroEquipgs(*hero), 10);
  EXPECT_DOUBLE_EQ(readhero::getHeroEquiphp(*hero), 2 * (19 + 10));

  EXPECT_FALSE(canAdvance(*hero)) << "with empty slots";
  // The slots need to be filled, but not with what the hero's row names: its second place asks for
  // 102.
  for (int slot = 1; slot <= 6; ++slot) hero->setItem(slot, 101, 0);
  EXPECT_TRUE(canAdvance(*hero));
  // At rank 10 a hero cannot advance, even with six items on.
  hero->data["_rank"] = 10;
  EXPECT_FALSE(canAdvance(*hero));
}

TEST_F(QueriesTest, GrowthFollowsTheStars) {
  // One star less than the hero's single star leaves none, and for that there is no growth.
  EXPECT_FALSE(readhero::getGrowth(*hero, -1));
  // 3 - 1 gives the columns +STR2, +INT2 and +AGI2.
  hero->data["_stars"] = 3;
  auto growth = readhero::getGrowth(*hero, -1);
  ASSERT_TRUE(growth);
  EXPECT_EQ(std::tuple(growth->STR, growth->INT, growth->AGI), std::tuple(1.5, 2.5, 3.5));
}

TEST_F(QueriesTest, StagesAdmitSomeHeroes) {
  who.addHero(7);
  who.getHero(7)->data["_level"] = 30;
  const auto admitted = [&](const readhero::HeroLimit& limit) {
    std::vector<int> list;
    for (const readhero::HeroEntry& entry : readhero::getAllListWithLimit(who, limit))
      list.push_back(entry.tid);
    return list;
  };
  EXPECT_EQ(admitted({}), (std::vector<int>{7, 3}));
  // The limit itself is admitted: the hero 7 is at level 30 exactly.
  EXPECT_EQ(admitted({"level", 30}), (std::vector<int>{7}));
  EXPECT_EQ(admitted({"Hero Type", "HERO_EQUIP.INTELLIGENCE"}), (std::vector<int>{3}));
  // The hero 7 stands in the front row and the hero 3 in the rear one; the group at 1 is there
  // although it is empty.
  readhero::HeroGroups rows = readhero::classifyByPos(readhero::getAllList(who));
  EXPECT_EQ(std::tuple(rows[0].size(), rows[1].size(), rows[2].size()), std::tuple(1u, 0u, 1u));
}

TEST_F(QueriesTest, OneItemFillsOneOfTwoEqualSlots) {
  who.addHero(7);
  const auto states = [this] {
    const Hero& twin = *who.getHero(7);
    return std::pair(getHeroEquipState(who, twin, 1).state, getHeroEquipState(who, twin, 2).state);
  };
  // The first two places of the hero 7 both ask for 101. A single one is promised to the first
  // slot, so the second must not count it again.
  who.addEquip(101);
  EXPECT_EQ(states(), std::pair(SlotState::canWear, SlotState::notHave));
  who.addEquip(101);
  EXPECT_EQ(states(), std::pair(SlotState::canWear, SlotState::canWear));
}

}  // namespace
}  // namespace qv
