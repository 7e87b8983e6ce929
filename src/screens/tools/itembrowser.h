#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tables/items.h"
#include "ui/basescene.h"
#include "ui/draglist.h"

namespace qv::ui {

// What the item browser lists.
struct ItemFilter {
  std::optional<ItemCategory> category;
  int length = 0;  // of the name: 2 or 3, 4 for all longer ones, 0 for any
};
struct BrowsedItem {
  int id = 0;
  std::string name;
};
// In the order of the table; items without a picture are left out.
std::vector<BrowsedItem> browsedItems(const ItemFilter& filter);

// Every item of the game for developers: a tap gives the player one or 99 of it, a longer touch shows its
// name.
class ItemBrowser : public BaseScene {
 public:
  ItemBrowser();

 private:
  struct Shown {
    BrowsedItem item;
    NodePtr icon;
  };
  struct Choice {
    std::string caption;
    std::function<void()> choose;
  };
  void addChoices(const std::string& group, const std::vector<Choice>& choices, Point first, Point step);
  void createList();
  void listCreate();
  int press(Point point);
  void release(int item);
  void showEquipName(int item);
  void click(Point point, int item);

  ItemFilter filter;
  bool asText = false;
  int addNumber = 1;
  std::shared_ptr<DragList> draglist;
  std::vector<Shown> equips;
  NodePtr bubble;
  bool isLongPress = false;
};

}  // namespace qv::ui
