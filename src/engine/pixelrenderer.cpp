#include "engine/pixelrenderer.h"

#include <cmath>
#include <list>

#include "engine/director.h"
#include "engine/shader.h"

namespace engine {
namespace {

// Two channels of a pixel at a time, each with room for a product.
constexpr uint32_t pairs = 0x00FF00FF;

// All four channels times share / 256.
inline uint32_t scaled(uint32_t pixel, uint32_t share) {
  return ((pixel & pairs) * share >> 8 & pairs) | ((pixel >> 8 & pairs) * share & ~pairs);
}

// Between two pixels; a share of 256 gives the second.
inline uint32_t between(uint32_t first, uint32_t second, uint32_t share) {
  const uint32_t rest = 256 - share;
  return (((first & pairs) * rest + (second & pairs) * share) >> 8 & pairs) |
         (((first >> 8 & pairs) * rest + (second >> 8 & pairs) * share) & ~pairs);
}

inline void blend(uint32_t& target, uint32_t source) {
  const uint32_t opacity = source >> 24;
  if (opacity == 255) {
    target = source;
  } else if (source != 0) {
    target = source + scaled(target, 256 - opacity);
  }
}

uint32_t premultiplied(Color4 color) {
  const auto part = [&](int channel) { return uint32_t((channel * color.a + 127) / 255); };
  return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | uint32_t(color.a) << 24;
}

// A picture of half the size.
Image halved(const Image& image) {
  Image half(std::max(1, image.width / 2), std::max(1, image.height / 2));
  for (int y = 0; y < half.height; ++y) {
    const uint32_t* upper = image.row(std::min(2 * y, image.height - 1));
    const uint32_t* lower = image.row(std::min(2 * y + 1, image.height - 1));
    uint32_t* to = half.row(y);
    for (int x = 0; x < half.width; ++x) {
      const int left = std::min(2 * x, image.width - 1);
      const int right = std::min(2 * x + 1, image.width - 1);
      to[x] = between(between(upper[left], upper[right], 128), between(lower[left], lower[right], 128), 128);
    }
  }
  return half;
}

// A pixel with room between its channels, so that all four are multiplied at once.
inline uint64_t spread(uint32_t pixel) {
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
  const uint32_t both = shareX * shareY >> 8;
  const uint64_t mixed = spread(upper[0]) * (256 - shareX - shareY + both) +
                         spread(upper[1]) * (shareX - both) + spread(lower[0]) * (shareY - both) +
                         spread(lower[1]) * both;
  const uint64_t channels = mixed >> 8 & 0x00FF00FF00FF00FF;
  return uint32_t(channels) | uint32_t(channels >> 32) << 8;
}

// The same near the border of a picture, beyond which there is nothing.
uint32_t sampleBorder(const Image& image, Place place) {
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

// Knows the pixels of all pictures, in the order in which they were last drawn, whatever renderer they were
// made for.
class PixelRenderer::Keeper {
 public:
  struct Entry {
    Texture* texture;
    std::string look;
    long frame;    // when it was last drawn
    size_t bytes;  // of its pixels
  };
  using Entries = std::list<Entry>;

  static Keeper& instance() {
    // Never destroyed: pictures that are held until the program ends still take their leave of it.
    static Keeper& keeper = *new Keeper;
    return keeper;
  }

  Entries::iterator add(Texture& texture, const std::string& look, size_t bytes) {
    held += bytes;
    return entries.insert(entries.end(), {&texture, look, frame, bytes});
  }
  void remove(Entries::iterator entry) {
    held -= entry->bytes;
    entries.erase(entry);
  }
  void drawn(Entries::iterator entry) {
    entry->frame = frame;
    entries.splice(entries.end(), entries, entry);
  }

  // Takes the pixels of what this frame did not need, as long as there are too many.
  void endFrame() {
    constexpr size_t mostBytes = 96 << 20;
    while (held > mostBytes && entries.front().frame != frame) {
      const Entry oldest = entries.front();
      oldest.texture->surfaces().erase(oldest.look);
    }
    ++frame;
  }

 private:
  Entries entries;
  size_t held = 0;
  long frame = 0;
};

// The pixels of one picture in one look, with smaller copies for when it is drawn small.
class PixelRenderer::Surface : public Texture::Surface {
 public:
  Surface(Texture& texture, const std::string& look, Image image, double density)
      : density(density),
        filled(filledPart(image)),
        // The smaller copies add up to a third.
        entry(Keeper::instance().add(texture, look, image.pixels.size() * 4 / 3)) {
    opaque = true;
    for (size_t index = 3; index < image.pixels.size() && opaque; index += 4)
      opaque = image.pixels[index] == 255;
    levels.push_back(std::move(image));
  }
  ~Surface() override { Keeper::instance().remove(entry); }

  void drawn() const { Keeper::instance().drawn(entry); }

  // The copy that is at least as large as needed for a size on the screen.
  const Image& levelFor(double ratio) const {
    size_t level = 0;
    while (ratio < 0.6 && levels[level].width > 1 && levels[level].height > 1) {
      if (++level == levels.size()) levels.push_back(halved(levels[level - 1]));
      ratio *= 2;
    }
    return levels[level];
  }

  double density;
  bool opaque;
  Rect filled;  // all that is not clear, as shares of the picture

 private:
  static Rect filledPart(const Image& image) {
    int left = image.width;
    int top = image.height;
    int right = 0;
    int bottom = 0;
    for (int y = 0; y < image.height; ++y) {
      const uint32_t* row = image.row(y);
      int first = 0;
      while (first < image.width && row[first] == 0) ++first;
      if (first == image.width) continue;
      int last = image.width;
      while (row[last - 1] == 0) --last;
      left = std::min(left, first);
      right = std::max(right, last);
      top = std::min(top, y);
      bottom = y + 1;
    }
    if (right <= left) return {};
    return {double(left) / image.width, double(top) / image.height, double(right - left) / image.width,
            double(bottom - top) / image.height};
  }

  mutable std::vector<Image> levels;
  const Keeper::Entries::iterator entry;
};

PixelRenderer::Box PixelRenderer::Box::intersection(const Box& other) const {
  return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
          std::min(bottom, other.bottom)};
}

bool PixelRenderer::Placed::upright() const {
  return std::fabs(across.y) < 0.01 && std::fabs(down.x) < 0.01;
}

PixelRenderer::PixelRenderer(int width, int height)
    : screen(width, height),
      stencilSheet{Image(width, height), {}},
      groupSheet{Image(width, height), {}},
      clips{{0, 0, width, height}} {}

void PixelRenderer::begin(Color3 background) {
  toPixels = director().toPixels();
  density = toPixels.a;
  masks.clear();
  clips = {{0, 0, screen.width, screen.height}};
  // What lies beside the shown part stays black.
  pushClip({0, 0, screenSize.width, screenSize.height});
  clips.erase(clips.begin());

  const uint32_t color = premultiplied({background.r, background.g, background.b, 255});
  const Box shown = clip();
  for (int y = 0; y < screen.height; ++y) {
    uint32_t* row = screen.row(y);
    std::fill(row, row + screen.width, 0xFF000000u);
    if (y >= shown.top && y < shown.bottom && !shown.empty())
      std::fill(row + shown.left, row + shown.right, color);
  }
}

void PixelRenderer::end() {
  Keeper::instance().endFrame();
}

const PixelRenderer::Surface& PixelRenderer::surfaceOf(Texture& texture, const std::string& shader,
                                                       double blurRadius) {
  std::string key = shader;
  if (blurRadius > 0) key += std::to_string(blurRadius);
  auto& kept = texture.surfaces()[key];
  auto* known = static_cast<Surface*>(kept.get());
  if (known && known->density == density) {
    known->drawn();
    return *known;
  }
  Image image = shader.empty() ? texture.image(density)
                               : applyShader(surfaceOf(texture, "", 0).levelFor(1), shader, blurRadius);
  // Asking for the plain look may have made room in the map, not moved what it holds.
  kept = std::make_unique<Surface>(texture, key, std::move(image), density);
  return static_cast<Surface&>(*kept);
}

PixelRenderer::Placed PixelRenderer::place(const Rect& rect, const Transform& transform) const {
  const Transform toScreen = toPixels * transform;
  const auto onScreen = [&](Point point) { return toScreen.apply(point); };
  const Point corner = onScreen({rect.x, rect.y + rect.height});
  return {corner, onScreen({rect.x + rect.width, rect.y + rect.height}) - corner,
          onScreen({rect.x, rect.y}) - corner};
}

void PixelRenderer::drawTexture(Texture& texture, std::span<const Quad> quads, const Transform& transform,
                                Color4 color, const std::string& shader, double blurRadius) {
  if (sheet != &groupSheet) color.a = uint8_t(color.a * shaderOpacity(shader));
  if (color.a == 0 || clip().empty() || quads.empty()) return;
  const Surface* surface = nullptr;
  const Size whole = texture.contentSize() * director().contentScale();
  for (const Quad& quad : quads) {
    const Placed placed = place(quad.target, transform);
    const double wide = std::hypot(placed.across.x, placed.across.y);
    const double high = std::hypot(placed.down.x, placed.down.y);
    if (wide < 0.01 || high < 0.01) continue;
    const double left = std::min({0.0, placed.across.x, placed.down.x, placed.across.x + placed.down.x});
    const double right = std::max({0.0, placed.across.x, placed.down.x, placed.across.x + placed.down.x});
    const double top = std::min({0.0, placed.across.y, placed.down.y, placed.across.y + placed.down.y});
    const double bottom = std::max({0.0, placed.across.y, placed.down.y, placed.across.y + placed.down.y});
    const Box box{int(std::floor(placed.corner.x + left)), int(std::floor(placed.corner.y + top)),
                  int(std::ceil(placed.corner.x + right)), int(std::ceil(placed.corner.y + bottom))};
    // Pictures off the screen are not even made.
    if (box.intersection(clip()).empty()) continue;
    if (!surface) surface = &surfaceOf(texture, shaderLoaded(shader) ? shader : "", blurRadius);

    const Image& full = surface->levelFor(1);
    const double sourceWidth = quad.source.width * full.width / whole.width;
    const double sourceHeight = quad.source.height * full.height / whole.height;
    if (sourceWidth <= 0 || sourceHeight <= 0) continue;
    const Image& image = surface->levelFor(std::max(wide / sourceWidth, high / sourceHeight));
    const double scaleX = image.width / whole.width;
    const double scaleY = image.height / whole.height;
    const Rect source{quad.source.x * scaleX, quad.source.y * scaleY, quad.source.width * scaleX,
                      quad.source.height * scaleY};
    if (placed.upright()) {
      drawUpright(image, source, placed, quad.flipX, quad.flipY, color, surface->opaque);
    } else {
      // Clear borders cost as much as what is seen, so they are left out.
      const Rect filled{surface->filled.x * image.width, surface->filled.y * image.height,
                        surface->filled.width * image.width, surface->filled.height * image.height};
      const Rect part = source.intersection(filled);
      if (part.width <= 0 || part.height <= 0) continue;
      const double before = quad.flipX ? source.x + source.width - part.x - part.width : part.x - source.x;
      const double above = quad.flipY ? source.y + source.height - part.y - part.height : part.y - source.y;
      const Placed smaller{
          placed.corner + placed.across * (before / source.width) + placed.down * (above / source.height),
          placed.across * (part.width / source.width), placed.down * (part.height / source.height)};
      drawTurned(image, part, smaller, quad.flipX, quad.flipY, color);
    }
  }
}

void PixelRenderer::drawUpright(const Image& image, Rect source, const Placed& placed, bool flipX, bool flipY,
                                Color4 color, bool opaque) {
  // Mirrored by a negative scale: the same as a flip.
  if (placed.across.x < 0) flipX = !flipX;
  if (placed.down.y < 0) flipY = !flipY;
  const double left = placed.corner.x + std::min(0.0, placed.across.x);
  const double top = placed.corner.y + std::min(0.0, placed.down.y);
  const double wide = std::fabs(placed.across.x);
  const double high = std::fabs(placed.down.y);

  // Edges fall on whole pixels, so neighbours leave no gap.
  Box box{int(std::lround(left)), int(std::lround(top)), int(std::lround(left + wide)),
          int(std::lround(top + high))};
  const bool whole = source.x < 0.5 && source.y < 0.5 && source.width > image.width - 0.5 &&
                     source.height > image.height - 0.5;
  if (whole && std::fabs(wide - image.width) < 1.01 && std::fabs(high - image.height) < 1.01) {
    // At its own size a picture keeps its own pixels, wherever it stands.
    box.right = box.left + image.width;
    box.bottom = box.top + image.height;
    source = {0, 0, double(image.width), double(image.height)};
  }
  const int boxWidth = box.right - box.left;
  const int boxHeight = box.bottom - box.top;
  const Box shown = box.intersection(clip());
  if (shown.empty()) return;

  const int firstColumn = std::clamp(int(std::lround(source.x)), 0, image.width - 1);
  const int firstRow = std::clamp(int(std::lround(source.y)), 0, image.height - 1);
  const int lastColumn =
      std::clamp(int(std::lround(source.x + source.width)) - 1, firstColumn, image.width - 1);
  const int lastRow = std::clamp(int(std::lround(source.y + source.height)) - 1, firstRow, image.height - 1);
  const int count = shown.right - shown.left;
  const bool sameSize = lastColumn - firstColumn + 1 == boxWidth && lastRow - firstRow + 1 == boxHeight;
  rowColors.resize(size_t(count));

  if (sameSize) {
    for (int y = shown.top; y < shown.bottom; ++y) {
      const uint32_t* from = image.row(flipY ? lastRow - (y - box.top) : firstRow + y - box.top);
      if (flipX) {
        for (int index = 0; index < count; ++index) {
          rowColors[size_t(index)] = from[lastColumn - (shown.left - box.left) - index];
        }
        blendRow(shown.left, y, rowColors.data(), count, color, opaque);
      } else {
        blendRow(shown.left, y, from + firstColumn + shown.left - box.left, count, color, opaque);
      }
    }
    return;
  }

  // Smoothed: first between two rows, then between two columns. The steps are 1/65536 of a pixel.
  const double stepX = source.width / boxWidth;
  const double stepY = source.height / boxHeight;
  const auto columnAt = [&](int x) {
    const double share = (x - box.left + 0.5) * stepX;
    return (flipX ? source.x + source.width - share : source.x + share) - 0.5;
  };
  const double startX = columnAt(shown.left);
  const double endX = columnAt(shown.right - 1);
  const int fromColumn = std::clamp(int(std::floor(std::min(startX, endX))), firstColumn, lastColumn);
  const int toColumn = std::clamp(int(std::floor(std::max(startX, endX))) + 1, firstColumn, lastColumn);
  mixedRow.resize(size_t(toColumn - fromColumn) + 2);
  const int64_t step = int64_t(stepX * 65536) * (flipX ? -1 : 1);
  const int64_t least = int64_t(fromColumn) << 16;
  const int64_t most = int64_t(toColumn) << 16;
  for (int y = shown.top; y < shown.bottom; ++y) {
    const double share = (y - box.top + 0.5) * stepY;
    const double row = std::clamp((flipY ? source.y + source.height - share : source.y + share) - 0.5,
                                  double(firstRow), double(lastRow));
    const int upper = int(row);
    const uint32_t* first = image.row(upper);
    const uint32_t* second = image.row(std::min(upper + 1, lastRow));
    const auto rowShare = uint32_t((row - upper) * 256);
    for (int column = fromColumn; column <= toColumn; ++column) {
      mixedRow[size_t(column - fromColumn)] = between(first[column], second[column], rowShare);
    }
    mixedRow[size_t(toColumn - fromColumn) + 1] = mixedRow[size_t(toColumn - fromColumn)];
    auto place = int64_t(startX * 65536);
    for (int index = 0; index < count; ++index, place += step) {
      const int64_t inside = std::clamp(place, least, most) - least;
      const uint32_t* pixel = &mixedRow[size_t(inside >> 16)];
      rowColors[size_t(index)] = between(pixel[0], pixel[1], uint32_t(inside >> 8 & 255));
    }
    blendRow(shown.left, y, rowColors.data(), count, color, opaque);
  }
}

void PixelRenderer::drawTurned(const Image& image, const Rect& source, const Placed& placed, bool flipX,
                               bool flipY, Color4 color) {
  const double area = placed.across.x * placed.down.y - placed.across.y * placed.down.x;
  if (std::fabs(area) < 0.01) return;
  const Box all = clip();
  const double low = std::min({0.0, placed.across.y, placed.down.y, placed.across.y + placed.down.y});
  const double high = std::max({0.0, placed.across.y, placed.down.y, placed.across.y + placed.down.y});
  const int firstRow = std::max(all.top, int(std::floor(placed.corner.y + low)) - 1);
  const int lastRow = std::min(all.bottom, int(std::ceil(placed.corner.y + high)) + 1);

  // From a pixel of the screen to a place in the picture, which grows evenly along a row.
  const double scaleX = flipX ? -source.width : source.width;
  const double scaleY = flipY ? -source.height : source.height;
  const Point start{flipX ? source.x + source.width : source.x, flipY ? source.y + source.height : source.y};
  const double stepX = placed.down.y / area * scaleX;
  const double stepY = -placed.across.y / area * scaleY;
  for (int y = firstRow; y < lastRow; ++y) {
    const Point way = Point{all.left + 0.5, y + 0.5} - placed.corner;
    const double x0 = start.x + (way.x * placed.down.y - way.y * placed.down.x) / area * scaleX - 0.5;
    const double y0 = start.y + (placed.across.x * way.y - placed.across.y * way.x) / area * scaleY - 0.5;
    // The columns where the place lies within the piece, and those where all four neighbours do.
    struct Span {
      double from;
      double to;
      void narrow(double value, double step, double least, double most) {
        if (std::fabs(step) < 1e-9) {
          if (value < least || value > most) to = from - 1;
          return;
        }
        from = std::max(from, std::min((least - value) / step, (most - value) / step));
        to = std::min(to, std::max((least - value) / step, (most - value) / step));
      }
    };
    Span outer{0, double(all.right - all.left - 1)};
    outer.narrow(x0, stepX, source.x - 1, source.x + source.width);
    outer.narrow(y0, stepY, source.y - 1, source.y + source.height);
    const int first = int(std::ceil(outer.from));
    const int last = int(std::floor(outer.to));
    if (last < first) continue;
    Span inner = outer;
    inner.narrow(x0, stepX, 0.06, image.width - 1.06);
    inner.narrow(y0, stepY, 0.06, image.height - 1.06);
    const int firstInner = std::clamp(int(std::ceil(inner.from)), first, last + 1);
    const int lastInner = std::clamp(int(std::floor(inner.to)), firstInner - 1, last);

    rowColors.resize(size_t(last - first + 1));
    uint32_t* to = rowColors.data();
    const auto placeAt = [&](int column) {
      return Place{int32_t(std::floor((x0 + stepX * column) * 65536)),
                   int32_t(std::floor((y0 + stepY * column) * 65536))};
    };
    for (int column = first; column < firstInner; ++column)
      to[column - first] = sampleBorder(image, placeAt(column));
    Place place = placeAt(firstInner);
    const auto moveX = int32_t(stepX * 65536);
    const auto moveY = int32_t(stepY * 65536);
    const uint32_t* pixels = image.row(0);
    for (int column = firstInner; column <= lastInner; ++column, place.x += moveX, place.y += moveY) {
      const uint32_t* upper = pixels + (place.y >> 16) * image.width + (place.x >> 16);
      to[column - first] =
          sample(upper, upper + image.width, uint32_t(place.x >> 8 & 255), uint32_t(place.y >> 8 & 255));
    }
    for (int column = lastInner + 1; column <= last; ++column)
      to[column - first] = sampleBorder(image, placeAt(column));
    blendRow(all.left + first, y, to, last - first + 1, color, false);
  }
}

void PixelRenderer::blendRow(int x, int y, const uint32_t* colors, int count, Color4 color, bool opaque) {
  uint32_t* to = (sheet ? sheet->image : screen).row(y) + x;
  if (sheet) {
    Box& touched = sheet->touched;
    touched.left = std::min(touched.left, x);
    touched.right = std::max(touched.right, x + count);
    touched.top = std::min(touched.top, y);
    touched.bottom = std::max(touched.bottom, y + 1);
  }
  const bool tinted = color.r != 255 || color.g != 255 || color.b != 255;
  const bool masked = !masks.empty() && !sheet;
  if (!tinted && !masked) {
    if (color.a == 255) {
      if (opaque) {
        std::copy(colors, colors + count, to);
      } else {
        for (int index = 0; index < count; ++index) blend(to[index], colors[index]);
      }
    } else {
      const uint32_t share = color.a + 1u;
      for (int index = 0; index < count; ++index) blend(to[index], scaled(colors[index], share));
    }
    return;
  }
  const uint32_t opacity = color.a + 1u;
  const uint32_t red = (color.r + 1u) * opacity >> 8;
  const uint32_t green = (color.g + 1u) * opacity >> 8;
  const uint32_t blue = (color.b + 1u) * opacity >> 8;
  const uint8_t* shares = masked ? masks.back().at(x, y) : nullptr;
  for (int index = 0; index < count; ++index) {
    uint32_t pixel = colors[index];
    if (pixel == 0) continue;
    pixel = ((pixel & 255) * red >> 8) | ((pixel >> 8 & 255) * green & 0xFF00) |
            ((pixel >> 16 & 255) * blue << 8 & 0xFF0000) | ((pixel >> 24) * opacity << 16 & 0xFF000000);
    if (shares) pixel = scaled(pixel, shares[index] + 1u);
    blend(to[index], pixel);
  }
}

void PixelRenderer::fillRect(const Rect& rect, const Transform& transform, Color4 color) {
  if (color.a == 0) return;
  const Placed placed = place(rect, transform);
  if (!placed.upright()) {
    // A picture of one colour; its border is softened like that of any other.
    static Image white;
    if (white.width == 0) {
      white = Image(8, 8);
      std::fill(white.pixels.begin(), white.pixels.end(), uint8_t(255));
    }
    drawTurned(white, {0, 0, 8, 8}, placed, false, false, color);
    return;
  }
  const double left = placed.corner.x + std::min(0.0, placed.across.x);
  const double top = placed.corner.y + std::min(0.0, placed.down.y);
  const Box box =
      Box{int(std::lround(left)), int(std::lround(top)), int(std::lround(left + std::fabs(placed.across.x))),
          int(std::lround(top + std::fabs(placed.down.y)))}
          .intersection(clip());
  if (box.empty()) return;
  rowColors.assign(size_t(box.right - box.left), premultiplied(color));
  for (int y = box.top; y < box.bottom; ++y) {
    blendRow(box.left, y, rowColors.data(), box.right - box.left, Color4{}, color.a == 255);
  }
}

void PixelRenderer::pushClip(const Rect& rect) {
  const Placed placed = place(rect, {});
  const Box box{int(std::lround(placed.corner.x)), int(std::lround(placed.corner.y)),
                int(std::lround(placed.corner.x + placed.across.x)),
                int(std::lround(placed.corner.y + placed.down.y))};
  clips.push_back(box.intersection(clip()));
}

void PixelRenderer::popClip() {
  clips.pop_back();
}

void PixelRenderer::pushStencil(const std::function<void()>& drawStencil, double alphaThreshold) {
  Sheet* before = sheet;
  enter(stencilSheet);
  drawStencil();
  Mask mask;
  mask.box = leave(stencilSheet, before);
  if (!masks.empty()) mask.box = mask.box.intersection(masks.back().box);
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
    const uint32_t* row = stencilSheet.image.row(y);
    const uint8_t* outer = masks.empty() ? nullptr : masks.back().at(mask.box.left, y);
    for (int x = mask.box.left; x < mask.box.right; ++x, ++place) {
      const uint8_t share = shareFor[row[x] >> 24];
      mask.shares[place] = outer ? uint8_t(share * outer[x - mask.box.left] / 255) : share;
    }
  }
  clear(stencilSheet);
  clips.push_back(mask.box);
  masks.push_back(std::move(mask));
}

void PixelRenderer::enter(Sheet& next) {
  next.touched = {screen.width, screen.height, 0, 0};
  sheet = &next;
}

PixelRenderer::Box PixelRenderer::leave(Sheet& left, Sheet* before) {
  sheet = before;
  return left.touched.intersection(clip());
}

void PixelRenderer::clear(Sheet& used) {
  const Box& touched = used.touched;
  for (int y = touched.top; y < touched.bottom; ++y) {
    std::fill(used.image.row(y) + touched.left, used.image.row(y) + touched.right, 0u);
  }
}

void PixelRenderer::beginGroup() {
  if (groups++ == 0 && !sheet) enter(groupSheet);
}

void PixelRenderer::endGroup(double opacity) {
  if (--groups > 0 || sheet != &groupSheet) return;
  const Box drawn = leave(groupSheet, nullptr);
  const Color4 faded{255, 255, 255, uint8_t(std::clamp(opacity, 0.0, 255.0))};
  for (int y = drawn.top; y < drawn.bottom && !drawn.empty(); ++y) {
    blendRow(drawn.left, y, groupSheet.image.row(y) + drawn.left, drawn.right - drawn.left, faded, false);
  }
  clear(groupSheet);
}

void PixelRenderer::popStencil() {
  masks.pop_back();
  clips.pop_back();
}

}  // namespace engine
