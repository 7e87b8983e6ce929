#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "practice/robots.h"
#include "practice/visit.h"

// The ladder of the arena as one player finds it: a robot stands on every rank but his own. Each began at the
// rank of his number, and moves only when he changes places with the player.
namespace practice {

// The foot of the ladder, where players begin: the last rank that earns anything.
int lowestRank();

Robot ladderRobot(int number);

// Who stands on a rank, and the rank of a robot by his user id; 0 when he has none.
Robot holderOf(const Message& arena, int rank);
int ladderRankOf(const Message& arena, std::int64_t uid);

// The player takes the rank, and whoever had it takes his.
void changePlaces(Message arena, int rank);

// Gives a whole number from a first to a last.
using Dice = std::function<int(int first, int last)>;
// Three ranks that the player may challenge with this team of messages `hero`. It beats whoever holds the
// first, who stands below him when all above are too strong; the others are a little further up. Whoever has
// outgrown his rank meets his equals at once.
std::vector<std::int64_t> opponentRanks(const Message& arena, const std::vector<Message>& team,
                                        const Dice& roll);

// A fight of the ladder as it begins, without its teams: the player against the robot, or the other way.
Message ladderFight(Visit& visit, const Robot& robot, bool attacked);
// Keeps a fight that has ended for the player's list of records, with the change of his rank.
void keepRecord(Visit& visit, Message arena, const Message& fight, const Robot& robot, int change);
// Lets the verification workers fight it, too, when there are any.
void checkLadderFight(Visit& visit, const Message& fight);

// Now and then somebody from below fights for the player's rank, and the player hears of it. Whoever was away
// for long meets one of them, not all.
void letRivalsAttack(Visit& visit);
// Tells the player of an attack that he has not looked at.
void tellOfAttack(Visit& visit);

// Sends the prizes of the evenings that have passed since the last time.
void payArenaPrizes(Visit& visit);

}  // namespace practice
