#pragma once

#include <map>
#include <memory>

#include "ui/draglist.h"

namespace qv::ui::recharge {

// A page of text for each VIP level, side by side. Each is written when it is first shown.
class PrivilegePages {
 public:
  PrivilegePages(const NodePtr& parent, Rect area);

  void show(int vip, bool isAction);

 private:
  void write(int vip);

  const Size size;
  NodePtr row;
  std::map<int, std::shared_ptr<DragList>> pages;
};

}  // namespace qv::ui::recharge
