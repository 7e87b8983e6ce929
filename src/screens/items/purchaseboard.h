#pragma once

#include <functional>
#include <string>

#include "screens/items/itemboard.h"
#include "ui/popwindow.h"
#include "ui/widget/priceline.h"

namespace qv::ui {

// One slot of a shop.
struct PurchaseInfo {
  int id = 0;
  int amount = 0;  // of the item; 0 once it is sold out
  int price = 0;   // of one
  std::string pay = "gold";
  std::function<void()> doBuy = {};
};

// The player sees what he is about to buy, and confirms it. The shop closes the board when he has bought.
class PurchaseBoard : public PopWindow {
 public:
  explicit PurchaseBoard(PurchaseInfo info);

  std::int64_t cost() const;
  // The player may have come by gold or diamonds meanwhile.
  void refreshCostColor();

 protected:
  virtual void close() { destroy(); }

 private:
  const PurchaseInfo info;
  ItemBoard board;
  PriceLine price;
};

}  // namespace qv::ui
