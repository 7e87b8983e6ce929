#pragma once

#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

#include "engine/texture.h"

namespace engine {

// Whole pixels from the upper left; right and bottom are the first ones outside.
struct PixelBox {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  bool operator==(const PixelBox&) const = default;
  bool empty() const { return right <= left || bottom <= top; }
  PixelBox intersection(const PixelBox& other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
  }
  // Around both.
  PixelBox united(const PixelBox& other) const {
    if (empty()) return other;
    if (other.empty()) return *this;
    return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
            std::max(bottom, other.bottom)};
  }
};

// A parallelogram on the screen: its first corner and the ways along its upper and left edges, in pixels.
struct Placed {
  Point corner;
  Point across;
  Point down;

  bool operator==(const Placed&) const = default;
  bool upright() const { return std::fabs(across.y) < 0.01 && std::fabs(down.x) < 0.01; }
  PixelBox box() const {
    const double left = std::min({0.0, across.x, down.x, across.x + down.x});
    const double right = std::max({0.0, across.x, down.x, across.x + down.x});
    const double top = std::min({0.0, across.y, down.y, across.y + down.y});
    const double bottom = std::max({0.0, across.y, down.y, across.y + down.y});
    return {int(std::floor(corner.x + left)), int(std::floor(corner.y + top)),
            int(std::ceil(corner.x + right)), int(std::ceil(corner.y + bottom))};
  }
};

// One step of a frame, ready to be drawn on any part of it.
struct DrawStep {
  enum class Kind {
    Upright,   // a picture that stands straight
    Turned,    // any other
    Fill,      // the box in the colour
    PushClip,  // to the box
    PopClip,
    BeginStencil,  // what follows is drawn on the stencil,
    UseStencil,    // which shows in what follows then
    PopStencil,
    BeginGroup,
    EndGroup  // with the opacity of the colour
  };
  Kind kind;
  PixelBox box{};  // what it may touch
  std::shared_ptr<const Image> image{};
  Rect source{};  // in pixels of the image
  Placed placed{};
  Color4 color{};
  double threshold = 0;  // of a stencil
  bool flipX = false;
  bool flipY = false;
  bool opaque = false;

  bool operator==(const DrawStep&) const = default;
};

// A whole frame, from the back to the front.
struct DrawList {
  uint32_t background = 0;
  PixelBox shown;  // what lies beside it stays black
  std::vector<DrawStep> steps;

  // Covers every pixel that the other list draws differently.
  PixelBox changedSince(const DrawList& other) const;
};

// Where an upright picture lies: on whole pixels, so that neighbours leave no gap.
struct UprightPlace {
  PixelBox box;
  Rect source;
  PixelBox taken;  // the pixels of the picture; nothing beside them shines in
  bool flipX = false;
  bool flipY = false;

  bool sameSize() const {
    return taken.right - taken.left == box.right - box.left &&
           taken.bottom - taken.top == box.bottom - box.top;
  }
};
UprightPlace uprightPlace(const DrawStep& step);

}  // namespace engine
