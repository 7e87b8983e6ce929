// How the preparation ends: with a fight, or with new defenders.

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "event/event.h"
#include "net/requestdata.h"
#include "player/digest.h"
#include "player/excavation.h"
#include "screens/prepare/battleprepare.h"
#include "screens/prepare/battlestart.h"
#include "screens/prepare/savedteams.h"
#include "ui/dialog.h"
#include "ui/guide.h"
#include "ui/openscreen.h"
#include "ui/report.h"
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
  if (info.mode == PrepareMode::stage || info.mode == PrepareMode::arenaAttack) {
    report("battleprepare", "clickgo");
  }
  if (info.mode == PrepareMode::stage) {
    reportTeach("gotoBattle");
    endTeach("selectHero");
    endTeach("gotoBattle");
  }
  if (info.mode == PrepareMode::crusade) keepCrusadeHire(lineup);
  const int hour = calendarOf().hour;
  if (const auto refusal = checkStart(player, info, lineup, hour)) {
    if (!refusal->text.empty()) showToast(refusal->text);
    return;
  }
  if (!confirmed && lacksHeroes(player, info, lineup)) {
    ConfirmInfo question;
    question.text = T(LSTR("battleprepare.1.10.1.002"));
    question.pvpMode = info.mode == PrepareMode::arenaAttack;
    question.rightHandler = lifetime.guard([this] { requestBattle(true); });
    return showConfirmDialog(question);
  }
  if (info.mode == PrepareMode::excavateChange && lineup.empty()) {
    return openScreen("excavategiveup", Value::record({{"id", info.excavateid}}));
  }
  sendStart();
}

void BattlePrepare::sendStart() {
  if (isStarting) return;
  keepTeam(info, lineup);
  StartMessage start = startMessage(info, lineup);
  if (info.mode == PrepareMode::arenaDefend) {
    send(std::move(start.message), start.type);
    return popScene();
  }
  if (start.withDigest) delaySend(tomd5(player), "important_data_md5", true);
  isStarting = true;
  send(std::move(start.message), start.type,
       {.owner = lifetime,
        .data = info.mode == PrepareMode::excavateChange
                    ? std::any(SetGarrison{info.excavateid, lineup.tids()})
                    : std::any(),
        .handler =
            [this](const Reply& reply) {
              if (info.mode == PrepareMode::excavateChange) {
                takeGarrisonReply(reply);
              } else {
                takeStartReply(reply);
              }
            },
        .ended = [this](bool) { isStarting = false; }});
}

void BattlePrepare::takeStartReply(const Reply& reply) {
  if (info.mode == PrepareMode::excavateAttack) {
    if (!reply.success) return showToast(T(LSTR("EXCAVATENET.FAILED_TO_ENTER_BATTLE")));
    excavation::beginAttack(player, info.excavateid);
  }
  enterBattle(info, lineup, reply.record);
}

void BattlePrepare::takeGarrisonReply(const Reply& reply) {
  const std::string result = reply.result();
  if (result == "success") {
    leaveScene(*this);
  } else if (result == "failed") {
    showToast(T(LSTR("BATTLEPREPARE.SET_THE_DEFENSIVE_TEAM_FAILED_")));
  } else if (result == "expired" || result == "fall") {
    leaveScene(*this);
    // On the screen below. Without any treasure left, the map gives way to yet another one.
    ListenTimer(Timer::Once(0.3), [expired = result == "expired"](const auto&...) {
      showToast(T(LSTR(expired ? "BATTLEPREPARE.THE_TREASURE_HAS_EXPIRED_"
                               : "BATTLEPREPARE.THE_TREASURE_HAD_BEEN_LOST_")));
    });
  }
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
