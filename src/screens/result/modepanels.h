#pragma once

#include <memory>

#include "core/lifetime.h"
#include "screens/battle/outcome.h"
#include "ui/basescene.h"

// What the victory screen adds in single kinds of battles.
namespace qv::ui {

// The arena's reward for a new best rank. It covers the screen three seconds after the beginning.
class ArenaRewardPanel {
 public:
  ArenaRewardPanel(BaseScene& screen, const BestRankReward& reward);
  void play();

 private:
  bool touch(const Touch& touch);

  BaseScene& screen;
  std::shared_ptr<engine::ColorLayer> layer;
  NodeTable ui;
  Lifetime lifetime;
};

// What a fight brought the guild's raid: progress, damage and gold, which count up.
class RaidSummary {
 public:
  RaidSummary(BaseScene& screen, const GuildInstanceData& data);
  void play();

  // What the progress reads while it grows by so many hundredths of a percent: whole percents, and in the end
  // the exact figure.
  static std::string progressText(int growth, double seconds);

 private:
  void count(double seconds);
  void showProgress(const char* clip, double share);

  BaseScene& screen;
  const GuildInstanceData data;
  std::shared_ptr<Sprite> root;
  double time = -1;  // it shows from 0 on
  NodeTable ui;
  Lifetime lifetime;
};

}  // namespace qv::ui
