/*
 * Slides a panel in and out beside the hero window. Both ways go through `slide`, which turns
 * touches off and holds `moving` until the motion ends.
 */
#include "screens/heroes/sidepanel.h"

#include "view/look.h"

namespace qv::ui {

SidePanel::SidePanel(const std::string& identity, bool hasBoard)
    : PopWindow(identity, {.shade = noShade, .swallow = false}) {
  if (hasBoard) addPicture(container, "UI/alpha/HVGA/herodetail_side_bg.png", {400, 238}, -1);
}

void SidePanel::pop(Point from, Point to, bool skipAnim) {
  if (skipAnim) {
    container->setPosition(to);
    return;
  }
  container->setPosition(from);
  slide(to, [this] { setTouchEnabled(true); });
}

bool SidePanel::popBack(Point to, std::function<void()> callback) {
  if (moving || !parent()) return false;
  setZ(0);
  slide(to, [this, callback = std::move(callback)] {
    // The reference keeps the panel alive until this function is through, even if `destroy` lets
    // go of the last other one.
    auto self = shared_from_this();
    destroy(callback, true);
  });
  return true;
}

void SidePanel::slide(Point to, std::function<void()> after) {
  moving = true;
  setTouchEnabled(false);
  container->run(engine::sequence({engine::moveTo(slideTime, to), engine::call([this, after] {
                                     // Cleared first, so that what follows already finds the panel
                                     // at rest.
                                     moving = false;
                                     after();
                                   })}));
}

}  // namespace qv::ui
