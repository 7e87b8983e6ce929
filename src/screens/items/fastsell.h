#pragma once

#include <functional>
#include <vector>

#include "core/packing.h"
#include "ui/popwindow.h"

namespace qv::ui {

// Offers to sell, in one go, all that serves for nothing but its price.
class FastSell : public PopWindow {
 public:
  FastSell(std::vector<ItemAmount> garbage, std::function<void()> callback);

 private:
  // Each adds its band on top of the height reached so far, and answers the new height.
  double createTotalIncome(double height);
  double createItemList(double height);
  double createTitle(double height);
  void doClickok();

  const std::vector<ItemAmount> garbageData;
  bool isSelling = false;
};

// The function runs when the window closes. Without anything to sell no window opens, and it never runs.
void popFastSell(std::function<void()> callback = {});

}  // namespace qv::ui
