// The game of merging tiles and the editor of label styles: their rules, and the room for their words.
#include <array>
#include <map>

#include "engine/director.h"
#include "screens/roomforwords.h"
#include "screens/tools/banana.h"
#include "screens/tools/fontedit.h"
#include "screens/tools/tileboard.h"

namespace qv::fruit {
namespace {

using Row = std::array<int, boardSide>;
using Rows = std::array<Row, boardSide>;

// Cells count from 1 and name the column first, the arrays count from 0 and name the line first:
// cell {4, 1} is rows[0][3].
TileBoard boardOf(const Rows& rows) {
  TileBoard board;
  for (int y = 1; y <= boardSide; ++y) {
    for (int x = 1; x <= boardSide; ++x) board.setNumber({x, y}, rows[y - 1][x - 1]);
  }
  return board;
}

// The cell that is `place` away from the edge to which tiles slide, in line 2.
Cell along(Direction direction, int place) {
  // On a board of 4, place 0 is {2, 1} for up and {2, 4} for down.
  switch (direction) {
    case Direction::up:
      return {2, 1 + place};
    case Direction::down:
      return {2, boardSide - place};
    case Direction::left:
      return {1 + place, 2};
    // Right is the default, so that the function returns on every path.
    default:
      return {boardSide - place, 2};
  }
}

TEST(TileBoard, SlidesAndMergesTowardsEachEdge) {
  struct Case {
    Row before, after;
    size_t slides;
  };
  // Two equal tiles become one with the next number, and a merged tile rests for the remainder of
  // the move: 1 1 1 1 gives 2 2, not 3. The pair nearest the edge goes first, so 1 0 1 1 becomes 2
  // 1. Slides count the tiles that move, including those that vanish in a merge: three in the
  // first case, as only the tile at the edge stays.
  for (const Case& c : std::vector<Case>{{{1, 1, 1, 1}, {2, 2, 0, 0}, 3},
                                         {{2, 1, 1, 0}, {2, 2, 0, 0}, 1},
                                         {{1, 0, 1, 1}, {2, 1, 0, 0}, 2},
                                         {{1, 2, 0, 1}, {1, 2, 1, 0}, 1},
                                         {{0, 0, 0, 3}, {3, 0, 0, 0}, 1},
                                         {{0, 10, 0, 10}, {11, 0, 0, 0}, 2},
                                         {{1, 2, 3, 0}, {1, 2, 3, 0}, 0},
                                         {{0, 0, 0, 0}, {0, 0, 0, 0}, 0}}) {
    for (const Direction direction : {Direction::up, Direction::down, Direction::left, Direction::right}) {
      TileBoard board;
      for (int place = 0; place < boardSide; ++place)
        board.setNumber(along(direction, place), c.before[place]);
      EXPECT_EQ(board.doMove(direction).size(), c.slides);
      Row after{};
      for (int place = 0; place < boardSide; ++place) after[place] = board.number(along(direction, place));
      EXPECT_EQ(after, c.after) << "direction " << int(direction);
    }
  }
}

TEST(TileBoard, IsLostWhenItIsFullAndNothingMerges) {
  const Rows stuck = {{{1, 2, 1, 2}, {2, 1, 2, 1}, {1, 2, 1, 2}, {2, 1, 2, 1}}};
  EXPECT_TRUE(boardOf(stuck).checkGameOver());
  // Cells are numbered line by line from 0, so 5 is the second of the second line. One empty cell
  // is enough to go on, and so is a 2 beside another 2, in the middle as in the corner.
  for (const auto& [cell, number] : std::map<int, int>{{0, 0}, {5, 2}, {15, 2}}) {
    Rows open = stuck;
    open[cell / boardSide][cell % boardSide] = number;
    EXPECT_FALSE(boardOf(open).checkGameOver()) << cell;
  }
}

TEST(TileBoard, ThrowsATwoEveryFourthTimeIntoAnyEmptyCell) {
  TestDevice device;
  GeneralRandom random;
  random.initSeed();
  std::map<int, int> numbers, columns;
  for (int time = 0; time < 4000; ++time) {
    // Only the four corners are empty, two in column 1 and two in column 4.
    TileBoard board = boardOf({{{0, 3, 4, 0}, {5, 6, 5, 6}, {6, 5, 6, 5}, {0, 6, 5, 0}}});
    const auto cell = board.throwCell(random);
    ASSERT_TRUE(cell && cell->y != 2 && cell->y != 3);
    ++numbers[board.number(*cell)];
    ++columns[cell->x];
  }
  // Checked before numbers[2] is read, since reading a missing key of a map would add it.
  EXPECT_EQ(numbers.size(), 2u);
  // A quarter of 4000 throws is 1000, with a usual spread of about 27, so 100 leaves room for
  // chance. For the columns it is 2000 with a spread of about 32.
  EXPECT_NEAR(numbers[2], 1000, 100);
  EXPECT_EQ(columns.size(), 2u);
  EXPECT_NEAR(columns[1], 2000, 150);
  TileBoard full = boardOf({{{1, 2, 1, 2}, {2, 1, 2, 1}, {1, 2, 1, 2}, {2, 1, 2, 1}}});
  EXPECT_FALSE(full.throwCell(random));
}

TEST(TileBoard, FollowsLongDragsAlone) {
  struct Case {
    double dx, dy;
    std::optional<Direction> direction;
  };
  // The longer way decides and must be more than 100, so exactly 100 is no move. When both are
  // equal, the sideways one wins: -101 and 101 go left. A positive dy means up.
  for (const Case& c : std::vector<Case>{{100, -100, std::nullopt},
                                         {-101, 101, Direction::left},
                                         {101, -101, Direction::right},
                                         {20, 101, Direction::up},
                                         {-120, -121, Direction::down}}) {
    EXPECT_EQ(directionOfDrag(c.dx, c.dy), c.direction) << c.dx << " " << c.dy;
  }
}

}  // namespace
}  // namespace qv::fruit

namespace qv::ui {
namespace {

TEST(FontBoxes, MakeAStyleOfWhatIsComplete) {
  TestDevice device;
  const FontBoxes whole = {
      {"name", "a"},           {"size", "18"},           {"colorR", "1"},       {"colorG", "2"},
      {"colorB", "3"},         {"shadowcolorR", "4"},    {"shadowcolorG", "5"}, {"shadowcolorB", "6"},
      {"shadowoffsetX", "-1"}, {"shadowoffsetY", "1.5"}, {"strokecolorR", "7"}, {"strokecolorG", "8"},
      {"strokecolorB", "9"},   {"strokesize", "2"}};
  LabelStyle style = styleOf(whole).value();
  // The name is put in by hand, so that the way back to the boxes can be compared in full.
  style.name = "a";
  EXPECT_EQ(boxesOf(style), whole);
  EXPECT_TRUE(device.log.empty());

  // One box that is spoilt, what is left of the style, and whether the developer hears of it.
  struct Case {
    const char *box, *text;
    bool style, shadow, stroke, told;
  };
  // An empty box is merely unfinished and passes in silence; a wrong entry is reported. Size and
  // colour are needed for the style as a whole, while a spoilt shadow or stroke box costs only
  // that part. 256 is just beyond the range of a colour.
  for (const Case& c : std::vector<Case>{{"size", "", false, false, false, false},
                                         {"size", "0", false, false, false, true},
                                         {"colorG", "2o", false, false, false, true},
                                         {"colorB", "256", false, false, false, true},
                                         {"shadowoffsetX", "", true, false, true, false},
                                         {"shadowcolorR", "x", true, false, true, true},
                                         {"strokesize", "", true, true, false, false}}) {
    SCOPED_TRACE(c.box);
    // The device is shared by the cases, so the last report must go before the next is compared.
    device.log.clear();
    FontBoxes boxes = whole;
    boxes[c.box] = c.text;
    const auto made = styleOf(boxes);
    EXPECT_EQ(made.has_value(), c.style);
    // The style is asked for first, as there is nothing to look into when none was made.
    EXPECT_EQ(made && made->shadowColor, c.shadow);
    EXPECT_EQ(made && made->strokeColor, c.stroke);
    // The box's name and the text are joined without a space: "sizeinput wrong format".
    EXPECT_EQ(device.log,
              c.told ? std::vector{std::string(c.box) + "input wrong format"} : std::vector<std::string>{});
  }
}

TEST_F(RoomForWords, FontEdit) {
  check([] { showFontEdit(); });
}

TEST_F(RoomForWords, WonAndLostTiles) {
  // A slide to the left brings about both ends. With 10 the pair in the last line merges into 11.
  // With 5 only the first line moves, to 3 4 5, and the tile thrown into its last cell fills the
  // board.
  for (const int tile : {10, 5}) {
    check([tile] {
      // Two tiles of 10 win. Without them the board is full after the move, and nothing merges.
      const fruit::TileBoard board =
          fruit::boardOf({{{0, 3, 4, tile}, {5, 6, 3, 4}, {3, 4, 5, 6}, {tile, tile == 5 ? 6 : tile, 3, 4}}});
      // The game starts from this board, so that one move is enough to end it.
      auto game = std::make_shared<fruit::Banana>(board);
      pushScene(game);
      settle();
      // Began and Ended lie on the same spot, so this is a tap and not a drag, which would need
      // more than 100.
      engine::director().touch({engine::TouchPhase::Began, {704, 138}});
      engine::director().touch({engine::TouchPhase::Ended, {704, 138}});
      settle();
    });
  }
}

}  // namespace
}  // namespace qv::ui
