#pragma once

#include "screens/rankings/kinds.h"
#include "view/resources.h"

namespace qv::ui::rankings {

constexpr Size rowSize{500, 70};

// The name to show. Players who have not chosen one yet share a placeholder that nobody is to see.
std::string nameOf(const Message& summary);

// Draws a player or a guild into a row of the list. The own one has a background of its own.
void drawRow(const NodePtr& row, Kind kind, int rank, const Ranked& entry);

// The player's own rank, and how it has changed; nullptr when he has none. Its first
// child is the background, which alone fades.
NodePtr ownRank(Kind kind, const Board& board);

// A medal for the first three, the number of others.
NodePtr rankMark(int rank);

// The head of a player and the icon of a guild, also when the number is unknown.
NodePtr playerHead(const Message& summary, double length);
NodePtr guildIcon(std::int64_t icon, double length);

}  // namespace qv::ui::rankings
