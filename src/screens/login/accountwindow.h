#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

class Newbie;

// Who plays on this device, and what can be done about it.
class AccountWindow : public PopWindow {
 public:
  AccountWindow();

 private:
  // A button that closes the window and goes on in the account screen.
  void addWay(const char* name, void (Newbie::*action)());
};

}  // namespace qv::ui
