#pragma once

#include <optional>
#include <string>

#include "core/time.h"
#include "player/player.h"

// The calendar of daily rewards: one for each time that a player signs in within a month, and on some days
// the same again from a VIP level on. A day without a visit leaves no gap, and the month turns at 05:00.
namespace qv {

struct SignInReward {
  std::string type;  // "Item", "Hero", "Diamond", "Gold" or "PlayerEXP"
  int id = 0;
  int amount = 1;
  int vip = 0;  // from this level on it comes twice; 0 for nobody
};

// The month that counts now; its day does not.
CalendarTime getDate();
// The reward for the n-th visit of this month.
std::optional<SignInReward> getRewardAt(int n);
// How many rewards this month has. What follows a gap does not count.
int rewardCount();

enum class SignInState { past, common, vip, future };
SignInState getRewardStatus(const Player& who, int n);
// The rewards taken so far this month.
int getCheckinNumber(const Player& who);
// There is a reward that the player can take now.
bool isSignInDue(const Player& who);

// What is asked for when the player takes today's reward.
struct SignInClaim {
  int _status = 0;      // 1 everything, 2 the ordinary part, 3 the VIP part
  std::string type;     // what is taken then: "all", "common" or "vip"
  std::string shownAs;  // how the reward is presented
};
// Nothing when there is no reward, or none that the VIP level allows.
std::optional<SignInClaim> claimOf(const Player& who);

}  // namespace qv
