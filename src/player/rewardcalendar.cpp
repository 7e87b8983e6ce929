/*
 * Works out which reward of the month belongs to a visit and which part of it is still open. The
 * number of visits picks the row of the table, the login reward status tells the open part, and
 * claimOf joins both with the VIP level into what is asked for. Nothing is stored here.
 */
#include "player/rewardcalendar.h"

#include "core/datatable.h"
#include "player/account.h"

namespace qv {

CalendarTime getDate() {
  return serverDate(getGameTime());
}

std::optional<SignInReward> getRewardAt(int n) {
  const CalendarTime date = getDate();
  const DataRow* row = getDataTable("DailyLoginReward")->row(date.year, date.month, n);
  if (!row || row->text("Reward Type").empty()) return std::nullopt;
  return SignInReward{row->text("Reward Type"), row->integer("Reward ID"), row->integer("Reward Amount", 1),
                      row->integer("Double Reward VIP Level")};
}

int rewardCount() {
  // Stops at the first number without a reward, so 1 to 28 filled and 29 empty gives 28.
  int count = 0;
  while (getRewardAt(count + 1)) ++count;
  return count;
}

SignInState getRewardStatus(const Player& who, int n) {
  const int today = getLoginFrequency(who);
  if (n != today) return n < today ? SignInState::past : SignInState::future;
  const std::string_view status = getLoginRewardStatus(who);
  if (status == "common") return SignInState::common;
  // On today's number a status other than these two means that nothing is left to take.
  return status == "vip" ? SignInState::vip : SignInState::past;
}

int getCheckinNumber(const Player& who) {
  const int today = getLoginFrequency(who);
  // With the ordinary part of visit 5 still open this gives 4. Once only the VIP part is left it
  // gives 5.
  return getRewardStatus(who, today) == SignInState::common ? today - 1 : today;
}

bool isSignInDue(const Player& who) {
  const std::string_view status = getLoginRewardStatus(who);
  if (status != "vip") return status == "common";
  const auto reward = getRewardAt(getLoginFrequency(who));
  return reward && reward->vip <= who.vipLevel();
}

std::optional<SignInClaim> claimOf(const Player& who) {
  const int today = getLoginFrequency(who);
  const auto reward = getRewardAt(today);
  if (!reward) return std::nullopt;
  const bool allowed = reward->vip <= who.vipLevel();
  switch (getRewardStatus(who, today)) {
    case SignInState::common:
      // Without a VIP part the day is done with.
      if (reward->vip == 0) return SignInClaim{2, "all", "common"};
      // If the reward doubles from VIP 3, a player at 4 asks for everything and one at 2 for the
      // ordinary part.
      return allowed ? SignInClaim{1, "all", "all"} : SignInClaim{2, "common", "common"};
    case SignInState::vip:
      if (allowed) return SignInClaim{3, "vip", "vip"};
      break;
    case SignInState::past:
    case SignInState::future:
      break;
  }
  return std::nullopt;
}

}  // namespace qv
