/*
 * Lays cells out in a grid inside a drag list and keeps the list's size in step with them.
 * `GridShape::slot` turns a place into a column and a row, and `positionOf` turns those into a
 * point. `push` puts a new cell at the end, while `refresh` sorts the cells by their index and
 * places them all again.
 */
#include "ui/controllers/scrollview.h"

#include <algorithm>

namespace qv::ui {

// Places count from 1, and neither `across` nor `down` may be 0. With 3 across and 2 down, place 8
// has `k` 7, page 1 and `inPage` 1. A vertical grid puts it at column 1, row 2, or with
// `downFirst` at column 0, row 3; a horizontal one at column 3, row 1, or with `acrossFirst` at
// column 4, row 0.
GridSlot GridShape::slot(int place) const {
  int k = place - 1;
  int page = k / (across * down), inPage = k % (across * down);
  if (!horizontal) {
    if (!downFirst) return {k % across, k / across};
    return {inPage / down, page * down + inPage % down};
  }
  if (!acrossFirst) return {k / down, k % down};
  return {page * across + inPage % across, inPage / across};
}

PagedGrid::PagedGrid(Settings given) : settings(std::move(given)) {
  DragListInfo info{.cliprect = settings.cliprect, .rect = settings.shaderect};
  info.noshade = settings.noshade;
  info.priority = settings.priority;
  info.hooks = settings.hooks;
  if (settings.useBar) {
    const Rect& view = settings.cliprect;
    ScrollBarInfo bar;
    bar.horizontal = settings.shape.horizontal;
    bar.bglen = (bar.horizontal ? view.width : view.height) - 10 + settings.barLenOffset;
    if (bar.horizontal) {
      bar.bgpos = {view.x + view.width / 2, settings.barAtStart ? view.y + view.height : view.y};
    } else {
      bar.bgpos = {settings.barAtStart ? view.x : view.x + view.width, view.y + view.height / 2};
    }
    bar.bgpos = bar.bgpos + settings.barPosOffset;
    info.bar = bar;
  }
  draglist = DragList::create(info, settings.container, settings.zorder);
  // The container owns the list, and may own this grid.
  settings.container = nullptr;
}

// Rows go downwards, so y shrinks: from (0, 300) with cells of 100 by 50, column 1 and row 2 give
// (100, 200).
Point PagedGrid::positionOf(int place) const {
  GridSlot slot = settings.shape.slot(place);
  return {settings.oriPosition.x + settings.itemSize.width * slot.column,
          settings.oriPosition.y - settings.itemSize.height * slot.row};
}

NodePtr PagedGrid::push(const Build& build) {
  auto cell = make<Sprite>();
  cell->setCascadeOpacity(true);
  cell->setAnchor(0, 0);
  items.push_back({cell});
  // The cell is already in `items`, so `size()` is its own place.
  draglist->addItem(cell, positionOf(size()));
  build(cell);
  refreshSize();
  return cell;
}

NodePtr PagedGrid::add(const Build& build, int index, bool refreshNow) {
  NodePtr cell = push(build);
  // The index takes effect at the next `refresh`; until then the cell stands at the end.
  items.back().index = index;
  if (refreshNow) refresh();
  return cell;
}

void PagedGrid::remove(int place) {
  if (place < 1 || place > size()) return;
  cell(place)->removeFromParent();
  items.erase(items.begin() + (place - 1));
  refresh();
}

void PagedGrid::refresh() {
  // Stable, so cells with the same index stay in the order in which they were.
  std::stable_sort(items.begin(), items.end(),
                   [](const Item& a, const Item& b) { return a.index < b.index; });
  for (int place = 1; place <= size(); ++place) cell(place)->setPosition(positionOf(place));
  refreshSize();
}

void PagedGrid::refreshSize() {
  // The last cell need not be the farthest: three cells filled down first, 2 to a column, end in
  // row 0 but need two rows.
  GridSlot last;
  for (int place = 1; place <= size(); ++place) {
    GridSlot slot = settings.shape.slot(place);
    last = {std::max(last.column, slot.column), std::max(last.row, slot.row)};
  }
  if (settings.shape.horizontal) {
    draglist->initListWidth(settings.itemSize.width * (last.column + 1) + settings.widthOffset, false);
  } else {
    draglist->initListHeight(settings.itemSize.height * (last.row + 1) + settings.heightOffset, false);
  }
}

void PagedGrid::move2end(double duration, std::function<void()> callback) {
  const auto& layer = draglist->listLayer;
  // A list 500 high in a view of 300 moves to y 200. One that fits, or that a finger holds, is not
  // moved, but the callback still runs at once.
  double beyond = draglist->listHeight() - settings.cliprect.height;
  if (draglist->isPressing() || beyond <= 0) {
    if (draglist->isPressing()) layer->stopAllActions();
    if (callback) callback();
    return;
  }
  layer->stopAllActions();
  layer->run(
      engine::sequence({engine::easeBackOut(engine::moveTo(duration, {0, beyond})), engine::call([callback] {
                          if (callback) callback();
                        })}));
}

void PagedGrid::doMoveLayer(Point target, std::function<void()> callback) {
  draglist->listLayer->run(
      engine::sequence({engine::easeSineOut(engine::moveTo(0.2, target)), engine::call([callback] {
                          if (callback) callback();
                        })}));
}

void PagedGrid::destroy() {
  draglist->removeFromParent();
}

void PagedGrid::setTouchEnabled(bool enabled) {
  draglist->setTouchEnabled(enabled);
}

}  // namespace qv::ui
