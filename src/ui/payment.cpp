#include "ui/payment.h"

#include <utility>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "player/player.h"
#include "player/shops.h"
#include "ui/dialog.h"
#include "ui/handydialog.h"

namespace qv {

namespace {

using Intent = engine::TouchDispatcher::Intent;

// Otherwise the player is told what he lacks, and the price if no question has named it.
bool canPay(const Payment& payment, std::int64_t price, bool isPriceTold) {
  if (payment.coin.empty() || checkMoneyEnough(player, payment.coin, price)) return true;
  if (payment.tellTooPoor) {
    payment.tellTooPoor();
  } else if (payment.coin == "gold") {
    showHandyDialog(HandyDialog::useMidas);
  } else {
    showHandyDialog(HandyDialog::toRecharge,
                    {.explaination = isPriceTold ? "" : T(LSTR("DIALOG.THIS_TAKES__D_DIAMONDS"), price)});
  }
  return false;
}

// What the player has paid by the last of the clicks that belong together.
struct LastPrice {
  int row = 0;
  std::int64_t price = 0;
};

// Remembers the price. True when it has risen while he clicks on: he may not have seen it yet.
bool notePrice(std::int64_t price) {
  const LastPrice now{engine::director().touches().row(), price};
  const LastPrice before = std::exchange(duringGame<LastPrice>(), now);
  return before.row == now.row && before.price < price;
}

std::string hastyQuestion(const Payment& payment, std::int64_t price) {
  if (price > 0 && payment.coin == "diamond") return T(LSTR("DIALOG.SPEND__D_DIAMONDS"), price);
  if (price > 0 && payment.coin == "gold") return T(LSTR("DIALOG.SPEND__D_GOLD"), price);
  if (payment.vitality > 0) return T(LSTR("DIALOG.SPEND__D_VITALITY"), payment.vitality);
  return T(LSTR("DIALOG.ARE_YOU_SURE"));
}

void payWhatWasTold(const Payment& payment, std::int64_t told) {
  if (isPaying()) return;
  const std::optional<std::int64_t> price = payment.price();
  if (!price) return;
  // He has agreed to another price.
  if (*price != told) return askToPay(payment);
  if (canPay(payment, *price, true)) payment.pay(*price);
}

}  // namespace

void askToPay(const Payment& payment) {
  if (isPaying() || isDialogOpen()) return;
  const std::optional<std::int64_t> price = payment.price();
  if (!price) return;
  std::string question = payment.question ? payment.question(*price) : "";
  const bool asks = payment.window || (!question.empty() && !payment.asksOnlyHaste);
  if ((!asks || !payment.asksThePoor) && !canPay(payment, *price, false)) return;
  if (!asks) {
    const Intent intent = engine::director().touches().intent();
    if (intent == Intent::repeated) return;
    const bool hasRisen = notePrice(*price);
    if (!hasRisen && (intent == Intent::clear || payment.isSmall)) return payment.pay(*price);
    if (question.empty()) question = hastyQuestion(payment, *price);
  }
  const auto agreed = [payment, told = *price] { payWhatWasTold(payment, told); };
  if (payment.window) {
    ui::ConfirmWindowInfo window = payment.window(*price);
    window.rightHandler = agreed;
    return popConfirmDialog(window);
  }
  showConfirmDialog({.text = question,
                     .leftText = payment.leftText,
                     .rightText = payment.rightText,
                     .rightDestroyHandler = agreed});
}

}  // namespace qv
