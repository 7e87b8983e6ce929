/*
 * Draws one part of a frame in memory: `draw` blanks its rows, then `take` carries out the steps
 * of the list in order, each drawing something or changing the clip, the mask or the sheet.
 * Pictures and fills are turned into rows of colours that end in `blendRow`, which writes to the
 * current sheet or, without one, to the screen. A stencil is drawn on its own sheet and becomes a
 * mask in `useStencil`; a group is drawn on another and blended onto the screen by `endGroup`.
 * Clips, masks and sheets are stacks, so the list has to close what it opens, in reverse order.
 */
#include "engine/framepart.h"

#include "engine/pixels.h"

namespace engine {
namespace {

// A pixel with room between its channels, so that all four are multiplied at once.
inline uint64_t widePixel(uint32_t pixel) {
  // Each channel gets 16 bits, enough for 255 * 256 = 65280, so a weighted sum does not carry into
  // its neighbour.
  return (pixel & pairs) | uint64_t(pixel >> 8 & pairs) << 32;
}

// A place in a picture, in 1/65536 of a pixel from the middle of its first one.
struct Place {
  int32_t x;
  int32_t y;
};

// The pixel at a place between four others.
inline uint32_t sample(const uint32_t* upper, const uint32_t* lower, uint32_t shareX, uint32_t shareY) {
  if ((upper[0] | upper[1] | lower[0] | lower[1]) == 0) return 0;
  // The four weights add up to 256 whatever is rounded off here. With shares of 128 and 64, `both`
  // is 32 and the weights are 96, 96, 32 and 32.
  const uint32_t both = shareX * shareY >> 8;
  const uint64_t mixed = widePixel(upper[0]) * (256 - shareX - shareY + both) +
                         widePixel(upper[1]) * (shareX - both) + widePixel(lower[0]) * (shareY - both) +
                         widePixel(lower[1]) * both;
  // Divides by 256 and masks away the bits that slid in from the channel above.
  const uint64_t channels = mixed >> 8 & 0x00FF00FF00FF00FF;
  return uint32_t(channels) | uint32_t(channels >> 32) << 8;
}

// The same near the border of a picture, beyond which there is nothing.
uint32_t sampleBorder(const Image& image, Place place) {
  // The shift rounds down below zero too: half a pixel left of the first one gives column -1 and a
  // share of 128, so the border fades out over one pixel.
  const int x = place.x >> 16;
  const int y = place.y >> 16;
  const auto at = [&](int column, int row) {
    return column < 0 || row < 0 || column >= image.width || row >= image.height ? 0 : image.row(row)[column];
  };
  const uint32_t upper[2] = {at(x, y), at(x + 1, y)};
  const uint32_t lower[2] = {at(x, y + 1), at(x + 1, y + 1)};
  return sample(upper, lower, uint32_t(place.x >> 8 & 255), uint32_t(place.y >> 8 & 255));
}

}  // namespace

void FramePart::draw(const DrawList& list, FramePixels& pixels, const PixelBox& part) {
  frame = &pixels;
  stencilSheet.image = &pixels.stencil;
  groupSheet.image = &pixels.group;
  sheet = nullptr;
  masks.clear();
  const PixelBox shown = part.intersection(list.shown);
  // The lowest clip, which stays beneath all that the steps push; `clip()` needs at least one
  // entry.
  clips = {shown};
  for (int y = part.top; y < part.bottom; ++y) {
    uint32_t* row = pixels.screen.row(y);
    std::fill(row + part.left, row + part.right, 0xFF000000u);
    if (y >= shown.top && y < shown.bottom && !shown.empty())
      std::fill(row + shown.left, row + shown.right, list.background);
  }
  for (const DrawStep& step : list.steps) take(step);
}

void FramePart::take(const DrawStep& step) {
  using Kind = DrawStep::Kind;
  switch (step.kind) {
    case Kind::Upright:
    case Kind::Turned:
    case Kind::Fill:
      if (step.box.intersection(clip()).empty()) return;
      if (step.kind == Kind::Upright) drawUpright(step);
      if (step.kind == Kind::Turned) drawTurned(step);
      if (step.kind == Kind::Fill) fill(step);
      return;
    case Kind::PushClip:
      // Cut with the clip in force, so a nested clip can shrink the area but not widen it.
      clips.push_back(step.box.intersection(clip()));
      return;
    case Kind::PopClip:
      clips.pop_back();
      return;
    case Kind::BeginStencil:
      // A stencil may begin inside a group, so the sheet in use is kept for `useStencil` to return
      // to.
      beneathStencils.push_back(sheet);
      enter(stencilSheet);
      return;
    case Kind::UseStencil:
      useStencil(step.threshold);
      return;
    case Kind::PopStencil:
      // `useStencil` pushed a mask and a clip together, so both go together.
      masks.pop_back();
      clips.pop_back();
      return;
    case Kind::BeginGroup:
      enter(groupSheet);
      return;
    case Kind::EndGroup:
      endGroup(step.color.a);
      return;
  }
}

void FramePart::drawUpright(const DrawStep& step) {
  const Image& image = *step.image;
  const UprightPlace upright = uprightPlace(step);
  const PixelBox& box = upright.box;
  const PixelBox& taken = upright.taken;
  const Rect& source = upright.source;
  const bool flipX = upright.flipX;
  const bool flipY = upright.flipY;
  const PixelBox shown = box.intersection(clip());
  if (shown.empty()) return;
  const int firstColumn = taken.left;
  const int firstRow = taken.top;
  const int lastColumn = taken.right - 1;
  const int lastRow = taken.bottom - 1;
  const int count = shown.right - shown.left;
  rowColors.resize(size_t(count));

  // Pixels match one to one here, so rows are copied without smoothing. The offset from `box` to
  // `shown` skips what the clip cuts off, counted from the far end when flipped.
  if (upright.sameSize()) {
    for (int y = shown.top; y < shown.bottom; ++y) {
      const uint32_t* from = image.row(flipY ? lastRow - (y - box.top) : firstRow + y - box.top);
      if (flipX) {
        for (int index = 0; index < count; ++index) {
          rowColors[size_t(index)] = from[lastColumn - (shown.left - box.left) - index];
        }
        blendRow(shown.left, y, rowColors.data(), count, step.color, step.opaque);
      } else {
        blendRow(shown.left, y, from + firstColumn + shown.left - box.left, count, step.color, step.opaque);
      }
    }
    return;
  }

  // Smoothed: first between two rows, then between two columns. The steps are 1/65536 of a pixel.
  const double stepX = source.width / (box.right - box.left);
  const double stepY = source.height / (box.bottom - box.top);
  const auto columnAt = [&](int x) {
    // Measured from middle to middle. For 10 pixels stretched over 20, `stepX` is 0.5 and the
    // first column lies at 0.25 - 0.5 = -0.25, which is later clamped to the first pixel.
    const double share = (x - box.left + 0.5) * stepX;
    return (flipX ? source.x + source.width - share : source.x + share) - 0.5;
  };
  const double startX = columnAt(shown.left);
  const double endX = columnAt(shown.right - 1);
  const int fromColumn = std::clamp(int(std::floor(std::min(startX, endX))), firstColumn, lastColumn);
  const int toColumn = std::clamp(int(std::floor(std::max(startX, endX))) + 1, firstColumn, lastColumn);
  // Room for the columns from first to last and one more, a copy of the last, because `between`
  // reads a right neighbour even at the end.
  mixedRow.resize(size_t(toColumn - fromColumn) + 2);
  const int64_t move = int64_t(stepX * 65536) * (flipX ? -1 : 1);
  const int64_t least = int64_t(fromColumn) << 16;
  const int64_t most = int64_t(toColumn) << 16;
  for (int y = shown.top; y < shown.bottom; ++y) {
    const double share = (y - box.top + 0.5) * stepY;
    // Held within the rows taken from the picture, so that smoothing does not draw in pixels of a
    // neighbouring piece.
    const double row = std::clamp((flipY ? source.y + source.height - share : source.y + share) - 0.5,
                                  double(firstRow), double(lastRow));
    const int upper = int(row);
    const uint32_t* first = image.row(upper);
    const uint32_t* second = image.row(std::min(upper + 1, lastRow));
    const auto rowShare = uint32_t((row - upper) * 256);
    const int columns = toColumn - fromColumn + 1;
    mixRows(mixedRow.data(), first + fromColumn, second + fromColumn, columns, rowShare);
    mixedRow[size_t(toColumn - fromColumn) + 1] = mixedRow[size_t(toColumn - fromColumn)];
    // Counted from the edge of the picture, so that a pixel is the same whatever part of the frame is drawn.
    int64_t place = int64_t(columnAt(box.left) * 65536) + move * (shown.left - box.left);
    for (int index = 0; index < count; ++index, place += move) {
      // The clamp repeats the border pixels outward; subtracting `least` then makes it a place
      // within `mixedRow`, which begins at `fromColumn`.
      const int64_t inside = std::clamp(place, least, most) - least;
      const uint32_t* pixel = &mixedRow[size_t(inside >> 16)];
      rowColors[size_t(index)] = between(pixel[0], pixel[1], uint32_t(inside >> 8 & 255));
    }
    blendRow(shown.left, y, rowColors.data(), count, step.color, step.opaque);
  }
}

void FramePart::drawTurned(const DrawStep& step) {
  const Image& image = *step.image;
  const Rect& source = step.source;
  const Placed& placed = step.placed;
  const bool flipX = step.flipX;
  const bool flipY = step.flipY;
  // The determinant of the two sides. A picture turned or squeezed to almost a line covers
  // nothing, and the divisions below would blow up.
  const double area = placed.across.x * placed.down.y - placed.across.y * placed.down.x;
  if (std::fabs(area) < 0.01) return;
  const PixelBox all = clip();
  // The lowest and highest of the four corners, relative to `corner`. One more row is taken on
  // each side for the soft edge.
  const double low = std::min({0.0, placed.across.y, placed.down.y, placed.across.y + placed.down.y});
  const double high = std::max({0.0, placed.across.y, placed.down.y, placed.across.y + placed.down.y});
  const int firstRow = std::max(all.top, int(std::floor(placed.corner.y + low)) - 1);
  const int lastRow = std::min(all.bottom, int(std::ceil(placed.corner.y + high)) + 1);

  // From a pixel of the screen to a place in the picture, which grows evenly along a row.
  const double scaleX = flipX ? -source.width : source.width;
  const double scaleY = flipY ? -source.height : source.height;
  // A flipped picture starts at its far edge and is walked backwards by the negative scale.
  const Point start{flipX ? source.x + source.width : source.x, flipY ? source.y + source.height : source.y};
  const double stepX = placed.down.y / area * scaleX;
  const double stepY = -placed.across.y / area * scaleY;
  const auto moveX = int32_t(std::lround(stepX * 65536));
  const auto moveY = int32_t(std::lround(stepY * 65536));
  for (int y = firstRow; y < lastRow; ++y) {
    const Point way = Point{0.5, y + 0.5} - placed.corner;
    // The place for column 0, found by solving for the shares along `across` and `down`. The 0.5
    // taken off makes a whole number mean the middle of a pixel.
    const double x0 = start.x + (way.x * placed.down.y - way.y * placed.down.x) / area * scaleX - 0.5;
    const double y0 = start.y + (placed.across.x * way.y - placed.across.y * way.x) / area * scaleY - 0.5;
    // The columns where the place lies within the piece, and those where all four neighbours do.
    struct Span {
      double from;
      double to;
      // Keeps the columns where value + step * column lies between the limits. With value -2, step
      // 0.5 and limits -1 and 10, these are 2 to 24. A step of nearly nothing keeps the row whole
      // or empties it.
      void narrow(double value, double step, double least, double most) {
        if (std::fabs(step) < 1e-9) {
          if (value < least || value > most) to = from - 1;
          return;
        }
        from = std::max(from, std::min((least - value) / step, (most - value) / step));
        to = std::min(to, std::max((least - value) / step, (most - value) / step));
      }
    };
    Span outer{double(all.left), double(all.right - 1)};
    outer.narrow(x0, stepX, source.x - 1, source.x + source.width);
    outer.narrow(y0, stepY, source.y - 1, source.y + source.height);
    const int first = int(std::ceil(outer.from));
    const int last = int(std::floor(outer.to));
    if (last < first) continue;
    Span inner = outer;
    // The fast loop reads the right and lower neighbours unchecked, so it has to stay inside the
    // whole image. The extra 0.06 covers the rounding of `moveX` and `moveY`, which can add up to
    // about 0.03 over 4000 columns.
    inner.narrow(x0, stepX, 0.06, image.width - 1.06);
    inner.narrow(y0, stepY, 0.06, image.height - 1.06);
    // These clamps make the three loops cover each column once, even with no inner part. For
    // columns 10 to 20 and an inner span from 15 to 12, they give 15 and 14: the border loops take
    // 10 to 14 and 15 to 20.
    const int firstInner = std::clamp(int(std::ceil(inner.from)), first, last + 1);
    const int lastInner = std::clamp(int(std::floor(inner.to)), firstInner - 1, last);

    const auto startX = int64_t(std::floor(x0 * 65536));
    const auto startY = int64_t(std::floor(y0 * 65536));
    rowColors.resize(size_t(last - first + 1));
    uint32_t* to = rowColors.data();
    // Counted from the edge of the frame, so that a pixel is the same whatever part of the frame is drawn.
    const auto placeAt = [&](int column) {
      return Place{int32_t(startX + int64_t(moveX) * column), int32_t(startY + int64_t(moveY) * column)};
    };
    for (int column = first; column < firstInner; ++column)
      to[column - first] = sampleBorder(image, placeAt(column));
    Place place = placeAt(firstInner);
    // Rows are reached by multiplying with the width, which relies on their lying in memory
    // without gaps.
    const uint32_t* pixels = image.row(0);
    for (int column = firstInner; column <= lastInner; ++column, place.x += moveX, place.y += moveY) {
      const uint32_t* upper = pixels + (place.y >> 16) * image.width + (place.x >> 16);
      to[column - first] =
          sample(upper, upper + image.width, uint32_t(place.x >> 8 & 255), uint32_t(place.y >> 8 & 255));
    }
    for (int column = lastInner + 1; column <= last; ++column)
      to[column - first] = sampleBorder(image, placeAt(column));
    blendRow(first, y, to, last - first + 1, step.color, false);
  }
}

void FramePart::fill(const DrawStep& step) {
  // `take` has already skipped boxes outside the clip, so the width is above zero here.
  const PixelBox box = step.box.intersection(clip());
  rowColors.assign(size_t(box.right - box.left), premultiplied(step.color));
  for (int y = box.top; y < box.bottom; ++y) {
    blendRow(box.left, y, rowColors.data(), box.right - box.left, Color4{}, step.color.a == 255);
  }
}

void FramePart::blendRow(int x, int y, const uint32_t* colors, int count, Color4 color, bool opaque) {
  uint32_t* to = (sheet ? *sheet->image : frame->screen).row(y) + x;
  if (sheet) {
    // Grows to hold every row written, since reading and clearing the sheet later go by this box
    // alone.
    PixelBox& touched = sheet->touched;
    touched.left = std::min(touched.left, x);
    touched.right = std::max(touched.right, x + count);
    touched.top = std::min(touched.top, y);
    touched.bottom = std::max(touched.bottom, y + 1);
  }
  const bool tinted = color.r != 255 || color.g != 255 || color.b != 255;
  // A mask counts only on the screen; what goes to a sheet is masked when it is blended there, or
  // multiplied into the next mask. `at` needs a pixel inside the mask's box, which the clip pushed
  // with the mask ensures.
  const bool masked = !masks.empty() && !sheet;
  if (tinted || masked) {
    blendTinted(to, colors, count, color, masked ? masks.back().at(x, y) : nullptr);
  } else if (color.a != 255) {
    // Opacity as a share of 256, so that 254 becomes 255/256.
    blendFaded(to, colors, count, color.a + 1u);
  } else if (opaque) {
    std::copy(colors, colors + count, to);
  } else {
    blendPixels(to, colors, count);
  }
}

void FramePart::useStencil(double alphaThreshold) {
  Sheet* const before = beneathStencils.back();
  beneathStencils.pop_back();
  Mask mask;
  mask.box = leave(stencilSheet, before);
  if (!masks.empty()) mask.box = mask.box.intersection(masks.back().box);
  // An untouched sheet has crossed edges, whose negative differences would become huge sizes.
  if (mask.box.empty()) mask.box = {};
  mask.shares.resize(size_t(mask.box.right - mask.box.left) * size_t(mask.box.bottom - mask.box.top));
  // Nothing at the threshold, then rising quickly: the soft edge of the stencil's picture stays soft.
  const double slope = std::max(4.0, 2 / std::max(0.01, 1 - alphaThreshold));
  uint8_t shareFor[256];
  for (int alpha = 0; alpha < 256; ++alpha) {
    shareFor[alpha] = uint8_t(std::clamp((alpha / 255.0 - alphaThreshold) * slope, 0.0, 1.0) * 255);
  }
  size_t place = 0;
  for (int y = mask.box.top; y < mask.box.bottom; ++y) {
    const uint32_t* row = stencilSheet.image->row(y);
    const uint8_t* outer = masks.empty() ? nullptr : masks.back().at(mask.box.left, y);
    for (int x = mask.box.left; x < mask.box.right; ++x, ++place) {
      const uint8_t share = shareFor[row[x] >> 24];
      // Nested stencils multiply: 128 within 128 leaves 64.
      mask.shares[place] = outer ? uint8_t(share * outer[x - mask.box.left] / 255) : share;
    }
  }
  clear(stencilSheet);
  clips.push_back(mask.box);
  masks.push_back(std::move(mask));
}

void FramePart::enter(Sheet& next) {
  // Edges start crossed, so the first row drawn sets all four.
  next.touched = {frame->screen.width, frame->screen.height, 0, 0};
  sheet = &next;
}

PixelBox FramePart::leave(Sheet& left, Sheet* before) {
  sheet = before;
  // `touched` itself stays uncut, so that `clear` wipes everything that was drawn.
  return left.touched.intersection(clip());
}

void FramePart::clear(Sheet& used) {
  const PixelBox& touched = used.touched;
  for (int y = touched.top; y < touched.bottom; ++y) {
    std::fill(used.image->row(y) + touched.left, used.image->row(y) + touched.right, 0u);
  }
}

void FramePart::endGroup(uint8_t opacity) {
  // The sheet is left first, so that `blendRow` writes to the screen. Blending the finished group
  // at once keeps overlapping pieces from showing through each other when it fades.
  const PixelBox drawn = leave(groupSheet, nullptr);
  for (int y = drawn.top; y < drawn.bottom && !drawn.empty(); ++y) {
    blendRow(drawn.left, y, groupSheet.image->row(y) + drawn.left, drawn.right - drawn.left,
             {255, 255, 255, opacity}, false);
  }
  clear(groupSheet);
}

}  // namespace engine
