#pragma once

#include "view/resources.h"

namespace qv::ui {

// The progress bar of the loading screen, with a light at its end.
class LoadingBar {
 public:
  explicit LoadingBar(const NodePtr& parent);

  // From 0 to 1; more counts as 1.
  void setProgress(double progress);
  void setVisible(bool visible) { frame->setVisible(visible); }

 private:
  std::shared_ptr<Sprite> frame, fill, light;
};

}  // namespace qv::ui
