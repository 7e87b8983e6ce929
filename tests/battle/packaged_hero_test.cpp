// What the packaged tables make of a hero, worked out by hand for one.
#include <gtest/gtest.h>

#include "battle/engine.h"

namespace qv::battle {

TEST(PackagedHero, ComesToItsAttributes) {
  using enum Attribute;
  // Provided tables are shared by the whole program, so leftovers of other tests go first. The
  // second clearing, after the engine has read them, keeps these from reaching later tests.
  clearDataTable();
  // It has no rank bonus and wears nothing.
  for (const char* table : {"UnitRank", "equip", "hero_equip", "enhancement"}) {
    // The tables exist but have headings only, without a row.
    provideDataTable(DataTable::parse(table, table, "KN\nID\n"));
  }
  BattleEngine engine(BattleTables::read());
  clearDataTable();
  HeroRecord record;
  record.tid = 1;
  record.level = 10;
  record.stars = 1;
  record.rank = 1;
  const Unit& unit = engine.UnitCreate(record, emCampPlayer);

  AttributeValues expected;
  // The first value is written as 54.0 to make the pairs hold doubles.
  for (auto [attribute, value] : {std::pair(STR, 54.0),
                                  {INT, 38},
                                  {AGI, 26},
                                  {HP, 1146},
                                  {MP, 1000},
                                  {AD, 86.8},
                                  {AP, 91.2},
                                  {ARM, 8.66},
                                  {MR, 3.8},
                                  {CRIT, 10.4},
                                  {PDM, 1},
                                  {TDM, 1}}) {
    expected[attribute] = value;
  }
  // Every attribute is compared, so one not listed above must have its default value.
  for (size_t i = 0; i < attributeCount; ++i) {
    EXPECT_NEAR(unit.attribs.values[i], expected.values[i], 1e-9) << attrib_names[i];
  }
}

}  // namespace qv::battle
