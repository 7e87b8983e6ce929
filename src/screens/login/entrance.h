#pragma once

#include "ui/basescene.h"

namespace qv::ui {

// What the screens before the game share: the land behind them with the title above it, and the version in
// the corner.
struct Entrance {
  explicit Entrance(BaseScene& scene);

  std::shared_ptr<Sprite> logo;
  std::shared_ptr<Label> version;
};

}  // namespace qv::ui
