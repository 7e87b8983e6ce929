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

  // What would have helped, by the name of its picture, and the hero on whose page it can be done.
  struct Hint {
    std::string name;
    HeroPtr who;
    std::string panel;  // of his page
    bool operator==(const Hint&) const = default;
  };
  // Those that hold for this player and the heroes who fought.
  static std::vector<Hint> hints(const Player& player, const std::vector<HeroPtr>& heroes);

 private:
  std::vector<HeroPtr> fought() const;
  void showHints(const std::vector<Hint>& shown);
  void followHint(const Hint& hint);
  void addExcavation();
  void doClickBack();
  void doClickMenu();

  const stageaccount::Account param;
  NodePtr hintLayer;
};

}  // namespace qv::ui
