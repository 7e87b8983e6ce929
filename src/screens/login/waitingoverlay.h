#pragma once

#include <memory>

#include "view/resources.h"

namespace qv::ui {

// What the player sees while a reply is due: nothing for a second, then a turning flower over the running
// screen, which takes no touches meanwhile.
class WaitingOverlay {
 public:
  ~WaitingOverlay();

  // Once a frame.
  void update(double dt);
  bool visible() const { return !layer.expired(); }

 private:
  void show();
  void hide();

  std::weak_ptr<Layer> layer;
  std::weak_ptr<Sprite> flower;
  bool shown = false;  // in this wait; it does not come back when its screen has gone
  double lastElapsed = 0;
  double flowerTime = 0;
};

}  // namespace qv::ui
