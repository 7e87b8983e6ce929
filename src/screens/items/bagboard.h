#pragma once

#include <functional>

#include "screens/items/itemboard.h"
#include "ui/popwindow.h"
#include "ui/textbutton.h"
#include "ui/widget/priceline.h"

namespace qv::ui {

// What the player can do with an item of the bag, besides selling it.
enum class BagAction { sell, check, use, compose };
BagAction actionFor(int item);

// The board beside the grid of the bag: one item, and the buttons for it. The grid stays in use.
class BagBoard : public PopWindow {
 public:
  BagBoard(int item, std::function<void(BagAction)> act);

  int item() const { return board.id(); }
  // Shows another item.
  void refresh(int item);
  int refreshAmount() { return board.refreshAmount(); }
  void popin();
  // The board fades and is gone.
  void popout();

 private:
  void refreshButtons();

  ItemBoard board;
  PriceLine price;
  TextButton other;  // than the one that sells
};

}  // namespace qv::ui
