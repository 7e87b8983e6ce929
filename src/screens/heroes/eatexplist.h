#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "player/player.h"
#include "screens/heroes/herocell.h"
#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// Feeds potions of experience to heroes: one with each tap, ever more while a finger rests on a hero. The
// heroes grow at once; what one hero gets in a row travels as one request, when the player turns to another
// hero or leaves.
class EatExpList : public PopWindow {
 public:
  explicit EatExpList(int item);

 private:
  struct Growth {
    double from = 0, to = 0;  // the fill of the bar
    int levelBefore = 0, levels = 0;
    double duration = 0.5;
    bool full = false;
  };
  struct Cell : BaseHeroCell {
    explicit Cell(const HeroPtr& hero);
    const HeroPtr hero;
    NodePtr bar, fullSign, count;
    std::shared_ptr<Label> level;
    std::deque<std::weak_ptr<Node>> effects;
    Hero::LevelExp shown;
    int eaten = 0;  // since the window opened
    bool isExpMax = false;
    std::deque<Growth> growths;  // the first one runs
  };

  void createList();
  void countPotions();
  void createCell(size_t index);
  void followHeroes();
  NodePtr playOnHead(const Cell& cell, const char* effect);
  int cellAt(Point point) const;

  void doEat(size_t index, double duration);
  void refreshExp(Cell& cell, double duration);
  void showState(Cell& cell, const Hero::LevelExp& state);
  bool isFull(const Hero::LevelExp& state) const;
  void playNext(Cell& cell);
  void setExpMax(Cell& cell);
  void showEatAmount(Cell& cell);
  void doSendConsume();
  void close();

  void startHold(size_t index);
  void stopHold() { removeUpdateHandler("keepeat"); }

  const int id;
  const int exp;      // of one potion
  int amount = 0;     // that can still be fed
  int useAmount = 0;  // in the open batch
  int open = -1;      // the cell that it belongs to
  bool eatLocked = false;
  bool hasFed = false;       // since the window opened
  bool keptEating = false;   // during this press
  bool stopsEating = false;  // the hero has reached the highest level
  std::vector<std::unique_ptr<Cell>> heroes;
  std::shared_ptr<DragList> list;
  std::shared_ptr<Label> title;
};

void openEatExpList(int item);

}  // namespace qv::ui
