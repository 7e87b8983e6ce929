#pragma once

#include <memory>

#include "engine/framepart.h"
#include "engine/renderer.h"
#include "engine/workers.h"

namespace engine {

// Draws frames into memory, so that a screen looks the same to the pixel in a window, without a display and
// in tests, whatever the graphics card. A window only has to show the finished frame.
//
// Pictures that stand upright at their own size are copied pixel by pixel; others are smoothed. Shader looks
// are baked: each picture keeps a second set of pixels for each look that it was drawn with. What nodes hand
// over is noted down; at the end of the frame all cores draw it, each on rows of its own.
class PixelRenderer : public Renderer {
 public:
  // The size in pixels; what the director shows is fitted into it.
  PixelRenderer(int width, int height);

  const Image& frame() const { return pixels.screen; }

  void begin(Color3 background) override;
  void end() override;
  void drawTexture(Texture& texture, std::span<const Quad> quads, const Transform& transform, Color4 color,
                   const std::string& shader = "", double blurRadius = 0) override;
  void fillRect(const Rect& rect, const Transform& transform, Color4 color) override;
  void pushClip(const Rect& rect) override;
  void popClip() override;
  void pushStencil(const std::function<void()>& drawStencil, double alphaThreshold) override;
  void popStencil() override;
  void beginGroup() override;
  void endGroup(double opacity) override;
  Image capture() override { return pixels.screen; }

 private:
  Placed place(const Rect& rect, const Transform& transform) const;
  PixelBox clip() const { return clips.back(); }

  FramePixels pixels;
  std::vector<FramePart> parts;
  Workers workers;

  DrawList steps;
  uint32_t background = 0;
  Transform toPixels;
  double density = 1;
  std::vector<PixelBox> clips;
  int groups = 0;    // an inner group is part of the outer one
  int stencils = 0;  // that are being drawn; a group within one is part of it
  bool groupOpen = false;
};

}  // namespace engine
