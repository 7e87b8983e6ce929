#pragma once

#include <cstdint>
#include <vector>

#include "player/battlerecords.h"
#include "practice/robots.h"
#include "practice/visit.h"

// Who holds a mine that is not the player's: wild guards, or players whom the server makes up. The mine's
// record keeps a `guards` for each of its defence points.
namespace practice {

struct Rival {
  std::uint64_t seed = 0;
  int level = 1;
  Robot robot() const { return makeRobot(seed, level); }
};

// He comes with some energy, and digs.
void station(Visit& visit, Message mine, const Rival& rival);
bool isWild(const Message& guards);
Robot rivalOf(const Message& guards);

// The stage on which they are fought.
int stageOf(const Message& mine, const Message& guards);
// The team with the wounds that it has by now.
std::vector<qv::Guard> defendersOf(const Message& mine, const Message& guards);
bool isBeaten(const Message& guards);
// Heroes who dig there for others.
size_t rivalHeroes(const Message& mine);

}  // namespace practice
