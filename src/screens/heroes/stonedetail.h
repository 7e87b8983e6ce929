#pragma once

#include <vector>

#include "screens/items/sourceboard.h"
#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// Where the soul stones of a hero drop, and how many the player has of those that the next summons or star
// takes. A tap on a stage leads to the map.
class StoneDetail : public PopWindow {
 public:
  explicit StoneDetail(int hero);

 private:
  void createList();
  void refreshCounts();

  const int hero;
  std::vector<SourceBoard> ways;
  std::shared_ptr<DragList> list;
  NodePtr amount;
};

void openStoneDetail(int hero);

}  // namespace qv::ui
