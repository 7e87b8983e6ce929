#pragma once

#include <optional>

#include "engine/touch.h"
#include "view/resources.h"

// How the map of the hub moves, without its pictures.
namespace qv::ui {

// Where the layers stand when the top one stands at a place. Those behind it go less far.
struct MapPositions {
  double top = 0, middle = 0, bottom = 0, verytop = 0;
};
struct MapBounds {
  double min = 0;
  double max = 0;

  double clamp(double x) const;
  MapPositions at(double x) const;
};

// A finger on the map, by the clock of the hub. It drags once it has gone a little way, and a quick flick
// lets the map glide on.
class MapDrag {
 public:
  void began(Point point, double mapX, double clock);
  // Where the map goes with the finger; nothing while it stays.
  std::optional<double> moved(Point point, double clock);
  // How far the map glides on after the finger has left it.
  double ended(double clock);

 private:
  Point start, last;
  double startX = 0;
  double lastEvent = 0;
  double lastDrag = 0;
  double speed = 0;
  bool dragging = false;
};

inline constexpr double glideTime = 0.6;

}  // namespace qv::ui
