#pragma once

#include <memory>

#include "ui/layout/panel.h"

namespace qv::ui {

// A panel over the running screen. It lives as long as it can be seen there, and so does whatever derives
// from it.
class OpenPanel : public Layer {
 public:
  // Builds it from a layout in `offers`, with the functions of `logic`.
  void open(const char* layout);
  // Takes it off the screen at the end of the frame, since one of its own buttons may be calling.
  void close();

  PanelLogic logic;
  std::unique_ptr<Panel> panel;
};

}  // namespace qv::ui
