// Fights the campaign without a screen and prints how often it is won, and how long it takes.
//
//   build/campaign [--seeds N] [--stages] [--only FIRST LAST]
//   build/campaign --people DAYS | --tries DAYS [--seeds N]
//   build/campaign --modes | --heroes [--seeds N]
//
// By itself it fights with the teams that players own when a stage is due. --seeds fights each stage so often
// (10), --stages prints a line for each stage as well, --only takes the stages of that range of ids.
// --people lets players with different habits begin anew and tells how they fare, day by day; the seed is
// that number. --tries lets so many of each habit do so, and tells for each stage how often they had to try.
// --modes measures the arena, the wild guards, the guild raids and the crusade, --heroes how often each hero
// is on the winning side when teams are drawn by lot; both with teams that lack nothing for their level.

#include <algorithm>
#include <cstdio>
#include <cstring>

#include "host/typed.h"
#include "tools/campaign/modes.h"
#include "tools/campaign/people.h"
#include "tools/campaign/stages.h"

namespace {

// How players fare from their first day on, the habits side by side.
void followPeople(int days, int seed) {
  for (const campaign::Habit& habit : campaign::habits) campaign::live(habit, days, seed).print(habit.name);
}

int measure(int count, char** arguments) {
  int seeds = 10, first = 1, last = 19999, days = 0, triesOf = 0;
  bool eachStage = false, modes = false, heroes = false;
  for (int i = 1; i < count; ++i) {
    auto number = [&, option = arguments[i]] {
      return host::typedNumber<int>(option, ++i < count ? arguments[i] : "");
    };
    if (!std::strcmp(arguments[i], "--seeds"))
      seeds = std::max(1, number());
    else if (!std::strcmp(arguments[i], "--stages"))
      eachStage = true;
    else if (!std::strcmp(arguments[i], "--modes"))
      modes = true;
    else if (!std::strcmp(arguments[i], "--heroes"))
      heroes = true;
    else if (!std::strcmp(arguments[i], "--people"))
      days = number();
    else if (!std::strcmp(arguments[i], "--tries"))
      triesOf = number();
    else if (!std::strcmp(arguments[i], "--only"))
      first = number(), last = number();
    else
      return std::fprintf(stderr, "unknown option %s\n", arguments[i]), 2;
  }
  if (heroes) {
    campaign::measureHeroes(seeds);
  } else if (modes) {
    campaign::measureModes(seeds);
  } else if (days > 0) {
    followPeople(days, seeds);
  } else if (triesOf > 0) {
    campaign::countTries(triesOf, seeds);
  } else {
    campaign::measureStages(first, last, seeds, eachStage);
  }
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    return measure(count, arguments);
  } catch (const std::runtime_error& mistake) {
    return std::fprintf(stderr, "%s\n", mistake.what()), 2;
  }
}
