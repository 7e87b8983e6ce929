/*
 * Lays a panel over the running scene and takes it off again; without a scene `panel` stays null,
 * which callers must check.
 */
#include "screens/offers/openpanel.h"

#include "ui/ontop.h"

namespace qv::ui {

void OpenPanel::open(const char* layout) {
  auto current = currentBaseScene();
  if (!current) return;
  constexpr double z = 500;
  openOnTop(shared_from_this(), z, current->scene);
  panel = std::make_unique<Panel>(shared_from_this(), layerList("offers", layout), logic);
}

void OpenPanel::close() {
  setVisible(false);
  leaveTop(shared_from_this());
  run(engine::removeSelf());
}

}  // namespace qv::ui
