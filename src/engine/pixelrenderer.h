#pragma once

#include "engine/renderer.h"

namespace engine {

// Draws frames into memory, so that a screen looks the same to the pixel in a window, without a display and
// in tests, whatever the graphics card. A window only has to show the finished frame.
//
// Pictures that stand upright at their own size are copied pixel by pixel; others are smoothed. Shader looks
// are baked: each picture keeps a second set of pixels for each look that it was drawn with. What has not
// been drawn for the longest time loses its pixels when all pictures together need too much room; they are
// made again when it is drawn.
class PixelRenderer : public Renderer {
 public:
  // The size in pixels; what the director shows is fitted into it.
  PixelRenderer(int width, int height);

  const Image& frame() const { return screen; }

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
  Image capture() override { return screen; }

 private:
  // Whole pixels from the upper left; right and bottom are the first ones outside.
  struct Box {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
    bool empty() const { return right <= left || bottom <= top; }
    Box intersection(const Box& other) const;
  };
  // A sheet that something is drawn upon before it reaches the screen; clear between two uses.
  struct Sheet {
    Image image;
    Box touched;  // what was drawn upon
  };
  // How much of what is drawn shows in each pixel of a box, 0 to 255.
  struct Mask {
    Box box;
    std::vector<uint8_t> shares;
    const uint8_t* at(int x, int y) const {
      return &shares[size_t(y - box.top) * size_t(box.right - box.left) + size_t(x - box.left)];
    }
  };
  // A parallelogram on the screen: its first corner and the ways along its upper and left edges, in pixels.
  struct Placed {
    Point corner;
    Point across;
    Point down;
    bool upright() const;
  };
  class Surface;
  class Keeper;

  const Surface& surfaceOf(Texture& texture, const std::string& shader, double blurRadius);
  Placed place(const Rect& rect, const Transform& transform) const;
  void drawUpright(const Image& image, Rect source, const Placed& placed, bool flipX, bool flipY,
                   Color4 color, bool opaque);
  void drawTurned(const Image& image, const Rect& source, const Placed& placed, bool flipX, bool flipY,
                  Color4 color);
  void blendRow(int x, int y, const uint32_t* colors, int count, Color4 color, bool opaque);
  Box clip() const { return clips.back(); }

  // Draws upon a sheet from now on; `leave` answers what was drawn upon within the clip.
  void enter(Sheet& sheet);
  Box leave(Sheet& sheet, Sheet* before);
  void clear(Sheet& sheet);

  Image screen;
  Sheet stencilSheet;
  Sheet groupSheet;
  Sheet* sheet = nullptr;  // nothing: the screen itself
  int groups = 0;          // an inner group is part of the outer one
  Transform toPixels;
  double density = 1;
  std::vector<Box> clips;
  std::vector<Mask> masks;
  std::vector<uint32_t> rowColors;
  std::vector<uint32_t> mixedRow;
};

}  // namespace engine
