#pragma once

#include <functional>
#include <string>

#include "ui/popwindow.h"

namespace qv::ui {

struct ConfirmWindowInfo {
  std::string text;
  NodePtr node;  // shown in place of a text: item lists, costs, names in colour
  std::string leftText, rightText;
  // When the window closes through that button.
  std::function<void()> leftHandler, rightHandler;
  bool skipDestroyAnim = false;
  bool widthMax = false;
};

// A question with two buttons whose frame sizes itself to its content.
class ConfirmWindow : public PopWindow {
 public:
  explicit ConfirmWindow(const ConfirmWindowInfo& info);

 private:
  void fitContent(const ConfirmWindowInfo& info);
};

// A titled frame with a scrolling list, which the caller fills: put nodes into `draglist` and tell it the
// height.
class ScrollWindow : public PopWindow {
 public:
  explicit ScrollWindow(const std::string& title = "");

  std::shared_ptr<DragList> draglist;
};

}  // namespace qv::ui

namespace qv {

void popConfirmDialog(const ui::ConfirmWindowInfo& info);
std::shared_ptr<ui::ScrollWindow> popScrollDialog(const std::string& title = "");

}  // namespace qv
