#include "core/datatable.h"
#include "screens.h"
#include "screens/hub/mainscene.h"
#include "screens/tasks/taskwindows.h"
#include "ui/popwindow.h"

namespace bench {

namespace {

// A window over the hub, from the tap that opens it to a finger that pulls its list up and down.
template <typename Window>
void measureList(const std::string& name) {
  auto hub = qv::ui::createMainScene();
  qv::pushScene(hub);
  for (int i = 0; i < 60; ++i) {
    hub->update(1.0 / 60);
    ::engine::director().step(1.0 / 60);
  }
  const double seconds = secondsOf([] {
    auto window = qv::ui::makeWindow<Window>(nullptr);
    window->popWindow();
    window->show();
    ::engine::director().step(0);
  });
  report(name + ".create", seconds * 1000, "ms");
  measureFrames(name, *hub, 60);  // the list is built in one of them
  Scrolled scrolled{*hub};
  measureFrames(name + "_scroll", scrolled, 480);
  ::engine::director().reset();
}

}  // namespace

// The task windows of a player who has a task of every line, and every daily job that can be shown at once.
void tasks() {
  setUpAdvancedPlayer();
  qv::player.setRechargeSum(27000);
  qv::Message user = qv::player.record();
  for (const qv::DataRow* row : qv::getDataTable("Task")->rows()) {
    if (row->integer("Task ID") != 1) continue;
    qv::Message task = user["_task"].add();
    task["_line"] = row->integer("Task Line");
    task["_id"] = 1;
    task["_status"] = "working";
  }
  for (const qv::DataRow* row : qv::getDataTable("Todolist")->rows()) {
    user["_dailyjob"].add()["_id"] = row->integer("Task ID");
  }
  measureList<qv::ui::TaskWindow>("tasks.lines");
  measureList<qv::ui::DailyTaskWindow>("tasks.daily");
}

}  // namespace bench
