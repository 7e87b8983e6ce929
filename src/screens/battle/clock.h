#pragma once

#include "screens/battle/field.h"

namespace qv::ui {

// The seconds left in a battle; it turns red and pulses when they run out.
class BattleClock {
 public:
  BattleClock(const NodePtr& uiLayer, const EdgePlace& place);
  void update(double timeLeft, bool running);

  // "01:30" for 89.2 seconds.
  static std::string textOf(int seconds);
  static constexpr int warningBelow = 20;

 private:
  std::shared_ptr<NineSlice> background, mask;
  std::shared_ptr<Sprite> text;
  int value = -1;
};

}  // namespace qv::ui
