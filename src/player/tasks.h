#pragma once

#include <string_view>
#include <vector>

#include "core/datatable.h"
#include "player/player.h"

// The task lines of a player: chains of one-off tasks, and what rewards of tasks and daily jobs do.
namespace qv {

// The task that a line stands at.
struct TaskStep {
  int line = 0;
  int id = 0;
  bool working = false;  // else it is finished, and the next one may begin
  int count = 0;         // what was counted so far
};
std::vector<TaskStep> getTaskList(const Player& player);
std::vector<int> getFinishedTask(const Player& player);  // lines that ended for good
int getTaskCount(const Player& player, int line, int id);

// The line goes on with this task.
void addTask(Player& player, int line, int id);
void finishTask(Player& player, int line);

// Something happened `add` times that tasks of the type count for that id.
void increaseTaskCount(Player& player, std::string_view type, int id, int add = 1);

// How far the player is with a task, whatever its kind; it is done at "Task Target".
int taskProgress(const Player& player, int line, int id);
// Its reward can be taken.
bool isTaskCompleted(const Player& player, const TaskStep& task);
// All of the conditions hold on which the task may begin.
bool taskMayBegin(const Player& player, int line, int id);

// Gives one reward: "Coin", "Diamond", "Vitality", "PlayerEXP", "GuildCoin" or "Item".
void takeReward(Player& player, std::string_view type, int id, int amount);

}  // namespace qv
