#pragma once

#include "screens/announce/announcewindow.h"

namespace qv::ui {

// A new hero walks in under its name.
class NewHeroWindow : public AnnounceWindow {
 public:
  NewHeroWindow(const announcement::GetNewHero& param, const AnnounceOptions& options);
};

// A hero before and after a rank advance, and the skill that the new rank opens.
class HeroUpgradeWindow : public NoticeWindow {
 public:
  HeroUpgradeWindow(const announcement::HeroUpgrade& param, const AnnounceOptions& options);

 private:
  void addSkill(int hero, int slot);
  void addChange(const std::string& title, int before, int after, double y);
};

// A hero before and after a new star, and how much faster it grows.
class HeroEvolveWindow : public NoticeWindow {
 public:
  HeroEvolveWindow(const announcement::HeroEvolve& param, const AnnounceOptions& options);

 private:
  void addGrowth(const std::string& name, double before, double after, double rise, double y);

  std::vector<NodePtr> titles, rises;
};

}  // namespace qv::ui
