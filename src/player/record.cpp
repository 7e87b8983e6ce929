/*
 * Keeps two tallies of what a player does, one since the login and one for the game day, and hands
 * the events on to tasks and daily jobs. A won stage enters through successFarmStage, which counts
 * the monsters of its waves, then the stage and its chapter, then the activities that its type
 * stands for. Those counts all end in increase, which writes both tallies. The daily tally has no
 * timer: the next write, or the next read of it, empties it once the day has turned.
 */
#include "player/record.h"

#include <array>

#include "core/datatable.h"
#include "host/log.h"
#include "player/dailyjobs.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "tables/stages.h"

namespace qv {

namespace {

// Every counter, and the daily job that its activity feeds.
struct Counter {
  std::string_view name, job;
};
// An empty job keeps refreshCommonRecord from passing the event on. The job of a chapter is
// reported by successFarmStage itself, which adds the chapter's number.
constexpr std::array<Counter, 14> keys = {{{"killMonster", ""},
                                           {"farmStage", ""},
                                           {"farmChapter", "FarmChapter"},
                                           {"farmpveStage", "FarmPVEStage"},
                                           {"farmElitepveStage", "FarmElitePVEStage"},
                                           {"pvpBattle", "PVPBattle"},
                                           {"pvpWin", "PVPWin"},
                                           {"skillUpgradeSuccess", "SkillUpgradeSuccess"},
                                           {"enhanceLevelup", "EnhanceLevelUp"},
                                           {"midasUse", "MidasUse"},
                                           {"tavernGroupUse", "TavernGroupUse"},
                                           {"completeCrusadeStage", "CompleteCrusadeStage"},
                                           {"sendMercenary", "SendMercenary"},
                                           {"enterRaid", "EnterRaid"}}};

const Counter* counterNamed(std::string_view name) {
  for (const Counter& counter : keys) {
    if (counter.name == name) return &counter;
  }
  return nullptr;
}

}  // namespace

void Record::todayReset() {
  auto& [login, today, lastResetTime] = counts();
  // Until a first reset the day is measured from the last login.
  if (!lastResetTime) lastResetTime = player.record()["_last_login"].integer();
  if (!player.dayTurned(*lastResetTime)) return;
  today.clear();
  lastResetTime = player.now();
}

void Record::increase(std::string_view counter, int id, int n) {
  todayReset();
  // An unknown name is logged but still counted.
  if (!counterNamed(counter)) host::KorvaxLog("invalid key of record:" + std::string(counter));
  for (Scope scope : {Scope::login, Scope::today}) counters(scope)[{std::string(counter), id}] += n;
}

int Record::get(std::string_view counter, int id, Scope scope) {
  if (scope == Scope::today) todayReset();
  // A lookup with find leaves no entry behind for a counter that was never raised.
  auto found = counters(scope).find({std::string(counter), id});
  return found == counters(scope).end() ? 0 : found->second;
}

void Record::reset(Scope scope, std::string_view counter, int id) {
  counters(scope).erase({std::string(counter), id});
}

void Record::reset(std::string_view counter, int id) {
  reset(Scope::login, counter, id);
  reset(Scope::today, counter, id);
}

void Record::refreshKillMonster(int stage) {
  auto battles = getDataTable("Battle");
  const DataLevel* waves = battles->level(stage);
  if (!waves) return;
  for (const auto& [wave, entry] : waves->entries) {
    // An id of 0 or below is an empty slot. Each filled slot is one kill, so a monster in two
    // slots of one wave and one of the next counts 3.
    for (int slot = 1; entry.row && slot <= 5; ++slot) {
      int monster = entry.row->integer("Monster " + std::to_string(slot) + " ID");
      if (monster <= 0) continue;
      increase("killMonster", monster);
      increaseTaskCount(player, "KillMonster", monster);
    }
  }
}

void Record::successFarmStage(int stage, int runs) {
  refreshKillMonster(stage);
  increase("farmStage", stage, runs);
  increaseTaskCount(player, "FarmStage", stage, runs);
  int chapter = stageProfile(stage)->chapter;
  increase("farmChapter", chapter, runs);
  increaseDailyjobCount(player, "FarmChapter", runs, chapter);
  std::string_view type = stageType(stage);
  // An elite stage counts in both: a sweep of 3 elite runs adds 3 to each counter, while 3 normal
  // runs add only to the first.
  if (type == "normal" || type == "elite") refreshCommonRecord("farmpveStage", runs);
  if (type == "elite") refreshCommonRecord("farmElitepveStage", runs);
  if (type == "pvp") refreshCommonRecord("pvpWin", runs);
}

void Record::chaosFarmStage(int stage, int runs) {
  // The win is counted by successFarmStage, so a won battle shows in both counters only when both
  // methods are called.
  if (stageType(stage) == "pvp") refreshCommonRecord("pvpBattle", runs);
}

void Record::refreshCommonRecord(std::string_view name, int n) {
  increase(name, 0, n);
  const Counter* counter = counterNamed(name);
  if (counter && !counter->job.empty()) increaseDailyjobCount(player, counter->job, n);
}

}  // namespace qv
