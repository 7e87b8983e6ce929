#pragma once

#include "tools/campaign/visitor.h"

// What lies ready for players beside the campaign.
namespace campaign {

// The calendar, the letters, and the daily entries of elite stages: once a visit.
void signIn(Visitor& visitor);
void drawForFree(Visitor& visitor);
// Daily jobs and tasks that are done.
void collectRewards(Visitor& visitor);
// Gold for diamonds, as often as it is cheap.
void useGoldenHand(Visitor& visitor);

}  // namespace campaign
