#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// Invites the player to rate the game, and shows what there is to win. The page that it leads to comes with
// the sign-in; without one nobody is asked.
class AppRemark : public PopWindow {
 public:
  AppRemark();

 private:
  void createRow(int row);
};

}  // namespace qv::ui
