#pragma once

#include <memory>
#include <vector>

#include "screens/tasks/taskentry.h"
#include "ui/popwindow.h"
#include "ui/textbutton.h"

namespace qv::ui {

class DragList;

// A window with a list of tasks: how far the player is with each, what it brings, and a button that leads to
// where it is done. A tap on one that is done claims it.
class BaseTask : public PopWindow {
 public:
  BaseTask(const std::string& identity, const char* title, std::function<void()> callback);

 protected:
  virtual std::vector<TaskEntry> entries() = 0;
  virtual void completeTask(const TaskEntry& entry) = 0;
  // The list has been opened, or comes back to the screen.
  virtual void onList() {}
  // The first task in the list is done, and this button claims it.
  virtual void onClaim(const NodePtr&) {}

  // The server has granted the claim: books the rewards and shows them. The function runs when the player has
  // seen them.
  static void takeRewards(const TaskEntry& entry, std::function<void()> callback = {});

  // The purpose of the request for them: one at a time.
  static constexpr const char* claim = "reward";
  std::shared_ptr<DragList> list;

 private:
  struct Board {
    TaskEntry entry;
    std::shared_ptr<Sprite> node;
    TextButton go;
    NodePtr claim;
  };

  void createList();
  void getTaskList();
  Board createTask(const TaskEntry& entry);
  void addIcon(const Board& board);
  void addRewards(const Board& board);
  void addProgress(Board& board);
  void addFastButton(Board& board, const char* text);
  void click(Point point, int place);

  std::vector<Board> tasks;
};

}  // namespace qv::ui
