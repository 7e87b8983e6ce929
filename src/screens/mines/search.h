#pragma once

#include "screens/mines/minescene.h"

namespace qv::ui::mines {

// An empty vault: what the mines look like to a player who knows of no treasure. A search that finds one
// leads on to the map.
class ExcavateSearch : public MineScene {
 public:
  ExcavateSearch();

 private:
  void search();
  void showTreasures() override;

  bool searching = false;
};

}  // namespace qv::ui::mines
