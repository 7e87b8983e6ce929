/*
 * Checks how pictures, labels, animations and head icons are made from names, and how the written
 * lists of art and sound are read. The first tests run on a small TextureConfig table that the
 * fixture provides and clears again. The tests of the lists append lines to data files in the
 * folder of a test device, have the files read again and compare the log with the complaints
 * expected. The last ones hold the words on pictures to the texts of the languages.
 */
#include "view/resources.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <regex>
#include <set>

#include "core/datatable.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "engine/art/person.h"
#include "engine/moving.h"
#include "engine/paint.h"
#include "engine/sound/effects.h"
#include "engine/sound/music.h"
#include "host/device.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "pictures.h"
#include "support/changeabledata.h"
#include "support/testdevice.h"
#include "view/headicon.h"

namespace qv {
namespace {

class ResourcesTest : public ::testing::Test {
 protected:
  ResourcesTest() {
    // The first line gives the types of the columns and the second their names. Then come a
    // picture that is not cached, one at half size, and one at half size that is marked as
    // prescaled.
    provideDataTable(DataTable::parse("TextureConfig", "TextureConfig.csv",
                                      "KS,S,B,N,B\nName,PixelFormat,NoCache,ContentScale,Prescaled\n"
                                      "once.png,,true,0,\nhalf.png,,,0.5,\nready.png,,,0.5,true\n"));
  }
  ~ResourcesTest() override { clearDataTable(); }
};

TEST_F(ResourcesTest, PicturesLoadAsTheirRowSays) {
  // The frames are compared as pointers: a cached picture gives the same object twice, one with
  // NoCache a new one each time.
  EXPECT_EQ(getSpriteFrame("half.png"), getSpriteFrame("half.png"));
  EXPECT_NE(getSpriteFrame("once.png"), getSpriteFrame("once.png"));
  EXPECT_EQ(nullptr, getSpriteFrame(""));
  // Without a name there is still a sprite, only an empty one, while the frame and the
  // Scale9Sprite are null.
  EXPECT_EQ((Size{}), createSprite("")->contentSize());
  EXPECT_EQ(nullptr, createScale9Sprite(""));

  EXPECT_EQ(0.5, createSprite("half.png")->scale());
  EXPECT_EQ(1, createSprite("once.png")->scale());
  // With this flag the content scale counts only for prescaled pictures. half.png is in the cache
  // by now, so the scale is chosen for each new sprite and not kept with the frame.
  host::device().QVFLAGWIN32 = true;
  EXPECT_EQ(1, createSprite("half.png")->scale());
  EXPECT_EQ(0.5, createSprite("ready.png")->scale());
}

TEST_F(ResourcesTest, LabelsTakeNamedStyles) {
  auto label = createLabelWithFontInfo("Text", "golden_button");
  ASSERT_TRUE(label);
  EXPECT_EQ(18, label->fontSize());
  EXPECT_EQ((Color3{255, 204, 17}), label->color());
  // The size and the font of a style are for new labels only.
  setLabelFontInfo(label, "title_yellow");
  EXPECT_EQ(18, label->fontSize());
  EXPECT_EQ((Color3{251, 206, 16}), label->color());
  // A size given by the caller goes before that of the style.
  EXPECT_EQ(30, createLabelWithFontInfo("Text", "golden_button", 30)->fontSize());
  EXPECT_EQ(nullptr, createLabelWithFontInfo("Text", "no such style"));
}

TEST_F(ResourcesTest, TheBuildScaleHoldsForOneAnimation) {
  createFcaNode("eff_UI_levelup");
  // Building the node must leave the global factor at cha_scale, or the next animation would be
  // built at a wrong size.
  EXPECT_EQ(cha_scale, engine::aniScaleFactor());
  // A name that begins with "eff_" is looked for in the folder "effect", others are taken as they
  // are.
  EXPECT_EQ("effect/eff_UI_drop", createFcaActor("eff_UI_drop")->resource());
  EXPECT_EQ("Axe", createFcaActor("Axe")->resource());
}

TEST_F(ResourcesTest, HeadsAreMaskedAndScaledToTheirLength) {
  // The sizes are fixed here because the scales below follow from them: 35 / 100 = 0.35 and 50 /
  // 100 = 0.5, both by the width.
  providePicture("head.png", 100, 80);
  providePicture("UI/alpha/HVGA/main_head_mask.png", 45, 35);
  ClippedPicture head = getHeadIcon({.res = "head.png", .length = 35});
  EXPECT_EQ(0.35, head.node->scale());
  EXPECT_EQ(2, head.node->stencil()->scaleX());
  EXPECT_EQ(2, head.node->stencil()->scaleY());
  EXPECT_EQ(nullptr, getHeadIcon({.id = 99999}).node);
  EXPECT_EQ(nullptr, getTeamHead({.id = 99999}));
  EXPECT_EQ(0.5, getTeamHead({.res = "head.png", .length = 50})->scale());
  EXPECT_TRUE(getHeadIcon().node) << "the player's own";

  WholeHeadIcon whole;
  whole.level = 10;
  whole.levelposition = 2;
  NodePtr node = getWholeHeadIcon(whole);
  ASSERT_EQ(2u, node->children().size());
  EXPECT_EQ((Point{42, 2}), node->children()[1]->position());
  whole.hid = 99999;
  EXPECT_EQ(nullptr, getWholeHeadIcon(whole));
}

TEST_F(ResourcesTest, TreasuresHaveNameTags) {
  auto tag = getExcavateNameTag(1);
  ASSERT_TRUE(tag);
  // This has to stop the test on failure, as the fourth child is read next and cast to a Label
  // without a check.
  ASSERT_EQ(4u, tag->children().size());
  EXPECT_EQ("(1 player)", std::static_pointer_cast<Label>(tag->children()[3])->text());
  EXPECT_EQ(nullptr, getExcavateNameTag(99999));
}

// Whoever writes a list learns which line is wrong and what could stand there, and the game goes on.
TEST(Lists, TellWhatNobodyUnderstands) {
  TestDevice device;
  ChangeableData data(device.folder / "data", {"art", "sound"});
  const std::vector<std::array<std::string, 3>> slips = {
      {"art/figures.txt", "Newcomer 999 fair armour",
       "\"armour\" is no word for a figure; did you mean \"armor\"?"},
      {"art/figures.txt", "Newcomer fair",
       "after Newcomer comes its number, or \"-\" for none, and not \"fair\""},
      {"art/effects.txt", "New_ult 2 brust:flame,red", "\"brust\" is no way; did you mean \"burst\"?"},
      {"art/effects.txt", "New_ult 2O burst:flame,red", "\"2O\" is no width from 0 to 10"},
      {"art/pictures.txt", "9x9 button:gren ~/new",
       "\"gren\" is no word for the look \"button\"; did you mean \"green\"?"},
      {"art/pictures.txt", "9x9 badge:red,bga ~/new2",
       "\"bga\" is no word for the look \"badge\"; did you mean \"bag\"?"},
      {"art/pictures.txt", "9x9 word:OPNE ~/new3", "no text in data/language says \"OPNE\""},
      {"art/pictures.txt", "9x9 panel ~/backbtn", "UI/alpha/HVGA/backbtn.png has a line already"},
      {"sound/effects.txt", "tone wood 44O", "\"44O\" is no pitch; it can be C5, 440 or 400>200"},
      {"sound/effects.txt", "tone wood 440 lenght=9",
       "\"lenght\" is no option here; did you mean \"length\"?"},
      {"sound/music.txt", "new calm D mayor 72 A:1", "\"mayor\" is no scale; did you mean \"major\"?"}};
  std::set<std::string> complaints;
  for (const auto& [file, line, complaint] : slips) {
    // The file is read anew for each slip, so that lines added by earlier ones are counted. A text
    // with 10 line ends puts the new line at 11, provided that its last line is ended too.
    const std::string before = host::KorvaxGetFileData(file).value();
    std::ofstream(data.folder / file, std::ios::app) << line << "\n";
    const auto number = std::count(before.begin(), before.end(), '\n') + 1;
    complaints.insert(file + ":" + std::to_string(number) + ": " + complaint);
  }
  host::readFilesAgain();
  // A list complains when it is read, so these calls go through all of the changed files. Without
  // one of them its complaints would be missing from the log.
  engine::art::personOf("Zeus");
  engine::spellPicture("eff_point_Zeus_ult");
  engine::paintedSize("UI/alpha/HVGA/backbtn.png");
  engine::checkPictureList(isPictureText);
  engine::sound::EffectBook();
  engine::sound::readMusic();
  // As sets, the order of the complaints and repeated ones do not matter. But one complaint too
  // many fails as well, so the lists themselves must be free of slips.
  EXPECT_EQ(std::set<std::string>(device.log.begin(), device.log.end()), complaints);
}

// Of two lines for one picture the second would never be seen.
TEST(PictureList, ANameThatComesTwiceIsRefused) {
  TestDevice device;
  ChangeableData data(device.folder / "data", {"art"});
  // The line break in front keeps the new line apart from whatever ends the file.
  std::ofstream(data.folder / "art" / "pictures.txt", std::ios::app) << "\n9x9 panel ~/backbtn ~/newcomer\n";
  host::readFilesAgain();
  // Only the name that comes twice is refused. The other name on the same line gets its 9 by 9,
  // and backbtn keeps the size from its first line.
  EXPECT_EQ(engine::paintedSize("UI/alpha/HVGA/newcomer.png"), (engine::Size{9, 9}));
  EXPECT_EQ(engine::paintedSize("UI/alpha/HVGA/backbtn.png"), (engine::Size{58, 58}));
  ASSERT_FALSE(device.log.empty());
  EXPECT_TRUE(device.log.back().ends_with("UI/alpha/HVGA/backbtn.png has a line already"))
      << device.log.back();
}

// Whatever is written on pictures has a text in every language; marks of up to three letters need none.
TEST(PictureWords, AreWordsOfEveryLanguage) {
  const std::string list = host::KorvaxGetFileData("art/pictures.txt").value();
  // Matches a size, a look and any options in small letters, then catches a capital with at least
  // three characters after it. "9x9 word:OPEN" gives OPEN, while "9x9 word:NEW" followed by a
  // space gives nothing.
  const std::regex pattern("\\d [a-z]+:(?:[a-z]+,)*([A-Z][^, ]{3,})");
  int count = 0;
  for (std::sregex_iterator match(list.begin(), list.end(), pattern), end; match != end; ++match, ++count) {
    for (const char* language : {"en-US", "de-DE", "ru-RU", "pt-BR", "tr-TR", "ko-KR"}) {
      EXPECT_TRUE(textsOf(language).contains(pictureTextKey((*match)[1]))) << language << " " << (*match)[1];
    }
  }
  // A pattern that no longer fits the list would find no words and pass, so there must be a fair
  // number of them.
  EXPECT_GT(count, 50);
}

TEST(PictureWords, ArePaintedInTheLanguageOfThePlayer) {
  resource_manager::load();
  // Sets the language before it paints, so the two calls below may run in either order.
  const auto title = [](const char* language) {
    setCurrentLanguage(language);
    return engine::paint("UI/alpha/HVGA/failed_title.png", 1).pixels;
  };
  EXPECT_NE(title("de-DE"), title("en-US"));
  // The language is global, and either of the two may have been set last, so later tests get
  // English back.
  setCurrentLanguage("en-US");
}

}  // namespace
}  // namespace qv
