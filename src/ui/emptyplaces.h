#pragma once

#include <functional>

#include "ui/draglist.h"

namespace qv::ui {

// The places of a grid that nothing has taken yet, so that a short list does not stand on a bare board.
class EmptyPlaces {
 public:
  struct Grid {
    int columns;
    int rows;       // that can be seen at once
    double length;  // of a place
    std::function<Point(int place)> positionOf;
  };
  // Fills the rows up behind so many items. A grid without any has words of its own.
  void show(const std::shared_ptr<DragList>& list, int taken, const Grid& grid);

 private:
  NodePtr places;
};

}  // namespace qv::ui
