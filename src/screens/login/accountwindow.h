#pragma once

#include <memory>

#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

// Asks for the name of the account that plays on this device.
class AccountWindow : public PopWindow {
 public:
  AccountWindow();

 private:
  void confirm();
  void close();

  std::shared_ptr<EditBox> edit;
};

}  // namespace qv::ui
