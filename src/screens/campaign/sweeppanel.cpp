/*
 * Offers to sweep a won stage once or several times. A tap passes the area's lock, then the ticket
 * gap, then the price, which may end in a refusal, before the request is sent; the reply opens the
 * rewards. The rules themselves come from chooseSweep and are asked again at each step, so they
 * fit the player of that moment.
 */
#include "screens/campaign/sweeppanel.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "net/requestdata.h"
#include "player/playerlimit.h"
#include "screens/announce/announce.h"
#include "screens/campaign/repeatrewardwindow.h"
#include "tables/parameter.h"
#include "ui/followplayer.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/news.h"
#include "ui/payment.h"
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
  // A function and not a number, because the limit of an elite stage shrinks with the fights left
  // today. The tap thus sweeps as often as the label says.
  addButton("sweep_several", tenSweeps, "STAGEDETAIL.RAID_MULTIPLE_TIMES",
            [this] { return getRepeatInformation(player, this->info).limit; });
  followPlayer(parent, [this] { refresh(); });
}

void SweepPanel::addButton(const char* name, const char* area, const char* title,
                           std::function<int()> times) {
  scene.onTap(ui, {name, -2}, lifetime.guard([this, area, title, times = std::move(times)] {
    // A locked button still takes taps and answers with the VIP level that opens it.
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
  // An elite stage without fights left has a limit of 0 and gets other words in place of a number.
  setString(ui.get<Label>("sweep_several_label"), repeat.limit < 1
                                                      ? T(LSTR("STAGEDETAIL.RAID_FAILED"))
                                                      : T(LSTR("STAGEDETAIL.RAID__D_TIMES"), repeat.limit));
}

void SweepPanel::doClickSweep(int times) {
  const bool tooSoon = getMillionTime() - lastTicketSweep < ticketGap;
  // Taps within 1.5 seconds of a ticket sweep are dropped silently. When no fights are left the
  // tap goes on, so that the player learns why nothing happens.
  if (tooSoon && chooseSweep(player, info, times) != SweepAnswer::noFightsLeft) return;
  const auto question = [](int price) {
    constexpr const char* text =
        "STAGEDETAIL.RAID_TICKET_HAS_BEEN_USED_UP_NEXT_RAID_TAKES__D_DIAMONDS_\\N_CONFIRM_TO_CONTINUE";
    // Tickets cost no diamonds, so at price 0 there is nothing to ask.
    return price > 0 ? T(LSTR(text), price) : "";
  };
  askToPay({.price = lifetime.guard([this, times] { return sweepPrice(times); }),
            .question = question,
            .pay = lifetime.guard([this, times](int price) { doSendSweep(times, price); }),
            .vitality = info.power * times,
            // Whoever closes the last one beside its window goes on, unless he has few for today.
            .isSmall = times == 1 && info.countLimit == 0 && lastTicketSweep > 0});
}

// In diamonds; nothing when the player has tickets.
std::optional<int> SweepPanel::sweepPrice(int times) {
  // No value means that there will be no sweep, while 0 means that tickets pay. If the tickets
  // don't cover all the times, diamonds pay for all: 10 sweeps with 4 tickets cost 10 unit prices,
  // not 6.
  switch (chooseSweep(player, info, times)) {
    case SweepAnswer::nothing:
      break;
    case SweepAnswer::noFightsLeft:
      showToast(T(LSTR("STAGEDETAIL.ENTER_TO_THIS_GAME_POINTS_HAS_REACHED_THE_UPPER_LIMIT_TODAY")));
      break;
    case SweepAnswer::noVitality:
      showHandyDialog(HandyDialog::buyVitality);
      break;
    case SweepAnswer::useTickets:
      return 0;
    case SweepAnswer::askToPay:
      return parameter::pay_sweep_unit_price * times;
  }
  return std::nullopt;
}

void SweepPanel::doSendSweep(int times, int price) {
  const bool pay = price > 0;
  // Set on sending and not on the reply, so a second tap meets the gap while the first request is
  // on its way. Paid sweeps don't start it.
  if (!pay) lastTicketSweep = getMillionTime();
  Message message = upmsg("sweep_stage");
  message["_type"] = pay ? "sweep_with_rmb" : "sweep_with_ticket";
  message["_stageid"] = info.stage;
  message["_times"] = times;
  send(std::move(message), "sweep_stage",
       {.owner = lifetime,
        .data = Sweep{.free = !pay, .times = times, .power = info.power, .cost = price, .stage = info.stage},
        .handler = [this, level = player.getLevel()](const Reply& reply) { takeReply(reply, level); },
        .pays = true});
}

void SweepPanel::takeReply(const Reply& reply, int levelBefore) {
  tellNews(News::reward, [blocks = readSweepReply(reply.record)] {
    auto window = makeWindow<RepeatRewardWindow>(blocks);
    window->popWindow();
    window->open();
    return window;
  });
  // One announcement covers several levels: from 9 to 11 it is made once, with 9 as the level
  // before.
  if (player.getLevel() > levelBefore) announce(announcement::PlayerLevelup{.preLevel = levelBefore});
}

}  // namespace qv::ui
