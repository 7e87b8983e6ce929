#include "screens/tasks/taskwindows.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

template <typename Window>
void openTasks(const Value&) {
  openWindow<Window>();
}

}  // namespace

void loadTasks() {
  registerScreen("task", openTasks<TaskWindow>);
  registerScreen("dailyTask", openTasks<DailyTaskWindow>);
}

}  // namespace qv::ui
