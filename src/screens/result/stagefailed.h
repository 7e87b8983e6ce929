#pragma once

#include <string>
#include <vector>

#include "screens/result/stageaccount.h"
#include "ui/basescene.h"

namespace qv::ui {

// What a lost or timed-out battle ends with: at most two hints how to grow stronger, the way back, and
// for stages another try.
class StageFailed : public BaseScene {
 public:
  explicit StageFailed(stageaccount::Account account);

  // The hints that hold for this player and the heroes who fought, by the names of their pictures.
  static std::vector<std::string> hints(const Player& player, const std::vector<HeroPtr>& heroes);

 private:
  void addHints();
  void addExcavation();
  void doClickBack();
  void doClickMenu();

  const stageaccount::Account param;
};

}  // namespace qv::ui
