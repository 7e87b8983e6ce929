/*
 * Lets the player pick an amount of one item and sell it, several times in a row if he likes. The
 * step buttons and the maximum all go through setSellAmount, which bounds the amount and writes
 * it, the stock and the income together. sell() sends the amount, and after a success
 * refreshAfterSell closes the board or starts again from one.
 */
#include "screens/items/saleboard.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/selling.h"
#include "screens/items/sale.h"
#include "ui/report.h"
#include "ui/textbutton.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point saleBoardPlace{400, 240};
constexpr double saleCentre = ItemBoard::size.width / 2, left = 24;
constexpr double salePriceLine = 236, questionLine = 198, stepLine = 156, incomeLine = 106, confirmLine = 46;

}  // namespace

SaleBoard::SaleBoard(int item, std::function<void(bool success)> sold)
    : PopWindow("equipboardofsell", {.z = 120, .zooms = false}),
      item(item),
      sold(std::move(sold)),
      board(item, {.isBrief = true}) {
  board.frame->setPosition(saleBoardPlace);
  container->addChild(board.frame);
  addCloseButton(*this, board, [this] { close(); });
  createRows();
  // createRows leaves the amounts blank and the income at 0. This call fills them, so it has to
  // come after it.
  setSellAmount(1);
  leaveBeside(
      board.frame, [this] { close(); }, 10);
}

std::shared_ptr<SaleBoard> openSaleBoard(int item, std::function<void(bool success)> sold) {
  if (player.getEquipAmount(item) == 0) return nullptr;
  return openWindow<SaleBoard>(item, std::move(sold));
}

void SaleBoard::createRows() {
  const NodePtr& frame = board.frame;
  addPriceLine(frame, T(LSTR("EQUIPINFO.UNIT_SALE_COST")), getIncome({{item, 1}}), {left, salePriceLine});
  shrinkNodeToWidth(addText(frame, T(LSTR("EQUIPINFO.SELECT_SALE_AMOUNT")), {left, questionLine},
                            {.size = 17, .color = cream, .z = 2}),
                    ItemBoard::size.width - 2 * left);

  addStepButton("minus", "-", 38, -1);
  // The amount ends at x 100 and the stock begins there, so the slash of "7/20" stays in place
  // however long the numbers grow.
  amount = addText(frame, "", {100, stepLine}, {.size = 18, .anchor = {1, 0.5}, .z = 2});
  owned = addText(frame, "", {100, stepLine}, {.size = 18, .color = cream, .z = 2});
  ui.set("amount", amount);
  addStepButton("plus", "+", 166, 1);
  const TextButton most = addTextButton(frame, T(LSTR("EQUIPINFO.MAXIMUM")), {232, stepLine}, {76, 42}, 3);
  ui.set("max", most.normal);
  onTap("max",
        [this] {
          report("sellprop", "max");
          setSellAmount(player.getEquipAmount(item));
        },
        {.press = most.press, .clickInterval = std::nullopt});

  income = addPriceLine(frame, T(LSTR("EQUIPINFO.MONEY_GAINED")), 0, {left, incomeLine});
  const TextButton confirm = addTextButton(frame, T(LSTR("EQUIPINFO.CONFIRM_TO_SELL")),
                                           {saleCentre, confirmLine}, {160, 46}, 3, ButtonColor::gold);
  ui.set("confirm", confirm.normal);
  onTap("confirm", [this] { sell(); }, {.press = confirm.press});
}

void SaleBoard::addStepButton(const char* name, const char* sign, double x, int direction) {
  const TextButton button = addTextButton(board.frame, sign, {x, stepLine}, {42, 42}, 3);
  ui.set(name, button.normal);
  const auto step = [this, name, direction] {
    // When releaseSteps gives nothing the tap changes nothing; the steps of a long press were
    // already made by the update handler.
    if (!held.releaseSteps()) return;
    report("sellprop", name);
    setSellAmount(sellAmount + direction);
  };
  const auto hold = [this, direction] {
    held.press();
    registerUpdateHandler("keepChange", [this, direction](double dt) {
      // One frame may bring several steps: from 10, three steps of the minus button give 7. At the
      // bounds setSellAmount holds the amount.
      if (int steps = held.update(dt)) setSellAmount(sellAmount + steps * direction);
    });
  };
  onTap(name, step,
        {.press = button.press,
         .clickInterval = std::nullopt,
         .pressHandler = hold,
         .cancelPressHandler = [this] { removeUpdateHandler("keepChange"); }});
}

void SaleBoard::setSellAmount(int wanted) {
  // The bounded value is what is kept. With 5 in the bag a wish for 6 stays 5, and the next minus
  // gives 4 at once.
  sellAmount = boundSellAmount(player, item, wanted);
  setString(amount, formatNumWithComma(sellAmount));
  setString(owned, "/" + formatNumWithComma(player.getEquipAmount(item)));
  income.set(getIncome({{item, sellAmount}}));
}

void SaleBoard::sell() {
  // Until the request has ended a second tap sends nothing, so the same items aren't sold twice.
  if (isSelling) return;
  isSelling = true;
  // Only the refresh is bound to the life of the board. `sold` is a copy, so it can be called
  // without the board, on failure as well, and after the refresh when there is one.
  sellItems({{item, sellAmount}}, {.handler =
                                       [refresh = lifetime.guard([this] { refreshAfterSell(); }),
                                        sold = sold](const Reply& reply) mutable {
                                         if (reply.success) refresh();
                                         if (sold) sold(reply.success);
                                       },
                                   .ended = lifetime.guard([this](bool) { isSelling = false; })});
}

void SaleBoard::refreshAfterSell() {
  if (board.refreshAmount() == 0) close();
  setSellAmount(1);
}

}  // namespace qv::ui
