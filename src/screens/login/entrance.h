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

// A layer that keeps the 800 points of a layout in the middle of a wider screen.
std::shared_ptr<Layer> centredLayer();

}  // namespace qv::ui
