/*
 * Checks how texts are measured, broken into lines, shrunk, drawn and put into labels, with and
 * without tags. Fonts decide the real widths, so the tests mostly compare texts with one another
 * or take the width of a line from a measured sample. Where the drawing itself matters, helpers
 * read gaps and middles of words from the ink columns of a drawn line. Labels are used without a
 * scene or frames, as their sizes have to be right as soon as something is set.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/font.h"
#include "engine/htmllabel.h"
#include "engine/label.h"
#include "engine/readingorder.h"

namespace engine {
namespace {

// The texts stand at size 20, and a width of 0 sets no limit.
std::vector<std::string> linesOf(std::string_view text, double width) {
  std::vector<std::string> lines;
  for (const auto& line : layOutText(text, "", 20, width).lines) lines.push_back(line.text);
  return lines;
}

TEST(Text, ShrinksToItsRoomBeforeAWordBreaks) {
  const double hero = measureText("hero", "", 20).width;
  Label label("hero", "", 20);
  label.setDimensions({hero * 0.8, 0});
  label.setRoom({hero * 0.8, 100});
  EXPECT_LE(label.shownSize(), 16);
  EXPECT_LT(label.contentSize().height, 20) << "one line";
  // Twice as long, the word would need 20 * 0.4 = 8 to stand in one line, so it breaks instead and
  // keeps at least 10.
  label.setText("herohero");
  EXPECT_GE(label.shownSize(), 10) << "nobody could read it in one line";
}

TEST(Text, LosesItsEndBeforeItsLettersGetTooSmall) {
  Label label("Stra\u00dfenb\u00e4ckerinnung", "", 20);
  const double whole = label.contentSize().width;
  label.setRoom({whole / 2, 0});
  EXPECT_NEAR(label.shownSize(), 10, 0.1);
  // A fifth of the width would need size 4. The size stops at readableSize instead and the end of
  // the text is cut off; a shorter text set later grows again.
  label.setRoom({whole / 5, 0});
  EXPECT_EQ(label.shownSize(), readableSize);
  EXPECT_LE(label.contentSize().width, whole / 5);
  EXPECT_GT(label.contentSize().width, whole / 10) << "as much as has room is left";
  label.setText("Stra\u00dfe");
  EXPECT_GT(label.shownSize(), readableSize);
}

TEST(Text, BreaksAtBlanksNewLinesAndWideCharacters) {
  using Lines = std::vector<std::string>;
  const double hero = measureText("hero", "", 20).width;
  EXPECT_EQ(linesOf("hero hero", 0), (Lines{"hero hero"}));
  EXPECT_EQ(linesOf("hero hero", hero * 1.5), (Lines{"hero", "hero"}));
  EXPECT_EQ(linesOf("a\n\nb", 0), (Lines{"a", "", "b"}));
  // The tab and the carriage return each become a blank, and the blank before a new line stays.
  EXPECT_EQ(linesOf("a\tb\r\nc", 0), (Lines{"a b ", "c"}));
  EXPECT_EQ(linesOf("hero", hero * 0.6).size(), 2u) << "a word that does not fit breaks anywhere";
  // Four W are wider than the whole line, so the word moves down first and breaks there, rather
  // than filling up the line of the i.
  EXPECT_EQ(linesOf("i WWWW", measureText("i WWW", "", 20).width), (Lines{"i", "WWW", "W"}))
      << "nor does it fit into the next line";
  EXPECT_EQ(linesOf("英雄集结", measureText("英雄", "", 20).width + 1), (Lines{"英雄", "集结"}));
  // The first two characters would fit, but leave the stop to begin the next line, so the second
  // moves down with it.
  EXPECT_EQ(linesOf("英雄.", measureText("英雄", "", 20).width + 1), (Lines{"英", "雄."}))
      << "no line begins with a stop";
  EXPECT_EQ(linesOf("영웅 집결.", measureText("영웅 집", "", 20).width + 1), (Lines{"영웅", "집결."}))
      << "Korean words stay whole";
  EXPECT_EQ(linesOf("", 100), (Lines{""}));
}

TEST(Text, NoWordStandsAloneInTheLastLine) {
  using Lines = std::vector<std::string>;
  // Each text is laid out as wide as its sample. Filling the lines greedily would leave "star."
  // alone behind "Each fallen hero costs a"; instead the "a" moves down to join it. A newline in
  // the text is kept, so "once" does stay alone.
  const struct {
    const char* text;
    const char* widest;  // what has room in a line
    Lines lines;
  } cases[] = {
      {"Each fallen hero costs a star.", "Each fallen hero costs a", {"Each fallen hero costs", "a star."}},
      {"One more time for 5 \u2605", "One more time for 5", {"One more time for", "5 \u2605"}},
      {"Heroes gather\nat the old gate today",
       "at the old gate",
       {"Heroes gather", "at the old", "gate today"}},
      {"Heroes gather at\nonce", "Heroes gather at", {"Heroes gather at", "once"}},
      {"Go unforgettably far", "Go unforgettably", {"Go unforgettably", "far"}},
      {"Heroines a heroines!", "Heroines a", {"Heroines a", "heroines!"}},
      {"A hero unforgettable", "unforgett", {"A hero", "unforgett", "able"}},
      {"Heroes a        hero", "Heroes a", {"Heroes a", "hero"}},
      {"영웅들이 광장에 모두 집결.", "영웅들이 광장에 모두", {"영웅들이 광장에", "모두 집결."}},
      {"오늘 광장에서 【축제】 시작!", "오늘 광장에서 【축제】", {"오늘 광장에서", "【축제】 시작!"}},
  };
  for (const auto& [text, widest, lines] : cases)
    EXPECT_EQ(linesOf(text, measureText(widest, "", 20).width), lines) << text;
}

TEST(Text, SizesGrowEvenlyWithTheFontSize) {
  const Size small = measureText("Heroes gather", "", 10);
  const Size large = measureText("Heroes gather", "", 30);
  EXPECT_NEAR(large.width, small.width * 3, 0.01);
  EXPECT_NEAR(large.height, small.height * 3, 0.01);
  // Widths of 0 would pass the two comparisons above.
  EXPECT_GT(small.width, 50);
}

TEST(Text, AClockKeepsItsWidthWhileItRuns) {
  // In a clock the narrow 1 gets the room of the other digits, so the text does not jump as the
  // seconds run. Plain digits and a time of day keep their own widths.
  const double width = measureText("in 20:08:59", "", 20).width;
  EXPECT_DOUBLE_EQ(measureText("in 11:11:11", "", 20).width, width);
  EXPECT_LT(measureText("11111111", "", 20).width, measureText("20085900", "", 20).width);
  EXPECT_EQ(drawLine("1:18", "", 24).width, drawLine("2:08", "", 24).width) << "drawn as it was measured";
  EXPECT_DOUBLE_EQ(measureText("11:00", "", 20).width, measureText("10:59", "", 20).width);
  EXPECT_LT(measureText("at 11:00", "", 20).width, measureText("at 20:00", "", 20).width) << "a time of day";
}

// From the end, in pixels.
std::vector<int> gapsBetweenLetters(const Coverage& line) {
  // Blank columns at the right end count as the first gap; those before the first letter are left
  // out, as no ink follows. Ink, two blanks, ink, one blank gives 1, 2.
  std::vector<int> gaps;
  int blank = 0;
  for (int x = line.width - 1; x >= 0; --x) {
    bool hasInk = false;
    for (int y = 0; y < line.height; ++y) hasInk |= line.alpha[size_t(y * line.width + x)] > 0;
    if (hasInk && blank > 0) gaps.push_back(blank);
    blank = hasInk ? 0 : blank + 1;
  }
  return gaps;
}
// Though pairs such as "AV" move together.
TEST(Text, AClockHoldsTogetherBehindAnyWords) {
  const std::vector<int> alone = gapsBetweenLetters(drawLine("04:52", "", 48));
  const std::vector<int> behind = gapsBetweenLetters(drawLine("AVAVAVAVAVAV 04:52", "", 48));
  ASSERT_GE(alone.size(), 4u);
  ASSERT_GE(behind.size(), alone.size());
  // Both lines end with the clock, so gaps counted from the end belong together, whatever stands
  // before it.
  for (size_t gap = 0; gap < alone.size(); ++gap) EXPECT_NEAR(behind[gap], alone[gap], 1);
}

TEST(Text, NoLetterIsDrawnIntoTheOneBefore) {
  for (const auto& [first, second] : {std::pair{"бъ", "я"}, {"бь", "я"}}) {
    const Coverage both = drawLine(std::string(first) + second, "", 48);
    EXPECT_GE(both.width, drawLine(first, "", 48).width + drawLine(second, "", 48).width) << first << second;
  }
}

TEST(Text, AMarkStandsOverItsLetterAndTakesNoRoom) {
  EXPECT_LE(drawLine("u\u0308", "", 48).width, measureText("u\u0308", "", 48).width + 1);
  EXPECT_NEAR(drawnWidth("영\u0308웅", "", 48), drawnWidth("영웅", "", 48), 1) << "no font has both";
  EXPECT_EQ(drawLine("שָׁל", "", 48).width, drawLine("של", "", 48).width);
}

// The middles of the words, which stand apart by more than the letters of one.
std::vector<double> middlesOfWords(const Coverage& line) {
  constexpr int gap = 4;
  std::vector<double> middles;
  double ink = 0, moment = 0;
  int blank = 0;
  // Runs gap columns past the line, so that the last word is closed too; these count as blank and
  // are never read.
  for (int x = 0; x < line.width + gap; ++x) {
    double column = 0;
    for (int y = 0; x < line.width && y < line.height; ++y) column += line.alpha[size_t(y * line.width + x)];
    ink += column;
    moment += column * x;
    blank = column > 0 ? 0 : blank + 1;
    if (blank < gap || ink == 0) continue;
    // The middle is weighted by ink and so finer than a pixel: ink of 100 in column 10 and 300 in
    // column 11 gives 4300 / 400 = 10.75.
    middles.push_back(moment / ink);
    ink = moment = 0;
  }
  return middles;
}
TEST(Text, WordsStandEvenlyApart) {
  for (const char* line :
       {"no no no no no no", "но но но но но но", "но, но, но, но, но, но", "오 오 오 오 오 오"}) {
    SCOPED_TRACE(line);
    const std::vector<double> middles = middlesOfWords(drawLine(line, "", 24));
    ASSERT_EQ(middles.size(), 6u);
    const double step = middles[1] - middles[0];
    // The last word is left out: in one of the lines it has no comma, which shifts its middle.
    for (size_t word = 2; word < 5; ++word) EXPECT_NEAR(middles[word] - middles[word - 1], step, 0.25);
  }
}

// The blank columns before the last word.
int lastGap(const Coverage& line) {
  const auto hasInk = [&](int x) {
    for (int y = 0; y < line.height; ++y) {
      if (line.alpha[size_t(y * line.width + x)]) return true;
    }
    return false;
  };
  int widest = 0, last = 0, blank = 0;
  for (int x = 0; x < line.width; ++x) {
    blank = hasInk(x) ? 0 : blank + 1;
    widest = std::max(widest, blank);
    // Blanks up to half the widest seen so far are taken for gaps between letters. With 12 as the
    // widest, runs of 3 are ignored, while one of 10 before the number sets last to 10.
    if (blank > widest / 2) last = blank;
  }
  return last;
}
TEST(Text, ANumberStandsAsFarFromALongTextAsFromAShortOne) {
  EXPECT_NEAR(lastGap(drawLine("Герои отдохнут через 30", "", 48)), lastGap(drawLine("через 30", "", 48)), 1);
}

// A character without a shape of its own would be drawn as the same box as any other.
TEST(Text, ShowsLettersOfAllLanguages) {
  const char* const pairs[][2] = {{"영", "웅"}, {"칦", "펲"}, {"Г", "Ж"}, {"【", "】"}, {"英", "雄"},
                                  {"ก", "ข"},   {"ế", "ı"},   {"ह", "म"}, {"😀", "🎉"}};
  for (const auto& [first, second] : pairs) {
    const Coverage one = drawLine(first, "", 24);
    const Coverage other = drawLine(second, "", 24);
    EXPECT_FALSE(one.alpha.empty()) << first;
    EXPECT_NE(one.alpha, other.alpha) << first << second;
  }
}

TEST(Text, WhatRunsToTheLeftIsTurnedAroundButForItsNumbers) {
  // The word is reversed and the number keeps its order; the brackets are mirrored, so they still
  // enclose it.
  EXPECT_EQ(fromLeftToRight(U"שלום (10:00)"), U"(10:00) םולש");
  EXPECT_EQ(fromLeftToRight(U"hero שלום"), U"hero םולש");
  EXPECT_EQ(fromLeftToRight(U"لا"), U"\uFEFB") << "two letters in one shape";
  EXPECT_EQ(fromLeftToRight(U"hero 영웅"), U"hero 영웅");
}

TEST(Text, BrokenUtf8IsShownAsQuestionMarks) {
  // FF begins no letter, and C3 wants a second byte that is missing, so each gives one mark.
  EXPECT_EQ(codePoints("a\xFF\xC3"), U"a??");
  EXPECT_EQ(codePoints("é영"), U"é영");
  // The two bytes would give 1 * 64 + 1 = 65, the letter A, which has to be written in one byte.
  EXPECT_EQ(codePoints("\xC1\x81"), U"??") << "a letter written longer than it is";
}

TEST(Label, SizeIsRightAtOnce) {
  Label label("Heroes", "", 20);
  const Size plain = label.contentSize();
  EXPECT_EQ(plain, measureText("Heroes", "", 20));

  label.setOutline({0, 0, 0}, 2);
  label.setShadow({0, 0, 0}, {3, 3});
  EXPECT_EQ(label.contentSize(), plain) << "outline and shadow do not count";

  label.setText("Heroes gather at the gate");
  EXPECT_GT(label.contentSize().width, plain.width);
  label.setDimensions({plain.width * 1.2, 0});
  EXPECT_DOUBLE_EQ(label.contentSize().width, plain.width * 1.2);
  // More than 2.9 heights means at least three lines, as a 0 in the dimensions lets the height
  // follow the text.
  EXPECT_GT(label.contentSize().height, plain.height * 2.9) << "the height grows with the lines";
  label.setDimensions({200, 30});
  EXPECT_EQ(label.contentSize(), (Size{200, 30}));
}

TEST(HtmlLabel, WrapsColoursAndLinks) {
  HtmlLabel label(
      "<p>Dear <font color=\"#EFC579\">hero</font>,<br>read <a id=\"2000\" "
      "href=\"https://x.example\">this</a></p>",
      {200, 50});
  EXPECT_DOUBLE_EQ(label.contentSize().width, 200);
  bool coloured = false;
  for (const NodePtr& word : label.children())
    coloured = coloured || word->color() == Color3{0xEF, 0xC5, 0x79};
  EXPECT_TRUE(coloured);

  std::string opened;
  label.setClickHandler([&](int id, const std::string& value) { opened = std::to_string(id) + value; });
  const NodePtr link = label.children().back();
  const Point middle{link->position().x + 3, link->position().y - 5};
  EXPECT_FALSE(label.click({199, middle.y}));
  EXPECT_TRUE(label.click(middle));
  EXPECT_EQ(opened, "2000https://x.example");

  // Unknown tags vanish but their text stays, the entity becomes a plain &, and a < that is never
  // closed is shown as it is.
  HtmlLabel oneLine("an <unknown tag>unknown</unknown> tag &amp; text < broken", {400, 50});
  EXPECT_LT(oneLine.contentSize().height, label.contentSize().height);
  std::string shown;
  for (const NodePtr& word : oneLine.children()) shown += static_cast<Label&>(*word).text();
  EXPECT_EQ(shown, "an unknown tag & text < broken");
}

TEST(HtmlLabel, ShowsAnyTextWhole) {
  const char* const pieces[] = {"a",      "hero", "Ж",    "é",        "영웅",   "英",     "【",
                                "】",     "。",   ".",    "(",        "\u00A0", "\u200B", "\U0001F600",
                                "\u0301", "ก",    "ש",    " ",        " ",      "  ",     "\t",
                                "\x01",   "\n",   "\xFF", "\xC1\x81", "\xF0",   "<b>"};
  const auto withoutBlanks = [](std::string text) {
    // Breaking lines may drop blanks, so both sides are compared without them. The cast matters:
    // as signed char, bytes of longer letters would be negative and go too.
    std::erase_if(text, [](char sign) { return uint8_t(sign) <= ' '; });
    return text;
  };
  // A fixed seed repeats the same 500 texts in each run, so a failure comes back.
  std::mt19937 dice(1);
  for (int round = 0; round < 500; ++round) {
    std::string html, text, shown;
    for (int count = 1 + int(dice() % 40); count > 0; --count) {
      const std::string piece = pieces[dice() % std::size(pieces)];
      html += piece;
      if (piece != "<b>") text += piece;
    }
    const HtmlLabel label(html, {60 + double(dice() % 200), 50});
    for (const NodePtr& words : label.children()) shown += static_cast<Label&>(*words).text();
    EXPECT_EQ(withoutBlanks(shown), withoutBlanks(text)) << html;
  }
}

TEST(HtmlLabel, BreaksAsOtherTextsDo) {
  const double widest = measureText("Each fallen hero costs a", "", 18).width;
  // The colour changes inside "star", yet the word stays whole, and the "a" is pulled down to it.
  HtmlLabel label("Each fallen <font color=\"#EFC579\">hero costs a st</font>ar.", {widest + 1, 50});
  std::string lastLine;
  for (const NodePtr& words : label.children()) {
    // Labels of one line share their y; the bars show where one label ends.
    if (words->position().y == label.children().back()->position().y)
      lastLine += static_cast<Label&>(*words).text() + "|";
  }
  EXPECT_EQ(lastLine, "a st|ar.|");
}

}  // namespace
}  // namespace engine
