#pragma once

#include "engine/drawlist.h"

namespace engine {

// A frame in memory, and the sheets that something is drawn upon before it reaches the screen. The sheets are
// clear between two uses.
struct FramePixels {
  Image screen;
  Image stencil;
  Image group;
};

// Draws a part of a frame. Rows do not depend on each other, so several of these may work on one frame at the
// same time, each on rows of its own.
class FramePart {
 public:
  void draw(const DrawList& list, FramePixels& frame, const PixelBox& part);

 private:
  struct Sheet {
    Image* image = nullptr;
    PixelBox touched;  // what was drawn upon
  };
  // How much of what is drawn shows in each pixel of a box, 0 to 255.
  struct Mask {
    PixelBox box;
    std::vector<uint8_t> shares;
    const uint8_t* at(int x, int y) const {
      return &shares[size_t(y - box.top) * size_t(box.right - box.left) + size_t(x - box.left)];
    }
  };

  void take(const DrawStep& step);
  void drawUpright(const DrawStep& step);
  void drawTurned(const DrawStep& step);
  void fill(const DrawStep& step);
  void blendRow(int x, int y, const uint32_t* colors, int count, Color4 color, bool opaque);
  PixelBox clip() const { return clips.back(); }

  // Draws upon a sheet from now on; `leave` answers what was drawn upon within the clip.
  void enter(Sheet& next);
  PixelBox leave(Sheet& left, Sheet* before);
  void clear(Sheet& used);
  void useStencil(double threshold);
  void endGroup(uint8_t opacity);

  FramePixels* frame = nullptr;
  Sheet stencilSheet;
  Sheet groupSheet;
  Sheet* sheet = nullptr;               // nothing: the screen itself
  std::vector<Sheet*> beneathStencils;  // what was drawn upon before
  std::vector<PixelBox> clips;
  std::vector<Mask> masks;
  std::vector<uint32_t> rowColors;
  std::vector<uint32_t> mixedRow;
};

}  // namespace engine
