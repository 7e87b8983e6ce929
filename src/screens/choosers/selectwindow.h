#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/packing.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui {

// A window in which the player picks one of many: five icons in a row, in a list that scrolls. A tap on one
// hands it to the callback and closes the window, a tap beside the frame only closes it. The icons come a few
// a frame, so that a long list opens at once.
//
//     makeWindow<ItemChooser>(ItemChoice{.itemList = stones, .callback = [this](ItemAmount stone) { ... }})
//         ->popWindow();
class SelectWindow : public PopWindow {
 public:
  explicit SelectWindow(const std::string& explain);

 protected:
  static constexpr int columns = 5;

  void close() { destroy({}, true); }
  // Calls `create` for the places from 0 on, so many a frame.
  void loadByAndBy(int count, int aFrame, std::function<void(int place)> create);
  // The centre of an icon in the list, below the explanation when there is one.
  Point placeOf(int place, Point first, double rowStep) const;
  // The height of the whole list.
  double heightOf(int count, double rowStep) const;

  std::shared_ptr<DragList> draglist;
  double explainHeight = 0;
};

// One item out of a list.
struct ItemChoice {
  std::vector<ItemAmount> itemList;
  std::function<void(ItemAmount chosen)> callback;
  std::string explain = "";
};
class ItemChooser : public SelectWindow {
 public:
  explicit ItemChooser(const ItemChoice& choice);

 private:
  void createItem(int place);

  const ItemChoice choice;
};

}  // namespace qv::ui
