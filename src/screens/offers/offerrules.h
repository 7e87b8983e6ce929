#pragma once

#include <cstdint>
#include <string>

#include "core/message.h"
#include "view/geometry.h"

// What an offer of the server owes the player. An offer is an `activity_record`, a tier one of its
// `_rewards`.
namespace qv::ui::offers {

enum class TierState { belowThreshold, claimable, claimed };
TierState stateOf(const Message& tier);

// Of an offer for draws: how often the player took part, and how many of these times still wait for their
// reward.
int participations(const Message& offer);
int waitingRewards(const Message& offer);

// Nothing counts for it any more.
bool isOver(const Message& offer, std::int64_t now);
// What was earned can be claimed for one day more.
bool isClaimTimeOver(const Message& offer, std::int64_t now);

// The server writes the words of an offer itself, or names one of the client's texts.
std::string titleOf(const Message& offer);
std::string descriptionOf(const Message& offer);
std::string rulesOf(const Message& offer);

// Where the rewards of a draw lie, from the first: four in a row, and all others in a second one.
inline constexpr int cellsInFirstRow = 4;
Point cellPlace(int cell);

}  // namespace qv::ui::offers
