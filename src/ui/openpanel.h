#pragma once

#include <memory>

#include "ui/layout/panel.h"

namespace qv::ui {

// A panel over the running screen. It lives as long as it can be seen there, and so does whatever derives
// from it.
class OpenPanel : public Layer {
 public:
  // Builds it from the panel of that name in data/layout/FILE.yaml, with the functions of `logic`.
  void open(const char* file, const char* name);
  // Takes it off the screen at the end of the frame, since one of its own buttons may be calling.
  void close();
  // Whether it lies over the screen that is running now.
  bool isOpen() const;

  PanelLogic logic;
  std::unique_ptr<Panel> panel;
};

// For panels that open once at a time: the one that is open on the running screen, or a new one, which opens
// itself by its function `open`.
template <typename Kind>
std::shared_ptr<Kind> openedOnce() {
  static std::weak_ptr<Kind> last;
  auto known = last.lock();
  if (known && known->isOpen()) return known;
  last = known = make<Kind>();
  known->open();
  return known;
}

}  // namespace qv::ui
