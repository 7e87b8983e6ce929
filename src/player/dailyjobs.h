#pragma once

#include <optional>
#include <string_view>

#include "player/player.h"

// The daily jobs of a player, and the month cards that pay through them. Counts start anew with the game day.
namespace qv {

// Whether the job is open to the player now, by the triggers of its row; false for a job without a row.
bool checkDailyjobTrigger(const Player& player, int job);
// Whether the clock lies in one of the hours at which the job is shown anyway.
bool checkDailyjobDisplay(int job);

// Sets the counts back when the game day has turned since this was last done. The others do so by themselves.
void odRefreshDailyjob(Player& player);

int getDailyjobCount(Player& player, int job);
bool canClaimDailyjob(Player& player, int job);
// True when any job can be claimed.
bool checkDailyjobCount(Player& player);
// Something happened that jobs of the type count; with a `pid` only those for that chapter.
void increaseDailyjobCount(Player& player, std::string_view type, int add = 1, std::optional<int> pid = {});
// The job was claimed.
void resetDailyjobTime(Player& player, int job);
std::optional<Message> getDailyjobData(const Player& player, int job);

// Month cards, by the id of their offer.
std::optional<Message> getMonthCardData(const Player& player, int card);
bool isMonthCardValid(const Player& player, int card);
// The daily rewards that are left.
int getMonthCardLeftTimes(Player& player, int card);
bool canMonthCardRenew(Player& player, int card);
void refreshMonthCardData(Player& player, const Message& card);

}  // namespace qv
