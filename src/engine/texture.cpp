/*
 * Learns the size of a picture from the head of its file, and makes the pixels only when image()
 * is called. Textures and sprite frames are kept in two caches by name; load() and find() reset
 * the idle time of an entry, and collect() lets it grow while nobody but the cache holds the
 * entry. Sizes in pixels become points through the director's content scale. Pixels in memory are
 * multiplied by their opacity, so reading and writing files convert them.
 */
#include "engine/texture.h"

#include <SDL_image.h>

#include <cerrno>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <optional>

#include "engine/director.h"
#include "engine/paint.h"
#include "host/files.h"
#include "host/log.h"

namespace engine {
namespace {

struct PixelSize {
  int width = 0;
  int height = 0;
};

// The size from the head of a PNG or JPG file, without its pixels.
std::optional<PixelSize> readSize(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  uint8_t head[24] = {};
  // A file shorter than the head counts as unreadable.
  if (!file.read(reinterpret_cast<char*>(head), sizeof head)) return std::nullopt;
  // Both formats put the high byte first: 01 2C is 300. A PNG has four bytes each for width and
  // height, from 16 and 20 on, of which the lower two are read.
  const auto number = [](const uint8_t* bytes) { return bytes[0] << 8 | bytes[1]; };
  if (head[0] == 0x89 && head[1] == 'P') return PixelSize{number(head + 18), number(head + 22)};
  if (head[0] != 0xFF || head[1] != 0xD8) return std::nullopt;

  // A JPG is a row of segments; the one that starts the frame holds the size.
  file.seekg(2);
  uint8_t segment[9];
  while (file.read(reinterpret_cast<char*>(segment), 4) && segment[0] == 0xFF) {
    const int kind = segment[1];
    // These kinds start a frame, except C4, C8 and CC, which lie in the same range but hold no
    // size.
    if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC) {
      if (!file.read(reinterpret_cast<char*>(segment), 5)) break;
      // After one byte for the precision, the height comes before the width.
      return PixelSize{number(segment + 3), number(segment + 1)};
    }
    // The length counts its own two bytes, which are already read: 16 leaves 14 to skip.
    file.seekg(number(segment + 2) - 2, std::ios::cur);
  }
  return std::nullopt;
}

// Releases what only the cache holds and nobody asked for within the lifetime.
template <typename Entries, typename IsUnused>
void collectUnused(Entries& entries, double elapsed, double lifetime, IsUnused isUnused) {
  for (auto entry = entries.begin(); entry != entries.end();) {
    auto& idle = entry->second.idle;
    // With a lifetime of 60 and calls 25 seconds apart, an unused entry reaches 25, 50 and 75, and
    // goes at the third. One use in between starts again at 0.
    idle = isUnused(entry->second) ? idle + elapsed : 0;
    entry = idle > lifetime ? entries.erase(entry) : std::next(entry);
  }
}

}  // namespace

Texture::Texture(std::string path, int width, int height)
    : source(std::move(path)), pixelWidth(width), pixelHeight(height) {}

// The pixel size is rounded: 10.3 points at a scale of 2 are 21 pixels. contentSize() still
// answers the exact points.
Texture::Texture(std::string path, Size points, ImageSource maker)
    : source(std::move(path)),
      pixelWidth(int(std::lround(points.width * director().contentScale()))),
      pixelHeight(int(std::lround(points.height * director().contentScale()))),
      points(points),
      maker(std::move(maker)) {}

Texture::~Texture() = default;

Size Texture::contentSize() const {
  if (maker) return points;
  return Size{double(pixelWidth), double(pixelHeight)} * (1 / director().contentScale());
}

Image Texture::image(double pixelsAPoint) const {
  if (maker) return maker(pixelsAPoint);
  // A file gives its own pixels whatever density is asked for. If it cannot be read, one clear
  // pixel stands in.
  if (const auto file = host::KorvaxGetResourcePath(source)) {
    Image image = readImage(file->string());
    if (image.width > 0) return image;
  }
  return Image(1, 1);
}

Image readImage(const std::string& path) {
  SDL_Surface* loaded = IMG_Load(path.c_str());
  if (!loaded) {
    host::KorvaxLog("picture " + path + " cannot be read: " + IMG_GetError());
    return {};
  }
  SDL_Surface* surface = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(loaded);
  if (!surface) return {};
  Image image(surface->w, surface->h);
  for (int y = 0; y < image.height; ++y) {
    // Rows of the surface may be longer than their pixels, so each starts by the pitch.
    const uint8_t* from = static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
    uint8_t* to = reinterpret_cast<uint8_t*>(image.row(y));
    for (int x = 0; x < image.width; ++x, from += 4, to += 4) {
      // A red of 200 at opacity 128 becomes (25600 + 127) / 255 = 100.
      for (int channel = 0; channel < 3; ++channel)
        to[channel] = uint8_t((from[channel] * from[3] + 127) / 255);
      to[3] = from[3];
    }
  }
  SDL_FreeSurface(surface);
  return image;
}

bool writeImage(const Image& image, const std::string& path) {
  // Files keep colours that are not multiplied by the opacity.
  Image plain = image;
  for (size_t index = 0; index < plain.pixels.size(); index += 4) {
    const int opacity = plain.pixels[index + 3];
    // A clear pixel is left as it is, as its opacity would divide by zero. Rounding can lose a
    // little: 100 at opacity 128 becomes 199, where 200 was read.
    for (int channel = 0; channel < 3 && opacity > 0; ++channel) {
      uint8_t& value = plain.pixels[index + channel];
      value = uint8_t(std::min(255, (value * 255 + opacity / 2) / opacity));
    }
  }
  // The surface uses the memory of the copy, which must stay until the surface is freed.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(plain.pixels.data(), plain.width, plain.height,
                                                            32, plain.width * 4, SDL_PIXELFORMAT_RGBA32);
  std::FILE* file = std::fopen(path.c_str(), "wb");
  // SDL leaves the file open, so that it can still be flushed and asked for errors.
  bool written = surface && file && IMG_SavePNG_RW(surface, SDL_RWFromFP(file, SDL_FALSE), 1) == 0;
  // The library does not notice a disk that is full.
  written = written && std::fflush(file) == 0 && !std::ferror(file);
  // Before closing the file, which could change errno.
  if (!written) host::KorvaxLog("cannot write " + path + ": " + std::strerror(errno));
  if (file) std::fclose(file);
  SDL_FreeSurface(surface);
  return written;
}

TexturePtr TextureCache::load(const std::string& path) {
  if (path.empty()) return nullptr;
  const auto known = textures.find(path);
  if (known != textures.end()) {
    known->second.idle = 0;
    return known->second.texture;
  }
  TexturePtr texture;
  if (const auto file = host::KorvaxGetResourcePath(path)) {
    const auto size = readSize(*file);
    if (!size || size->width <= 0 || size->height <= 0) {
      host::KorvaxLog("picture " + path + " is neither a PNG nor a JPG file");
      // Nothing is kept for a broken file, so the next call reads it again.
      return nullptr;
    }
    texture = std::make_shared<Texture>(path, size->width, size->height);
  } else {
    // The path is captured by value, as the painting happens long after this call.
    texture = std::make_shared<Texture>(path, paintedSize(path),
                                        [path](double pixelsAPoint) { return paint(path, pixelsAPoint); });
  }
  textures[path].texture = texture;
  return texture;
}

void TextureCache::remove(const std::string& path) {
  // Whoever still holds the texture keeps it; the next load makes a new one.
  textures.erase(path);
}

void TextureCache::removeAll() {
  textures.clear();
}

void TextureCache::collect(double elapsed) {
  // A count of 1 is the cache's own pointer.
  collectUnused(textures, elapsed, lifetime,
                [](const Entry& entry) { return entry.texture.use_count() == 1; });
}

SpriteFramePtr SpriteFrameCache::find(const std::string& name) {
  const auto known = frames.find(name);
  if (known == frames.end()) return nullptr;
  known->second.idle = 0;
  return known->second.frame;
}

void SpriteFrameCache::add(const std::string& name, SpriteFramePtr frame) {
  // Replaces a frame of the same name, with its idle time at 0.
  frames[name] = {std::move(frame), 0};
}

void SpriteFrameCache::removeAll() {
  frames.clear();
}

void SpriteFrameCache::collect(double elapsed) {
  // A kept frame holds its texture, so that one starts to count as unused only after the frame is
  // gone.
  collectUnused(frames, elapsed, lifetime, [](const Entry& entry) { return entry.frame.use_count() == 1; });
}

TextureCache& textureCache() {
  static TextureCache cache;
  return cache;
}

SpriteFrameCache& spriteFrameCache() {
  static SpriteFrameCache cache;
  return cache;
}

}  // namespace engine
