#pragma once

#include <cstdint>
#include <vector>

#include "core/datatable.h"
#include "practice/letters.h"
#include "practice/visit.h"
#include "tables/treasures.h"

// The mines that a player has found or won, as his file keeps them.
namespace practice {

Message excavationOf(Visit& visit);
std::shared_ptr<const qv::TreasureProfile> kindOf(const Message& mine);
Gap nameOf(const Message& mine);

// Refuses the request when there is none.
Message findMine(const Message& excavation, std::int64_t id);
void removeMine(Message excavation, std::int64_t id);

// The player's heroes work there.
bool isOwn(const Message& mine);
// What was dug up so far: whoever holds the mine works since he came, or since it was ready. The last of it
// is shared with the mates who dig there, too.
double minedBy(const Message& mine, std::int64_t now);
// The garrison leaves, and a letter brings so much of what it has dug up.
void sendHome(Visit& visit, const Message& mine, int amount, Letter letter, std::vector<Gap> gaps);
// Closes the mines that are empty.
void closeEmptyMines(Visit& visit, Message excavation);

// Seconds that the player may take for an attack on a mine.
constexpr int attackTime = 1800;
// Whoever gives up an attack loses the mine.
void endAttack(Message excavation);
// An attack that takes too long has failed.
void endAttackInTime(Visit& visit, Message excavation);

}  // namespace practice
