#pragma once

#include "engine/scene.h"
#include "engine/sprite.h"

namespace engine {

// Shows its children only inside a rectangle of fixed size that stands at the node's own origin plus (x, y).
// It moves with the node but follows no scale or turn: who zooms such a node scales the rectangle along.
// Without width or height everything is hidden. Nested rectangles intersect.
class ClipLayer : public Layer {
 public:
  void setClipRect(const Rect& rect) { clip = rect; }
  const std::optional<Rect>& clipRect() const { return clip; }
  void visit(Renderer& renderer, const DrawState& inherited) override;

 private:
  std::optional<Rect> clip;
};

// Shows its children where the stencil's picture is more opaque than a threshold. The stencil stands in this
// node's space and follows all transforms.
class ClippingNode : public Node {
 public:
  explicit ClippingNode(std::shared_ptr<Sprite> stencil, double alphaThreshold = 0.5);
  const std::shared_ptr<Sprite>& stencil() const { return mask; }
  void visit(Renderer& renderer, const DrawState& inherited) override;

 protected:
  void onEnter() override;
  void onExit() override;

 private:
  std::shared_ptr<Sprite> mask;
  double threshold;
};

}  // namespace engine
