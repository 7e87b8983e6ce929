#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/basetouchnode.h"
#include "view/resources.h"

namespace qv::ui {

// The tabs at the right edge of a list, one below the other. One of them is chosen; the owner decides what a
// tap does, and chooses the tab then.
class TabColumn {
 public:
  struct Place {
    Point first;  // of the uppermost
    double step = 60;
  };
  // The nodes are called "tab_0" and so on.
  TabColumn(TouchNode& touches, const NodePtr& parent, const std::vector<std::string>& texts, Place place,
            std::function<void(size_t tab)> clicked);

  void choose(size_t tab);
  size_t chosen() const { return current; }

 private:
  struct Tab {
    NodePtr selected;
    std::shared_ptr<Label> label;
  };
  void showPress(size_t tab, bool pressed);

  std::vector<Tab> tabs;
  size_t current = 0;
  Lifetime lifetime;
};

}  // namespace qv::ui
