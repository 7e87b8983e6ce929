/*
 * Sends the claims of both task windows and books a reward only when the reply reports success. In
 * the task lines a claim leads on to the next task: takeRewards gets a continuation that runs
 * doTriggerTask, which collects what may begin and has triggerTasks ask for all of it in one
 * message. A daily job has no successor, so its claim ends by resetting the time of the job.
 */
#include "screens/tasks/taskwindows.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/packing.h"
#include "core/text.h"
#include "net/request.h"
#include "player/dailyjobs.h"
#include "player/record.h"
#include "player/tasks.h"
#include "ui/draglist.h"
#include "ui/guide.h"
#include "ui/toast.h"

namespace qv::ui {

// --- the task lines ---

TaskWindow::TaskWindow(std::function<void()> callback)
    : BaseTask("task", "TASK.TASK", [callback = std::move(callback)] {
        endTeach("firstTaskClickClose");
        if (callback) callback();
      }) {}

void TaskWindow::onList() {
  doTriggerTask();
}

void TaskWindow::onClaim(const NodePtr& button) {
  teach("firstTaskClickComplete", {.node = button, .container = container, .force = true});
}

void TaskWindow::doTriggerTask() {
  const std::vector<TaskStart> starts = getTasksToTrigger(player);
  // One request at a time: the flag rises before sending and falls when the request has ended,
  // answered or not. Without it, a list rebuilt in between would ask for the same tasks again.
  if (starts.empty() || isTriggering) return;
  isTriggering = true;
  triggerTasks(starts, [this] { isTriggering = false; });
}

void TaskWindow::triggerTasks(const std::vector<TaskStart>& starts, std::function<void()> ended) {
  Message message = upmsg("trigger_task");
  for (const TaskStart& start : starts) {
    message["_task"].add(static_cast<std::int64_t>(start.line) * 65536 + start.id);
  }
  send(std::move(message), "trigger_task",
       {.owner = {},
        // One result for each, in the same order. They begin also when the window has closed.
        .apply =
            [starts](const Reply& reply) {
              const std::vector<std::string> results = reply.record["_result"].texts();
              // Results match by position, so a reply that is too short leaves the remaining tasks
              // unbooked.
              for (size_t i = 0; i < starts.size() && i < results.size(); ++i) {
                if (results[i] != "success") continue;
                addTask(player, starts[i].line, starts[i].id);
              }
            },
        .ended = lifetime.guard([ended = std::move(ended)](bool) {
          if (ended) ended();
        })});
}

void TaskWindow::completeTask(const TaskEntry& entry) {
  Message message = upmsg("require_rewards");
  message["_line"] = entry.line;
  message["_id"] = entry.id;
  // The next tasks are asked for when the player has seen the reward.
  auto next = lifetime.guard([this] {
    doTriggerTask();
    teach("firstTaskClickClose", {.node = ui["close"], .container = container});
  });
  send(std::move(message), "require_rewards",
       {.apply =
            [entry, next](const Reply& reply) {
              // A refused claim returns before anything is booked, so the lesson and the task stay
              // as they are.
              if (!reply.success) return showToast(T(LSTR("TASK.TASK_SUBMISSION_FAILED")));
              endLesson("firstTaskClickComplete");
              takeRewards(entry, next);
              finishTask(player, entry.line);
            },
        .purpose = claim});
}

// --- daily jobs ---

DailyTaskWindow::DailyTaskWindow(std::function<void()> callback)
    : BaseTask("dailyTask", "TASK.DAILY_ACTIVITIES", std::move(callback)) {}

void DailyTaskWindow::completeTask(const TaskEntry& entry) {
  Message message = upmsg("job_rewards");
  message["_job"] = entry.id;
  send(std::move(message), "job_rewards",
       {.apply =
            [entry](const Reply& reply) {
              if (!reply.success) return showToast(T(LSTR("TASK.TASK_SUBMISSION_FAILED")));
              takeRewards(entry);
              resetDailyjobTime(player, entry.id);
            },
        .purpose = claim});
}

}  // namespace qv::ui
