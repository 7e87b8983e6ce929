#pragma once

#include <string>

#include "screens/trials/trialgroup.h"
#include "ui/popwindow.h"

namespace qv::ui {

// When a group of trials opens, whom it wants, and what it may bring. Its panel is as high as that takes.
class DetailWindow : public PopWindow {
 public:
  DetailWindow(int group, const std::string& descres);

 private:
  void addReward(int item, double x);
  // Puts it above what is there already.
  void stack(const NodePtr& node, double x);
  void removeCard();

  std::shared_ptr<NineSlice> panel;
  double height = 0;
  NodePtr card;  // about the reward under the finger
};

// Over the current screen.
void openDetailWindow(int group, const std::string& descres);

}  // namespace qv::ui
