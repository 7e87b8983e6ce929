/*
 * Lets the player begin tasks, claim the reward of a finished task, and claim daily jobs. Tasks
 * stand in lines that are walked one step at a time: trigger() begins a step, and claimTask()
 * finishes it and so opens the way to the next. Conditions are checked before a reward is given,
 * and a claim that fails them is refused as a whole, while trigger() answers for each task by
 * itself.
 */
#include <algorithm>

#include "core/datatable.h"
#include "player/dailyjobs.h"
#include "player/tasks.h"
#include "practice/offers.h"
#include "practice/visit.h"

namespace practice {

namespace {

// Whether the line has come to this task: its first one, or the one after a finished one.
bool isNext(const qv::Player& player, int line, int id) {
  // With step 4 of a line finished, only 5 is next; while 4 is still being worked on, nothing is.
  // A line without any step starts with task 1.
  for (const qv::TaskStep& step : qv::getTaskList(player)) {
    if (step.line == line) return !step.working && step.id + 1 == id;
  }
  return id == 1;
}

void trigger(Visit& visit, const Request& request) {
  Message reply = visit.reply["_trigger_task_reply"].makeRecord();
  for (std::int64_t word : request.ids("_task")) {
    int line = qv::bits(word, 16, 16);
    int id = qv::bits(word, 0, 16);
    bool begins = isNext(visit.player, line, id) && qv::taskMayBegin(visit.player, line, id);
    if (begins) qv::addTask(visit.player, line, id);
    // One result for each word, in the order of the request; a task that may not begin does not
    // stop those behind it.
    reply["_result"].add(begins ? "success" : "fail");
  }
}

void claimTask(Visit& visit, const Request& request) {
  int line = static_cast<int>(request.id("_line"));
  int id = static_cast<int>(request.id("_id"));
  std::vector<qv::TaskStep> steps = qv::getTaskList(visit.player);
  // The step has to be in work still, so a task that was finished before cannot be claimed again.
  visit.need(std::any_of(steps.begin(), steps.end(), [&](const qv::TaskStep& step) {
    return step.line == line && step.id == id && step.working;
  }));
  const qv::DataRow* row = qv::getDataTable("Task")->row(line, id);
  visit.need(row && qv::taskProgress(visit.player, line, id) >= row->integer("Task Target"));
  qv::finishTask(visit.player, line);
  // No row follows, so this was the last task, and the line is noted as finished.
  if (!qv::getDataTable("Task")->row(line, id + 1)) visit.player.record()["_task_finished"].add(line);
  qv::takeReward(visit.player, row->text("Task Reward Type"), row->integer("Task Reward ID"),
                 row->integer("Task Reward Amount"));
  visit.reply["_require_rewards_reply"]["_result"] = "success";
}

void claimJob(Visit& visit, const Request& request) {
  int job = static_cast<int>(request.id("_job"));
  // The number may mean a tier of activity instead of a job. Then everything is done there, and
  // the checks and the reply below do not apply.
  if (claimActivityTier(visit, job)) return;
  visit.need(qv::canClaimDailyjob(visit.player, job));
  const qv::DataRow* row = qv::getDataTable("Todolist")->row(job);
  qv::resetDailyjobTime(visit.player, job);
  // The blank at the end belongs to the column name: "Task Reward 1 " and "Type" make "Task Reward
  // 1 Type".
  for (const char* reward : {"Task Reward 1 ", "Task Reward 2 "}) {
    std::string column = reward;
    qv::takeReward(visit.player, row->text(column + "Type"), row->integer(column + "ID"),
                   row->integer(column + "Amount"));
  }
  visit.reply["_job_rewards_reply"]["_result"] = "success";
}

}  // namespace

std::span<const RequestKind> taskRequests() {
  static constexpr RequestKind requests[] = {
      {"trigger_task", trigger, everywhere},
      {"require_rewards", claimTask, everywhere},
      {"job_rewards", claimJob, everywhere},
  };
  return requests;
}

}  // namespace practice
