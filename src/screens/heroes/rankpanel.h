#pragma once

#include "player/player.h"
#include "screens/heroes/sidepanel.h"

namespace qv::ui {

class DragList;

// What the hero will wear: the six items of his rank and of each one after it. A tap on an item tells how to
// come by it.
class RankPanel : public SidePanel {
 public:
  explicit RankPanel(const HeroPtr& hero);

 private:
  struct PlannedItem {
    int id = 0;
    NodePtr icon;
  };
  void showRanks(int hero, int from);
  void addRank(int hero, int rank, double top);

  std::shared_ptr<Label> title;
  std::shared_ptr<DragList> list;
  std::vector<PlannedItem> items;
};

}  // namespace qv::ui
