#include "screens/login/errornet.h"

#include <memory>

#include "core/memory.h"
#include "engine/director.h"
#include "host/protect.h"
#include "ui/layout/panel.h"
#include "ui/ontop.h"

namespace qv::errorNet {

namespace {

constexpr double panelZ = 500;

// It goes with the screen that it was shown on.
struct ErrorPanel {
  std::weak_ptr<Layer> root;
  std::unique_ptr<ui::Panel> panel;
  std::function<void()> retry;
};
ErrorPanel& current() {
  return duringGame<ErrorPanel>();
}

bool isShown() {
  return isOnScreen(current().root.lock());
}

void reLoad() {
  const std::function<void()> retry = current().retry;
  if (retry) host::protect(retry);
  // The panel itself is in the middle of its own button's work; the next one takes its place.
  if (auto root = current().root.lock()) root->removeFromParent();
}

}  // namespace

void showError(std::function<void()> retry) {
  const auto scene = engine::director().topScene();
  if (!retry || !scene) return;
  current().retry = std::move(retry);
  if (isShown()) return;
  if (auto covered = current().root.lock()) covered->removeFromParent();
  const auto root = make<Layer>();
  ui::PanelLogic logic;
  logic.on("reLoad", [](int) { reLoad(); });
  current().panel = std::make_unique<ui::Panel>(root, ui::layerList("login", "errornet"), logic);
  current().root = root;
  openOnTop(root, panelZ);
}

}  // namespace qv::errorNet
