/*
 * Checks the filling of patterns, the rules for numbers and plurals in six languages, string
 * helpers that count characters and not bytes, and the writing and reading of values. `T` depends
 * on the current language, which is shared by the process, so the language test ends in en-US.
 * What `serialize` writes, `readLiteral` must read back unchanged.
 */
#include "core/text.h"

#include <gtest/gtest.h>

#include <map>

#include "core/literal.h"
#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/writing.h"

using namespace qv;

TEST(Text, FillsPatterns) {
  EXPECT_EQ(T("100%"), "100%");
  // 2.25 lies exactly between 2.2 and 2.3 and goes to the even digit; zeros fill it to five
  // characters.
  EXPECT_EQ(T("%s has %d of %05.1f%%", "Axe", 3.0, 2.25), "Axe has 3 of 002.2%");
  // A place without an argument stays as written, and so do an unknown letter and an absurd width
  // below.
  EXPECT_EQ(T("%d and %d", 1), "1 and %d");
  EXPECT_EQ(T("%s %n %999999999d", 1, 2, 3), "1 %n %999999999d");
  EXPECT_EQ(T("%d", "12"), "12");
}

TEST(Text, WritesAsTheLanguageOfThePlayerDoes) {
  struct Case {
    const char* language;
    std::string number, share, one, few, many;
  };
  const std::map<std::string, std::string> texts{
      {"en-US", "%d {stone|stones}"},        {"de-DE", "%d {Stein|Steine}"},
      {"ru-RU", "%d {камень|камня|камней}"}, {"tr-TR", "%d taş"},
      {"pt-BR", "%d {pedra|pedras}"},        {"ko-KR", "돌 %d개"}};
  // The column `few` holds the form for 0. Russian takes its third form for 0 and 11, Portuguese
  // the singular for 0, and Turkish puts the percent sign first.
  for (const Case& each : {Case{"en-US", "1,234,567.5", "12%", "1 stone", "0 stones", "11 stones"},
                           Case{"de-DE", "1.234.567,5", "12%", "1 Stein", "0 Steine", "11 Steine"},
                           Case{"ru-RU", "1\u00a0234\u00a0567,5", "12%", "1 камень", "0 камней", "11 камней"},
                           Case{"tr-TR", "1.234.567,5", "%12", "1 taş", "0 taş", "11 taş"},
                           Case{"pt-BR", "1.234.567,5", "12%", "1 pedra", "0 pedra", "11 pedras"},
                           Case{"ko-KR", "1,234,567.5", "12%", "돌 1개", "돌 0개", "돌 11개"}}) {
    setCurrentLanguage(each.language);
    const std::string& stones = texts.at(each.language);
    EXPECT_EQ(T("%.1f", 1234567.5), each.number);
    EXPECT_EQ(percentText(12), each.share);
    EXPECT_EQ(T(stones, 1), each.one);
    EXPECT_EQ(T(stones, 0), each.few);
    EXPECT_EQ(T(stones, 11), each.many);
  }
  setCurrentLanguage("ru-RU");
  // Each group goes by its own number: 22 takes the second form, 5 the third.
  EXPECT_EQ(T("%d {раз|раза|раз}, %d {раз|раза|раз}", 22, 5), "22 раза, 5 раз");
  setCurrentLanguage("en-US");
  // A group that stands before the number goes by the one that follows.
  EXPECT_EQ(T("{Stone|Stones} left: %d", 1), "Stone left: 1");
  EXPECT_EQ(T("%2$s has %1$d", 1000, "Axe"), "Axe has 1,000");
  // `%i` writes no separators, which a year needs; `%d` would give 2,026.
  EXPECT_EQ(T("In %i", 2026), "In 2026");
}

TEST(Text, SplitsAndGroups) {
  using Pieces = std::vector<std::string>;
  // Empty pieces at the front and in the middle are kept, one at the end is not, and an empty text
  // has no pieces at all.
  EXPECT_EQ(SplitEx("a__b_", "_"), (Pieces{"a", "", "b"}));
  EXPECT_EQ(SplitEx("_a", "_"), (Pieces{"", "a"}));
  EXPECT_EQ(SplitEx("", "_"), Pieces{});
  // Fractions are cut, not rounded, and -0.5 must not become "-0".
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
  // Quotes and backslashes are written as words in angle brackets, not with JSON escapes.
  EXPECT_EQ(
      getJson(Value::record({{"id", 7}, {"name", "ab\"\\"}, {"on", true}, {"list", Value::list({1, 2.5})}})),
      "{\"id\":7,\"name\":\"ab<quotation><slash>\",\"on\":true,\"list\":[1,2.5]}");
  EXPECT_EQ(getJson({}), "{}");
  EXPECT_EQ(getJson(Value::table(), true), "[]");
  // The keys 1, 2, 4 have a gap, so this stays an object even where lists are asked for.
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
  // 24 characters in 25 bytes, the longest name shown whole. One more letter leaves the first 23
  // and the ellipsis, again 24.
  const std::string most = "Zo\u00eb of the Northern Hill";
  ASSERT_EQ(stringutil::len(most), 24);
  EXPECT_EQ(stringutil::foreignName(most), most);
  EXPECT_EQ(stringutil::foreignName(most + "s"), "Zo\u00eb of the Northern Hil\u2026");
}

TEST(Text, CountsWholeCharacters) {
  using namespace stringutil;
  // The literal is split because a and b are hex digits and would be read as part of the escape
  // before them.
  std::string text =
      "\xE4\xB8\xAD\xC3\xA9"
      "ab";
  EXPECT_EQ(len(text), 4);
  EXPECT_EQ(sub(text, 2, 3),
            "\xC3\xA9"
            "a");
  // A start beyond the end moves back to the last character, while an end before the start gives
  // nothing.
  EXPECT_EQ(sub("abcdef", 9, 12), "f");
  EXPECT_EQ(sub("abcdef", 4, 2), "");
  EXPECT_EQ(splitString(text, 1).second,
            "\xC3\xA9"
            "ab");
  // The fourth byte would be half of the second character, so just the first, of three bytes, is
  // kept.
  EXPECT_EQ(cutBytes(text, 4), "\xE4\xB8\xAD");
  // A sequence that breaks off counts as one character and must not lead the count past the end of
  // the text.
  EXPECT_EQ(len("\xC3"), 1);
  EXPECT_DOUBLE_EQ(getTextureLen("ab\xE4\xB8\xAD", 20), 40.28);
  for (auto [limit, count] : std::vector<std::pair<double, int>>{{12, 2}, {13, 3}, {4, 0}, {30, 4}}) {
    EXPECT_EQ(getSplitPoint("abcd", 10, limit), count) << limit;
  }
}

TEST(Literal, EveryValueReadsBack) {
  // All 256 bytes, among them zero, quotes and line breaks, and bytes that are not valid UTF-8.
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
  // The mistake is on the second line each time: an unknown word, a table left open, a table as
  // key, a second value, an open string and a bad hex digit.
  for (const char* text : {"{\n[1] = x,}", "{\n[1] = 1", "{\n[{}] = 1,}", "1\n2", "\n\"a", "\n\"\\x1g\""}) {
    try {
      readLiteral(text);
      ADD_FAILURE() << "accepted: " << text;
    } catch (const std::runtime_error& failure) {
      EXPECT_TRUE(std::string(failure.what()).starts_with("line 2: ")) << failure.what();
    }
  }
  // A reader that went deeper without a limit would use up the stack here instead of throwing.
  EXPECT_THROW(readLiteral(std::string(100000, '{')), std::runtime_error);
}

TEST(Literal, ReadsJson) {
  Value value = readJson("{\"list\": [1, \"two\", null, {}], \"on\": true}");
  // Lists count from 1, so "two" is number 2.
  EXPECT_EQ(value["list"][2].text(), "two");
  EXPECT_TRUE(value["on"].flag());
  EXPECT_THROW(readJson("{"), std::runtime_error);
  // The brackets are all closed, so the depth is the one thing left to refuse.
  EXPECT_THROW(readJson(std::string(100000, '[') + std::string(100000, ']')), std::runtime_error);
}
