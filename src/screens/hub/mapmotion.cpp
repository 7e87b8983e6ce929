/*
 * Turns the movement of a finger into places for the map. MapDrag takes began, then moved for the
 * way gone, then ended for the glide that is left, while MapBounds limits a place and derives the
 * other layers from it by fixed coefficients.
 */
#include "screens/hub/mapmotion.h"

#include <algorithm>

#include "screens/hub/mainres.h"

namespace qv::ui {

using namespace mainres;

double MapBounds::clamp(double x) const {
  // With min above max the lower limit becomes max too, as std::clamp needs lower <= upper, and
  // the result is max.
  return std::clamp(x, std::min(min, max), max);
}

MapPositions MapBounds::at(double x) const {
  x = clamp(x);
  return {x, sea_coefficient * x, sky_coefficient * x, verytop_coefficient * x};
}

void MapDrag::began(Point point, double mapX, double clock) {
  start = last = point;
  startX = mapX;
  lastEvent = lastDrag = clock;
  speed = 0;
  dragging = false;
}

std::optional<double> MapDrag::moved(Point point, double clock) {
  const double dt = clock - lastEvent;
  if (point == last || dt <= 0) return std::nullopt;
  const double now = (point.x - last.x) / dt;
  const Point way = point - start;
  last = point;
  lastEvent = clock;
  if (way.x * way.x + way.y * way.y > drag_mode_judge_range) dragging = true;
  if (!dragging) return std::nullopt;
  // A finger that turns back begins anew.
  speed = speed * now > 0 ? (speed + now) / 2 : now;
  lastDrag = clock;
  return startX + way.x;
}

double MapDrag::ended(double clock) {
  constexpr double restsAfter = 0.05;
  constexpr double glide = 0.3;
  if (clock - lastDrag > restsAfter) speed = 0;
  return speed * glide;
}

}  // namespace qv::ui
