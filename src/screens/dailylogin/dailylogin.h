#pragma once

#include <vector>

#include "player/rewardcalendar.h"
#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// The calendar of daily rewards: a cell for each visit of the month. Today's is taken with a tap; the others
// tell what they hold.
class DailyLoginWindow : public PopWindow {
 public:
  DailyLoginWindow();

 private:
  struct Cell {
    NodePtr container;
    NodePtr icon;
  };

  void createMonth();
  // When a new month has begun under the open window, shows that one, and answers true.
  bool hasMonthTurned();
  void createCells();
  void createCell(int n);
  void addVipMark(const NodePtr& board, int vip);
  int cellAt(Point point) const;
  void clickCell(int n);
  void showDetail(int n);

  void claim(int n);
  void refreshCount(bool jumps);
  void close();

  std::shared_ptr<DragList> draglist;
  int month = 0;            // that the cells show
  std::vector<Cell> cells;  // by visit, the first at 0
};

}  // namespace qv::ui
