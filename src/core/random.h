#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace qv {

// The random source of one battle. The client, a replay and the verification worker that start from the same
// seed draw the same numbers, so nothing outside a battle may draw from it.
class BattleRandom {
 public:
  // Starts the sequence anew. The seed 0 would only ever give 0 and counts as 1.
  void srand(std::int64_t seed);

  // The next number, between 0 and 1.
  double rand() {
    state = state * multiplier % modulus;
    if (state < 0) state += modulus;
    double result = static_cast<double>(state) / static_cast<double>(modulus);
    if (log) logDraw(result);
    return result;
  }

  // Hears of every seed and every draw while battle logging is on.
  std::function<void(const std::string& line)> log;

 private:
  static constexpr std::int64_t modulus = 34359738337;
  static constexpr std::int64_t multiplier = 3125;

  void logDraw(double result) const;

  std::int64_t state = 1;
};

// The random source for everything outside battles, such as a merchant's line.
class GeneralRandom {
 public:
  // Seeds it with the host's clock.
  void initSeed();
  // A number from 0 up to, but not including, 1.
  double rand();
  // A whole number from first to last, both included.
  int between(int first, int last);

 private:
  std::uint64_t state = 1;
};

GeneralRandom& generalRandom();

}  // namespace qv
