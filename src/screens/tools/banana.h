#pragma once

#include <deque>

#include "screens/heroes/herofigure.h"
#include "screens/tools/tileboard.h"
#include "ui/popwindow.h"
#include "ui/widget/heroicon.h"

namespace qv::fruit {

// A game for breaks, for developers: the tiles of the board show a hero who rises with their number. He
// stands beside it, cheers at every merge and falls when the game is lost.
class Banana : public ui::BaseScene {
 public:
  // A new game.
  Banana();
  // One that is under way.
  explicit Banana(const TileBoard& board);

  const TileBoard& tiles() const { return board; }

 private:
  void createMatrixBackground();
  void registerTouchHandler();
  void registerArrow(const std::string& name, Direction direction);
  void doDragTouch(const ui::Touch& touch);

  void createHero();
  void playHeroCheer(bool withVoice);

  void throwCell();
  void createCellIcon(Cell cell);
  readhero::HeroIconPtr& iconAt(Cell cell) { return icons[cell.y - 1][cell.x - 1]; }
  void doMove(Direction direction);
  void reduceAction();

  void doGameWin();
  void doGameOver();
  std::shared_ptr<ui::PopWindow> openEnd(const std::string& layout);

  TileBoard board;
  std::array<std::array<readhero::HeroIconPtr, boardSide>, boardSide> icons;
  std::deque<Direction> waiting;  // what the player asked for while tiles slide
  int sliding = 0;
  bool ended = false;
  Point dragStart;

  int hid = 1;
  std::unique_ptr<ui::HeroFigure> hero;
};

}  // namespace qv::fruit
