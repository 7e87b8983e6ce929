#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "battle/setup.h"
#include "tools/campaign/fight.h"

// New players who play the game as people do, day by day, through the requests of the local game server. Time
// is handed in, so two weeks take seconds, and the same seed gives the same two weeks.
namespace campaign {

struct Habit {
  const char* name;
  Hand hand;
  std::array<int, 2> hours;  // when he signs in
  int patience;              // defeats in a row until he does something about them
  int diligence;             // percent of the heroes whom he looks after when he does
  // He looks after his heroes all the time, and goes where the items drop that they lack.
  bool searches;
};
enum : size_t { hasty, steady, careless };
extern const std::array<Habit, 3> habits;

struct Day {
  std::vector<int> won;      // for the first time
  std::map<int, int> tries;  // of the stages that he had not won before
  int level = 0;             // of the team
  int power = 0;             // of the best five
  std::string idle;          // what lay there unused in the evening
  std::string waits;         // why he stopped
  int helpless = 0;          // defeats after which nothing in reach would have made him stronger
  bool operator==(const Day&) const = default;
};

struct Diary {
  std::vector<Day> days;
  // The team that he sent when he first came to a stage.
  std::map<int, std::vector<qv::battle::HeroRecord>> arrivals;
  // His best team, whenever he had done something for it, by its power.
  std::map<int, std::vector<qv::battle::HeroRecord>> teams;

  // Tries until the stage was won; 0 when it never was.
  int triesFor(int stage) const;
  // The day on which it was won, from 1; 0 when it never was.
  int dayOf(int stage) const;
  void print(const std::string& name) const;
};

// So many days, or fewer when his team is as strong as that before.
Diary live(const Habit& habit, int days, std::int64_t seed, int enough = 1000000);

// Lets so many newcomers of each habit live, and prints for each stage how often they tried, the most of them
// in brackets, and on which day they won it.
void countTries(int days, int newcomers);

}  // namespace campaign
