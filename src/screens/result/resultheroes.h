#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/lifetime.h"
#include "screens/result/stageaccount.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// The heroes of a won battle, each with a bar of experience that fills level by level, one after the other.
class ResultHeroes {
 public:
  struct Reports {
    std::function<void()> barStarted;
    std::function<void()> levelUp;
    std::function<void()> full;  // he cannot learn more before the team has grown
    std::function<void(const std::shared_ptr<AnimationPlayer>&)> addAnimation;
  };
  ResultHeroes(const std::vector<stageaccount::HeroInfo>& heroes, const NodePtr& parent, Reports reports);

  // Fades the icons in and fills the bars. Without icons everything takes its time unseen. Answers after how
  // many seconds the last bar stands still.
  double play(double delay, bool iconsShown);
  // Until the last icon has faded in.
  double fadeTime() const;

 private:
  struct Row {
    stageaccount::HeroInfo info;
    readhero::HeroIconPtr icon;
    std::shared_ptr<Sprite> bar;
  };
  void addBar(Row& row);
  void levelUp(Row& row, int level);
  void showFull(Row& row);

  std::vector<Row> rows;
  Reports reports;
  Lifetime lifetime;
};

}  // namespace qv::ui
