#pragma once

#include <memory>

#include "ui/controllers/editbox.h"
#include "ui/layout/panel.h"

namespace qv::ui {

// For developers: types the device id under which the client presents itself, and goes on to the sign-in.
class DebugLogin : public BaseScene {
 public:
  DebugLogin();

 private:
  std::string typedId() const;
  void enter();

  std::unique_ptr<Panel> panel;
  std::shared_ptr<EditBox> box;
};

}  // namespace qv::ui
