#include "tools/campaign/stages.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include "battle/engine.h"
#include "core/datatable.h"
#include "player/dueteam.h"
#include "tools/campaign/fight.h"
#include "tools/campaign/people.h"
#include "tools/campaign/processes.h"
#include "tools/campaign/reference.h"

namespace campaign {

using qv::battle::BattleEngine;
using qv::battle::BattleSetup;
using qv::battle::HeroRecord;

namespace {

constexpr int companies = 8;
constexpr int firstDays = 14;
constexpr int enoughDays = 60;  // to see the last chapter

// The first stages are there for everybody, and the very first for those who tap late, too.
constexpr int stagesForAll = 10, stagesForLateTaps = 3;
constexpr Hand late = {10, 15};

// The last team up to that stage, or that power.
const std::vector<HeroRecord>& upTo(const std::map<int, std::vector<HeroRecord>>& teams, int most) {
  const auto next = teams.upper_bound(most);
  return next == teams.begin() ? next->second : std::prev(next)->second;
}

// Teams for trials that resist blades, that resist spells, and that admit women only: nobody has raised them
// by chance.
const std::map<int, std::vector<std::vector<int>>> trialTeams = {
    {20003, {{1, 4, 30, 12, 3}, {15, 7, 18, 6, 22}}},
    {20004, {{14, 2, 28, 17, 10}, {23, 31, 19, 5, 11}}},
    {20005, {{13, 2, 16, 12, 3}, {13, 11, 7, 31, 45}}}};

// A newcomer of each habit. The steady one goes on until the last stage is due.
class Company {
 public:
  Company(int seed, int power)
      : diaries{live(habits[hasty], firstDays, seed, power), live(habits[steady], enoughDays, seed, power),
                live(habits[careless], firstDays, seed, power)} {}

  Tally fightStage(BattleEngine& engine, const qv::DataRow& stage, int seed) const {
    BattleSetup setup;
    setup.stage_id = stage.integer("Stage ID");
    setup.seed = seed;
    const auto special = trialTeams.find(stage.integer("Stage Group"));
    if (special != trialTeams.end()) {
      const auto& choice = special->second;
      setup.heroes = referenceTeam(choice[seed % choice.size()], stage.integer("Monster Level"));
      return fight(engine, setup);
    }
    size_t who = seed % habits.size();
    if (setup.stage_id <= stagesForAll) {
      setup.heroes = upTo(diaries[who].arrivals, setup.stage_id);
    } else {
      // Teams of the same power are not of the same kind: the stage is for whoever has got so far.
      const int power = qv::duePower(setup.stage_id);
      if (diaries[who].teams.rbegin()->first < power) who = steady;
      setup.heroes = upTo(diaries[who].teams, power);
    }
    return fight(engine, setup, setup.stage_id <= stagesForLateTaps ? late : habits[who].hand);
  }

 private:
  std::array<Diary, habits.size()> diaries;
};

std::string groupOf(const qv::DataRow& stage) {
  const int id = stage.integer("Stage ID");
  const char* kind = id > 20000                ? "trial"
                     : id > 10000              ? "elite"
                     : stage.flag("Key Stage") ? "key"
                                               : "ordinary";
  char name[40];
  std::snprintf(name, sizeof name, "%s, chapter %d", kind, stage.integer("Chapter ID"));
  return name;
}

// How a company fares in each of the stages.
std::vector<Tally> sendCompany(int seed, int seeds, const std::vector<const qv::DataRow*>& stages) {
  int power = 0;
  for (const qv::DataRow* stage : stages) power = std::max(power, qv::duePower(stage->integer("Stage ID")));
  const Company company(seed, power);
  BattleEngine engine;
  std::vector<Tally> results(stages.size());
  for (size_t i = 0; i < stages.size(); ++i) {
    for (int turn = 0; turn < seeds; ++turn)
      results[i].add(company.fightStage(engine, *stages[i], seed + companies * turn));
  }
  return results;
}

}  // namespace

void measureStages(int first, int last, int seeds, bool eachStage) {
  std::vector<const qv::DataRow*> stages;
  const auto table = qv::getDataTable("Stage");
  for (const qv::DataRow* stage : table->rows()) {
    const int id = stage->integer("Stage ID");
    if (id >= first && id <= last && id < 30000) stages.push_back(stage);
  }
  qv::battleTables();  // read once for all

  std::vector<Tally> results(stages.size());
  for (const std::vector<Tally>& found : forEachSeed(companies, [&](int seed) {
         return sendCompany(seed, (seeds + companies - 1) / companies, stages);
       })) {
    for (size_t i = 0; i < results.size(); ++i) results[i].add(found[i]);
  }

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

}  // namespace campaign
