/*
 * Turns a shortage into a message and, where there is one, a way out of it. `showHandyDialog`
 * takes its words from `handyText` and ends in a payment, a toast, a plain alert or a question
 * whose right button leads to one of the `moneySources`. For vitality the price is asked of
 * `vitalityPrice`, which may itself open the dialog for a higher VIP level. The sources are hooks
 * that may be empty, and then the button leads nowhere.
 */
#include "ui/handydialog.h"

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "host/application.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "tables/parameter.h"
#include "ui/closedarea.h"
#include "ui/dialog.h"
#include "ui/payment.h"
#include "ui/toast.h"

namespace qv {

namespace {

void buyVitality(int cost) {
  send(upmsg("buy_vitality"), "buy_vitality", {.data = BuyVitality{cost}, .pays = true});
}

// Today's price, unless the player has enough or may not buy any more.
std::optional<int> vitalityPrice() {
  // Asked before the limit of purchases, so that a player who has enough is not sent to a higher
  // VIP level. Exactly the maximum counts as enough.
  if (player.getVitality() >= parameter::max_vitality_stock) {
    showToast(LSTR("dialog.1.10.1.001"));
    return std::nullopt;
  }
  if (canBuyVitality(player)) return getBuyVitalityCost(player);
  showHandyDialog(HandyDialog::needHighervip,
                  {.name = LSTR("DIALOG.BUY_STAMINA"), .number = getVitalityBuyTimes(player)});
  return std::nullopt;
}

}  // namespace

void openGoldenHand(const HandyInfo& info) {
  // A prompt means that the area is still closed, and its text says why; only without one is the
  // hook called.
  if (auto prompt = playerlimit::getAreaUnlockPrompt(player, "Midas")) {
    tellLevelTooLow(LSTR("MIDAS.GOLDEN_HAND") + ": " + prompt->text);
  } else if (moneySources().gold) {
    moneySources().gold(info);
  }
}

MoneySources& moneySources() {
  return duringGame<MoneySources>();
}

std::string handyText(HandyDialog kind, const HandyInfo& info) {
  switch (kind) {
    case HandyDialog::useMidas:
      return LSTR("DIALOG.OUT_OF_COINS_USE_GOLDEN_HAND_NOW");
    case HandyDialog::toRecharge:
      return info.explaination.empty() ? LSTR("DIALOG.OUT_OF_DIAMONDS_WANT_TO_GET_SOME") : info.explaination;
    case HandyDialog::vipLocked:
      if (info.vip) return T(LSTR("DIALOG.VIP_GRADE_LEVEL_TO_UNLOCK_THE_FUNCTION"), *info.vip);
      if (!info.name.empty()) return T(LSTR("DIALOG.PLEASE_UPGRADE_YOUR_VIP_LEVEL"), info.name);
      return LSTR("DIALOG.PLEASE_UPGRADE_YOUR_VIP_LEVEL_TO_UNLOCK_THE_FUNCTION");
    case HandyDialog::needHighervip: {
      if (!info.wholeText.empty()) return info.wholeText;
      std::string text;
      // The sentence about today needs both the name and the number. If one is missing, the text
      // starts with what follows.
      if (info.number && !info.name.empty()) {
        text = T(LSTR("DIALOG._S_D_TIMES_TODAY\\N"), info.name, *info.number);
      }
      if (playerlimit::hasHighestVip(player)) return text + LSTR("DIALOG.NO_MORE_IN_A_DAY");
      return text + T(LSTR("DIALOG.PLEASE_UPGRADE_YOUR_VIP_LEVEL_TO_GET_MORE_TIMES"), info.name);
    }
    case HandyDialog::buyVitality: {
      const std::string question =
          T(LSTR("DIALOG.SPEND__D_DIAMOND_TO_PURCHASE_120_STAMINA_\\N_CONTINUE_PURCHASE\\194\\160"
                 "YOUVE_PURCHASED__D_TIMES_TODAY"),
            getBuyVitalityCost(player).value_or(0), getVitalityBuyTimes(player));
      return info.active ? question : LSTR("DIALOG.OUT_OF_STAMINA") + "\n" + question;
    }
  }
  return "";
}

void showHandyDialog(HandyDialog kind, const HandyInfo& info) {
  // Returns early, because the payment brings its own question and price; the number handed to the
  // question is ignored, as `handyText` looks the price up itself.
  if (kind == HandyDialog::buyVitality) {
    return askToPay({.price = vitalityPrice,
                     .question = [kind, info](int) { return handyText(kind, info); },
                     .pay = buyVitality,
                     .rightText = LSTR("CHATCONFIG.CONFIRM")});
  }
  // Nobody is offered a hand that is still closed to him.
  if (kind == HandyDialog::useMidas && !playerlimit::checkAreaUnlock(player, "Midas")) {
    return showToast(LSTR("DIALOG.NOT_ENOUGH_GOLD"));
  }
  // No upgrade is left to offer, so there is nothing to choose between.
  if (kind == HandyDialog::needHighervip && playerlimit::hasHighestVip(player))
    return showAlertDialog({.text = handyText(kind, info)});
  ConfirmInfo question;
  question.text = handyText(kind, info);
  const bool aboutVip = kind == HandyDialog::vipLocked || kind == HandyDialog::needHighervip;
  question.rightText = LSTR(aboutVip ? "DIALOG.VIEW_PRIVILEGES" : "CHATCONFIG.CONFIRM");
  // The lambda holds copies, since it runs when this function has long returned. Every kind but
  // `useMidas` that gets here leads to the diamonds.
  question.rightDestroyHandler = [kind, info] {
    if (kind == HandyDialog::useMidas) return openGoldenHand(info);
    if (moneySources().diamonds) moneySources().diamonds();
  };
  showConfirmDialog(question);
}

void popSuperLinkAlertDialog(const std::string& text, const std::string& address) {
  constexpr const char* stay = "DO NOT EXIT";
  // False for an empty address as well as for `stay`: both show the plain confirm button, but in
  // the handler the empty one ends the game while `stay` merely closes the dialog.
  const bool leadsOn = !address.empty() && address != stay;
  showAlertDialog({.text = text,
                   .buttonText = LSTR(leadsOn ? "TASK.HEAD_TO" : "CHATCONFIG.CONFIRM"),
                   .handler = [address, leadsOn] {
                     if (address.empty()) host::KorvaxExit();
                     if (leadsOn) host::KorvaxOpenURL(address);
                   }});
}

}  // namespace qv
