// Fights thousands of battles between teams of the tables, to judge stages, raids and heroes by.
//
//   build/bot [-pvp | -guild | -guild2]
//
// Without an option it asks for stages and tells the level that teams need for each. -guild tells what teams
// take off the waves of a raid, -guild2 how many attacks these withstand, and -pvp lets arena teams breed for
// a thousand generations and writes the best to the folder "arean_pvp".

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <initializer_list>
#include <iostream>
#include <optional>
#include <random>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/datatable.h"
#include "core/debug/qvebug.h"
#include "core/text.h"
#include "tools/campaign/bots.h"
#include "tools/campaign/generations.h"

namespace {

using qv::T;

// Asks and reads the numbers that follow. False at the end of the input; anything but a number is an error.
bool ask(const char* question, std::initializer_list<int*> numbers) {
  std::puts(question);
  std::fflush(stdout);
  for (int* number : numbers) {
    if (std::cin >> *number) continue;
    if (std::cin.eof()) return false;
    throw std::runtime_error("no number");
  }
  return true;
}

// Asks for the stage of a raid until there is a number. False at the end of the input.
bool askRaid(int& stage) {
  while (true) {
    try {
      return ask("Input stage ID: ", {&stage});
    } catch (const std::runtime_error&) {
      std::cin.clear();
      std::string word;
      std::cin >> word;
    }
  }
}

void bot_main() {
  int first = 0, last = 0, stars = 0;
  while (ask("Input stage ID: ", {&first, &last}) && ask("Input bot stars: ", {&stars})) {
    for (int stage = first; stage <= last; ++stage) {
      const campaign::Spread grades = campaign::spreadOf(campaign::gradeStage(stage, stars));
      std::printf("Diffculty factor of Stage [%i] is: %f,%f\n", stage, grades.mean, grades.deviation);
      std::fflush(stdout);
    }
  }
}

void bot_guild() {
  constexpr int stars = 5, waves = 3, firstLevel = 80, lastLevel = 85;
  int stage = 0;
  while (askRaid(stage)) {
    for (const char* fixed : {"Input wave ID: ", "Input bot Level Range: ", "Input bot stars: "})
      ask(fixed, {});
    std::printf("StageId -> %i\n", stage);
    for (int wave = 1; wave <= waves; ++wave) {
      std::printf(" waveId -> %i\n", wave);
      for (int level = firstLevel; level <= lastLevel; ++level) {
        const campaign::RaidDamage raid = campaign::measureRaid(stage, wave, level, stars);
        const int attacks = raid.share.mean > 0 ? static_cast<int>(1 / raid.share.mean) : 0;
        std::printf(
            "  Diffculty factor Level [%i] is: %.2f%%,%.2f%%,%i,%.2f : Pass info is %i,%.2f%% : Time is "
            "%.2f\n",
            level, raid.share.mean * 100, raid.share.deviation * 100, attacks, raid.damage, raid.passes,
            100.0 * raid.passes / campaign::botCount, raid.seconds);
        std::fflush(stdout);
      }
    }
  }
}

void bot_guild2() {
  constexpr int lastWave = 3;
  int stage = 0, wave = 0, level = 0, stars = 0;
  while (askRaid(stage) && ask("Input wave ID: ", {&wave}) && ask("Input bot Level ID: ", {&level}) &&
         ask("Input bot stars: ", {&stars})) {
    std::optional<campaign::WaveHealth> carried;
    while (wave <= lastWave) {
      const campaign::Attrition cycle = campaign::attackRaid(stage, wave, level, stars, carried);
      std::printf("WaveId %d , dps %.2f , dpsPercent %.2f%% , leftDpsPercent %.2f%% , passPercent %.2f%%\n",
                  wave, cycle.damage, cycle.share * 100, cycle.left * 100,
                  100.0 * cycle.passes / campaign::botCount);
      std::fflush(stdout);
      const bool passed = 2 * cycle.passes >= campaign::botCount;
      // Whoever does no harm would go on for ever.
      if (!passed && cycle.damage <= 0) break;
      carried = passed ? std::nullopt : std::optional(cycle.next);
      wave += passed;
    }
  }
}

void pvp_main(int level, int generations) {
  const std::filesystem::path folder = "arean_pvp";
  std::error_code ignored;
  std::filesystem::create_directory(folder, ignored);
  std::ofstream everything(folder / "arena_Genetation.txt");
  campaign::Generations arena(level, std::random_device()());
  for (int generation = 1; generation <= generations; ++generation) {
    arena.breedAndFight();
    std::ofstream file(folder / T("arena_%i_Genetation_%i.txt", level, generation));
    std::printf("[bot|pvp_main]%s\nGeneration %i\n", std::string(43, '-').c_str(), generation);
    int rank = 0;
    for (const campaign::ArenaTeam& team : arena.teams()) {
      const std::string movement = arena.movement(++rank);
      std::vector<std::string> names;
      for (int id : team.heroes) names.push_back(qv::lookupDataTable("Unit", "Name", id).text());
      const std::string line =
          T("%i:(%s)\t%s, %s, %s, %s, %s", rank, movement, names[0], names[1], names[2], names[3], names[4]);
      std::printf("%s score: %i\n", line.c_str(), team.score);
      file << line << "\n";
      everything << T("%i,%i:(%s),%s,%s,%s,%s,%s,", generation, rank, movement, names[0], names[1], names[2],
                      names[3], names[4])
                 << team.score << "\n";
    }
    std::fflush(stdout);
    everything << std::flush;
    arena.settle();
  }
}

void run(std::string_view mode) {
  if (mode == "-guild") return bot_guild();
  if (mode == "-guild2") return bot_guild2();
  if (mode != "-pvp") return bot_main();
  const auto start = std::chrono::steady_clock::now();
  pvp_main(90, 1000);
  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
  std::printf("Time: %i\n", static_cast<int>(passed.count()));
}

}  // namespace

int main(int count, char** words) {
  try {
    run(count > 1 ? words[1] : "");
    return EXIT_SUCCESS;
  } catch (const std::exception& failure) {
    qv::QVDebug(failure.what());
    return EXIT_FAILURE;
  }
}
