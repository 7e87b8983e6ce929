#pragma once

#include "screens/heroes/herosplit.h"
#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// Splits a hero: the player chooses him and one of his soul stones, sees what goes and what comes back, and
// is asked twice.
class SplitWindow : public PopWindow {
 public:
  SplitWindow();

 private:
  void refreshSelectButton();
  void doSelectHero();
  void setSplitHero(int hero);
  void doSelectStone();
  void setSplitStone(std::optional<ItemAmount> stone, const HeroSplit::Return& back);
  void addBefore();
  void addAfter(const HeroSplit::Return& back);
  void resetSplitDetail();
  void resetHero();
  void firstConfirm();
  void secondConfirm();

  HeroSplit split;
  int hid = 0;
  bool hasChosen = false;  // a stone, or that there is none
  std::optional<ItemAmount> selectStone;
  NodePtr heroContainer, stoneIcon, detail, card;
  std::shared_ptr<DragList> list;
};

// The last question, with the hero before and after.
class SplitConfirm : public PopWindow {
 public:
  SplitConfirm(int hero, std::function<void()> confirmed);
};

void openHeroSplit();

}  // namespace qv::ui
