#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/clip.h"
#include "engine/director.h"
#include "view/geometry.h"
#include "view/resources.h"
#include "view/sight.h"

// What the windows of different shapes show of the screen, and what they cut off.
namespace qv::ui::shapes {

// Those that players have; two of them crop the screen, one at its sides and one above and below.
inline constexpr Size windows[] = {{1280, 768}, {1440, 960}, {1920, 1080}, {2520, 1080}};

// What the window shows of the screen.
inline Rect shownPart() {
  const DisplayVertex edges = getDisplayVertex();
  return {edges.left, edges.bottom, edges.right - edges.left, edges.top - edges.bottom};
}

inline double right(const Rect& area) {
  return area.x + area.width;
}
inline double top(const Rect& area) {
  return area.y + area.height;
}
inline double surface(const Rect& area) {
  return area.width * area.height;
}

// How far something reaches over the left or the right side of an area.
inline double overhang(const Rect& what, const Rect& area) {
  return std::max(area.x - what.x, right(what) - right(area));
}

// How far something is cut off that belongs on the screen. What lies beyond it waits there for its time.
inline double lost(const Rect& area) {
  const Rect window = shownPart();
  if (surface(area.intersection({0, 0, visibleSize().width, visibleSize().height})) == 0) return 0;
  return std::max({overhang(area, window), window.y - area.y, top(area) - top(window)});
}

// The buttons that the window cuts off, a line for each. Those in lists and on maps can be scrolled into
// sight.
inline void findLostButtons(const Node& node, std::vector<std::string>& found) {
  constexpr double rim = 3;
  const auto* clip = dynamic_cast<const engine::ClipLayer*>(&node);
  if (!node.visible() || (clip && clip->clipRect())) return;
  if (node.isButton() && node.opacity() > 0) {
    const Rect& touched = node.messageRect();
    const Size size = node.contentSize();
    const Rect area = onScreen(node, surface(touched) > 0 ? touched : Rect{0, 0, size.width, size.height});
    if (lost(area) > rim && area.width < shownPart().width)
      found.push_back("the button \"" + node.name() + "\" loses " + std::to_string(int(lost(area))) +
                      " points in a window of " + engine::textOf(engine::director().frameSize()));
  }
  for (const NodePtr& child : node.children()) findLostButtons(*child, found);
}

// Of what is on the screen, first as it was opened and then in a window of each shape.
inline std::vector<std::string> lostButtons() {
  std::vector<std::string> lost;
  findLostButtons(*engine::director().runningScene(), lost);
  for (const Size& window : windows) {
    engine::director().setFrameSize(window);
    findLostButtons(*engine::director().runningScene(), lost);
  }
  return lost;
}

}  // namespace qv::ui::shapes
