#pragma once

#include <functional>
#include <memory>

#include "net/request.h"
#include "view/resources.h"

namespace qv::ui {

// What the player sees while a reply is due: nothing at first, then a turning flower over the running screen,
// which takes no touches meanwhile.
class WaitingOverlay {
 public:
  // By default that of the game server.
  explicit WaitingOverlay(std::function<Waiting()> source = qv::waiting, double patience = 1)
      : source(std::move(source)), patience(patience) {}
  ~WaitingOverlay();

  // Once a frame.
  void update(double dt);

 private:
  void show();
  void hide();

  std::function<Waiting()> source;
  double patience;  // in seconds, before the flower shows
  std::weak_ptr<Layer> layer;
  std::weak_ptr<Sprite> flower;
  bool shown = false;  // in this wait; it does not come back when its screen has gone
  double lastElapsed = 0;
  double flowerTime = 0;
};

}  // namespace qv::ui
