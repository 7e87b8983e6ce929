#pragma once

#include <vector>

#include "core/message.h"
#include "core/packing.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui {

// What one of several sweeps has brought; the last block is a bonus for all of them.
struct SweepBlock {
  int exp = 0;
  int money = 0;
  std::vector<ItemAmount> loots;
};
std::vector<SweepBlock> readSweepReply(const Message& reply);

// Shows block after block, item by item, while the list slides along. At the end the player can look through
// the list and close the window.
class RepeatRewardWindow : public PopWindow {
 public:
  explicit RepeatRewardWindow(std::vector<SweepBlock> lootList);

  // Zooms in and begins.
  void open();

 private:
  // A place for the next nodes, from the top of the list down.
  void addSubtitle(const std::string& text);
  void addGains(const SweepBlock& block);
  double addLoots(const std::vector<ItemAmount>& loots);
  void addBanner();
  void playBlock(size_t index);
  void slideToEnd();
  void finish();

  int itemAt(Point point) const;
  void pressItem(int item);
  void releaseItem();

  const std::vector<SweepBlock> lootList;
  std::shared_ptr<DragList> list;
  double down = 0;  // how far the content reaches
  struct Item {
    int id = 0;
    NodePtr icon;
    double scale = 1;
  };
  std::vector<Item> items;
  int pressedItem = 0;
  NodePtr card;
  bool finished = false;
};

}  // namespace qv::ui
