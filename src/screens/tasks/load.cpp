#include "screens/tasks/taskwindows.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// One that was left open on a screen below would stand in the player's way back a second time.
template <typename Window>
void openAlone(const std::string& identity) {
  if (const auto left = getPopWindow(identity)) left->destroy({}, true);
  openWindow<Window>();
}

}  // namespace

void loadTasks() {
  registerScreen("task", [](const Value&) { openAlone<TaskWindow>("task"); });
  registerScreen("dailyTask", [](const Value&) { openAlone<DailyTaskWindow>("dailyTask"); });
}

}  // namespace qv::ui
