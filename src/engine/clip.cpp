#include "engine/clip.h"

#include "engine/renderer.h"

namespace engine {

namespace {

// Draws something inside a rectangle that stands at the node's own origin and keeps its size.
template <typename Draw>
void drawClipped(Renderer& renderer, const DrawState& own, const std::optional<Rect>& clip, Draw draw) {
  if (!clip) {
    draw();
    return;
  }
  if (clip->width <= 0 || clip->height <= 0) return;
  Point corner = own.transform.apply({0, 0}) + clip->origin();
  renderer.pushClip({corner.x, corner.y, clip->width, clip->height});
  draw();
  renderer.popClip();
}

}  // namespace

void ClipLayer::visit(Renderer& renderer, const DrawState& inherited) {
  if (!visible()) return;
  drawClipped(renderer, ownState(inherited), clip, [&] { Layer::visit(renderer, inherited); });
}

void ClipSprite::visit(Renderer& renderer, const DrawState& inherited) {
  if (!visible()) return;
  drawClipped(renderer, ownState(inherited), clip, [&] { Sprite::visit(renderer, inherited); });
}

ClippingNode::ClippingNode(std::shared_ptr<Sprite> stencil, double alphaThreshold)
    : mask(std::move(stencil)), threshold(alphaThreshold) {
  setCascadeOpacity(true);
}

void ClippingNode::setStencil(std::shared_ptr<Sprite> stencil) {
  if (mask && mask->isRunning()) static_cast<Node&>(*mask).onExit();
  mask = std::move(stencil);
  if (mask && isRunning()) static_cast<Node&>(*mask).onEnter();
}

void ClippingNode::onEnter() {
  Node::onEnter();
  if (mask && !mask->isRunning()) static_cast<Node&>(*mask).onEnter();
}

void ClippingNode::onExit() {
  if (mask && mask->isRunning()) static_cast<Node&>(*mask).onExit();
  Node::onExit();
}

void ClippingNode::visit(Renderer& renderer, const DrawState& inherited) {
  if (!visible() || !mask) return;
  // The stencil cuts by its own opacity alone, however faint the node is.
  DrawState plain;
  plain.transform = ownState(inherited).transform;
  renderer.pushStencil([&] { mask->visit(renderer, plain); }, threshold);
  Node::visit(renderer, inherited);
  renderer.popStencil();
}

}  // namespace engine
