#include "ui/payment.h"

#include "core/localstring.h"
#include "net/request.h"
#include "player/player.h"
#include "ui/dialog.h"
#include "ui/handydialog.h"

namespace qv {

namespace {

void payWhatWasTold(const Payment& payment, int told) {
  if (isPaying()) return;
  const std::optional<int> price = payment.price();
  if (!price) return;
  // He has agreed to another price.
  if (*price != told) return askToPay(payment);
  if (*price > player.rmb()) return showHandyDialog(HandyDialog::toRecharge);
  payment.pay(*price);
}

}  // namespace

void askToPay(const Payment& payment) {
  if (isPaying() || isDialogOpen()) return;
  const std::optional<int> price = payment.price();
  if (!price) return;
  showConfirmDialog(
      {.text = payment.question(*price),
       .leftText = payment.leftText,
       .rightText = payment.rightText.empty() ? LSTR("CHATCONFIG.CONFIRM") : payment.rightText,
       .rightDestroyHandler = [payment, told = *price] { payWhatWasTold(payment, told); }});
}

}  // namespace qv
