#pragma once

#include <memory>
#include <vector>

#include "screens/mines/maprules.h"
#include "view/resources.h"

namespace qv::ui::mines {

// One page of the map: the picture of a treasure, and the points from which it is defended. It is what the
// treasure was when the page was made; whoever shows it moves the flags and gives the points their taps.
class TreasurePage {
 public:
  // With `captured`, the first flag goes up before the player's eyes.
  TreasurePage(const Message& treasure, std::int64_t player, bool captured);

  struct Point {
    DefencePoint point;
    NodePtr button;
  };
  const Message treasure;
  const NodePtr container;
  std::vector<Point> points;
  std::vector<std::shared_ptr<AnimationPlayer>> flags;

 private:
  NodePtr createPoint(const DefencePoint& point);
  void raiseFlag(const NodePtr& button);
  void createPointer(const Point& marked);
};

}  // namespace qv::ui::mines
