#pragma once

#include <string>

#include "screens/items/purchaseboard.h"
#include "screens/items/saleboard.h"

// Boards for hosts that keep them: closing only hides them, and they are there again at once. Dormant:
// no screen keeps one yet.
namespace qv::ui {

// What an item is, on a frame that the host places. The line of the amount can say something else.
class EquipInfo : public ItemBoard {
 public:
  using ItemBoard::ItemBoard;

  void changeAmountTitle(const std::string& text = "") { setString(amountTitle, text); }
  void resetAmountTitle() { refreshAmount(); }
};

template <typename Board>
class LastingBoard : public Board {
 public:
  using Board::Board;

  // The first time after `popWindow`.
  void show();
  void hide();
  bool isShow() const { return this->visible(); }

  std::function<void()> hideHandler;  // hiding begins

 private:
  void close() override { hide(); }
};
using EquipInfoForBuy = LastingBoard<PurchaseBoard>;
using EquipInfoForSell = LastingBoard<SaleBoard>;

}  // namespace qv::ui
