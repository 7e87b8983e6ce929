#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/player.h"

namespace qv::ui {

struct TaskReward {
  std::string type;
  int id = 0;
  int amount = 0;

  bool operator==(const TaskReward&) const = default;
};

// What a board of the task lists shows: a task of a line, or a daily job.
struct TaskEntry {
  int line = 0;  // 0 for a daily job
  int id = 0;
  std::string name, detail, icon;  // text keys, and the path of a picture
  int target = 1;
  int progress = 0;
  std::vector<TaskReward> rewards;
  // Of daily jobs.
  std::string type;
  int progressId = 0;
  std::optional<int> cardDays = {};  // that a month card still pays
  bool cardRenews = false;

  bool isCompleted() const { return progress >= target; }
  bool operator==(const TaskEntry&) const = default;
};

// The tasks that the player works on, and his daily jobs of this hour. What is done comes first.
std::vector<TaskEntry> getTaskEntries(const Player& player);
std::vector<TaskEntry> getDailyEntries(Player& player);

// Tasks that may begin now, but that the server has not been asked for yet, by line and id.
struct TaskStart {
  int line = 0;
  int id = 0;
};
std::vector<TaskStart> getTasksToTrigger(const Player& player);

}  // namespace qv::ui
