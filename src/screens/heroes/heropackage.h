#pragma once

#include <array>
#include <map>
#include <memory>

#include "player/readhero.h"
#include "screens/frame/framework.h"
#include "screens/heroes/herocell.h"
#include "ui/tabcolumn.h"

namespace qv::ui {

class DragList;

// The roster: every hero whom the player has, or may win. From here he looks at his heroes, summons those
// whose soul stones he has gathered, and learns where to find the stones of the others.
class HeroPackage : public Framework {
 public:
  HeroPackage();

 private:
  // The rows of a formation, and all heroes together.
  enum Tab { all, front, middle, back };
  static constexpr size_t tabCount = 4;

  void createTabs();
  void createSplitButton();
  void createList();
  void doChangeList(size_t tab);

  // Cells are made a few each frame, so the screen opens at once.
  bool asyncLoadHeroes();
  void followHeroes();
  void getAllList();
  void refreshHeroList();
  void createHeroList();
  void renewHeroList();  // where the player has scrolled to
  void teachAt(const char* step, const HeroCell& cell);
  HeroCell* cellAt(Point point);

  void openOwned(const HeroCell& cell);
  void onDetailClosed();
  void clickMissing(int tid);
  void doSummon(int tid, int cost);

  std::array<readhero::HeroList, tabCount> heroList;
  std::unique_ptr<TabColumn> tabs;
  std::map<int, std::unique_ptr<HeroCell>> heroIcon;
  std::shared_ptr<DragList> list;
  NodePtr content, divider;
  int dividerAfter = 0;  // so many entries stand before it; 0 without one
  bool isPushing = false;
  bool isLessonShown = false;
  int equipTutorialID = 0, summonTutorialID = 0;
};

}  // namespace qv::ui
