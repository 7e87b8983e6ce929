#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace qv {

// A kind of treasure in the mines.
struct TreasureProfile {
  int id = 0;
  std::string name;  // text key
  std::string picture;
  std::string yield;                    // "Gold", "Diamond" or "Item"
  int item = 0;                         // that it yields
  double speed = 0;                     // what one hero digs up in a minute
  double storage = 0;                   // how much there is
  double lootRatio = 0;                 // the part that a robber takes
  int places = 1;                       // for teams
  int stage = 0;                        // where players fight for it; 0: where they do in the arena
  int prepareTime = 0;                  // seconds until the work begins
  int teamLevel = 0;                    // from which it is found
  int weight = 0;                       // how often, beside the others
  int leastEnergy = 0, mostEnergy = 0;  // of players who guard it
  std::array<std::vector<std::string>, 3> wildTeams;  // one of them guards it in the wild
  std::string foundWithMonsters, foundWithPlayers;    // text keys
};

// Without one of that number the record is empty and has the id 0. Records stay as they are for whoever holds
// them, even when the table is read again.
std::shared_ptr<const TreasureProfile> treasureProfile(int id);
std::shared_ptr<const std::map<int, TreasureProfile>> treasureProfiles();

}  // namespace qv
