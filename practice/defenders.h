#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "player/battlerecords.h"
#include "practice/robots.h"
#include "practice/visit.h"

// Who holds a mine beside the player or in his place: wild guards, or players whom the server makes up. The
// mine's record keeps a `guards` for each of its defence points.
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
// What one of the player's mates has dug up there.
double dugBy(const Message& mate, const Message& mine, std::int64_t now);

// The player asks a mate of his guild to defend a mine with him. A mate comes when his heroes are free and
// there is room for them; nothing is answered about a mine that is not the player's.
std::optional<bool> bringHelp(Visit& visit, std::int64_t mine, const Robot& mate);
// A mate asks the player to do the same at a mine of his own. Nothing comes of it while the player has no way
// there, or thinks about an earlier call.
std::optional<Message> callForHelp(Visit& visit, const Robot& mate);
// The mine to which a mate has called the player, if it is still that one.
std::optional<Message> calledTo(Visit& visit, std::int64_t mine);

}  // namespace practice
