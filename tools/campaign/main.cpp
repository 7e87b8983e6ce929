// Fights the campaign without a screen and prints how often a fitting team wins, and how long it takes.
//
//   build/campaign [--seeds N] [--stages] [--only FIRST LAST]
//   build/campaign --people DAYS [--seeds N]
//   build/campaign --modes | --heroes [--seeds N]
//
// --seeds fights each stage so often (10), --stages prints a line for each stage as well, --only takes the
// stages of that range of ids.
// --people lets players with different habits begin anew and tells how they fare, day by day; the seed is
// that number.
// --modes measures the arena, the wild guards, the guild raids and the crusade, --heroes how often each hero
// is on the winning side when teams are drawn by lot.

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <map>
#include <string>
#include <thread>
#include <vector>

#include "battle/engine.h"
#include "core/datatable.h"
#include "tools/campaign/fight.h"
#include "tools/campaign/modes.h"
#include "tools/campaign/people.h"
#include "tools/campaign/reference.h"

namespace {

using campaign::Tally;
using qv::battle::BattleEngine;
using qv::battle::BattleSetup;

// The heroes of the first chapter: one is there from the start, the tavern gives two, others come one by one.
const int firstTeamStages = 18;
const std::vector<std::vector<int>> firstTeams = {{1, 2, 3, 12, 4}, {1, 2, 3, 12, 28}, {1, 2, 3, 12, 15}};

// So far a newcomer comes with the heroes that he has, who wear nothing yet and are a little behind. To the
// first stage he may come alone, without having seen the tavern.
const int newcomerStages = 8;
const std::vector<int> firstHero = {1}, firstHeroes = {1, 2, 3};

// Teams for trials that resist blades, that resist spells, and that admit women only.
const std::map<int, std::vector<std::vector<int>>> trialTeams = {
    {20003, {{1, 4, 30, 12, 3}, {15, 7, 18, 6, 22}}},
    {20004, {{14, 2, 28, 17, 10}, {23, 31, 19, 5, 11}}},
    {20005, {{13, 2, 16, 12, 3}, {13, 11, 7, 31, 45}}}};

const std::vector<int>& teamFor(const qv::DataRow& stage, int seed) {
  if (stage.integer("Stage ID") <= firstTeamStages) return firstTeams[seed % firstTeams.size()];
  auto special = trialTeams.find(stage.integer("Stage Group"));
  const auto& choice = special == trialTeams.end() ? campaign::teams : special->second;
  return choice[seed % choice.size()];
}

size_t teamSize(int stage) {
  return stage > 11 ? 5 : stage > 4 ? 4 : 3;
}

Tally fightStage(BattleEngine& engine, const qv::DataRow& stage, int seed) {
  BattleSetup setup;
  setup.stage_id = stage.integer("Stage ID");
  setup.seed = seed;
  const int level = stage.integer("Monster Level");
  if (setup.stage_id <= newcomerStages) {
    for (int id : setup.stage_id == 1 ? firstHero : firstHeroes) {
      setup.heroes.push_back(campaign::freshHero(id, std::max(1, level - 1)));
    }
  } else {
    setup.heroes = campaign::referenceTeam(teamFor(stage, seed), level, teamSize(setup.stage_id));
  }
  return campaign::fight(engine, setup);
}

std::string groupOf(const qv::DataRow& stage) {
  int id = stage.integer("Stage ID");
  const char* kind = id > 20000                ? "trial"
                     : id > 10000              ? "elite"
                     : stage.flag("Key Stage") ? "key"
                                               : "ordinary";
  char name[40];
  std::snprintf(name, sizeof name, "%s, chapter %d", kind, stage.integer("Chapter ID"));
  return name;
}

// How players fare from their first day on, the habits side by side.
void followPeople(int days, int seed) {
  for (const campaign::Habit& habit : campaign::habits) campaign::live(habit, days, seed).print(habit.name);
}

void measureStages(int first, int last, int seeds, bool eachStage) {
  std::vector<const qv::DataRow*> stages;
  for (const qv::DataRow* stage : qv::getDataTable("Stage")->rows()) {
    const int id = stage->integer("Stage ID");
    if (id >= first && id <= last && id < 30000) stages.push_back(stage);
  }
  // The tables are read here, before the threads share them.
  const auto tables = qv::battleTables();
  for (const char* name : {"hero_equip", "equip", "SkillGroup"}) qv::getDataTable(name);

  std::vector<Tally> results(stages.size());
  std::atomic<size_t> next = 0;
  std::vector<std::thread> workers;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    workers.emplace_back([&] {
      BattleEngine engine(tables);
      for (size_t place; (place = next++) < stages.size();) {
        for (int seed = 1; seed <= seeds; ++seed)
          results[place].add(fightStage(engine, *stages[place], seed));
      }
    });
  }
  for (std::thread& worker : workers) worker.join();

  std::vector<std::pair<std::string, Tally>> groups;
  for (size_t i = 0; i < stages.size(); ++i) {
    if (eachStage) results[i].print("stage " + std::to_string(stages[i]->integer("Stage ID")));
    const std::string name = groupOf(*stages[i]);
    auto known = std::find_if(groups.begin(), groups.end(), [&](auto& group) { return group.first == name; });
    if (known == groups.end()) known = groups.insert(groups.end(), {name, {}});
    known->second.add(results[i]);
  }
  for (const auto& [name, tally] : groups) tally.print(name);
}

}  // namespace

int main(int count, char** arguments) {
  int seeds = 10, first = 1, last = 19999, days = 0;
  bool eachStage = false, modes = false, heroes = false;
  for (int i = 1; i < count; ++i) {
    auto number = [&] { return ++i < count ? std::atoi(arguments[i]) : 0; };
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
  } else {
    measureStages(first, last, seeds, eachStage);
  }
}
