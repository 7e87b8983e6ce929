#include "screens/tasks/taskwindows.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadTasks() {
  registerScreen("task", [](const Value&) { openWindow<TaskWindow>(); });
  registerScreen("dailyTask", [](const Value&) { openWindow<DailyTaskWindow>(); });
}

}  // namespace qv::ui
