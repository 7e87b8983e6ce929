#include "engine/surfaces.h"

#include <algorithm>

#include "engine/pixels.h"
#include "engine/shader.h"

namespace engine {
namespace {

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

Rect filledPart(const Image& image) {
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

bool isOpaque(const Image& image) {
  for (size_t index = 3; index < image.pixels.size(); index += 4) {
    if (image.pixels[index] != 255) return false;
  }
  return true;
}

}  // namespace

// Knows the pixels of all pictures, in the order in which they were last drawn, whatever renderer they were
// made for.
class PixelSurface::Keeper {
 public:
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

PixelSurface::PixelSurface(Texture& texture, const std::string& look, Image image, double density)
    : density(density),
      opaque(isOpaque(image)),
      filled(filledPart(image)),
      // The smaller copies add up to a third.
      entry(Keeper::instance().add(texture, look, image.pixels.size() * 4 / 3)) {
  levels.push_back(std::make_shared<Image>(std::move(image)));
}

PixelSurface::~PixelSurface() {
  Keeper::instance().remove(entry);
}

const PixelSurface& PixelSurface::of(Texture& texture, const std::string& shader, double blurRadius,
                                     double density) {
  std::string key = shader;
  if (blurRadius > 0) key += std::to_string(blurRadius);
  auto& kept = texture.surfaces()[key];
  auto* known = static_cast<PixelSurface*>(kept.get());
  if (known && known->density == density) {
    Keeper::instance().drawn(known->entry);
    return *known;
  }
  Image image = shader.empty() ? texture.image(density)
                               : applyShader(*of(texture, "", 0, density).levelFor(1), shader, blurRadius);
  // Asking for the plain look may have made room in the map, not moved what it holds.
  kept = std::make_unique<PixelSurface>(texture, key, std::move(image), density);
  return static_cast<PixelSurface&>(*kept);
}

void PixelSurface::endFrame() {
  Keeper::instance().endFrame();
}

const std::shared_ptr<const Image>& PixelSurface::levelFor(double ratio) const {
  size_t level = 0;
  while (ratio < 0.6 && levels[level]->width > 1 && levels[level]->height > 1) {
    if (++level == levels.size()) levels.push_back(std::make_shared<Image>(halved(*levels[level - 1])));
    ratio *= 2;
  }
  return levels[level];
}

}  // namespace engine
