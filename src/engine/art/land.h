#pragma once

#include "engine/art/painter.h"

// What landscapes and maps share: the colours of places, the light upon them, and what grows there.
namespace engine::art {

// A kind of place, in its colours by day.
struct Land {
  std::string_view word;
  Color4 far;    // what closes the view
  Color4 near;   // what stands before it
  Color4 grass;  // the ground
  Color4 soil;   // paths and bare places
  Color4 leaf;
  bool pines = false;
};

// A time of day, the weather, or the lamps below ground.
struct Light {
  enum class Body { None, Sun, Moon, Lightning };

  std::string_view word;
  std::vector<Color4> sky;  // from above down to the horizon
  Color4 cloud;
  Color4 air;        // what all colours are mixed with,
  double thickness;  // and how much
  Color4 lamp;
  Body body = Body::Sun;
};

// What the words of the order, else the picture's name, speak of: the wood by day when they speak of nothing.
const Land& landOf(const Order& order);
const Light& lightOf(const Order& order);
Land lit(Land land, const Light& light);

void drawSky(Canvas& canvas, Dice& dice, const Light& light, double horizon);
// A row of mountains with snow on their tops.
void drawMountains(Canvas& canvas, Dice& dice, double base, double high, Color4 color, Color4 snow);
// A row of hills across the picture; they fade towards their feet.
void drawHills(Canvas& canvas, Dice& dice, double top, double high, double length, Color4 color, Color4 foot);
void drawTree(Canvas& canvas, Dice& dice, Point foot, double high, const Land& land);

}  // namespace engine::art
