#include "screens/tasks/taskentry.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "core/datatable.h"
#include "player/dailyjobs.h"
#include "player/tasks.h"

namespace qv::ui {

namespace {

void order(std::vector<TaskEntry>& entries) {
  std::sort(entries.begin(), entries.end(), [](const TaskEntry& a, const TaskEntry& b) {
    // False sorts before true, so the negation puts completed tasks first; among equals the line
    // decides, then the id.
    return std::tuple(!a.isCompleted(), a.line, a.id) < std::tuple(!b.isCompleted(), b.line, b.id);
  });
}

void addReward(TaskEntry& entry, const DataRow& row, const std::string& columns) {
  const std::string& type = row.text(columns + "Type");
  if (!type.empty()) {
    entry.rewards.push_back({type, row.integer(columns + "ID"), row.integer(columns + "Amount")});
  }
}

bool isClaimedToday(const Player& player, const Message& job) {
  const std::int64_t last = job["_last_rewards_time"].integer();
  // A time of 0 means that nothing was claimed so far, and is kept away from dayTurned().
  return last != 0 && !player.dayTurned(last);
}

}  // namespace

std::vector<TaskEntry> getTaskEntries(const Player& player) {
  std::vector<TaskEntry> entries;
  const std::vector<int> finished = getFinishedTask(player);
  for (const TaskStep& step : getTaskList(player)) {
    const DataRow* row = getDataTable("Task")->row(step.line, step.id);
    if (!row || !step.working || std::find(finished.begin(), finished.end(), step.line) != finished.end()) {
      continue;
    }
    TaskEntry entry{.line = step.line,
                    .id = step.id,
                    .name = row->text("Task Name"),
                    .detail = row->text("Task Detail"),
                    .target = row->integer("Task Target", 1)};
    // Capped for the display: 12 done of 10 reads 10/10.
    entry.progress = std::min(taskProgress(player, step.line, step.id), entry.target);
    addReward(entry, *row, "Task Reward ");
    entries.push_back(std::move(entry));
  }
  order(entries);
  return entries;
}

std::vector<TaskEntry> getDailyEntries(Player& player) {
  std::vector<TaskEntry> entries;
  for (const Message& job : player.record()["_dailyjob"].records()) {
    const int id = job["_id"].int32();
    const DataRow* row = getDataTable("Todolist")->row(id);
    if (!row) continue;
    const std::string& type = row->text("Task Progress Type");
    // A monthly card stays, and tells how many days are left.
    if (type != "MonthlyCardPeriod" && isClaimedToday(player, job)) continue;
    // Either check is enough to show the job; it is dropped when both fail.
    if (!checkDailyjobDisplay(id) && !checkDailyjobTrigger(player, id)) continue;
    TaskEntry entry{.id = id,
                    .name = row->text("Task Name"),
                    .detail = row->text("Task Detail"),
                    .icon = row->text("Icon"),
                    .target = row->integer("Task Target", 1),
                    .type = type,
                    .progressId = row->integer("Task Progress ID")};
    entry.progress = std::min(getDailyjobCount(player, id), entry.target);
    // `cardDays` is set for a valid card alone. The window takes a card without it for one that
    // was not purchased.
    if (type == "MonthlyCardPeriod" && isMonthCardValid(player, entry.progressId)) {
      entry.cardDays = getMonthCardLeftTimes(player, entry.progressId);
      entry.cardRenews = canMonthCardRenew(player, entry.progressId);
    }
    addReward(entry, *row, "Task Reward 1 ");
    addReward(entry, *row, "Task Reward 2 ");
    entries.push_back(std::move(entry));
  }
  order(entries);
  return entries;
}

std::vector<TaskStart> getTasksToTrigger(const Player& player) {
  // The task that each line would go on with.
  std::map<int, int> next;
  // Each line starts out with task 1, which stands for lines the player has not begun. The steps
  // then correct it: a line being worked on is dropped, and one whose step 4 is no longer working
  // goes on with 5.
  for (const DataRow* row : getDataTable("Task")->rows()) next[row->integer("Task Line")] = 1;
  for (const TaskStep& step : getTaskList(player)) {
    if (step.working) {
      next.erase(step.line);
    } else {
      next[step.line] = step.id + 1;
    }
  }
  // Has to follow the loop, which may have put a finished line back in with the number after its
  // last step.
  for (int line : getFinishedTask(player)) next.erase(line);
  std::vector<TaskStart> starts;
  for (auto [line, id] : next) {
    if (taskMayBegin(player, line, id)) starts.push_back({line, id});
  }
  return starts;
}

}  // namespace qv::ui
