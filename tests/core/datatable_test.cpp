/*
 * Parses small tables from text and checks typed cells, lookup by key and name, nested keys and
 * the wording of errors. The first line of a table gives the column types, the second the column
 * names, and the rows follow. No test here reads a table file from disk.
 */
#include "core/datatable.h"

#include <gtest/gtest.h>

#include "host/protect.h"

using namespace qv;

namespace {
auto parse(std::string_view content) {
  return DataTable::parse("Test", "tables/Test.csv", content);
}
}  // namespace

TEST(DataTable, ReadsTypedCellsAndFilesRowsUnderKeysAndNames) {
  // Windows line ends and an empty line between head and rows have to be accepted.
  auto table = parse(
      "KN,S,AN,B,AS,T\r\n"
      "ID,Name,Stages,Enable,Unlock,Title\r\n\r\n"
      "7,Foo,1;2,YES,a;b,UNIT.FOO\r\n"
      "8,,,1,,\r\n"
      "9,\"a, \"\"b\"\"\" dropped,0x10,y,c,\r\n");
  const DataRow* foo = table->row(7);
  ASSERT_NE(foo, nullptr);
  EXPECT_EQ(table->row("Foo"), foo);
  // The raw list has a 0 after each number, so 1;2 reads as 1, 0, 2, 0, while `integers` gives 1,
  // 2. An empty cell is a list of one 0.
  EXPECT_EQ((*foo)["Stages"], Value::list({1, 0, 2, 0}));
  EXPECT_EQ(foo->integers("Stages"), (std::vector<int>{1, 2}));
  EXPECT_EQ((*foo)["Unlock"], Value::list({"a", "b"}));
  EXPECT_TRUE(foo->flag("Enable"));
  EXPECT_EQ(foo->text("Title"), "UNIT.FOO");
  EXPECT_FALSE(table->row(8)->has("Name"));
  // YES sets a flag, a plain 1 does not.
  EXPECT_FALSE(table->row(8)->flag("Enable"));
  EXPECT_EQ((*table->row(8))["Stages"], Value::list({0}));
  // Doubled quotes become one, and what stands between the closing quote and the comma is left
  // out.
  EXPECT_EQ(table->row(9)->text("Name"), "a, \"b\"");
  EXPECT_EQ(table->row(9)->integers("Stages"), std::vector<int>{16});
  EXPECT_EQ(table->row(10), nullptr);
}

TEST(DataTable, NestsRowsByTheirKeyChain) {
  auto table = parse("KN,KS,N\nID,Event,Exp\n2,b,5\n1,a,3\n2,a,4\n");
  EXPECT_EQ(table->row(2, "a")->number("Exp"), 4);
  EXPECT_EQ(table->row(2, "c"), nullptr);
  // Two key columns need two keys: with the first alone there is no row, just the level with its
  // two entries.
  EXPECT_EQ(table->row(2), nullptr);
  EXPECT_EQ(table->level(2)->entries.size(), 2u);
  EXPECT_EQ(table->rows().size(), 3u);
}

TEST(DataTable, NamesFileAndLineOfAMistake) {
  for (auto [content, place] : std::vector<std::pair<const char*, const char*>>{
           {"KN,S\nID,Name\n1,\"open\n", "tables/Test.csv:3: unmatched \""},
           {"N,S\nID,Name\n1,a\n", "Primary key not found"},
           {"KN,B\nID,Enable\n1,y\n2\n", "tables/Test.csv:4: no cell for the column \"Enable\""}}) {
    try {
      parse(content);
      ADD_FAILURE() << "accepted: " << content;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find(place), std::string::npos) << error.what();
    }
  }
}

TEST(DataTable, ALaterRowReplacesOneWithTheSameKey) {
  host::setFailureHandler({});  // it is told, too
  auto table = parse("KN,S\nID,Name\n7,Foo\n7,Bar\n");
  EXPECT_EQ(table->row(7)->text("Name"), "Bar");
  // The old name still leads to the replaced row, so that row must stay alive although `rows` no
  // longer counts it.
  EXPECT_EQ(table->row("Foo")->text("Name"), "Foo");
  EXPECT_EQ(table->rows().size(), 1u);
}

TEST(DataTable, RefusesAColumnThatItLacks) {
  auto table = parse("KN,N\nID,Exp\n7,5\n");
  try {
    table->row(7)->integer("Chapter");
    ADD_FAILURE() << "accepted";
  } catch (const std::runtime_error& error) {
    EXPECT_STREQ(error.what(), "the table Test has no column \"Chapter\"");
  }
  // `has` answers false for an empty cell but throws for an unknown column, so a misspelt name
  // cannot pass as an empty cell.
  EXPECT_THROW(table->row(7)->has("Price " + std::to_string(1)), std::runtime_error);
}
