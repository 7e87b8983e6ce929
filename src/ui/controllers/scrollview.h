#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "ui/draglist.h"

namespace qv::ui {

// The place of an item in a grid, from 0.
struct GridSlot {
  int column = 0;
  int row = 0;
  bool operator==(const GridSlot&) const = default;
};

// How a grid fills: endlessly along one direction, or page by page.
struct GridShape {
  bool horizontal = false;   // scrolls sideways
  int across = 1, down = 1;  // cells of a page
  bool downFirst = false;    // a vertical grid fills its pages column by column
  bool acrossFirst = false;  // a horizontal grid fills its pages row by row

  // The slot of the item at a place from 1.
  GridSlot slot(int place) const;
};

// Cells of one size on a grid that scrolls. The screen builds each cell; the view places it and keeps the
// length of the list.
class PagedGrid {
 public:
  struct Settings {
    Rect cliprect;
    std::optional<Rect> shaderect = std::nullopt;
    bool noshade = false;
    NodePtr container = nullptr;
    double zorder = 0;
    int priority = 0;
    GridShape shape = {};
    Point oriPosition = {};  // of the first cell
    Size itemSize = {};      // the step from cell to cell
    double widthOffset = 0, heightOffset = 0;
    bool useBar = false;
    bool barAtStart = false;  // left or top instead of right or bottom
    double barLenOffset = 0;
    Point barPosOffset = {};
    DragListHooks hooks = {};
  };
  // Fills the cell of an item.
  using Build = std::function<void(const NodePtr& cell)>;

  explicit PagedGrid(Settings settings);

  // At the next slot.
  NodePtr push(const Build& build);
  const NodePtr& cell(int place) const { return items[place - 1].cell; }
  int size() const { return static_cast<int>(items.size()); }

  void doMoveLayer(Point target, std::function<void()> callback = {});
  void destroy();
  void setTouchEnabled(bool enabled);

  const std::shared_ptr<DragList>& list() const { return draglist; }

  // Dormant: so far a grid is filled once, and scrolled by the player alone.

  // By rising index; equal ones keep their order. `refresh` false waits for the last of many.
  NodePtr add(const Build& build, int index = 0, bool refresh = true);
  void remove(int place);
  void refresh();
  // Scrolls a vertical grid to its end; the callback runs when it is there.
  void move2end(double duration, std::function<void()> callback = {});

 private:
  struct Item {
    NodePtr cell;
    int index = 0;
  };
  Point positionOf(int place) const;
  void refreshSize();

  Settings settings;
  std::shared_ptr<DragList> draglist;
  std::vector<Item> items;
};

}  // namespace qv::ui
