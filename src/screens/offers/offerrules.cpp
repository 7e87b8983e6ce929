/*
 * Reads from an offer's record how far the player is and what is still owed, without keeping any
 * state. `_task_target` is what has been reached; `_last_rewards_time` marks a claimed tier, but
 * for draws it is the count already rewarded. Times are compared in seconds, and the last second
 * still counts.
 */
#include "screens/offers/offerrules.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/stringutil.h"

namespace qv::ui::offers {

namespace {

constexpr std::int64_t claimTime = 86400;
constexpr size_t longestDescription = 184;  // bytes

Message jobOf(const Message& tier) {
  return tier["_dailyjob"].record();
}

Message firstJob(const Message& offer) {
  const auto tiers = offer["_rewards"].records();
  return tiers.empty() ? downmsg("dailyjob") : jobOf(tiers.front());
}

}  // namespace

TierState stateOf(const Message& tier) {
  if (jobOf(tier)["_last_rewards_time"].integer() != 0) return TierState::claimed;
  return tier["_amount"].integer(1) <= jobOf(tier)["_task_target"].integer() ? TierState::claimable
                                                                             : TierState::belowThreshold;
}

int participations(const Message& offer) {
  return firstJob(offer)["_task_target"].int32();
}

int waitingRewards(const Message& offer) {
  // 10 draws with 7 rewarded leave 3; the floor keeps the result from going below zero.
  const auto rewarded = firstJob(offer)["_last_rewards_time"].int32();
  return std::max(participations(offer) - rewarded, 0);
}

bool isOver(const Message& offer, std::int64_t now) {
  return now > offer["_end_time"].integer();
}
bool isClaimTimeOver(const Message& offer, std::int64_t now) {
  // An offer ending at 1000 can be claimed up to 87400.
  return now > offer["_end_time"].integer() + claimTime;
}

std::string titleOf(const Message& offer) {
  return LSTR(offer["_title"].text());
}
std::string descriptionOf(const Message& offer) {
  // The cut comes before the lookup, so a long text of the client is shown whole when its key is
  // short.
  return LSTR(stringutil::cutBytes(offer["_desc"].text(), longestDescription));
}
std::string rulesOf(const Message& offer) {
  return LSTR(offer["_rules"].text());
}

Point cellPlace(int cell) {
  constexpr double step = 100;
  // Cell 3 lies at (300, 0), cell 5 at (100, -100).
  const bool first = cell < cellsInFirstRow;
  return {step * (first ? cell : cell - cellsInFirstRow), first ? 0 : -step};
}

}  // namespace qv::ui::offers
