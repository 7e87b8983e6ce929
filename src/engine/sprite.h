#pragma once

#include <optional>
#include <span>

#include "engine/node.h"
#include "engine/texture.h"

namespace engine {

// Shows a picture. Anchored at its centre. Without a frame it is an empty container.
class Sprite : public Node {
 public:
  explicit Sprite(SpriteFramePtr frame = nullptr);

  const SpriteFramePtr& frame() const { return picture; }
  // The content size follows the new frame; scale and place stay.
  virtual void setFrame(SpriteFramePtr frame);
  // Shows a part of the texture, in points from its upper left; the content size follows.
  void setTextureRect(const Rect& rect);
  void setFlipX(bool flip) { flippedX = flip; }
  void setFlipY(bool flip) { flippedY = flip; }

  // Draws through a named shader (shader.h); the empty name is the default one.
  void setShader(std::string name, double blurRadius = 0);
  const std::string& shader() const { return shaderName; }
  double blurRadius() const { return blur; }

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;

  // Draws a part of the frame, both in points: the source from its upper left, the target in the node's
  // space.
  struct Piece {
    Rect source;
    Rect target;
  };
  void drawPieces(Renderer& renderer, const DrawState& state, std::span<const Piece> pieces);

 private:
  SpriteFramePtr picture;
  std::string shaderName;
  double blur = 0;
  bool flippedX = false;
  bool flippedY = false;
};

// A picture whose middle stretches to any content size while its borders keep theirs.
class NineSlice : public Sprite {
 public:
  // The insets are the rectangle that stretches, in points from the upper left; by default the middle third.
  explicit NineSlice(SpriteFramePtr frame = nullptr, std::optional<Rect> insets = std::nullopt);
  // Keeps the content size, unless there was none.
  void setFrame(SpriteFramePtr frame) override;

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;

 private:
  std::optional<Rect> middle;
};

// A background with sprites drawn upon it, all through the shader of the whole. The sprites' positions are
// points from the upper left of the scaled background, y down.
class MultiSprite : public Sprite {
 public:
  using Sprite::Sprite;
  void setBackgroundScale(double scale);
  void setMultiSprite(std::vector<std::shared_ptr<Sprite>> sprites);

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;

 private:
  std::vector<std::shared_ptr<Sprite>> layers;
};

}  // namespace engine
