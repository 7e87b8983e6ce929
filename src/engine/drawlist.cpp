/*
 * Finds the area in which two frames differ, and turns the placement of an upright picture into
 * whole pixels of the screen and of the image.
 */
#include "engine/drawlist.h"

namespace engine {

// Strips the steps that both lists share at the front and at the back, then unites the boxes of
// the rest from both, so that a place which a picture has left is covered too. A B C against A D C
// leaves B and D; equal lists give an empty box.
PixelBox DrawList::changedSince(const DrawList& other) const {
  constexpr PixelBox everything{0, 0, 1 << 20, 1 << 20};
  if (background != other.background || shown != other.shown) return everything;
  const auto [from, otherFrom] =
      std::mismatch(steps.begin(), steps.end(), other.steps.begin(), other.steps.end());
  auto to = steps.end();
  auto otherTo = other.steps.end();
  // Stopping at the common front keeps a step from being matched twice: A A against A leaves one A
  // over.
  while (to != from && otherTo != otherFrom && *(to - 1) == *(otherTo - 1)) {
    --to;
    --otherTo;
  }
  PixelBox changed;
  // Where only pictures differ, the rest is drawn as before. A clip or a stencil also decides on what
  // follows.
  const auto cover = [&](auto first, auto last) {
    for (auto step = first; step != last; ++step) {
      // Relies on the order of Kind: the kinds that only paint their own box come first, up to
      // Fill.
      if (step->kind > DrawStep::Kind::Fill) return false;
      changed = changed.united(step->box);
    }
    return true;
  };
  return cover(from, to) && cover(otherFrom, otherTo) ? changed : everything;
}

UprightPlace uprightPlace(const DrawStep& step) {
  const Image& image = *step.image;
  const Placed& placed = step.placed;
  // A mirrored picture runs back from its corner: corner 100 and across -40 cover 60 to 100.
  const double left = placed.corner.x + std::min(0.0, placed.across.x);
  const double top = placed.corner.y + std::min(0.0, placed.down.y);
  const double wide = std::fabs(placed.across.x);
  const double high = std::fabs(placed.down.y);
  UprightPlace place;
  place.box = {int(std::lround(left)), int(std::lround(top)), int(std::lround(left + wide)),
               int(std::lround(top + high))};
  place.source = step.source;
  // Mirrored by a negative scale: the same as a flip.
  place.flipX = step.flipX != (placed.across.x < 0);
  place.flipY = step.flipY != (placed.down.y < 0);
  Rect& source = place.source;
  const bool whole = source.x < 0.5 && source.y < 0.5 && source.width > image.width - 0.5 &&
                     source.height > image.height - 0.5;
  // Rounding both edges could stretch it by a pixel: 50 pixels drawn 50.4 wide from 10.3 would
  // reach from 10 to 61; here the box ends at 60.
  if (whole && std::fabs(wide - image.width) < 1.01 && std::fabs(high - image.height) < 1.01) {
    // At its own size a picture keeps its own pixels, wherever it stands.
    place.box.right = place.box.left + image.width;
    place.box.bottom = place.box.top + image.height;
    source = {0, 0, double(image.width), double(image.height)};
  }
  const int column = std::clamp(int(std::lround(source.x)), 0, image.width - 1);
  const int row = std::clamp(int(std::lround(source.y)), 0, image.height - 1);
  // At least one pixel is taken each way: x 3.2 and width 0.2 round to 3 and 3, and the end is
  // raised to 4.
  place.taken = {column, row, std::clamp(int(std::lround(source.x + source.width)), column + 1, image.width),
                 std::clamp(int(std::lround(source.y + source.height)), row + 1, image.height)};
  return place;
}

}  // namespace engine
