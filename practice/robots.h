#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/columnname.h"
#include "core/message.h"

namespace practice {

// A player whom the server makes up, so that there is somebody to meet. The same seed always gives the same
// one.
struct Robot {
  std::int64_t uid = 0;  // below 1000, where real players begin, or above a million
  std::string name;
  int level = 1;
  int avatar = 1;
  std::vector<qv::Message> heroes;  // messages `hero`, five at most
  std::string guild;                // its name, when he is in one

  int power() const;
  // His name card.
  qv::Message summary() const;
};

// The user ids of robots begin here, and follow from their seeds.
constexpr std::int64_t firstRobot = 1000000;
constexpr bool isRobot(std::int64_t uid) {
  return uid >= firstRobot && uid < 2 * firstRobot;
}

// His team comes from a table of teams: "Bots", or "PVPTeams" for the best of the arena.
Robot makeRobot(std::uint64_t seed, int level, int heroes = 5, qv::TableName teams = "Bots");

// A hero as a diligent player has him at that level: with his rank, half of its items, and trained skills.
qv::Message trainedHero(int tid, int level);
// Gives a robot such heroes.
void train(Robot& robot);

}  // namespace practice
