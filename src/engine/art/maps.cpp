#include <cmath>
#include <cstdio>

#include "engine/art/land.h"

// The maps of the campaign and of the crusade.
namespace engine::art {
namespace {

// The way across a map: the words "x y" of the order.
std::vector<Point> wayOf(const Order& order) {
  std::vector<Point> way;
  for (const std::string& word : order.words) {
    Point corner;
    if (std::sscanf(word.c_str(), "%lf %lf", &corner.x, &corner.y) == 2) way.push_back(corner);
  }
  return way;
}

// Whether something of that height would stand in the way.
bool blocks(const std::vector<Point>& way, Point foot, double high) {
  for (size_t corner = 1; corner < way.size(); ++corner) {
    for (double share : {0.0, 0.34, 0.67, 1.0}) {
      const Point at = way[corner - 1] + (way[corner] - way[corner - 1]) * share;
      if (std::fabs(at.x - foot.x) < 18 + high * 0.3 && at.y < foot.y + 14 && at.y > foot.y - high - 12) {
        return true;
      }
    }
  }
  return false;
}

// The trail that joins the stages of a chapter, upon its map.
void route(Canvas& canvas, const Order& order) {
  const std::vector<Point> way = wayOf(order);
  if (way.size() < 2) return;
  const Path trail = Path::line(way, 15);
  canvas.shadow(trail, rgb(0x3A2008, 120), 3, {0, 2});
  canvas.fill(Path::line(way, 17), rgb(0x7A5428, 190));
  canvas.fill(Path::line(way, 12), rgb(0xE8CB92));
  canvas.grain(trail, 0.05, 12, 8, 3);
  // Footprints, left and right in turn.
  double walked = 0;
  int step = 0;
  for (size_t corner = 1; corner < way.size(); ++corner) {
    const Point along = way[corner] - way[corner - 1];
    const double length = std::hypot(along.x, along.y);
    for (; walked < length; walked += 11, ++step) {
      const Point side = Point{-along.y, along.x} * ((step % 2 ? 2.6 : -2.6) / length);
      canvas.fill(Path::ellipse(way[corner - 1] + along * (walked / length) + side, 2, 1.6),
                  rgb(0x8A6236, 150));
    }
    walked -= length;
  }
}

// The map of a chapter: painted land on parchment.
void map(Canvas& canvas, const Order& order) {
  const std::vector<Point> way = wayOf(order);
  const Rect area = canvas.area();
  Dice dice("map" + order.name());
  const Land& land_ = landOf(order);
  const Light& light = lightOf(order);
  const Tone& paper = toneOf("parchment");
  const Color4 land = mix(land_.grass, paper.base, 0.42);
  canvas.fill(Path::rect(area),
              Ink::down(area, {mix(light.sky[0], paper.base, 0.35), mix(light.sky[1], paper.base, 0.45)}));
  canvas.grain(Path::rect(area), 0.05, 70, 6, 5);
  // A shore with shallow water around it.
  std::vector<Point> shore;
  const Point center{area.width / 2, area.height / 2};
  for (int step = 0; step < 22; ++step) {
    const double angle = step * 2 * 3.14159265 / 22;
    const double reach = dice.between(0.44, 0.54);
    shore.push_back(
        {center.x + std::cos(angle) * area.width * reach, center.y + std::sin(angle) * area.height * reach});
  }
  Path island = Path::blob(shore).straightened();
  if (way.size() > 1) island.add(Path::line(way, 120).straightened());
  canvas.stroke(island, 16, rgb(0xFFFFFF, 50));
  canvas.stroke(island, 7, rgb(0xFFFFFF, 80));
  canvas.fill(island.moved(0, 4), darker(land_.soil, 0.3));
  canvas.fill(island, Ink::down(area, {lighter(land, 0.12), land, darker(land, 0.08)}));
  canvas.pushClip(island);
  for (int patch = 0; patch < 9; ++patch) {
    const Point at{dice.between(0, area.width), dice.between(0, area.height)};
    canvas.fill(Path::ellipse(at, dice.between(50, 120), dice.between(24, 56)),
                faded(patch % 2 ? land_.soil : land_.leaf, 0.28));
  }
  std::vector<Point> river;
  for (int step = 0; step <= 8; ++step)
    river.push_back({area.width * (0.2 + step * 0.07) + dice.between(-30, 30), area.height * step / 8});
  canvas.fill(Path::line(river, 15), faded(darker(land_.soil, 0.1), 0.6));
  canvas.fill(Path::line(river, 10), mix(light.sky[0], rgb(0x6AB0D8), 0.5));
  // Far things first, so that near ones stand before them.
  for (int row = 0; row < 9; ++row) {
    const double y = area.height * (0.08 + row * 0.105);
    for (int each = 0; each < 7; ++each) {
      const Point foot{dice.between(20, area.width - 20), y + dice.between(-12, 12)};
      const double kind = dice.roll();
      if (blocks(way, foot, kind < 0.2 ? 40 : 24)) continue;
      if (kind < 0.2) {
        const double high = dice.between(28, 52);
        canvas.fill(
            Path::polygon(
                {{foot.x - high * 0.7, foot.y}, {foot.x, foot.y - high}, {foot.x + high * 0.7, foot.y}}),
            Ink::linear({foot.x - high, 0}, {foot.x + high, 0},
                        {lighter(land_.far, 0.2), darker(land_.far, 0.3)}));
        canvas.fill(Path::polygon({{foot.x - high * 0.19, foot.y - high * 0.72},
                                   {foot.x, foot.y - high},
                                   {foot.x + high * 0.19, foot.y - high * 0.72},
                                   {foot.x, foot.y - high * 0.64}}),
                    rgb(0xFFFFFF, 200));
      } else if (kind < 0.72) {
        drawTree(canvas, dice, foot, dice.between(18, 32), land_);
      }
    }
  }
  canvas.popClip();
  canvas.grain(Path::rect(area), 0.04, 40, 30, 8);
  // An open one goes on where another ends.
  if (order.has("open")) return canvas.fadeFromLeft(90);
  canvas.innerShadow(Path::rect(area), rgb(0x5A3410, 170), 34);
}

}  // namespace

const std::vector<NamedPainter>& mapPainters() {
  static const std::vector<NamedPainter> painters{{"map", map}, {"route", route}};
  return painters;
}

}  // namespace engine::art
