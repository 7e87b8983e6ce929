#include "core/text.h"

#include <gtest/gtest.h>

#include "core/literal.h"
#include "core/stringutil.h"

using namespace qv;

TEST(Text, FillsPatterns) {
  EXPECT_EQ(T("100%"), "100%");
  EXPECT_EQ(T("%s has %d of %05.1f%%", "Axe", 3.0, 2.25), "Axe has 3 of 002.2%");
  EXPECT_EQ(T("%d and %d", 1), "1 and %d");
  EXPECT_EQ(T("%s %n %999999999d", 1, 2, 3), "1 %n %999999999d");
  EXPECT_EQ(T("%d", "12"), "12");
}

TEST(Text, SplitsAndGroups) {
  using Pieces = std::vector<std::string>;
  EXPECT_EQ(SplitEx("a__b_", "_"), (Pieces{"a", "", "b"}));
  EXPECT_EQ(SplitEx("_a", "_"), (Pieces{"", "a"}));
  EXPECT_EQ(SplitEx("", "_"), Pieces{});
  for (auto [number, text] : std::vector<std::pair<double, std::string>>{{1234567, "1,234,567"},
                                                                         {-1234, "-1,234"},
                                                                         {999, "999"},
                                                                         {-999, "-999"},
                                                                         {12.7, "12"},
                                                                         {-0.5, "0"}}) {
    EXPECT_EQ(formatNumWithComma(number), text);
  }
}

TEST(Text, WritesJsonAndDumps) {
  EXPECT_EQ(
      getJson(Value::record({{"id", 7}, {"name", "ab\"\\"}, {"on", true}, {"list", Value::list({1, 2.5})}})),
      "{\"id\":7,\"name\":\"ab<quotation><slash>\",\"on\":true,\"list\":[1,2.5]}");
  EXPECT_EQ(getJson({}), "{}");
  EXPECT_EQ(getJson(Value::table(), true), "[]");
  EXPECT_EQ(getJson(Value::record({{1, 1}, {2, 2}, {4, 4}}), true), "{\"1\":1,\"2\":2,\"4\":4}");
  EXPECT_EQ(var_dump(5), "5");
  EXPECT_EQ(var_dump(Value::record({{"a", 1}})), "table[a=1,]\n{a = 1\n} \n");
  EXPECT_EQ(print_bytes("AB"), "41 42 ");
}

TEST(Text, ShortensTablesInTheLog) {
  EXPECT_EQ(textOf(Value::table()), "table[]");
  EXPECT_EQ(textOf(Value::record({{"a", Value::list({1})}, {"b", 2}})), "table[a=[1=1,],b=2,]");
  Value large = Value::table();
  for (int i = 0; i < 1000; ++i) large.append("word");
  std::string text = textOf(large);
  EXPECT_TRUE(text.ends_with("...]")) << text;
  EXPECT_LT(text.size(), 60u);
}

TEST(Text, ShowsThatANameIsLonger) {
  const std::string most = "Zo\u00eb of the Northern Hill";
  ASSERT_EQ(stringutil::len(most), 24);
  EXPECT_EQ(stringutil::foreignName(most), most);
  EXPECT_EQ(stringutil::foreignName(most + "s"), "Zo\u00eb of the Northern Hil\u2026");
}

TEST(Text, CountsWholeCharacters) {
  using namespace stringutil;
  std::string text =
      "\xE4\xB8\xAD\xC3\xA9"
      "ab";
  EXPECT_EQ(len(text), 4);
  EXPECT_EQ(sub(text, 2, 3),
            "\xC3\xA9"
            "a");
  EXPECT_EQ(sub("abcdef", 9, 12), "f");
  EXPECT_EQ(sub("abcdef", 4, 2), "");
  EXPECT_EQ(splitString(text, 1).second,
            "\xC3\xA9"
            "ab");
  EXPECT_EQ(cutBytes(text, 4), "\xE4\xB8\xAD");
  EXPECT_EQ(len("\xC3"), 1);
  EXPECT_DOUBLE_EQ(getTextureLen("ab\xE4\xB8\xAD", 20), 40.28);
  for (auto [limit, count] : std::vector<std::pair<double, int>>{{12, 2}, {13, 3}, {4, 0}, {30, 4}}) {
    EXPECT_EQ(getSplitPoint("abcd", 10, limit), count) << limit;
  }
}

TEST(Literal, EveryValueReadsBack) {
  std::string bytes;
  for (int i = 0; i < 256; ++i) bytes += static_cast<char>(i);
  Value value = Value::record({{"bytes", bytes},
                               {"reference", "#table: 3"},
                               {1, 0.1},
                               {2.5, -1e300},
                               {"inf", -std::numeric_limits<double>::infinity()},
                               {"flag", false},
                               {"tables", Value::list({Value::table(), Value::record({{"a\"b", "\\n"}})})}});
  EXPECT_EQ(readLiteral(serialize(value)), value);
}

TEST(Literal, NamesTheLineOfAMistake) {
  for (const char* text : {"{\n[1] = x,}", "{\n[1] = 1", "{\n[{}] = 1,}", "1\n2", "\n\"a", "\n\"\\x1g\""}) {
    try {
      readLiteral(text);
      ADD_FAILURE() << "accepted: " << text;
    } catch (const std::runtime_error& failure) {
      EXPECT_TRUE(std::string(failure.what()).starts_with("line 2: ")) << failure.what();
    }
  }
  EXPECT_THROW(readLiteral(std::string(100000, '{')), std::runtime_error);
}

TEST(Literal, ReadsJson) {
  Value value = readJson("{\"list\": [1, \"two\", null, {}], \"on\": true}");
  EXPECT_EQ(value["list"][2].text(), "two");
  EXPECT_TRUE(value["on"].flag());
  EXPECT_THROW(readJson("{"), std::runtime_error);
}
