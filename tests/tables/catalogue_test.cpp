/*
 * Checks what the readers of units and skills make of small tables written into the tests. A test
 * hands its text to provideTable, the first row giving the kinds of the columns and the second
 * their heads, and then asks for a record or for a text built from one. The tables are shared by
 * the whole program, so the fixture clears them when a test ends and the next one starts without
 * them.
 */
#include <gtest/gtest.h>

#include "core/datatable.h"
#include "support/tables.h"
#include "tables/skillgroups.h"
#include "tables/units.h"

using namespace qv;

namespace {

class Catalogue : public testing::Test {
 protected:
  ~Catalogue() override { clearDataTable(); }
};

TEST_F(Catalogue, TellsHeroesFromMonsters) {
  struct Case {
    int id;
    bool hero, monster;
  };
  for (auto [id, hero, monster] : {Case{0, false, false},
                                   {1, true, false},
                                   {99, true, false},
                                   {100, false, false},
                                   {101, false, true}}) {
    EXPECT_EQ(isHeroId(id), hero) << id;
    EXPECT_EQ(isMonsterId(id), monster) << id;
  }
}

TEST_F(Catalogue, GivesTheGrowthOfAHeroByItsStars) {
  provideTable("Unit", "KN,S,N,N,N\nID,Main Attrib,+STR1,+STR5,+AGI1\n1,AGI,3.3,9.9,1.3\n");
  auto hero = unitProfile(1);
  ASSERT_TRUE(hero);
  // The second index is the number of stars: the column +STR5 fills growth[STR][5].
  const auto growth = [&](Attribute attribute) { return hero->growth[static_cast<size_t>(attribute)]; };
  EXPECT_EQ(growth(Attribute::STR)[1], 3.3);
  EXPECT_EQ(growth(Attribute::STR)[5], 9.9);
  EXPECT_EQ(growth(Attribute::AGI)[1], 1.3);
  EXPECT_EQ(hero->mainAttrib, Attribute::AGI);
}

TEST_F(Catalogue, RecordsOutliveTheTablesTheyWereReadFrom) {
  provideTable("Unit", "KN,S,T\nID,Puppet,Narrative\n1,Before.cha,HIS.STORY\n2,Other.cha,\n");
  provideTable("SkillGroup", "KN,KN,S\nCaster ID,Slot,Icon\n1,1,before.jpg\n");
  auto before = unitProfile(1);
  auto slot = skillSlot(1, 1);
  clearDataTable();
  provideTable("Unit", "KN,S\nID,Puppet\n1,Somebody.cha\n");
  // The handles taken before the clearing still read the old row, while a new lookup reads the new
  // table and finds no unit 2 there.
  EXPECT_EQ(before->puppet, "Before.cha");
  EXPECT_EQ(before->narrative, "HIS.STORY");
  EXPECT_EQ(slot->icon, "before.jpg");
  EXPECT_EQ(unitProfile(1)->puppet, "Somebody.cha");
  EXPECT_EQ(unitProfile(2), nullptr);
}

TEST_F(Catalogue, ShowsWhatASkillGainsWithItsLevel) {
  provideTable(
      "SkillGroup",
      "KN,KN,N,S,N,N,T,T,S,N,N,T,T,S,N,N,T,T\n"
      "Caster ID,Slot,Skill Group ID,Growth 1 Field,Growth 1 Value,Growth 1 Multiplier,Growth 1 Popup,"
      "Growth 1 Summary,Growth 2 Field,Growth 2 Value,Growth 2 Multiplier,Growth 2 Popup,Growth 2 "
      "Summary,Growth 3 Field,Growth 3 Value,Growth 3 Multiplier,Growth 3 Popup,Growth 3 Summary\n"
      "1,1,10,Basic Num,50,1,+#,## (#),ARM,-1.5,-1,,-#,Time,1,0,,never #\n");
  provideTable("Skill", "KN,KN,N,N\nSkill Group ID,Level,Basic Num,Buff ID\n10,0,100,5\n");
  provideTable("Buff", "KN,N\nID,ARM\n5,-1.5\n");
  // At level 10 the # of the first growth is 50 × 10 = 500 and that of the second 1.5 × 10 = 15,
  // its sign turned by the multiplier -1. The third has the multiplier 0 and leaves no line.
  EXPECT_EQ(skillGrowthText(*skillSlot(1, 1), 10), "550 (500)\n-15\n");
}

TEST_F(Catalogue, ShowsWhatOneMoreLevelBrings) {
  struct Case {
    double value, multiplier;
    const char* text;
  };
  for (auto [value, multiplier, text] :
       {Case{1, 1, "+1.0"}, {0.5, 1, "+0.5"}, {16.5, 1, "+16"}, {-1.5, -1, "+1.5"}}) {
    SkillSlot skill;
    // The first growth has no popup text and adds nothing, so the result comes from the second:
    // -1.5 × -1 shows as +1.5, and 16.5 is shown without its decimal.
    skill.growths = {{"Plus Ratio", 1, 1, "", ""}, {"Basic Num", value, multiplier, "+#", ""}};
    EXPECT_EQ(skillUpgradeText(skill), text);
  }
  EXPECT_EQ(skillUpgradeText({}), "");
}

}  // namespace
