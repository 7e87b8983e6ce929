#pragma once

#include <string>

#include "engine/texture.h"

namespace qv {

// Puts a picture of a known size under a path, so that tests do not hang on the art.
inline void providePicture(const std::string& path, double width, double height) {
  auto texture = std::make_shared<engine::Texture>(path, static_cast<int>(width), static_cast<int>(height));
  engine::spriteFrameCache().add(
      path, std::make_shared<engine::SpriteFrame>(texture, engine::Rect{0, 0, width, height}));
}

}  // namespace qv
