#pragma once

#include <functional>
#include <optional>

#include "view/resources.h"

// Where things are on the screen, and whether a finger is on them. Points are in screen coordinates.
namespace qv {

struct DisplayVertex {
  double left = 0, right = 800, top = 480, bottom = 0;
};
// The part of the 800 by 480 design space that the device really shows.
DisplayVertex getDisplayVertex();
// The width and height of the window in points; centred things stand at half of it.
Size visibleSize();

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
