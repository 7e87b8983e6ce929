/*
 * Shows one item in a window with its total price and a button that buys it. The constructor
 * builds everything once; later only the colour of the price changes, through refreshCostColor.
 */
#include "screens/items/purchaseboard.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/shops.h"
#include "ui/textbutton.h"
#include "view/look.h"

namespace qv::ui {

namespace {

constexpr double purchasePriceLine = 78, purchaseButtonLine = 36;
constexpr Color3 tooDear{255, 0, 0};

}  // namespace

PurchaseBoard::PurchaseBoard(PurchaseInfo given)
    : PopWindow("equipboardofbuy", {.z = 110}), info(std::move(given)), board(info.id) {
  board.frame->setPosition(400, 240);
  container->addChild(board.frame);
  addCloseButton(*this, board, [this] { close(); });
  price = addPriceLine(board.frame, T(LSTR("EQUIPINFO.ITEM"), info.amount), cost(), {22, purchasePriceLine},
                       info.pay);
  refreshCostColor();
  const TextButton buy =
      addTextButton(board.frame, T(LSTR("EQUIPINFO.CONFIRM_PURCHASE")),
                    {ItemBoard::size.width / 2, purchaseButtonLine}, {160, 44}, 3, ButtonColor::gold);
  ui.set("buy", buy.normal);
  onTap("buy",
        [this] {
          // A sold-out slot still opens its board, but a tap on the button then does nothing.
          if (info.amount > 0 && info.doBuy) info.doBuy();
        },
        {.button = buy.normal, .press = buy.press});
  leaveBeside(
      board.frame, [this] { close(); }, 10);
}

std::int64_t PurchaseBoard::cost() const {
  // The cast comes first, so the product is worked out in 64 bits. A sold-out slot shows the price
  // of one: price 50 and amount 0 give 50.
  return static_cast<std::int64_t>(info.price) * std::max(info.amount, 1);
}

void PurchaseBoard::refreshCostColor() {
  setLabelColor(price.amount, checkMoneyEnough(player, info.pay, cost()) ? gold : tooDear);
}

}  // namespace qv::ui
