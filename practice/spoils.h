#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "core/message.h"
#include "practice/visit.h"

// What the raids of a guild bring, and who gets it. Every member may queue for one item. A piece goes to the
// first in its queue after an hour; until then the officers can give it to anybody.
namespace practice {

// What a raid may bring besides, from its row.
std::vector<int> specialLoots(std::int64_t raid);

void addSpoils(Visit& visit, Message raid, int item);
// Pieces whose hour is over find their owners, and all that a raid still holds when it closes. Now and then
// somebody joins a queue.
void shareDueSpoils(Visit& visit);
void shareSpoils(Visit& visit, const Message& raid, bool onlyDue = false);
void joinSomeQueue(Visit& visit);

// The pieces that a raid has left of an item, and those of all raids.
std::vector<Message> piecesOf(const Message& raid, std::int64_t item);
// When the officers lose their say about a piece; 0 when it is free for whoever comes.
std::int64_t timeoutOf(const Visit& visit, const Message& piece);

// Who waits for an item, the first one first, and the item for which somebody waits, or 0.
std::vector<std::int64_t> queueFor(Visit& visit, std::int64_t item);
std::int64_t wantedBy(Visit& visit, std::int64_t uid);
// Puts him at the end of that queue and takes him out of any other; 0 only takes him out.
void queueUp(Visit& visit, std::int64_t uid, std::int64_t item);
// The player gets back what he has paid for his place, which he is about to leave; so many guild coins.
int refundPlace(Visit& visit);
// Queues the player up with a priority, for which he pays. What he has paid for another place comes back.
void queueFirst(Visit& visit, std::int64_t item, int priority);
// The priority with which the player queues for that item, or 0.
int priorityIn(Visit& visit, std::int64_t item);
// Lets the player pass the one before him.
void jumpQueue(Visit& visit, std::int64_t item);
int jumpsIn(Visit& visit, std::int64_t item);

// Takes the piece from the raid and gives it to a member. Without a giver it was the queue.
void handOut(Visit& visit, Message raid, const Message& piece, std::int64_t receiver, std::string_view giver);

}  // namespace practice
