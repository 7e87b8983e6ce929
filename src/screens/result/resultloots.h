#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/lifetime.h"
#include "screens/result/stageaccount.h"
#include "ui/draglist.h"

namespace qv::ui {

// What a battle brought, in a row that pops up one by one and can be dragged when it is longer than its
// window. An item tells about itself while it is pressed.
class ResultLoots {
 public:
  struct Reports {
    std::function<void()> pressed;
    std::function<void()> iconShown;  // each one stands in place now
    std::function<void()> allShown;   // the last one begins
  };
  ResultLoots(const std::vector<stageaccount::LootCount>& loots, const std::shared_ptr<Layer>& layer,
              Reports reports);
  void play();

 private:
  struct Row {
    int id;
    NodePtr icon;
  };
  void makeRoom(int count);
  int doPress(Point point);
  void closeCard();

  std::shared_ptr<Layer> layer;
  std::shared_ptr<DragList> list;
  std::vector<Row> rows;
  NodePtr card;
  Reports reports;
  Lifetime lifetime;
};

}  // namespace qv::ui
