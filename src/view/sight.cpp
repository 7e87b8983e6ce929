/*
 * Walks a tree of nodes in drawing order and notes what shows of it. Sight::visit carries opacity
 * and clip window down the tree, and Sight::add turns a single node into entries, measured on the
 * screen by onScreen. The lists grow from one visit to the next, and only a colour layer as large
 * as the screen empties them.
 */
#include "view/sight.h"

#include <algorithm>

#include "engine/clip.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "view/geometry.h"

namespace qv {

namespace {

// Only moves the window to the layer's place, so it is exact for layers that are neither scaled
// nor turned: origin (100, 50) and a clip at (10, 0) give (110, 50).
std::optional<Rect> clipOf(const Node& node) {
  const auto* layer = dynamic_cast<const engine::ClipLayer*>(&node);
  if (!layer || !layer->clipRect()) return std::nullopt;
  const Rect& clip = *layer->clipRect();
  const Point origin = node.convertToWorld({});
  return Rect{origin.x + clip.x, origin.y + clip.y, clip.width, clip.height};
}

// Rays and glows have no edge that words could leave.
bool isLight(const std::string& path) {
  return path.find("light") != std::string::npos || path.find("shine") != std::string::npos;
}

// Effects are built in the same way.
bool isFigure(const Node& node) {
  const auto* player = dynamic_cast<const AnimationPlayer*>(&node);
  return player && player->resource().ends_with(".cha");
}

}  // namespace

void Sight::visit(const Node& node, double inherited, std::optional<Rect> clip) {
  if (!node.visible() || (ignores && ignores(node))) return;
  const double opacity = inherited * node.opacity() / 255;
  // Without cascading, children get what the node itself inherited: at opacity 51 under 1 the node
  // shows at 0.2, its children still at 1.
  const double handedDown = node.cascadesOpacity() ? opacity : inherited;
  if (auto window = clipOf(node)) clip = clip ? clip->intersection(*window) : *window;
  auto child = node.children().begin();
  const auto end = node.children().end();
  // Children below zero are drawn before their parent. Stopping at the first other one relies on
  // children being sorted by z.
  for (; child != end && (*child)->z() < 0; ++child) visit(**child, handedDown, clip);
  add(node, opacity, clip);
  for (; child != end; ++child) visit(**child, handedDown, clip);
}

void Sight::add(const Node& node, double opacity, const std::optional<Rect>& clip) {
  const Rect whole{0, 0, node.contentSize().width, node.contentSize().height};
  if (dynamic_cast<const engine::ColorLayer*>(&node)) {
    // What lies below the shade of a window is no neighbour of what lies upon it.
    const Rect area = onScreen(node, whole);
    // Stands before the test for faintness, so even a faint layer of this size empties the lists.
    if (area.width >= visibleSize().width && area.height >= visibleSize().height) {
      drawn.clear();
      figures.clear();
    }
  }
  if (opacity < faintest) return;
  if (isFigure(node)) figures.push_back(node.convertToWorld({}));
  if (auto label = dynamic_cast<const Label*>(&node)) {
    if (label->text().find_first_not_of(" \n") == std::string::npos) return;
    // Without the air above and below the letters.
    Rect words = label->textRect();
    // At size 20 the bottom rises by 2 and the height shrinks by 7, which takes 5 off the top.
    words.y += label->shownSize() * 0.1;
    words.height -= label->shownSize() * 0.35;
    // An area without width measures the letters as shown: size 20 in a node scaled by 2 gives 40.
    const double letters = onScreen(node, {0, 0, 0, label->shownSize()}).height;
    drawn.push_back({label->text(), true, onScreen(node, words), clip, letters, label->isCut()});
  } else if (auto sprite = dynamic_cast<const Sprite*>(&node); sprite && sprite->frame()) {
    const std::string& path = sprite->frame()->texture->path();
    if (!isLight(path)) drawn.push_back({path, false, onScreen(node, whole), clip});
  }
}

// Takes the extremes of all four corners, because turning can make any of them the lowest: 10 by 4
// turned by 90 degrees becomes 4 by 10.
Rect onScreen(const Node& node, const Rect& area) {
  const engine::Transform toWorld = node.toWorld();
  Point low = toWorld.apply(area.origin());
  Point high = low;
  const double right = area.x + area.width, top = area.y + area.height;
  for (const Point& corner : {Point{right, area.y}, {area.x, top}, {right, top}}) {
    const Point place = toWorld.apply(corner);
    low = {std::min(low.x, place.x), std::min(low.y, place.y)};
    high = {std::max(high.x, place.x), std::max(high.y, place.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace qv
