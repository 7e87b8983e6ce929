/*
 * Holds one offer and does what its screens have in common: its title and period, the card of a
 * pressed reward, and the claim. A claim goes to the server with the job of its tier; on success
 * the rewards from the reply are added to the player and announced, the list behind is asked for
 * anew, and the deriving class updates itself in claimed(). The free functions draw rewards and
 * counted sentences for those classes.
 */
#include "screens/offers/offerpanel.h"

#include <ctime>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/player.h"
#include "screens/announce/announce.h"
#include "screens/offers/activities.h"
#include "screens/offers/offerrules.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

Message recordOf(const Value& activity) {
  Message record = downmsg("activity_record");
  record.set(activity);
  return record;
}

// By the clock and the calendar of the device.
std::string timeOf(std::int64_t time) {
  // The zone is added beforehand and gmtime_r adds none, so it counts once: with a difference of
  // 3600, 00:00 becomes 01:00.
  const std::time_t moment = time + getCurrentZoneDiff();
  std::tm fields{};
  gmtime_r(&moment, &fields);
  char text[64];
  // strftime returns 0 when the text does not fit and leaves the buffer undefined, so the length
  // decides and the result is then empty.
  const size_t length =
      std::strftime(text, sizeof text, LSTR("REBATEACTIVITIES._Y__M__D__H_").c_str(), &fields);
  return {text, length};
}

// What the icon and the card of a reward are made for.
Value idOf(const Message& reward) {
  const std::string type = reward["_type"].text();
  if (type == "money") return "Gold";
  if (type == "rmb") return "Diamond";
  if (type == "rand_soul") return "rand_soul";
  return reward["_id"].integer();
}

void announceRewards(const std::vector<Message>& rewards) {
  announcement::GetProp gained{.title = LSTR("REBATEACTIVITIES.GAINED")};
  for (const Message& reward : rewards) {
    const Value id = idOf(reward);
    // Money goes out as type "Gold" with a name, item 205 as type "item" with id 205 and an empty
    // name.
    gained.items.push_back({.type = id.isText() ? id.text() : "item",
                            .id = id.integer(),
                            .amount = reward["_amount"].int32(),
                            .name = id.isText() ? offerName(reward) : ""});
  }
  announce(gained);
}

}  // namespace

OfferPanel::OfferPanel(const Value& activity) : offer(recordOf(activity)) {
  logic.leaveBy("exit", [this] { close(); });
}

void OfferPanel::showTitle() {
  constexpr double room = 360;
  auto title = panel->get<Label>("title");
  setString(title, offers::titleOf(offer));
  shrinkNodeToWidth(title, room);
}

std::string OfferPanel::period() const {
  return timeOf(offer["_start_time"].integer()) + " - " + timeOf(offer["_end_time"].integer());
}

void OfferPanel::showCard(const Message& reward, const NodePtr& icon) {
  // The old card goes first, as `card` can hold one and the other would stay on the screen.
  hideCard();
  auto info = readequip::getDetailCard(idOf(reward));
  card = info;
  readequip::showCardAbove(info, icon, shared_from_this(), 200);
}

bool OfferPanel::hideCard() {
  const NodePtr shown = card.lock();
  if (!shown || !shown->parent()) return false;
  shown->removeFromParent();
  return true;
}

void OfferPanel::claim(int tier) {
  Message message = upmsg("job_rewards");
  message["_job"] = tierOf(tier)["_dailyjob"]["_id"].integer();
  send(std::move(message), "job_rewards",
       {.owner = lifetime,
        .apply =
            [](const Reply& reply) {
              // Returns before anything is added; claimed() is not called either, so the tier
              // stays as it was.
              if (!reply.success) return showToast(T(LSTR("TASK.TASK_SUBMISSION_FAILED")));
              const std::vector<Message> rewards = reply.record["_activity_reward"].records();
              // This function holds nothing of the panel, so what the server has given can still
              // be booked after the panel is gone.
              player.addRewards(rewards);
              announceRewards(rewards);
              activities::refill();
            },
        .handler =
            [this, tier](const Reply& reply) {
              if (reply.success) claimed(tier);
            },
        .purpose = "reward"});
}

void OfferPanel::leaveFor(const char* screen) {
  if (offers::isOver(offer, getSystemTime()))
    return showToast(T(LSTR("REBATEACTIVITIES.THIS_ACTIVITY_HAS_EXPIRED_YOU_ARE_UNABLE_TO_ATTEND_")));
  close();
  // Takes away the list behind the offer too, which also saves its offers as seen.
  activities::close();
  openScreen(screen);
}

NodePtr offerIcon(const Message& reward, double length) {
  const Value id = idOf(reward);
  const bool isHidden = id == Value("rand_soul");
  auto icon = isHidden ? readequip::getUnknownHeroStone() : readequip::createIcon(id);
  auto amount = createLabelTTF("x" + formatNumWithComma(reward["_amount"].integer()), 20);
  setLabelStroke(amount, {0, 0, 0}, 3);
  amount->setAnchor(1, 0);
  amount->setPosition(icon->contentSize().width - 4, 2);
  icon->addChild(amount, 5);
  // On an icon 100 wide the amount ends at 96 and may be 92 long. It is fitted before the icon is
  // scaled, so both shrink or grow together.
  shrinkNodeToWidth(amount, icon->contentSize().width - 8);
  scaleNodeByWidth(icon, length);
  return icon;
}

std::string offerName(const Message& reward) {
  const std::string type = reward["_type"].text();
  const int id = reward["_id"].int32();
  if (type == "money") return LSTR("stagedone.1.10.1.003");
  if (type == "rmb") return LSTR("BUYCONFIRM.BASIC");
  if (type == "rand_soul") return LSTR("REBATEACTIVITIES.RANDOM_SOUL_STONE_");
  if (type == "hero") return unitName(id);
  auto item = itemProfile(id);
  return item ? LSTR(item->name) : "";
}

NodePtr makeCountLine(const CountLine& line) {
  std::vector<Placed> parts;
  for (const SentencePart& part : sentenceParts(LSTR(line.sentence), {line.number}))
    parts.push_back({createLabelWithFontInfo(part.text, part.isValue ? line.numberStyle : line.style)});
  if (line.unit) parts.push_back({line.unit, 4});
  auto row = horizontalArrange(parts, {.max_width = line.width});
  // Right end at the origin; a caller that wants the line to start there sets the anchor again.
  row->setAnchor(1, 0.5);
  return row;
}

}  // namespace qv::ui
