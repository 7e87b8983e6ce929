#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// A page beside the hero window: it slides out from behind it, and back. It takes touches only while it
// rests.
//
// A page derives from it, builds its nodes into `container` around the middle of the screen, which is where
// the window stands.
class SidePanel : public PopWindow {
 public:
  explicit SidePanel(const std::string& identity, bool hasBoard = true);

  // Comes out; at once with `skipAnim`.
  void pop(Point from, Point to, bool skipAnim);
  // Goes back and takes itself away. False, and nothing happens, while it still moves.
  bool popBack(Point to, std::function<void()> callback = {});
  bool isMoving() const { return moving; }

 private:
  void slide(Point to, std::function<void()> after);

  bool moving = false;
};

}  // namespace qv::ui
