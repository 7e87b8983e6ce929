#pragma once

#include <map>
#include <memory>
#include <vector>

#include "player/readequip.h"
#include "screens/frame/framework.h"
#include "screens/items/bagboard.h"
#include "ui/emptyplaces.h"
#include "ui/tabcolumn.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

class DragList;

enum class BagSide { items, fragments };

// The bag: all that the player holds, in a grid under tabs. It has a screen for items and one for fragments.
// A tap on an icon opens the board about the item, and from there the player sells it, uses it, composes it
// or learns more about it.
class Package : public Framework {
 public:
  explicit Package(BagSide side);

 private:
  struct Icon {
    readequip::ItemIconPtr node;
    int amount = 0;
    bool isComposable = false;

    bool shows(const readequip::BagEntry& entry) const;
  };

  void createTabs();
  void createGrid();
  void createHandbookButton();
  const std::vector<readequip::BagEntry>& getList(size_t tab) const;

  // Icons are made a few each frame, so the screen opens at once.
  void asyncLoadEquips();
  void loadEquip(const readequip::BagEntry& entry);
  void refreshList();
  void createList(bool needReset);
  void teachCompose();
  // Something was gained or lost: every number is that of the player again.
  void refreshEquips();

  int itemAt(Point point) const;
  void clickItem(Point point, int item);
  void doSelectEquip(int item);
  void act(BagAction action);
  void doSell(int item);
  void downSell(bool success);
  void downFragmentCompose(bool success);

  const BagSide side;
  readequip::BagLists lists;
  std::map<int, Icon> equips;
  bool isLoaded = false;
  NodePtr content;
  std::unique_ptr<TabColumn> tabs;
  std::shared_ptr<DragList> grid;
  EmptyPlaces emptyPlaces;
  std::shared_ptr<BagBoard> equipLayer;
  std::weak_ptr<PopWindow> sellLayer;
  int composeTutorialID = 0;
};

}  // namespace qv::ui
