#pragma once

#include "engine/framepart.h"
#include "engine/listrenderer.h"
#include "engine/workers.h"

namespace engine {

// Draws frames into memory, so that a screen looks the same to the pixel in a window, without a display and
// in tests, whatever the graphics card. A window only has to show the finished frame.
//
// Pictures that stand upright at their own size are copied pixel by pixel; others are smoothed. All cores
// draw, each on rows of its own, and leave alone what has not changed.
class PixelRenderer : public ListRenderer {
 public:
  PixelRenderer(int width, int height);

  const Image& frame() const { return pixels.screen; }
  Image capture() override { return pixels.screen; }

 protected:
  void draw(const DrawList& list, const PixelBox& changed) override;

 private:
  FramePixels pixels;
  std::vector<FramePart> parts;
  Workers workers;
};

}  // namespace engine
