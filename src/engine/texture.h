#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/geometry.h"

namespace engine {

class Renderer;

// Pixels, 4 bytes each (red, green, blue, opacity), top row first. The colours are already multiplied by the
// opacity.
struct Image {
  int width = 0;
  int height = 0;
  std::vector<uint8_t> pixels;

  Image() = default;
  // A clear picture.
  Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
  uint32_t* row(int y) { return reinterpret_cast<uint32_t*>(pixels.data()) + size_t(y) * width; }
  const uint32_t* row(int y) const {
    return reinterpret_cast<const uint32_t*>(pixels.data()) + size_t(y) * width;
  }
};

// Makes the pixels of a picture for a screen with so many pixels a point.
using ImageSource = std::function<Image(double pixelsAPoint)>;

// A picture that can be drawn. The pixels are made when it is first drawn, so headless runs know sizes only.
// What is painted or written is made as sharp as the screen; files have the pixels that they have.
class Texture {
 public:
  // A packaged file, or its painted stand-in; the size is in pixels.
  Texture(std::string path, int width, int height);
  // A picture of a size in points that somebody else makes.
  Texture(std::string path, Size points, ImageSource source);
  ~Texture();
  const std::string& path() const { return source; }
  // In points.
  Size contentSize() const;
  // Makes the pixels.
  Image image(double pixelsAPoint) const;

  // What the renderer keeps for it, one for each shader look; gone with the texture.
  struct Surface {
    virtual ~Surface() = default;
  };
  std::map<std::string, std::unique_ptr<Surface>>& surfaces() { return kept; }

 private:
  std::string source;
  int pixelWidth;
  int pixelHeight;
  Size points;
  ImageSource maker;
  std::map<std::string, std::unique_ptr<Surface>> kept;
};
using TexturePtr = std::shared_ptr<Texture>;

// A piece of a texture, in points with the origin at its upper left, that sprites show.
struct SpriteFrame {
  SpriteFrame(TexturePtr texture, Rect rect) : texture(std::move(texture)), rect(rect) {}

  TexturePtr texture;
  Rect rect;
};
using SpriteFramePtr = std::shared_ptr<const SpriteFrame>;

// Loads pictures by packaged path and keeps them while they are in use and a while longer. A picture that has
// no file is painted (see paint.h) and counts as loaded.
class TextureCache {
 public:
  // nullptr when the file is broken or the path is empty; the log then names file and reason.
  TexturePtr load(const std::string& path);
  void remove(const std::string& path);
  void removeAll();
  void setLifetime(double seconds) { lifetime = seconds; }
  // Releases what nobody used for longer than the lifetime. Called with the seconds since the last time.
  void collect(double elapsed);
  size_t size() const { return textures.size(); }

 private:
  struct Entry {
    TexturePtr texture;
    double idle = 0;
  };
  std::map<std::string, Entry> textures;
  double lifetime = 60;
};

// Frames by name, which is the path for whole pictures.
class SpriteFrameCache {
 public:
  SpriteFramePtr find(const std::string& name);
  void add(const std::string& name, SpriteFramePtr frame);
  void removeAll();
  void setLifetime(double seconds) { lifetime = seconds; }
  void collect(double elapsed);

 private:
  struct Entry {
    SpriteFramePtr frame;
    double idle = 0;
  };
  std::map<std::string, Entry> frames;
  double lifetime = 60;
};

// Reads a PNG or JPG file; an empty picture when it is broken.
Image readImage(const std::string& path);
// Writes a PNG file; answers whether that worked.
bool writeImage(const Image& image, const std::string& path);

TextureCache& textureCache();
SpriteFrameCache& spriteFrameCache();

}  // namespace engine
