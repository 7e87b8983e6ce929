/*
 * Holds the moves of the tile game apart from any drawing. Each line is walked from the edge that
 * the tiles slide to, so one loop in doMove serves all four directions, and checkGameOver tries
 * that same loop on a copy. A new tile comes only from a separate call of throwCell.
 */
#include "screens/tools/tileboard.h"

#include <cmath>

namespace qv::fruit {

namespace {

constexpr double shortestDrag = 100;
constexpr double chanceOfTwo = 0.25;

// The cell so many steps away from the edge that the tiles slide to, in one of the lines along the way.
Cell cellFrom(Direction edge, int line, int steps) {
  // Zero steps is the cell at the edge: two steps from the left is column 3, from the right column
  // 2.
  const bool nearFirst = edge == Direction::up || edge == Direction::left;
  const int along = nearFirst ? 1 + steps : boardSide - steps;
  const bool upright = edge == Direction::up || edge == Direction::down;
  return upright ? Cell{line, along} : Cell{along, line};
}

}  // namespace

std::optional<Direction> directionOfDrag(double dx, double dy) {
  if (std::abs(dx) <= shortestDrag && std::abs(dy) <= shortestDrag) return std::nullopt;
  // The longer way decides, and a tie goes sideways. A positive dy means up, although rows count
  // downwards.
  if (std::abs(dx) >= std::abs(dy)) return dx < 0 ? Direction::left : Direction::right;
  return dy > 0 ? Direction::up : Direction::down;
}

std::vector<TileBoard::Slide> TileBoard::doMove(Direction direction) {
  std::vector<Slide> slides;
  for (int line = 1; line <= boardSide; ++line) {
    int target = 0;  // the nearest cell to the edge that may still take a tile
    for (int steps = 1; steps < boardSide; ++steps) {
      const Cell from = cellFrom(direction, line, steps);
      const int value = number(from);
      if (value == 0) continue;
      Cell to = cellFrom(direction, line, target);
      // After a merge the target moves on, so the new tile is not merged again: 1 1 2 2 pushed
      // left becomes 2 3 0 0, not 3 2 0 0.
      const bool merges = number(to) == value;
      if (!merges && number(to) != 0) to = cellFrom(direction, line, ++target);
      // A tile that stays must not be listed, as an empty list means that nothing moved.
      if (to == from) continue;
      setNumber(from, 0);
      setNumber(to, merges ? value + 1 : value);
      slides.push_back({from, to, merges ? value + 1 : 0});
      if (merges) ++target;
    }
  }
  return slides;
}

std::optional<Cell> TileBoard::throwCell(GeneralRandom& random) {
  std::vector<Cell> empty;
  for (int y = 1; y <= boardSide; ++y) {
    for (int x = 1; x <= boardSide; ++x) {
      if (number({x, y}) == 0) empty.push_back({x, y});
    }
  }
  if (empty.empty()) return std::nullopt;
  const int value = random.rand() >= 1 - chanceOfTwo ? 2 : 1;
  const Cell cell = empty[random.between(0, static_cast<int>(empty.size()) - 1)];
  setNumber(cell, value);
  return cell;
}

bool TileBoard::checkGameOver() const {
  // Two directions are enough: equal neighbours merge whichever way they are pushed along their
  // line.
  for (const Direction direction : {Direction::up, Direction::left}) {
    TileBoard tried = *this;
    if (!tried.doMove(direction).empty()) return false;
  }
  // Tiles packed into the upper left corner slide neither up nor left, so empty cells are looked
  // for as well.
  for (const auto& row : numbers) {
    for (const int value : row) {
      if (value == 0) return false;
    }
  }
  return true;
}

}  // namespace qv::fruit
