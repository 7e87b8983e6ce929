#include "ui/debugerror.h"

#include <deque>
#include <memory>

#include "core/debug/qvebug.h"
#include "core/memory.h"
#include "engine/director.h"
#include "ui/layout/panel.h"
#include "ui/ontop.h"

namespace qv::debugError {

namespace {

constexpr double panelZ = 500;
// A failure in every frame must not fill the memory with lines that nobody reads.
constexpr int longestList = 300;

struct ErrorPanel {
  std::weak_ptr<Layer> root;  // it goes with the screen that it was shown on
  std::unique_ptr<ui::Panel> panel;
  std::deque<std::string> waiting;  // lines that came while there was no screen
  engine::Scheduler::Id watch = 0;  // looks for a screen
};
ErrorPanel& current() {
  return duringGame<ErrorPanel>();
}

void close() {
  // The panel is in the middle of its own button's work; the next one takes its place.
  if (auto root = current().root.lock()) root->removeFromParent();
  current().root.reset();
}

void open() {
  close();
  auto root = make<Layer>();
  ui::PanelLogic logic;
  logic.leaveBy("close", [] { close(); });
  current().panel = std::make_unique<ui::Panel>(root, ui::layerList("errorpanel", "errorpanel"), logic);
  if (auto list = current().panel->control<ui::ListView>("listviewWorld")) list->setMaxItem(longestList);
  current().root = root;
  openOnTop(root, panelZ);
}

// Answers whether there was a screen to show the lines on.
bool showWaiting() {
  if (!engine::director().topScene()) return false;
  if (!isOnScreen(current().root.lock())) open();
  const auto list = current().panel->control<ui::ListView>("listviewWorld");
  for (; list && !current().waiting.empty(); current().waiting.pop_front()) {
    list->addItem({current().waiting.front()});
  }
  return true;
}

}  // namespace

void showError(const std::string& line) {
  current().waiting.push_back(line);
  if (current().waiting.size() > longestList) current().waiting.pop_front();
  if (showWaiting() || current().watch != 0) return;
  current().watch = engine::director().scheduler().schedule([](double) {
    if (!showWaiting()) return;
    engine::director().scheduler().unschedule(current().watch);
    current().watch = 0;
  });
}

void load() {
  errorHandling().showError = showError;
}

}  // namespace qv::debugError
