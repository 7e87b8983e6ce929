/*
 * Measures how much of what matters on the screen an overlay would cover. The constructor looks
 * through the top scene once and keeps weighted rectangles; the queries add up the share of each
 * that a given area hides. Without a scene the list starts empty, and only added subjects count.
 */
#include "screens/tutorial/clearview.h"

#include <algorithm>

#include "engine/director.h"
#include "screens/tutorial/steplayer.h"
#include "view/sight.h"

namespace qv::tutorial {

namespace {

// Larger pictures are boards and landscapes, lower ones bars and lines.
bool isWorthSeeing(const Rect& picture) {
  constexpr double largest = 20000, lowest = 15;
  // A 50 by 50 icon passes; 200 by 100 reaches 20000 and fails, and so does a bar 15 high.
  return picture.width * picture.height < largest && std::min(picture.width, picture.height) > lowest;
}

// So much of a picture that it is no longer known at a glance.
double quarter(const Rect& area) {
  return area.width * area.height / 4;
}

}  // namespace

ClearView::ClearView() {
  const auto screen = engine::director().topScene();
  if (!screen) return;
  Sight sight;
  // The lesson's own layers are no part of what it may hide.
  sight.ignores = [](const Node& node) { return dynamic_cast<const StepLayer*>(&node) != nullptr; };
  sight.visit(*screen);
  for (const Drawn& one : sight.drawn) {
    const Rect seen = one.seen();
    if (seen.width <= 0 || seen.height <= 0) continue;
    if (one.isText) {
      constexpr double worth = 2, readable = 2;  // letters that may be missing
      // With letters of 20 the loss is complete at 2 * 20 * 20 = 800, however long the text is.
      things.push_back({seen, worth, readable * one.letters * one.letters, true});
    } else if (isWorthSeeing(one.area)) {
      // The whole picture decides whether it counts, but only the part in sight can be lost.
      things.push_back({seen, 1, quarter(seen)});
    }
  }
  constexpr Size figure{50, 80};
  for (const Point& feet : sight.figures) {
    const Rect place{feet.x - figure.width / 2, feet.y, figure.width, figure.height};
    things.push_back({place, 1, quarter(place)});
  }
}

void ClearView::addSubject(const Rect& area) {
  constexpr double worth = 1000, ring = 55, gap = 10;
  // These are half sizes: an area 40 wide gives 20 + 10, so the ring's 55 wins; one 200 wide gives
  // 110.
  const double width = std::max(area.width / 2 + gap, ring), height = std::max(area.height / 2 + gap, ring);
  const Point middle{area.x + area.width / 2, area.y + area.height / 2};
  const Rect place{middle.x - width, middle.y - height, 2 * width, 2 * height};
  things.push_back({place, worth, quarter(place)});
}

double ClearView::Thing::hiddenBy(const Rect& other) const {
  const Rect common = area.intersection(other);
  // A 40 by 40 icon has a lost of 400: hiding 200 counts as 0.5, hiding 400 or more as 1.
  return worth * std::min(1.0, common.width * common.height / lost);
}

double ClearView::hiddenBy(const Rect& area) const {
  double hidden = 0;
  for (const Thing& thing : things) hidden += thing.hiddenBy(area);
  return hidden;
}

double ClearView::wordsHiddenBy(const Rect& area) const {
  double hidden = 0;
  for (const Thing& thing : things) {
    if (thing.isText) hidden += thing.hiddenBy(area);
  }
  return hidden;
}

}  // namespace qv::tutorial
