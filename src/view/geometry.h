#pragma once

#include <functional>
#include <optional>

#include "view/resources.h"

// Where things are on the screen, and whether a finger is on them. Points are in screen coordinates.
namespace qv {

struct DisplayVertex {
  double left = 0, right = 800, top = 480, bottom = 0;
};
// The part of the screen that the window really shows. It changes with the window's size.
DisplayVertex getDisplayVertex();
// Places a node by the edges of that part, now and whenever they move.
using EdgePlace = std::function<Point(const DisplayVertex&)>;
void keepAtEdges(const NodePtr& node, EdgePlace place);
// The screen in points, the same in every window; centred things stand at half of it.
constexpr Size visibleSize() {
  return engine::screenSize;
}

// The node's rectangle on the screen, by its own scale; nothing for a node that is gone or has no parent.
std::optional<Rect> getNodeSize(const NodePtr& node, bool useMessageRect = false);
bool containsPoint(const NodePtr& node, Point point);
bool isPointInRect(const Rect& rect, Point point, const NodePtr& node = nullptr);
bool isPointInCircle(Point center, double radius, Point point, const NodePtr& node = nullptr);
// True when the node and everything above it are visible.
bool checkVisible(const NodePtr& node);
Size swapSizewh(Size size);
Color3 toColor3(int hex);

// A layer that hears the back key; without a handler it pops the current screen.
std::shared_ptr<Layer> setKeyBack(const NodePtr& node, std::function<void()> handler = {});

}  // namespace qv
