/*
 * Checks what depends on the player and his device: the language, the words not allowed in names,
 * and the label styles with their fonts. The tests set device, preferences or tables first and
 * then ask for the result. Language and tables are shared by the process, so they are put back
 * afterwards.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>

#include "core/datatable.h"
#include "core/dirtyword.h"
#include "core/gametable.h"
#include "core/language.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "host/preferences.h"
#include "host/record.h"
#include "support/testdevice.h"

using namespace qv;

TEST(Language, IsChosenByDeviceAndPlayer) {
  struct Case {
    int platform, deviceLanguage;
    const char *stored, *result;
  };
  // On iOS the device decides and the stored ru-RU is passed over; on Windows a stored language
  // comes first. A stored text that names no language falls back to the device, and the unknown
  // device number 9 gives English.
  for (const Case& c : std::vector<Case>{{PlatformCode::PLATFORM_IOS, 4, "ru-RU", "de-DE"},
                                         {PlatformCode::PLATFORM_ANDROID, 1, "", "en-US"},
                                         {PlatformCode::PLATFORM_ANDROID, 9, "", "en-US"},
                                         {PlatformCode::PLATFORM_WIN32, 4, "ru-RU", "ru-RU"},
                                         {PlatformCode::PLATFORM_WIN32, 1, "", "zh-CN"},
                                         {PlatformCode::PLATFORM_WIN32, 4, "../secret", "de-DE"}}) {
    TestDevice device;
    host::device().platformOS = c.platform;
    host::device().language = c.deviceLanguage;
    host::preferences().setText("client_language", c.stored);
    EXPECT_EQ(checkCurrentLanguage(), c.result);
    // The choice is also written back, replacing whatever was stored.
    EXPECT_EQ(host::preferences().text("client_language"), c.result);
  }
  setCurrentLanguage("en-US");
}

TEST(Language, IsOfferedWithItsTexts) {
  const std::vector<std::string> offered = languagesWithTexts();
  EXPECT_GT(offered.size(), 1u);
  EXPECT_EQ(offered.front(), "en-US");
  for (const std::string& code : offered) {
    // The key is in capitals, so de-DE is looked up as CONFIGURE.LANGUAGE.DE-DE.
    std::string key = "CONFIGURE.LANGUAGE." + code;
    std::ranges::transform(key, key.begin(), [](unsigned char letter) { return std::toupper(letter); });
    EXPECT_TRUE(textsOf(code).contains(key)) << code << " does not say what it is called";
  }
}

TEST(DirtyWords, FindsTheShortestAtTheFirstPlace) {
  // The words overlap on purpose. In "xabcx" both ab and abc begin at the same place and the
  // shorter is told; in "xbcxy" the longer word wins because it begins before bcx. Capitals do not
  // match.
  provideDataTable(
      DataTable::parse("dirtywords", "", "KS\nWord\nab\nabc\nbcx\nbcxyz\nxbcxy\n\xE4\xB8\xAD\xE4\xB8\xAD\n"));
  EXPECT_EQ(dirtyword_check("xabcx"), "ab");
  EXPECT_EQ(dirtyword_check("xbcxy"), "xbcxy");
  EXPECT_EQ(dirtyword_check("a\xE4\xB8\xAD\xE4\xB8\xAD"), "\xE4\xB8\xAD\xE4\xB8\xAD");
  for (const char* clean : {"", "AB", "a", "name", "bc"}) EXPECT_EQ(dirtyword_check(clean), std::nullopt);
  clearDataTable();
}

TEST(GameTable, HoldsTheLabelStyles) {
  EXPECT_EQ(fontconfigs().size(), 72u);
  const LabelStyle* button = fontconfig("ui_normal_button");
  ASSERT_NE(button, nullptr);
  EXPECT_EQ(button->font, "arial_unicode_ms");
  EXPECT_EQ(button->shadowColor, (StyleColor{63, 5, 0}));
  EXPECT_EQ(button->shadowY, 2);
  EXPECT_FALSE(button->strokeColor);
  EXPECT_FALSE(fontconfig("small_internal")->color);
  EXPECT_EQ(fontconfig("nothing"), nullptr);

  // The styles are written back byte for byte, so an edit of the table has to keep the form that
  // `fontconfigsText` gives.
  EXPECT_EQ(fontconfigsText(), host::KorvaxGetFileData("tables/fontconfigs.csv"));

  TestDevice device;
  host::device().platformOS = PlatformCode::PLATFORM_IOS;
  registerFonts();
  // This looks at the last font registered, so one added after it changes the expectation.
  EXPECT_EQ(
      host::recordedCalls().back(),
      (host::HostCall{"create_font", {"HelveticaBD20", "STHeiti-Medium.ttc", "4294967295", "30", "0"}}));
}
