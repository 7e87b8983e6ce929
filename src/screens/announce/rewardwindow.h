#pragma once

#include "screens/announce/announcewindow.h"

namespace qv::ui {

// A titled board with a scrolling list of rewards. When it closes, the cards of the heroes among them follow
// one by one, and then the callback.
class RewardWindow : public AnnounceWindow {
 public:
  RewardWindow(const announcement::GetProp& param, const AnnounceOptions& options);

 protected:
  void playOpenSound() override;
  void playCloseSound() override;
  void dismiss() override;

 private:
  void addBoard(double height);
  void addTitle(double y);
  void addRows();
  NodePtr makeRow(const announcement::Reward& reward);

  const announcement::GetProp param;
  const bool ofTask;
};

// The card of a hero, wrapped so that it can be chained like any other window.
class HeroCardWindow : public AnnounceWindow {
 public:
  HeroCardWindow(const announcement::PopHeroCard& param, const AnnounceOptions& options);
  // The card brings its own entrance.
  void open() override {}
};

}  // namespace qv::ui
