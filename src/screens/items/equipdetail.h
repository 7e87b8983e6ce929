#pragma once

#include <string>
#include <vector>

#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// What an item is good for and where it comes from: what it is made into, which heroes wear it at which rank,
// and the stages that drop it, or the parts of what no stage drops.
class EquipDetail : public PopWindow {
 public:
  explicit EquipDetail(int item);

 private:
  struct Entry {
    NodePtr picture, name;
  };
  static Entry entryOf(int item, int count = 1);
  std::vector<Entry> getProducts() const;
  std::vector<Entry> getParts() const;
  std::vector<Entry> getHeroes() const;
  std::vector<Entry> getSources() const;

  void close();
  void createDetail();
  // A title and below it a box with the entries, two in a row. Answers the box, which hangs from its top.
  NodePtr addSection(const char* title, const std::vector<Entry>& entries, double leastHeight = 0);

  const int item;
  std::shared_ptr<DragList> list;
  double height = 0;  // of what stands in the list
};

void openEquipDetail(int item);

}  // namespace qv::ui
