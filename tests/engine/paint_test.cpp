/*
 * Paints pictures from nothing but their paths and checks sizes, opacity and colours in the
 * result. Some tests take their cases from the lists and tables that host reads, so what is added
 * there is checked without new code here. Others sample single points through opacityAt, or wipe
 * out what is allowed and look for paint that remains.
 */
#include "engine/paint.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

#include "engine/art/land.h"
#include "engine/art/person.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "host/listfile.h"
#include "host/log.h"

namespace engine {
namespace {

const std::string art = "UI/alpha/HVGA/";

// Takes x and y as shares of the picture, so 0 is the first and 1 the last pixel: 0.5 of 58
// columns is int(28.5), column 28. The opacity is the top byte of a pixel.
int opacityAt(const Image& image, double x, double y) {
  return int(image.row(int(y * (image.height - 1)))[int(x * (image.width - 1))] >> 24);
}

TEST(Paint, KnowsTheSizesOfTheList) {
  const std::pair<const char*, Size> cases[] = {{"UI/HERO/Zeus.jpg", {81, 81}},
                                                {"UI/ITEM/101.jpg", {62, 62}},
                                                {"UI/ITEM/s10.jpg", {62, 62}},
                                                {"UI/art/card_bg_big_7.jpg", {242, 420}},
                                                {"installer/splash.jpg", {854, 480}},
                                                {"UI/alpha/HVGA/backbtn.png", {58, 58}},
                                                {"UI/alpha/HVGA/level up/level up0002.png", {120, 120}},
                                                {"UI/alpha/HVGA/key_stages/stage-3-locked.png", {80, 80}},
                                                {"UI/alpha/HVGA/digits/big_pvp/7.png", {20, 28}}};
  for (const auto& [path, size] : cases) EXPECT_EQ(paintedSize(path), size) << path;
}

// Every line of the list: a painter for its look, and something to see unless it is meant to be clear.
TEST(Paint, EveryListedPictureCanBePainted) {
  std::string log;
  // The sink stands before the files are read again, so complaints from reading and from painting
  // both end up in log, which has to be empty at the end.
  host::setLogSink([&](std::string_view line) { log += std::string(line) + "\n"; });
  host::readFilesAgain();
  std::istringstream lines(host::KorvaxGetFileData("art/pictures.txt").value());
  int painted = 0;
  for (std::string line; std::getline(lines, line);) {
    std::istringstream fields(line);
    std::string size, look, path;
    if (line.empty() || line[0] == '#' || !(fields >> size >> look >> path)) continue;
    // Just the ~ is replaced, as the slash behind it is still needed: ~/a becomes UI/alpha/HVGA/a.
    if (path.starts_with("~/")) path.replace(0, 1, "UI/alpha/HVGA");
    // A pattern cannot be painted, so a 1 in place of each wildcard makes it the path of one
    // picture.
    for (char& letter : path) {
      if (letter == '*' || letter == '?') letter = '1';
    }
    if (path.find('.', path.rfind('/')) == std::string::npos) path += ".png";
    const Image image = paint(path, 0.25);
    bool visible = false;
    // Byte 3 of four is the opacity, the same top byte that opacityAt reads, with the low byte
    // first in memory.
    for (size_t index = 3; index < image.pixels.size(); index += 4)
      visible = visible || image.pixels[index] > 0;
    EXPECT_EQ(visible, !look.starts_with("clear")) << line;
    ++painted;
  }
  // The sink refers to the local log and has to go before it does.
  host::setLogSink({});
  // Guards against a loop that passes because it skipped the list.
  EXPECT_GT(painted, 500);
  EXPECT_EQ(log, "");
}

// A place that nobody can paint would quietly become a wood.
TEST(Paint, FightsTakePlaceOnKnownGrounds) {
  std::istringstream waves(host::KorvaxGetFileData("tables/Battle.csv").value());
  std::string cell;
  for (int titles = 0; titles < 2; ++titles) std::getline(waves, cell);
  std::set<std::string> grounds;
  for (std::string line; std::getline(waves, line);) {
    std::istringstream cells(line);
    // Each getline overwrites cell, so the fourth column is left in it.
    for (int column = 0; column < 4; ++column) std::getline(cells, cell, ',');
    grounds.insert(cell);
  }
  EXPECT_GE(grounds.size(), 14u);
  for (const std::string& ground : grounds) {
    // The name is put together again from the land and the light found in it; a ground that fell
    // back to another land would give a different name.
    const art::Order order{.path = ground};
    EXPECT_EQ("battle_bg_" + std::string(art::landOf(order).word) + "_" +
                  std::string(art::lightOf(order).word) + ".jpg",
              ground);
  }
}

TEST(Paint, TheSamePathGivesTheSamePicture) {
  for (const char* path : {"UI/HERO/Lina.jpg", "UI/ITEM/17.jpg", "UI/alpha/HVGA/dialog_bg.png"}) {
    EXPECT_EQ(paint(path, 1).pixels, paint(path, 1).pixels) << path;
  }
  EXPECT_NE(paint("UI/HERO/Lina.jpg", 1).pixels, paint("UI/HERO/Luna.jpg", 1).pixels);
  EXPECT_NE(paint("UI/ITEM/17.jpg", 1).pixels, paint("UI/ITEM/18.jpg", 1).pixels);
}

// An edge that cut a hat or a staff would leave it flat in the air.
TEST(Paint, FacesKeepTheirHatsAndStaffs) {
  const auto expectWhole = [](const std::string& path, bool standsOnABoard) {
    const Image image = paint(path, 1);
    for (double way = 0; way <= 1; way += 0.01) {
      EXPECT_EQ(opacityAt(image, way, 0), 0) << path;
      EXPECT_EQ(opacityAt(image, 0, way), 0) << path;
      EXPECT_EQ(opacityAt(image, 1, way), 0) << path;
      // The lower edge may be painted where a board carries the figure; the other three have to be
      // fully clear.
      EXPECT_TRUE(standsOnABoard || opacityAt(image, way, 1) == 0) << path;
    }
  };
  for (const char* name : {"shop_head", "shop_head_2", "shop_head_3", "shop_head_tb", "shop_head_panda",
                           "shop_head_guild", "shop_head_enchanter", "shop_star_head"}) {
    expectWhole(art + name + ".png", false);
  }
  for (int hero = 1; hero <= 50; ++hero) {
    expectWhole("UI/portrait/dialogue_portrait_" + std::to_string(hero) + ".png", true);
  }
}

// Moving figures are cut where a part reaches out of its room.
TEST(Paint, PartsOfFiguresStayInTheirRooms) {
  constexpr double middle = 150;
  for (host::ListFile list("art/figures.txt"); list.next();) {
    const art::Person& person = art::personOf(list.word());
    std::set<art::Part> parts;
    for (const art::PlacedPart& placed : art::pose(person, "Idle", 0, 0)) parts.insert(placed.part);
    for (const art::Part part : parts) {
      const Rect room = art::partBox(person, part);
      Canvas canvas({2 * middle, 2 * middle}, 0.5);
      // Parts are painted around their own origin, so it is moved to the middle to leave room for
      // negative coordinates.
      canvas.setTransform({1, 0, 0, 1, middle, middle});
      art::paintPart(canvas, person, part);
      // Back in plain canvas coordinates the middle is added by hand. The room is widened by 1 on
      // each side: one from (-10, -20), 20 by 30, is wiped out from (139, 129), 22 by 32. What
      // remains was painted outside.
      canvas.setTransform({});
      canvas.erase(Path::rect({middle + room.x - 1, middle + room.y - 1, room.width + 2, room.height + 2}));
      const Image outside = canvas.take();
      int most = 0;
      for (size_t index = 3; index < outside.pixels.size(); index += 4)
        most = std::max(most, int(outside.pixels[index]));
      // Faint remains below 100 of 255 pass, as soft edges may spill over a little.
      EXPECT_LT(most, 100) << list.line() << ": part " << int(part);
    }
  }
}

TEST(Paint, FramesAreOpenAndMasksAreFull) {
  for (const char* name :
       {"equip_frame_blue", "fragment_frame_white", "hero_icon_frame_7", "main_head_frame_gold",
        "stage-map-frame", "stage-map-elite-frame", "stage_map_guild_frame"}) {
    const Image image = paint(art + name + ".png", 1);
    EXPECT_EQ(opacityAt(image, 0.5, 0.5), 0) << name;
    EXPECT_GT(opacityAt(image, 0.5, 0.02), 100) << name;
  }
  const Image round = paint(art + "main_head_mask.png", 1);
  EXPECT_EQ(opacityAt(round, 0.5, 0.5), 255);
  EXPECT_EQ(opacityAt(round, 0.02, 0.02), 0);
  const Image veil = paint(art + "timermask.png", 1);
  EXPECT_GT(opacityAt(veil, 0.5, 0.5), 60);
  EXPECT_LT(opacityAt(veil, 0.5, 0.5), 200);
}

// A long letter is scrolled under these shades, which are not to be seen on the paper.
TEST(Paint, WordsFadeIntoThePaper) {
  const Image letter = paint(art + "mailbox/mailbox_letter_bg.png", 1);
  const Image shade = paint(art + "mailbox/mailbox_letter_scroll_mask.png", 1);
  const std::uint32_t faded = shade.row(0)[shade.width / 2];
  for (const int height : {32, 350}) {
    const std::uint32_t paper = letter.row(height)[letter.width / 2];
    // Shifts of 0, 8 and 16 give the three colours; the opacity at 24 is left out. The shift binds
    // tighter than the &.
    for (const int channel : {0, 8, 16}) {
      EXPECT_NEAR(paper >> channel & 255, faded >> channel & 255, 8) << "at " << height;
    }
  }
}

}  // namespace
}  // namespace engine
