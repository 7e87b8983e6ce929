#pragma once

#include "engine/director.h"
#include "engine/renderer.h"

namespace engine {

// A picture of its own with a place for its origin.
struct Stamp {
  TexturePtr texture;
  Rect box;  // in the space where it is drawn, y up

  // Draws it, its origin and size given by the transform.
  void draw(Renderer& renderer, const Transform& transform, Color4 color,
            const std::string& shader = "") const {
    if (color.a == 0) return;
    const Size size = texture->contentSize() * director().contentScale();
    const Quad quad{{0, 0, size.width, size.height}, box};
    renderer.drawTexture(*texture, {&quad, 1}, transform, color, shader);
  }
};

// What all effects are made of, painted once in white and tinted when drawn: "glow", "ring", "spark",
// "slash", "flame", "shard", "bolt", "ray", "puff", "plus". Other names are symbols in their own colours,
// golden ones or, as "drop:blue", of another tone. 100 units across, with the origin in the middle.
const Stamp& effectStamp(const std::string& shape);

}  // namespace engine
