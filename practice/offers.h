#pragma once

#include <string_view>

#include "practice/visit.h"

// What the server offers by itself: rewards for purchases, for spent diamonds and for draws in the tavern.
namespace practice {

// The request for those that run.
void listOffers(Visit& visit, const Request& request);
// Counts for them: dollars paid ("rmb_recharge"), diamonds spent ("diamond_consume"), or draws, such as
// "single_gd_tavern".
void countForOffers(Visit& visit, std::string_view type, int amount = 1);
// Claims one of their rewards; false when the job is none.
bool claimActivityTier(Visit& visit, int job);

}  // namespace practice
