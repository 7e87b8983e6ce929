#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "engine/art/painter.h"

// What symbols are drawn with.
namespace engine::art {

using Points = std::vector<Point>;

// A drawing on a sheet of 100 by 100, made of parts in their colours. All symbols get the same hand: a dark
// line around the whole, light from above, a soft shadow below.
class Sketch {
 public:
  Sketch(Canvas& canvas, const Rect& area, const Tone& tone) : tone(tone), canvas(canvas) {
    const double side = std::min(area.width, area.height);
    toArea = {
        side / 100, 0, 0, side / 100, area.x + (area.width - side) / 2, area.y + (area.height - side) / 2};
  }

  void part(const Path& path, Color4 color) {
    parts.push_back({path.transformed(toArea).straightened(), color});
  }
  void shape(Points points, Color4 color) { part(Path::polygon(std::move(points)), color); }
  void round(Point center, double radius, Color4 color) { part(Path::circle(center, radius), color); }
  void box(Rect rect, double radius, Color4 color) { part(Path::roundRect(rect, radius), color); }
  void rod(Points points, double width, Color4 color) { part(Path::line(points, width), color); }
  void turn(double degrees) {
    for (Part& each : parts) each.path = each.path.turned(degrees, toArea.apply({50, 50}));
  }

  void finish() {
    const double unit = toArea.a;
    Path all;
    for (const Part& each : parts) all.add(each.path);
    canvas.shadow(all, rgb(0x000000, 110), 5 * unit, {0, 4 * unit});
    for (const Part& each : parts) canvas.stroke(each.path, 9 * unit, mix(tone.deep, rgb(0x1C0E0C), 0.5));
    for (const Part& each : parts) {
      const Rect bounds = each.path.bounds();
      canvas.fill(each.path,
                  Ink::down(bounds, {lighter(each.color, 0.35), each.color, darker(each.color, 0.3)}));
      canvas.innerShadow(each.path, rgb(0xFFFFFF, 150), 3 * unit, {0, 3 * unit});
    }
  }

  const Tone& tone;

 private:
  struct Part {
    Path path;
    Color4 color;
  };
  Canvas& canvas;
  Transform toArea;
  std::vector<Part> parts;
};

constexpr Color4 steel = rgb(0xC9D3DE);
constexpr Color4 gold = rgb(0xF2BC3C);
constexpr Color4 leather = rgb(0x9A6236);
constexpr Color4 paper = rgb(0xF3E2B8);
constexpr Color4 ink = rgb(0x6B4426);
constexpr Color4 bone = rgb(0xF1EBDD);

using Drawings = std::map<std::string, void (*)(Sketch&), std::less<>>;
// Food, and gear that is neither a common weapon nor common clothing.
const Drawings& wares();

}  // namespace engine::art
