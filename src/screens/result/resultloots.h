#pragma once

#include <functional>
#include <vector>

#include "core/lifetime.h"
#include "screens/result/stageaccount.h"
#include "ui/basescene.h"

namespace qv::ui {

// What a battle brought, in a row that pops up one by one. Many stand closer, so that all are in sight. An
// item tells about itself while it is pressed.
class ResultLoots {
 public:
  struct Reports {
    std::function<void()> pressed;
    std::function<void()> iconShown;  // each one stands in place now
    std::function<void()> allShown;   // the last one begins
  };
  ResultLoots(const std::vector<stageaccount::LootCount>& loots, BaseScene& screen, Reports reports);
  void play();
  // Until the last one stands still.
  double popTime() const;

 private:
  void tellWhilePressed(const std::string& name, int id, const NodePtr& icon);
  void closeCard();

  BaseScene& screen;
  std::vector<NodePtr> icons;
  NodePtr card;
  Reports reports;
  Lifetime lifetime;
};

}  // namespace qv::ui
