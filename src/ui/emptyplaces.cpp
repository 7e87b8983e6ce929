/*
 * Fills the free places of a grid with faint pictures, on a node of their own that every call
 * throws away and builds anew.
 */
#include "ui/emptyplaces.h"

#include <algorithm>

#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

void EmptyPlaces::show(const std::shared_ptr<DragList>& list, int taken, const Grid& grid) {
  constexpr int opacity = 90;
  if (places) places->removeFromParent();
  places = nullptr;
  if (taken == 0) return;
  places = make<Node>();
  // Seven items in 3 columns need 3 rows, so with `rows` = 2 places 7 and 8 are filled.
  const int rows = std::max((taken + grid.columns - 1) / grid.columns, grid.rows);
  for (int place = taken; place < rows * grid.columns; ++place) {
    const auto picture = addPicture(places, art + "handbook_icon_bg.png", grid.positionOf(place));
    fixNodeSize(picture, {grid.length, grid.length});
    picture->setOpacity(opacity);
  }
  list->listLayer->addChild(places, -1);
}

}  // namespace qv::ui
