#pragma once

#include <functional>

#include "screens/tasks/basetask.h"

namespace qv::ui {

// The task lines: one task of each, and the next one as soon as it may begin.
class TaskWindow : public BaseTask {
 public:
  explicit TaskWindow(std::function<void()> callback = {});

  // Asks the server to begin these tasks, and lists those that do.
  void triggerTasks(const std::vector<TaskStart>& starts, std::function<void()> ended = {});

 private:
  std::vector<TaskEntry> entries() override { return getTaskEntries(player); }
  void completeTask(const TaskEntry& entry) override;
  void onList() override;
  void onClaim(const NodePtr& button) override;
  void doTriggerTask();

  bool isTriggering = false;
};

// What can be done every day.
class DailyTaskWindow : public BaseTask {
 public:
  explicit DailyTaskWindow(std::function<void()> callback = {});

 private:
  std::vector<TaskEntry> entries() override { return getDailyEntries(player); }
  void completeTask(const TaskEntry& entry) override;
};

}  // namespace qv::ui
