#include "screens/campaign/sweeppanel.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "net/requestdata.h"
#include "player/playerlimit.h"
#include "screens/announce/announce.h"
#include "screens/campaign/repeatrewardwindow.h"
#include "tables/parameter.h"
#include "ui/dialog.h"
#include "ui/followplayer.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/viplock.h"

namespace qv::ui {

namespace {
constexpr double ticketGap = 1.5;  // seconds between two sweeps
// The areas that open the buttons.
constexpr const char* oneSweep = "Raid One Function";
constexpr const char* tenSweeps = "Raid Ten Function";
}  // namespace

SweepPanel::SweepPanel(BaseScene& scene, const NodePtr& parent, const StageInformation& info)
    : scene(scene), info(info), root(make<Node>()) {
  parent->addChild(root);
  NodeReader(root, &ui).addNode(nodeList("campaign", "sweep"));
  addButton("sweep_once", oneSweep, "PRIVILEGE.FARM", [] { return 1; });
  addButton("sweep_several", tenSweeps, "STAGEDETAIL.RAID_MULTIPLE_TIMES",
            [this] { return getRepeatInformation(player, this->info).limit; });
  followPlayer(parent, [this] { refresh(); });
}

void SweepPanel::addButton(const char* name, const char* area, const char* title,
                           std::function<int()> times) {
  scene.onTap(ui, {name, -2}, lifetime.guard([this, area, title, times = std::move(times)] {
    if (!playerlimit::checkAreaUnlock(player, area)) {
      return showHandyDialog(
          HandyDialog::vipLocked,
          {.name = T(LSTR(title)), .vip = playerlimit::getAreaUnlockvip(std::string(area))});
    }
    doClickSweep(times());
  }),
              {.clickInterval = std::nullopt});
  addVipLock(ui[name], area);
}

void SweepPanel::refresh() {
  const RepeatInfo repeat = getRepeatInformation(player, info);
  root->setVisible(isSweepShown(player));
  setString(ui.get<Label>("tickets"), std::to_string(repeat.tLimit));
  setString(ui.get<Label>("sweep_several_label"), repeat.limit < 1
                                                      ? T(LSTR("STAGEDETAIL.RAID_FAILED"))
                                                      : T(LSTR("STAGEDETAIL.RAID__D_TIMES"), repeat.limit));
}

void SweepPanel::doClickSweep(int times) {
  const SweepAnswer answer = chooseSweep(player, info, times);
  const bool tooSoon = getMillionTime() - lastTicketSweep < ticketGap;
  if (tooSoon && answer != SweepAnswer::noFightsLeft) return;
  switch (answer) {
    case SweepAnswer::nothing:
      return;
    case SweepAnswer::noFightsLeft:
      return showToast(T(LSTR("STAGEDETAIL.ENTER_TO_THIS_GAME_POINTS_HAS_REACHED_THE_UPPER_LIMIT_TODAY")));
    case SweepAnswer::noVitality:
      return showHandyDialog(HandyDialog::buyVitality);
    case SweepAnswer::useTickets:
      lastTicketSweep = getMillionTime();
      return doSendSweep(times, false);
    case SweepAnswer::askToPay: {
      ConfirmInfo question;
      question.text = T(
          LSTR(
              "STAGEDETAIL.RAID_TICKET_HAS_BEEN_USED_UP_NEXT_RAID_TAKES__D_DIAMONDS_\\N_CONFIRM_TO_CONTINUE"),
          parameter::pay_sweep_unit_price * times);
      question.rightHandler = lifetime.guard([this, times] { doSendSweep(times, true); });
      showConfirmDialog(question);
    }
  }
}

void SweepPanel::doSendSweep(int times, bool pay) {
  const int price = pay ? parameter::pay_sweep_unit_price * times : 0;
  if (price > player.rmb()) return showHandyDialog(HandyDialog::toRecharge);
  Message message = upmsg("sweep_stage");
  message["_type"] = pay ? "sweep_with_rmb" : "sweep_with_ticket";
  message["_stageid"] = info.stage;
  message["_times"] = times;
  send(std::move(message), "sweep_stage",
       {.owner = lifetime,
        .data = Sweep{.free = !pay, .times = times, .power = info.power, .cost = price, .stage = info.stage},
        .handler = [this, level = player.getLevel()](const Reply& reply) { takeReply(reply, level); }});
}

void SweepPanel::takeReply(const Reply& reply, int levelBefore) {
  auto window = makeWindow<RepeatRewardWindow>(readSweepReply(reply.record));
  window->destroyCallback = [levelBefore] {
    if (player.getLevel() > levelBefore) announce(announcement::PlayerLevelup{.preLevel = levelBefore});
  };
  window->popWindow();
  window->open();
}

}  // namespace qv::ui
