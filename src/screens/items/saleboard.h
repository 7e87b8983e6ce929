#pragma once

#include <functional>

#include "screens/items/heldstepper.h"
#include "screens/items/itemboard.h"
#include "ui/popwindow.h"
#include "ui/widget/priceline.h"

namespace qv::ui {

// The player chooses how many of an item he sells, and sells them.
class SaleBoard : public PopWindow {
 public:
  // The function hears how each sale ended, also when the board has closed by then.
  SaleBoard(int item, std::function<void(bool success)> sold);

 protected:
  virtual void close() { destroy(); }

 private:
  void createRows();
  void addStepButton(const char* name, const char* sign, double x, int direction);
  // At least one, and no more than the player holds at this moment.
  void setSellAmount(int wanted);
  void sell();
  void refreshAfterSell();

  const int item;
  const std::function<void(bool success)> sold;
  ItemBoard board;
  int sellAmount = 1;
  std::shared_ptr<Label> amount, owned;
  PriceLine income;
  HeldStepper held;
  bool isSelling = false;
};

// nullptr when the player has none of the item.
std::shared_ptr<SaleBoard> openSaleBoard(int item, std::function<void(bool success)> sold);

}  // namespace qv::ui
