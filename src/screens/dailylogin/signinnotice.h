#pragma once

#include <string>

#include "core/message.h"
#include "player/rewardcalendar.h"
#include "screens/announce/announce.h"

namespace qv::ui {

// Books what the server has granted, and answers how many of the reward's hero it was: a hero whom the player
// has already comes as soul stones.
int takeSignInReward(Player& who, const SignInReward& reward, const Message& granted);

// The notice of a reward: "common", "vip" for the VIP part alone, or "all" for both.
announcement::GetProp signInNotice(const std::string& shownAs, const SignInReward& reward, int heroCount);

}  // namespace qv::ui
