#pragma once

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "engine/texture.h"

namespace engine {

// The pixels of one picture in one look, with smaller copies for when it is drawn small. What has not been
// drawn for the longest time loses its pixels when all pictures together need too much room; they are made
// again when it is drawn.
class PixelSurface : public Texture::Surface {
 public:
  // The surface of a texture for a screen with so many pixels a point, made when it is missing.
  static const PixelSurface& of(Texture& texture, const std::string& shader, double blurRadius,
                                double density);
  // Makes room after a frame.
  static void endFrame();

  PixelSurface(Texture& texture, const std::string& look, Image image, double density);
  ~PixelSurface() override;

  // The copy that is at least as large as needed for a size on the screen.
  const std::shared_ptr<const Image>& levelFor(double ratio) const;

  const double density;
  const bool opaque;
  const Rect filled;  // all that is not clear, as shares of the picture

 private:
  class Keeper;
  struct Entry {
    Texture* texture;
    std::string look;
    long frame;    // when it was last drawn
    size_t bytes;  // of its pixels
  };

  mutable std::vector<std::shared_ptr<const Image>> levels;
  const std::list<Entry>::iterator entry;
};

}  // namespace engine
