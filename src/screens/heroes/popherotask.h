#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// Offers the tasks by which a hero awakens. Who accepts finds the first of them in the task window.
// No hero has such tasks yet.
class PopHeroTask : public PopWindow {
 public:
  // The handler runs as soon as the player has decided.
  PopHeroTask(int id, std::function<void()> handler);

 private:
  void doClickTrigNewTask();
  void doClickClose();

  const int id;
  const std::function<void()> handler;
};

void openHeroTask(int id, std::function<void()> handler = {});

}  // namespace qv::ui
