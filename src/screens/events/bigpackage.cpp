/*
 * Runs an event page with three boxes: it asks the server for the player's standing, draws it, and
 * sends requests to open a box or to pay for a fresh set. The reply to the first request builds
 * the whole layout, while the later replies redraw just the parts they change. alreadyget and
 * nextResetPrice hold the state between requests; they decide which taps are refused, and they
 * change once the server has agreed. An opening or a reset that ends without an answer leads back
 * to ask(), so that the page takes up the server's state again.
 */
#include "screens/events/bigpackage.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/eventround.h"
#include "player/player.h"
#include "screens/events/rewards.h"
#include "ui/payment.h"
#include "ui/toast.h"

namespace qv::activitys {

namespace {

// The pair names the event in three places that must agree: the requests, the dates of the round
// and the row of ActivityConfig.
const char* const group = "ChristmasActivity";
constexpr int activity = 1;
constexpr int boxes = 3;
constexpr int digits = 6;
constexpr const char* boxPurpose = "box";
constexpr double digitWidth = 17;

std::string packageText(const char* key) {
  return T(LSTR(std::string("ACTIVITY.BIGPACKAGE.") + key));
}

Message packageRequest(const char* type) {
  Message message = upmsg(type);
  message["_group_id"] = group;
  message["_activity_id"] = activity;
  return message;
}

std::string period() {
  const EventRound round = eventRound(group, activity, player.now());
  return T(LSTR("ACTIVITY.BIGPACKAGE.TIME"), dateText(round.first), dateText(round.last));
}

}  // namespace

BigPackagePage::BigPackagePage() {
  ask();
}

void BigPackagePage::ask() {
  send(packageRequest("activity_bigpackage_info"), "activity_bigpackage_info", lifetime,
       [this](const Reply& reply) { show(reply.record); });
}

void BigPackagePage::show(const Message& reply) {
  showLayout("ActiveChristmasBall");
  nextResetPrice = reply["_next_reset_price"].int32();
  alreadyget.clear();
  for (std::int64_t box : reply["_get_box_ids"].integers()) {
    // A zero in the list is no box; counted in, it would raise the size that showCount() and
    // resetInfo() go by.
    if (box != 0) alreadyget.insert(box);
  }
  showStanding(reply);
  showCount();
  write("mActivityTime", period());
  for (int box = 1; box <= boxes; ++box)
    onTap("mGiftPackageBtn" + std::to_string(box), [this, box] { openBox(box); });
  onTap("mResetBtn", [this] { resetInfo(); });
  onTap("mExplainBtn", [] { explain(packageText("EXPLAIN"), packageText("DETAILEXPLAIN")); });
}

void BigPackagePage::showStanding(const Message& reply) {
  const int wanted =
      getDataTable("activity/ActivityConfig")->row(group, activity)->integer("big_reward_rank");
  const std::int64_t rank = reply["_current_ranking"].integer();
  const std::int64_t distance = reply["_distance_score_20"].integer();
  // A reply without the count leaves the digits already drawn as they are.
  if (reply.has("_people_count")) writeDigits("mIntegralNum", reply["_people_count"].integer());
  writeDigits("mRankNum", rank);
  // The text names the place to aim for: with a big_reward_rank of 20, rank 5 aims for place 1,
  // while rank 35 or a rank of 0 aims for place 20.
  write("mIntegralTargetTex", rank == 1
                                  ? packageText("GOTFIRST")
                                  : T(LSTR("ACTIVITY.BIGPACKAGE.DIATANCESCORE"),
                                      rank > 1 && rank <= wanted ? 1 : wanted, static_cast<int>(distance)));
}

// Six of them, the last ones of a longer number. Zeros before it stay back.
void BigPackagePage::writeDigits(const char* place, std::int64_t number) {
  const auto row = ui[place];
  row->removeAllChildren();
  // Goes from right to left and takes the lowest digit each time: 1234 gives 4, 3, 2, 1, 0, 0, and
  // 1234567 loses its 1.
  for (int digit = digits; digit > 0; --digit, number /= 10) {
    const auto picture = addPicture(
        row,
        "UI/alpha/HVGA/activity/ChristmasActivities/Activity_ChristmasBall/Activity_ChristmasBall_Num0" +
            std::to_string(number % 10) + ".png",
        {digitWidth * (digit - 0.5), 0});
    // The number is not yet divided here, so zero means that nothing but leading zeros is left.
    // The rightmost place is exempt, so that a plain 0 still shows one bright digit.
    if (number == 0 && digit < digits) picture->setOpacity(60);
  }
}

void BigPackagePage::showCount() {
  write("mGetGiftNum", std::to_string(alreadyget.size()) + "/" + std::to_string(boxes));
  ui["mSubtitle"]->setVisible(alreadyget.empty());
  constexpr int faint = 100;
  for (int box = 1; box <= boxes; ++box)
    ui["mGiftPackageBtn" + std::to_string(box)]->setOpacity(alreadyget.contains(box) ? faint : 255);
}

void BigPackagePage::openBox(int box) {
  if (alreadyget.contains(box)) return showToast(packageText("REWARD_GOT"));
  // One box at a time: a tap is dropped while a request with this purpose is under way.
  if (isAsking(boxPurpose)) return;
  Message message = packageRequest("activity_bigpackage_reward_info");
  message["_box_id"] = box;
  send(std::move(message), "activity_bigpackage_reward_info",
       {.owner = lifetime,
        .apply =
            [](const Reply& reply) {
              // Captures nothing of the page, so the rewards can be booked without it; what
              // touches the page is in the handler below.
              if (reply.record["_status"].integer() != 1) return;
              const std::vector<Message> rewards = reply.record["_rewards"].records();
              player.addRewards(rewards);
              showRewards(rewards, "starshop");
            },
        .handler =
            [this, box](const Reply& reply) {
              if (reply.record["_status"].integer() != 1) return showToast(packageText("REWARD_FAILED"));
              alreadyget.insert(box);
              showStanding(reply.record);
              showCount();
            },
        .ended =
            [this](bool answered) {
              // Without an answer it is open whether the box was opened, and only the server can
              // tell.
              if (!answered) ask();
            },
        .purpose = boxPurpose});
}

// --- three more ---

void BigPackagePage::resetInfo() {
  // Gives no price, and says why, when the server offers no further reset or when no box has been
  // opened yet.
  const auto price = [this]() -> std::optional<int> {
    if (nextResetPrice > 0 && !alreadyget.empty()) return nextResetPrice;
    showToast(packageText(nextResetPrice > 0 ? "ALL_SHUT" : "ALLCOUNT_OVER"));
    return std::nullopt;
  };
  // New boxes take the place of those that are still shut.
  const auto question = [this](int price) {
    // With one box open, 3 - 1 = 2 shut ones would be lost, and the question says so; with all
    // three open it asks about the price alone.
    const int lost = boxes - static_cast<int>(alreadyget.size());
    return lost > 0 ? T(LSTR("ACTIVITY.BIGPACKAGE.RESET_LOSES"), price, lost)
                    : T(LSTR("ACTIVITY.BIGPACKAGE.RESET_MAKESURE"), price);
  };
  askToPay({.price = lifetime.guard(price),
            .question = lifetime.guard(question),
            .pay = lifetime.guard([this](int price) { reset(price); }),
            .asksThePoor = false});
}

void BigPackagePage::reset(int price) {
  send(packageRequest("activity_bigpackage_reset"), "activity_bigpackage_reset",
       {.owner = lifetime,
        .apply =
            [price](const Reply& reply) {
              // Takes off the sum that was agreed to, held by value, since nextResetPrice gets the
              // price of the following reset from the same reply.
              if (reply.record["_status"].integer() == 1) player.subrmb(price);
            },
        .handler =
            [this](const Reply& reply) {
              const std::int64_t status = reply.record["_status"].integer();
              if (status != 1) {
                showToast(packageText(status == 2 ? "RESETOVER" : "RESETERROR"));
                // After a refusal the page's idea of boxes and price may be out of date, so it is
                // fetched anew.
                return ask();
              }
              alreadyget.clear();
              nextResetPrice = reply.record["_next_reset_price"].int32();
              showCount();
            },
        .ended =
            [this](bool answered) {
              if (!answered) ask();
            },
        .pays = true});
}

}  // namespace qv::activitys
