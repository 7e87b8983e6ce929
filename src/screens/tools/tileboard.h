#pragma once

#include <array>
#include <optional>
#include <vector>

#include "core/random.h"

// The rules of the game of merging tiles. Tiles slide in four directions, two equal ones that meet become one
// of the next number, and each move brings a new tile. The highest tile wins; a full board on which nothing
// can merge is lost.
namespace qv::fruit {

constexpr int boardSide = 4;
constexpr int highestTile = 11;

// A column from the left and a row from the top, both from 1.
struct Cell {
  int x = 1, y = 1;
  bool operator==(const Cell&) const = default;
};

enum class Direction { up, down, left, right };

// Where a finger pulled the tiles, or nothing when its way was too short.
std::optional<Direction> directionOfDrag(double dx, double dy);

class TileBoard {
 public:
  // 0 for an empty cell.
  int number(Cell cell) const { return numbers[cell.y - 1][cell.x - 1]; }
  void setNumber(Cell cell, int value) { numbers[cell.y - 1][cell.x - 1] = value; }

  struct Slide {
    Cell from, to;
    int merged = 0;  // the tile that it became together with the one that was there
  };
  // Moves every tile as far as it goes, and answers who slid, in order. A tile merges once in a move.
  std::vector<Slide> doMove(Direction direction);

  // Puts a 1, or every fourth time a 2, into an empty cell. Nothing when there is none.
  std::optional<Cell> throwCell(GeneralRandom& random);

  // Whether the board is full and no move could change it.
  bool checkGameOver() const;

 private:
  std::array<std::array<int, boardSide>, boardSide> numbers{};
};

}  // namespace qv::fruit
