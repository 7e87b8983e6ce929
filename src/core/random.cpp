/*
 * Seeds the battle sequence and runs a separate 64-bit generator, seeded from the clock, for all
 * other draws.
 */
#include "core/random.h"

#include "core/value.h"
#include "host/device.h"
#include "host/log.h"

namespace qv {

void BattleRandom::srand(std::int64_t seed) {
  if (seed == 0) {
    host::KorvaxLog("Error:srand(0)");
    // Returns before the log call, so a seed of 0 is not heard by log.
    state = 1;
    return;
  }
  if (log) log("srand(" + textOf(static_cast<double>(seed)) + ")");
  // Reduced at once, so that no seed can overflow the first product.
  state = seed % modulus;
}

void BattleRandom::logDraw(double result) const {
  log("Rand:" + textOf(result));
}

void GeneralRandom::initSeed() {
  state = static_cast<std::uint64_t>(host::KorvaxTime().million * 1000) | 1;
  for (int i = 0; i < 3; ++i) rand();
}

double GeneralRandom::rand() {
  state = state * 6364136223846793005u + 1442695040888963407u;
  // The top 53 bits fill a double exactly, which keeps the result below 1.
  return static_cast<double>(state >> 11) / 9007199254740992.0;
}

int GeneralRandom::between(int first, int last) {
  // between(1, 6) with a draw of 0.5 gives 1 + 3 = 4.
  return first + static_cast<int>(rand() * (static_cast<double>(last) - first + 1));
}

GeneralRandom& generalRandom() {
  static GeneralRandom random = [] {
    GeneralRandom seeded;
    seeded.initSeed();
    return seeded;
  }();
  return random;
}

}  // namespace qv
