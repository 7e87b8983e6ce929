/*
 * Brackets the drawing of a subtree with a push and a pop on the renderer, for a rectangle or a
 * stencil, and returns early only before the push, so that the two stay paired.
 */
#include "engine/clip.h"

#include "engine/renderer.h"

namespace engine {

void ClipLayer::visit(Renderer& renderer, const DrawState& inherited) {
  if (!visible()) return;
  if (!clip) return Layer::visit(renderer, inherited);
  if (clip->width <= 0 || clip->height <= 0) return;
  const Point corner = ownState(inherited).transform.apply({0, 0}) + clip->origin();
  renderer.pushClip({corner.x, corner.y, clip->width, clip->height});
  Layer::visit(renderer, inherited);
  renderer.popClip();
}

ClippingNode::ClippingNode(std::shared_ptr<Sprite> stencil, double alphaThreshold)
    : mask(std::move(stencil)), threshold(alphaThreshold) {
  setCascadeOpacity(true);
}

void ClippingNode::onEnter() {
  Node::onEnter();
  // The stencil is held in a member and not added as a child, so entering is passed on by hand;
  // the check keeps one that already runs from entering twice.
  if (mask && !mask->isRunning()) static_cast<Node&>(*mask).onEnter();
}

void ClippingNode::onExit() {
  // The reverse of entering: the stencil leaves before the node does.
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
