// How the preparation ends: with a fight, or with new defenders.

#include "core/localstring.h"
#include "core/text.h"
#include "player/digest.h"
#include "screens/prepare/battleprepare.h"
#include "ui/dialog.h"
#include "ui/payment.h"
#include "ui/toast.h"

namespace qv::ui {

void BattlePrepare::clickGo() {
  if (teamStands()) return;
  // The occasion hears of the press even if the start is then refused.
  occasion->pressedGo(lineup);
  if (const auto refusal = occasion->checkStart(lineup)) {
    if (!refusal->text.empty()) showToast(refusal->text);
    if (refusal->instead) refusal->instead();
    return;
  }
  auto question = occasion->question(lineup);
  if (!question) {
    // Without a vitality cost there is no text for a price, so the player is asked whether the
    // team is ready.
    const auto whetherReady = [this](int) {
      return occasion->vitality() > 0 ? "" : T(LSTR("BATTLEPREPARE.IS_THE_TEAM_READY"));
    };
    return askToPay({.question = whetherReady,
                     .asksOnlyHaste = true,
                     .pay = lifetime.guard([this](int) { setOut(); }),
                     .vitality = occasion->vitality()});
  }
  // The next question waits until this one has closed.
  (mustPay() ? question->rightDestroyHandler : question->rightHandler) = lifetime.guard([this] { setOut(); });
  showConfirmDialog(*question);
}

// Nothing is asked any more once a hired hero is paid.
void BattlePrepare::setOut() {
  mustPay() ? payHire() : sendStart();
}

void BattlePrepare::sendStart() {
  // Tested again because a dialog may call this long after clickGo looked.
  if (isStarting) return;
  occasion->keepTeam(lineup);
  StartMessage start = occasion->startMessage(lineup);
  // Copied out first, since the message is moved away in the same call that needs its type.
  const std::string type = start.message.type();
  // This way out waits for no answer: isStarting stays false and no handler is attached.
  if (start.leavesAtOnce) {
    send(std::move(start.message), type);
    return leaveScene(*this);
  }
  if (start.withDigest) delaySend(tomd5(player), "important_data_md5", true);
  // Locks the team until `ended` clears the flag, whatever the outcome.
  isStarting = true;
  send(std::move(start.message), type,
       {.owner = lifetime,
        .data = std::move(start.data),
        .apply = [occasion = occasion](const Reply& reply) { occasion->apply(reply); },
        .handler = [this](const Reply& reply) { occasion->takeReply(*this, lineup, reply); },
        .ended = [this](bool) { isStarting = false; }});
}

void BattlePrepare::countDown(double dt) {
  // The clock stands still while the server is being asked, so it can't close the screen under a
  // pending request.
  if (teamStands()) return;
  const int before = shownSeconds();
  secondsLeft = std::max(secondsLeft - dt, 0.0);
  if (secondsLeft <= 0) return leaveScene(*this);
  // The title is rebuilt only when the rounded-up second changes: 4.02 to 3.99 turns 5 into 4.
  if (shownSeconds() != before) refreshTitle();
}

}  // namespace qv::ui
