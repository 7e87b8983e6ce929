/*
 * Draws progress by cutting the fill picture to a width instead of scaling it, and moves a light
 * along with its end.
 */
#include "screens/login/loadingbar.h"

#include <algorithm>

namespace qv::ui {

namespace {
constexpr Size fullSize{318, 25};
constexpr double lightEnd = 298.92;
}  // namespace

LoadingBar::LoadingBar(const NodePtr& parent)
    : frame(createSprite("installer/loading_bar_bg.png")),
      fill(createSprite("installer/loading_bar.png")),
      light(createSprite("installer/loading_bar_light.png")) {
  const Size room = frame->contentSize();
  frame->setName("loadingbar");
  frame->setPosition(400, 44);
  parent->addChild(frame);
  // Centres the fill, 318 by 25, within the frame picture.
  const Point corner{(room.width - fullSize.width) / 2, (room.height - fullSize.height) / 2};
  fill->setAnchor(0, 0);
  fill->setPosition(corner);
  frame->addChild(fill);
  light->setAnchor(0.5, 0);
  light->setPosition(corner);
  frame->addChild(light);
  setProgress(0);
}

void LoadingBar::setProgress(double progress) {
  const double width = fullSize.width * std::clamp(progress, 0.0, 1.0);
  fill->setVisible(width > 0);
  fill->setTextureRect({0, 0, width, fullSize.height});
  // The light stops at 298.92 while the fill goes on to 318. At 0.5 both are at 159; at 1 the
  // light stays 19.08 behind.
  light->setPosition(fill->position().x + std::min(width, lightEnd), light->position().y);
}

}  // namespace qv::ui
