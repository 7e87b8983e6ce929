#pragma once

#include <array>
#include <optional>
#include <random>
#include <string>
#include <vector>

// Arena teams that breed and meet in tournaments, to find out which heroes are strongest together.
namespace campaign {

struct ArenaTeam {
  std::array<int, 5> heroes{};  // by their range, as they stand on the field
  std::optional<int> position;  // in the ranking before; none for a new team
  int score = 0;                // fights won in this generation
};

class Generations {
 public:
  // Thirty teams drawn by lot, and those of the table "PVPTeams".
  Generations(int level, unsigned dice);

  // Every team breeds a son that differs from it by chance, each meets each, and the best thirty stay.
  void breedAndFight();

  // After a generation: the best first.
  const std::vector<ArenaTeam>& teams() const { return all; }
  // How a team at that rank, from 1, has moved since the ranking before: "new", "=", "+3" or "-1".
  std::string movement(int rank) const;
  // Remembers the ranking as the one before.
  void settle();

 private:
  void sort(ArenaTeam& team) const;
  bool isKnown(const ArenaTeam& team) const;

  const int level;
  std::mt19937 dice;
  std::vector<int> pool;
  std::vector<ArenaTeam> all;
  long fights = 0;
};

}  // namespace campaign
