#pragma once

#include <cstdint>

#include "core/datatable.h"
#include "core/time.h"
#include "practice/visit.h"

// What the events of some days know of a player. Purchases count for them, and some send letters.
namespace practice {

// The player's record of them.
Message activitiesOf(Visit& visit);

// The events learn what the player has bought, once he has it.
void countRecharge(Visit& visit, int diamonds, double price);

// The big package: his points and his rank.
void describePackage(const Message& state, Message reply);
// Sends the prize of the last round, once there is one.
void payPackagePrize(Visit& visit);

// Diamonds back: a week counts what the player buys. If it is enough, a part comes back on each of the days
// after it, and then the next week begins.
constexpr int week = 7 * qv::oneDay;
const qv::DataRow& rebateRules();
Message rebateOf(Visit& visit);
std::int64_t rebateEnd(const Message& rebate);
// What the day of that number brings, counted from 0. All of them together bring the whole sum.
int rebateOn(const Message& rebate, int number);

// Seven days, each with rewards for a purchase of its price. The next seven follow.
Message weekOf(Visit& visit);
int dayOfWeek(Visit& visit, const Message& state);
bool isPaid(const Message& state, int number);

}  // namespace practice
