#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "ui/popwindow.h"
#include "ui/textbutton.h"

namespace qv::ui {

class DragList;

// The golden hand turns diamonds into gold, one use at a time or several of the same price. Some uses are
// lucky and bring more; each is told of, and the gold above rises with them.
class Midas : public PopWindow {
 public:
  // The function runs when the window closes.
  explicit Midas(std::function<void()> callback);

 private:
  struct Use {
    int cost = 0;
    std::int64_t acquire = 0;
    int kind = 1;  // 2 double, 3 triple, 4 ten-fold
  };

  void createButtons();
  void refresh();
  void refreshMultiUseButton();
  NodePtr createTimes() const;
  NodePtr createCost() const;

  void clickUse();
  void clickMultiUse();
  void doUse(int times);
  void showUses(const std::vector<Use>& uses, std::int64_t before);
  void createHistory();
  void addHistory(const Use& use);
  void playGetAcquireAnim(const Use& use, double delay, bool isLast);
  void setUseButtonEnabled(bool enabled);

  TextButton use, multiUse;
  NodePtr timesBoard, costBoard;
  std::pair<int, int> shownUses;  // today's, and how many there can be
  std::shared_ptr<DragList> history;
  int historyRows = 0;
  bool forbidUse = false;
};

void openMidas(std::function<void()> callback = {});

}  // namespace qv::ui
