/*
 * Lays a panel over the running scene, at 500 or higher, and takes it off again.
 */
#include "ui/openpanel.h"

#include "ui/ontop.h"

namespace qv::ui {

void OpenPanel::open(const char* file, const char* name) {
  auto current = currentBaseScene();
  if (!current) return;
  constexpr double z = 500;
  openOnTop(shared_from_this(), z, current->scene);
  panel = std::make_unique<Panel>(shared_from_this(), layerList(file, name), logic);
}

void OpenPanel::close() {
  // Hidden at once, so isOpen already denies it and openedOnce makes a new panel before this one
  // is removed.
  setVisible(false);
  leaveTop(shared_from_this());
  run(engine::removeSelf());
}

bool OpenPanel::isOpen() const {
  const auto current = currentBaseScene();
  return visible() && current && parent() == current->scene.get();
}

}  // namespace qv::ui
