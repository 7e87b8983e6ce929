// What only developers have on the road: the editor of label styles and the game of merging tiles.
#include <regex>

#include "core/datatable.h"
#include "core/debug/commands.h"
#include "core/gametable.h"
#include "host/files.h"
#include "host/settings.h"
#include "road.h"
#include "screens/tools/banana.h"
#include "screens/tools/gallery.h"
#include "support/changeabledata.h"
#include "ui/openscreen.h"
#include "view/app.h"

namespace qv {
namespace {

using fruit::Banana;

// Opens the developers' screens with the development setting on, and checks the tile game by its
// board and the style editor by the file it writes. The game tests either start from the game's
// own opening or push a prepared board with open, then move by button or drag and read the tiles
// from the current scene. The editor test works on a changeable data folder and compares the whole
// text of the table.
class ToolsRoad : public Road {
 protected:
  // The setting outlives the test object, so it is taken back here, even after a failed test.
  ~ToolsRoad() override { host::provideSetting("development", std::nullopt); }

  void enterHubAsDeveloper() {
    host::provideSetting("development", "1");
    enterHub();
  }
  // Null unless the game is the current scene, so arrive("banana") has to come before any look at
  // the tiles.
  static std::shared_ptr<Banana> game() { return std::dynamic_pointer_cast<Banana>(getCurrentScene()); }
  void open(const std::array<std::array<int, 4>, 4>& rows) {
    fruit::TileBoard board;
    for (int y = 1; y <= 4; ++y) {
      // The board counts from 1 and the array from 0: rows[0][3] lands on {4, 1}. A 0 is an empty
      // cell.
      for (int x = 1; x <= 4; ++x) board.setNumber({x, y}, rows[y - 1][x - 1]);
    }
    pushScene(std::make_shared<Banana>(board));
    arrive("banana");
  }
  static int tileCount() {
    int count = 0;
    for (int y = 1; y <= 4; ++y) {
      for (int x = 1; x <= 4; ++x) count += game()->tiles().number({x, y}) > 0;
    }
    return count;
  }
};

TEST_F(ToolsRoad, PlayersHaveNoDevelopersScreens) {
  enterHubAsDeveloper();
  EXPECT_TRUE(ui::hasScreen("fruit"));
  const std::string commands = runCommand("help");
  const int pages = ui::Gallery::pageCount();

  host::provideSetting("development", std::nullopt);
  enterHub();
  for (const char* name : {"fruit", "fontedit"}) EXPECT_FALSE(ui::hasScreen(name));
  EXPECT_LT(runCommand("help").size(), commands.size());
  // The gallery, unlike the screens and commands, doesn't depend on the setting.
  EXPECT_EQ(ui::Gallery::pageCount(), pages);
}

TEST_F(ToolsRoad, TilesMergeUntilTheGameIsWon) {
  enterHubAsDeveloper();
  ui::openScreen("fruit");
  arrive("banana");
  EXPECT_EQ(tileCount(), 2);
  tap("back_button");
  arrive("main");

  // The second wish comes while the tile still slides for the first.
  open({{{0, 0, 0, 5}, {}, {}, {}}});
  tap("left");
  tap("right");
  play(0.5);
  EXPECT_NE(game()->tiles().number({1, 1}), 5);  // a new tile may have come there
  // One tile at the start and a new one for each of the two moves; a lost second tap would leave
  // 2.
  EXPECT_EQ(tileCount(), 3);
  tap("back_button");
  arrive("main");

  open({{{}, {}, {}, {0, 5, 0, 0}}});
  drag({500, 150}, {500, 300});
  play(0.5);
  // Dragging towards greater y carries the tile from {2, 4} to {2, 1}.
  EXPECT_EQ(game()->tiles().number({2, 1}), 5);
  tap("back_button");
  arrive("main");

  open({{{10, 0, 10, 1}, {10, 10, 0, 0}, {}, {}}});
  // Both pairs of 10 merge into 11 and end one above the other in the first column.
  tap("left");
  play(0.5);
  look("won");
  tap("back");
  play(0.5);
  EXPECT_FALSE(find("replay"));
  const int left = tileCount();
  // In a game still running, either move would merge the two 11s, so the same count and the 11 at
  // {1, 1} show that the board is frozen.
  tap("down");
  drag({500, 300}, {500, 100});
  play(0.5);
  EXPECT_EQ(tileCount(), left);
  EXPECT_EQ(game()->tiles().number({1, 1}), 11);
  tap("back_button");
  arrive("main");
}

TEST_F(ToolsRoad, AFullBoardLosesTheGame) {
  enterHubAsDeveloper();
  open({{{0, 3, 4, 5}, {5, 6, 3, 4}, {3, 4, 5, 6}, {5, 6, 3, 4}}});
  // The first row becomes 3, 4, 5 and the new tile fills the last gap. No equal numbers touch
  // then, so no move is left.
  tap("left");
  play(1);
  look("lost");
  tap("ok");
  play(1);
  EXPECT_EQ(tileCount(), 2);
  tap("back_button");
  arrive("main");
}

TEST_F(ToolsRoad, ChangedStylesAreWrittenWithAllTheyHad) {
  const ChangeableData data(device.folder / "data", {"tables"});
  const auto file = data.folder / "tables/fontconfigs.csv";
  const std::string before = host::readFile(file).value();
  // The line break before and the comma after the name match a whole first field, not a longer
  // name; the 1 skips the line break.
  const size_t style = before.find("\nui_normal_button,") + 1;
  const std::string row = before.substr(style, before.find('\n', style) - style);

  enterHubAsDeveloper();
  ui::openScreen("fontedit");
  arrive("fontedit");
  tap("quit");
  arrive("main");
  EXPECT_EQ(host::readFile(file), before);

  ui::openScreen("fontedit");
  arrive("fontedit");
  tap(engine::Point{560, 170});  // the third of the list
  tap("shadowoffsetY");
  // Typing adds to what the field holds. This is the last column, so the expected row is simply
  // the old one with ".5" at its end.
  type(".5");
  tap("add");
  play(0.5);
  look("asked");
  tap("dialog_right");
  play(1);
  tap(engine::Point{334, 452});  // the name
  type(", \"large\"");
  // The changed name belongs to no style yet, so this adds a row without the question asked above.
  tap("add");
  play(0.6);
  look("added");
  tap("quit");
  arrive("main");

  std::string after = before;
  after.replace(style, row.size(), row + ".5");
  // A name with a comma and quotes must be quoted itself, with its inner quotes doubled. The new
  // row is expected with its font name left empty.
  after += "\"ui_normal_button, \"\"large\"\"\"" +
           std::regex_replace(row.substr(row.find(',')), std::regex("arial_unicode_ms"), "") + ".5\n";
  EXPECT_TRUE(host::readFile(file) == after) << host::readFile(file).value_or("nothing");
  EXPECT_TRUE(DataTable::parse("fontconfigs", "", after)->row("ui_normal_button, \"large\""));

  // What cannot be written is told, and leaves the file as it was.
  ui::openScreen("fontedit");
  arrive("fontedit");
  // A directory with something in it takes the name of the new file, so it can neither be opened
  // for writing nor simply replaced.
  std::filesystem::create_directories(file.string() + ".new/inside");
  tap("quit");
  play(0.5);
  look("not-written");
  tap("dialog_ok");
  arrive("main");
  EXPECT_TRUE(host::readFile(file) == after) << host::readFile(file).value_or("nothing");
}

}  // namespace
}  // namespace qv
