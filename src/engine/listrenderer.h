#pragma once

#include "engine/drawlist.h"
#include "engine/renderer.h"

namespace engine {

// Notes down what nodes hand over: which pixels of which picture go where. At the end of the frame the list
// is whole, and somebody draws it: the processor (pixelrenderer.h) or the graphics card (cardrenderer.h). So
// both decide alike what is seen, how sharp a picture is and where its edges lie.
class ListRenderer : public Renderer {
 public:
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

  // Whether the last frame looked different from the one before. If not, nothing was drawn.
  bool lookedDifferent() const { return different; }
  // The next frame is drawn in any case.
  void drawAll() { list = {}; }

 protected:
  // The size in pixels; what the director shows is fitted into it.
  ListRenderer(int width, int height) : width(width), height(height), clips{{0, 0, width, height}} {}

  // Draws the list. Only within the box does it look different from the last one.
  virtual void draw(const DrawList& list, const PixelBox& changed) = 0;

  const int width;
  const int height;

 private:
  Placed place(const Rect& rect, const Transform& transform) const;
  PixelBox pixelsOf(const Rect& rect) const;
  PixelBox clip() const { return clips.back(); }

  DrawList list;
  DrawList before;  // that of the last frame
  Transform toPixels;
  double density = 1;
  std::vector<PixelBox> clips;
  int groups = 0;    // an inner group is part of the outer one
  int stencils = 0;  // that are being drawn; a group within one is part of it
  bool groupOpen = false;
  bool different = true;
};

}  // namespace engine
