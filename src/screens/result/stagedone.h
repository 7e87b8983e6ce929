#pragma once

#include <memory>

#include "screens/result/resultheroes.h"
#include "screens/result/resultloots.h"
#include "screens/result/stageaccount.h"
#include "ui/basescene.h"

namespace qv::ui {

class RaidSummary;

// The outcome of a won battle: stars, what the team earned, the heroes' experience and the loot, one after
// the other, and then the way on. Whatever else the battle has brought is told once all of that stands still,
// or the player wants to go on.
class StageDone : public BaseScene {
 public:
  explicit StageDone(stageaccount::Account account);
  ~StageDone() override;

 private:
  void addTeamReward();
  void addHeroes();
  void addLoots();
  void registerButtons();

  void onEnter();
  void playEnterAnim();
  void tellTeamLevel();
  void playStarAnim();
  void playWinAnim();
  void playNumberJumpAnim();
  void playButtonAnim();
  // Runs it after so many seconds, unless the screen has gone.
  void after(double seconds, std::function<void()> step);
  void showTeamLevelMax(int level);
  bool usedUpToday() const;

  // The news wait for so many seconds, or until they are let go.
  void holdNews(double seconds);
  void releaseNews();
  // Lets him read what waits before he leaves that way.
  void goOn(void (StageDone::*way)());
  void doClickReplay();
  void doClickNext();
  bool openTriggeredShop();

  const stageaccount::Account param;
  std::unique_ptr<ResultHeroes> heroes;
  std::unique_ptr<ResultLoots> loots;
  std::unique_ptr<RaidSummary> raid;
  bool entered = false;
  double countTime = 0;  // of the numbers that grow; below 0 they wait
  bool shopTriggered = false;
  bool buttonsIn = false;
  const NodePtr moment;  // on the screen for as long as the news wait
};

// A battle's last background, dimmed, behind a screen that follows it.
void addResultBackground(const std::shared_ptr<Layer>& layer, int stage, int darkness);

}  // namespace qv::ui
