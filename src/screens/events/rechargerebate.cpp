/*
 * Runs a piggy bank in two stages: first recharges are saved up, then part of the event pays
 * diamonds back on request. The server's _status picks the stage, and show() draws the layout for
 * it, whether the reply answers a question or a claim. A payment result is noted with the player
 * and leads to a new question, so the pig can react to it. Limits and days come from the config
 * row behind rules().
 */
#include "screens/events/rechargerebate.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "net/request.h"
#include "player/player.h"
#include "ui/dialog.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/look.h"

namespace qv::activitys {

namespace {

constexpr int segments = 10;
constexpr const char* rebatePurpose = "rebate";
enum Stage { saving = 1, rebate = 2 };

// Since the player signed in; the piggy bank is glad about it from then on.
struct Payments {
  bool any = false;
};

const DataRow& rules() {
  return *getDataTable("activity/ActivityConfig")->row("OpenServerActivity", 1);
}

std::string rebateText(const char* key) {
  return T(LSTR(std::string("RECHARGE_REBATE.") + key));
}

// 1 asks for the state, 2 claims the rebate.
Message rebateRequest(int what) {
  Message message = upmsg("recharge_rebate");
  message["_recharge_rebate"] = what;
  return message;
}

}  // namespace

ActiveRechargeRebatePage::ActiveRechargeRebatePage() {
  ListenEvent(
      "91PayResult",
      [this] {
        // Noted before asking, because showSaving() looks at it when the reply arrives.
        player.remembered<Payments>().any = true;
        ask();
      },
      scope);
  ask();
}

void ActiveRechargeRebatePage::ask() {
  send(rebateRequest(1), "recharge_rebate", lifetime,
       [this](const Reply& reply) { show(reply.record, false); });
}

void ActiveRechargeRebatePage::show(const Message& reply, bool claimed) {
  const std::int64_t stage = reply["_status"].integer();
  showLayout("ActiveRechargeRebate");
  ui.get<Label>("mStageTex")->setRoom({324, 84});
  onTap("mExplainBtn", [] { explain(rebateText("TITLE"), rebateText("CONTENT")); });
  // Each node belongs to one stage; with any other status both stay hidden.
  ui["mSavingNode"]->setVisible(stage == saving);
  ui["mReceiveNode"]->setVisible(stage == rebate);
  if (stage == saving) {
    countDown("mCD", reply["_time"].integer());
    showSaving(reply["_recharge_money"].int32());
  } else if (stage == rebate) {
    // A status of 1 also comes when the claim was made earlier. The message and the pig's joy are
    // for the reply to claim() alone.
    const bool paidOut = claimed && reply["_get_status"].integer() == 1;
    if (paidOut) showToast(rebateText("SUCCESS"));
    addPig(paidOut ? "Rebate_Ani" : nullptr, "Rebate_Stand");
    showRebate(reply);
  }
}

void ActiveRechargeRebatePage::showSaving(int saved) {
  const int least = rules().integer("min_values"), most = rules().integer("max_values");
  initSpriteWithFrame(ui.get<Sprite>("mStagePic"), art + "activity/Activity_Recharge_Tex01.png");
  write("mStageTex",
        T(LSTR("RECHARGE_REBATE.DESCRIPTION"), least, least, rules().integer("return_days"), most));
  write("mRechargeBtn_label", rebateText("RECHARGE"));
  onTap("mRechargeBtn", [] { ui::openScreen("recharge"); });
  const bool full = saved >= least;
  // The pig stays at rest if no payment was noted or nothing is saved yet; otherwise it plays
  // once, and differently when the least sum is reached.
  addPig(!player.remembered<Payments>().any || saved == 0 ? nullptr
         : full                                           ? "Recharge_Max_Ani"
                                                          : "Recharge_Ani",
         full ? "Recharge_Max_Stand" : "Recharge_Stand");
  showProgress(saved);
  // With limits of 60 and 5000, a saving of 20 shows 60 and one of 7000 shows 5000.
  const std::string digits = std::to_string(std::clamp(saved, least, most));
  for (size_t place = 0; place < digits.size(); ++place) {
    initSpriteWithFrame(ui.get<Sprite>("mExpNum" + std::to_string(place + 1)),
                        art + "digits/silver/" + digits[place] + ".png");
  }
}

// On the way to the least sum that comes back.
void ActiveRechargeRebatePage::showProgress(int saved) {
  const int least = rules().integer("min_values");
  // Rounds up, so that the smallest payment lights a segment, but keeps the last one for the full
  // sum. With a least sum of 100, 0 lights none, 1 lights (10 + 99) / 100 = 1, 95 would give 10
  // and is held at 9, and 100 lights all 10.
  const int lit = std::min((saved * segments + least - 1) / least, saved < least ? segments - 1 : segments);
  const Size bar = ui["mExpBar"]->contentSize();
  // Leaves a margin of 4 at either end of the bar.
  const double width = (bar.width - 8) / segments;
  for (int segment = 0; segment < lit; ++segment) {
    auto piece = addPicture(ui["mExpBar"], art + "guild/guildraid_stagedone_progress_1.png",
                            {4 + width * (segment + 0.5), bar.height / 2});
    piece->setScale((width - 2) / piece->contentSize().width, (bar.height - 8) / piece->contentSize().height);
  }
}

void ActiveRechargeRebatePage::showRebate(const Message& reply) {
  // Unlike the parameter of show(), this tells whether the rebate has been taken at all, by this
  // request or an earlier one.
  const bool claimed = reply["_get_status"].integer() == 1;
  initSpriteWithFrame(ui.get<Sprite>("mStagePic"), art + "activity/Activity_Recharge_Tex02.png");
  write("mStageTex", T(LSTR("RECHARGE_REBATE.REBATEEXPLAIN"), rules().integer("return_days")));
  write("mTodayReceiveNum", T(LSTR(claimed ? "RECHARGE_REBATE.NOTGET" : "RECHARGE_REBATE.GET"),
                              reply["_recharge_money"].int32()));
  write("mReceiveDayTex", T(LSTR("RECHARGE_REBATE.DAYS"), reply["_get_day"].integer()));
  write("mRemainingDayTex", T(LSTR("RECHARGE_REBATE.DAYS"), reply["_time"].integer() / oneDay));
  write("mRechargeBtn_label", rebateText(claimed ? "HAVEGET" : "GO"));
  // Once it is taken, the button merely explains; before that it leads to the claim by way of a
  // question.
  onTap("mRechargeBtn",
        [this, claimed] { claimed ? showConfirmDialog({.text = rebateText("DOC1")}) : askToClaim(); });
}

void ActiveRechargeRebatePage::addPig(const char* once, const char* resting) {
  auto pig = make<engine::SpineContainer>("spine/RechargeRebate_Pig", "pig");
  if (once) {
    pig->setListener([figure = pig.get(), resting, done = false](std::string_view event) mutable {
      // The resting animation may report Complete as well, so done lets just the first one
      // through; otherwise it would be started over each time. The plain pointer avoids a figure
      // that owns itself through its listener.
      if (event == "Complete" && !std::exchange(done, true)) figure->playAnimation(resting);
    });
  }
  pig->playAnimation(once ? once : resting);
  ui["mSpineNode"]->addChild(pig);
}

void ActiveRechargeRebatePage::askToClaim() {
  showConfirmDialog({.text = rebateText("DOC2"), .rightHandler = lifetime.guard([this] { claim(); })});
}

void ActiveRechargeRebatePage::claim() {
  // A second confirmation while the claim is under way sends nothing.
  if (isAsking(rebatePurpose)) return;
  send(rebateRequest(2), "recharge_rebate",
       {.owner = lifetime,
        .apply =
            [](const Reply& reply) {
              if (reply.record["_get_status"].integer() != 1) return;
              // Books the same field that showRebate() prints as the sum of the day.
              player.addrmb(reply.record["_recharge_money"].integer());
            },
        .handler = [this](const Reply& reply) { show(reply.record, true); },
        .ended =
            [this](bool answered) {
              // The claim may have got through, so the state is asked for; show() then runs
              // without claimed and gives no message of success.
              if (!answered) ask();
            },
        .purpose = rebatePurpose});
}

}  // namespace qv::activitys
