/*
 * Shows the offer of a hero's awakening tasks and acts on the answer. Both buttons go through
 * `doClickClose`, which tells the handler and takes the window away; accepting then opens the task
 * window and starts the hero's task line there, if the table has one.
 */
#include "screens/heroes/popherotask.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "screens/announce/announcewindow.h"
#include "screens/heroes/herodetail.h"
#include "screens/tasks/taskwindows.h"
#include "tables/units.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"

namespace qv::ui {

namespace {

// The task line by which the hero awakens, if there is one.
std::optional<int> awakeningLine(int hero) {
  // The first row naming the hero decides; later rows for him are not read.
  for (const DataRow* row : getDataTable("HeroTask")->rows()) {
    if (row->integer("Hero ID") == hero) return row->integer("Chain");
  }
  return std::nullopt;
}

void refreshHeroDetail() {
  // With no hero window open the cast yields null and nothing is refreshed.
  if (auto detail = std::dynamic_pointer_cast<HeroDetail>(getPopWindow("herodetail"))) detail->showWorn(1);
}

}  // namespace

void openHeroTask(int id, std::function<void()> handler) {
  openWindow<PopHeroTask>(id, std::move(handler));
}

PopHeroTask::PopHeroTask(int id, std::function<void()> handler)
    : PopWindow("popherotask", {.shade = noShade}), id(id), handler(std::move(handler)) {
  editorui(nodeList("herodetail", "awakening"), ui, container);
  setString(ui.get<Label>("tip"), T(LSTR("popherotask.2.0.1.001"), unitName(id)));
  // The light starts out invisible, so that the fade has something to bring in.
  ui["light"]->setOpacity(0);
  ui["light"]->run(engine::fadeIn(0.4));
  turnForever(ui["light"]);
  auto shine = createFcaNode("eff_UI_hero_task_shine");
  shine->setPosition(ui["light"]->position());
  container->addChild(shine, 2);
  addFca(shine);
  onTap("accept", [this] { doClickTrigNewTask(); });
  leaveBy("refuse", [this] { doClickClose(); });
  report("popherocard", "createCardLayer");
}

void PopHeroTask::doClickClose() {
  // The handler is optional, and it runs while the window still stands.
  if (handler) handler();
  report("popherocard", "closeCardLayer");
  destroy();
}

void PopHeroTask::doClickTrigNewTask() {
  doClickClose();
  report("awake", "showHeroTask");
  auto tasks = openWindow<TaskWindow>(refreshHeroDetail);
  if (auto line = awakeningLine(id)) tasks->triggerTasks({{*line, 1}});
}

}  // namespace qv::ui
