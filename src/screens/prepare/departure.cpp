// How the preparation ends: with a fight, or with new defenders.

#include "player/digest.h"
#include "screens/prepare/battleprepare.h"
#include "ui/dialog.h"
#include "ui/toast.h"

namespace qv::ui {

void BattlePrepare::clickGo() {
  if (isStarting) return;
  if (mustPay()) {
    payHire();
  } else {
    requestBattle();
  }
}

void BattlePrepare::requestBattle(bool confirmed) {
  occasion->pressedGo(lineup);
  if (const auto refusal = occasion->checkStart(lineup)) {
    if (!refusal->text.empty()) showToast(refusal->text);
    if (refusal->instead) refusal->instead();
    return;
  }
  if (auto question = confirmed ? std::nullopt : occasion->question(lineup)) {
    question->rightHandler = lifetime.guard([this] { requestBattle(true); });
    return showConfirmDialog(*question);
  }
  sendStart();
}

void BattlePrepare::sendStart() {
  if (isStarting) return;
  occasion->keepTeam(lineup);
  StartMessage start = occasion->startMessage(lineup);
  const std::string type = start.message.type();
  if (start.leavesAtOnce) {
    send(std::move(start.message), type);
    return popScene();
  }
  if (start.withDigest) delaySend(tomd5(player), "important_data_md5", true);
  isStarting = true;
  send(std::move(start.message), type,
       {.owner = lifetime,
        .data = std::move(start.data),
        .handler = [this](const Reply& reply) { occasion->takeReply(*this, lineup, reply); },
        .ended = [this](bool) { isStarting = false; }});
}

// The fight that the server has been asked for is not given up any more.
void BattlePrepare::countDown(double dt) {
  if (isStarting) return;
  const int before = static_cast<int>(secondsLeft);
  secondsLeft = std::max(secondsLeft - dt, 0.0);
  if (secondsLeft <= 0) return popScene();
  if (static_cast<int>(secondsLeft) != before) refreshTitle();
}

}  // namespace qv::ui
