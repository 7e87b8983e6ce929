#pragma once

#include "player/player.h"

namespace qv::ui {

// Watches the time of a shop that is open on the screen: when its goods are due to change, and when its
// merchant leaves.
class ShopClock {
 public:
  explicit ShopClock(int shop) : shop(shop) {}

  enum class Event {
    none,
    second,  // has passed
    due,     // the goods are about to change
    ask,     // and the server has to be asked for them; again each minute until it has answered
    left     // the merchant is gone
  };
  Event advance(const Player& player, double dt);

  // What lies there now is no longer for sale.
  bool isDue() const { return due; }

 private:
  const int shop;
  double time = 0;
  int gap = 0;  // what the requests so far have put off the next one
  bool due = false;
};

}  // namespace qv::ui
