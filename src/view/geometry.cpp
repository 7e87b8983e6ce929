/*
 * Turns places of nodes and of the window into screen coordinates and tests points against them.
 * `getNodeSize` finds a node's rectangle, on which `containsPoint` builds; the rectangle and
 * circle tests take shapes in a node's own coordinates instead.
 */
#include "view/geometry.h"

#include "engine/director.h"
#include "host/log.h"
#include "view/app.h"

namespace qv {

// The same margin is taken off on both sides: a screen of 800 by 480 with a visible origin of (40,
// 0) gives left 40, right 760, top 480, bottom 0.
DisplayVertex getDisplayVertex() {
  const Point cropped = engine::director().visibleOrigin();
  const Size screen = visibleSize();
  return {cropped.x, screen.width - cropped.x, screen.height - cropped.y, cropped.y};
}

void keepAtEdges(const NodePtr& node, EdgePlace place) {
  if (!node) return;
  engine::director().followWindow(
      node, [place = std::move(place)](Node& held) { held.setPosition(place(getDisplayVertex())); });
}

std::optional<Rect> getNodeSize(const NodePtr& node, bool useMessageRect) {
  if (!node || !node->parent()) return std::nullopt;
  // A position counts in the parent's coordinates, so the parent converts it.
  Point place = node->parent()->convertToWorld(node->position());
  Size size = node->contentSize();
  const Rect& area = node->messageRect();
  if (useMessageRect && area.width != 0 && area.height != 0) {
    size = area.size();
    place.y += area.y;
  }
  // A size of 100 by 50 at scale 2, anchored in its middle at (200, 100), gives a rectangle of 200
  // by 100 from (100, 50).
  double width = size.width * node->scaleX();
  double height = size.height * node->scaleY();
  // Layers stand by their corner, not by their anchor.
  Point anchor = node->standsByCorner() ? Point{} : node->anchor();
  return Rect{place.x - anchor.x * width, place.y - anchor.y * height, width, height};
}

bool containsPoint(const NodePtr& node, Point point) {
  std::optional<Rect> rect = getNodeSize(node, true);
  return rect && rect->contains(point);
}

bool isPointInRect(const Rect& rect, Point point, const NodePtr& node) {
  Point origin = node ? node->convertToWorld(rect.origin()) : rect.origin();
  return Rect{origin.x, origin.y, rect.width, rect.height}.contains(point);
}

bool isPointInCircle(Point center, double radius, Point point, const NodePtr& node) {
  if (node) {
    center = node->convertToWorld(center);
    // The smaller scale counts: radius 10 at scales 2 and 1.5 becomes 15.
    radius *= std::min(node->scaleX(), node->scaleY());
  }
  return distance(point, center) <= radius;
}

bool checkVisible(const NodePtr& node) {
  return node && node->visibleInTree();
}

Size swapSizewh(Size size) {
  return {size.height, size.width};
}

// Each cast keeps the lowest eight bits: 0xFBCE10 gives 251, 206, 16.
Color3 toColor3(int hex) {
  return {static_cast<uint8_t>(hex >> 16), static_cast<uint8_t>(hex >> 8), static_cast<uint8_t>(hex)};
}

std::shared_ptr<Layer> setKeyBack(const NodePtr& node, std::function<void()> handler) {
  if (!node) return nullptr;
  host::KorvaxLog("[tools|setKeyBack] start");
  if (!handler) {
    handler = [] {
      host::KorvaxLog("[tools|setKeyBack] back");
      popScene();
    };
  }
  auto layer = make<Layer>();
  layer->setKeyHandler([handler = std::move(handler)](std::string_view event) {
    if (event == "backClicked") handler();
  });
  node->addChild(layer);
  return layer;
}

}  // namespace qv
