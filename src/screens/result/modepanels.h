#pragma once

#include <memory>

#include "core/lifetime.h"
#include "screens/battle/outcome.h"
#include "ui/basescene.h"

// What the victory screen adds in single kinds of battles. What it tells waits for its turn (ui/news.h).
namespace qv::ui {

// The arena's reward for a new best rank.
void tellBestRank(const BestRankReward& reward);
// What a raid has won for the guild, and the record that it has broken.
void tellSpoils(const GuildInstanceData& data);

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
