#include <cmath>
#include <cstdio>

#include "engine/art/brush.h"

// Landscapes, maps and buildings.
namespace engine::art {
namespace {

constexpr Color4 dark = rgb(0x26141A);

// The colours of a region.
struct Region {
  const char* word;
  std::vector<Color4> sky;
  Color4 far;
  Color4 near;
  Color4 grass;
  Color4 soil;
  Color4 leaf;
  bool pines;
  bool night;
};

const std::vector<Region>& regions() {
  static const std::vector<Region> all{{"forest",
                                        {rgb(0x5FA8DC), rgb(0xBFE4E8), rgb(0xFCEFC8)},
                                        rgb(0x8FB6C0),
                                        rgb(0x5E9660),
                                        rgb(0x8DBB50),
                                        rgb(0xB98F56),
                                        rgb(0x4C8A38),
                                        false,
                                        false},
                                       {"snow",
                                        {rgb(0x7A9CCC), rgb(0xC8DCEE), rgb(0xF6F4F0)},
                                        rgb(0xA8BCD4),
                                        rgb(0x8AA4BC),
                                        rgb(0xE6EEF4),
                                        rgb(0xB4C4D4),
                                        rgb(0x5A8490),
                                        true,
                                        false},
                                       {"desert",
                                        {rgb(0xE8A05C), rgb(0xF8D08C), rgb(0xFFF0C4)},
                                        rgb(0xD8A070),
                                        rgb(0xC08050),
                                        rgb(0xE8C078),
                                        rgb(0xC89050),
                                        rgb(0x90A050),
                                        false,
                                        false},
                                       {"lava",
                                        {rgb(0x3A1420), rgb(0x8A2A20), rgb(0xF08030)},
                                        rgb(0x6A2A2A),
                                        rgb(0x4A2226),
                                        rgb(0x6E4238),
                                        rgb(0x3E2220),
                                        rgb(0x542A26),
                                        true,
                                        true},
                                       {"night",
                                        {rgb(0x1A1638), rgb(0x4A3A6E), rgb(0xB0688A)},
                                        rgb(0x5A4A78),
                                        rgb(0x3E3A60),
                                        rgb(0x4E6A5E),
                                        rgb(0x5A4A48),
                                        rgb(0x2E4E4A),
                                        true,
                                        true},
                                       {"dusk",
                                        {rgb(0x54508C), rgb(0xD87868), rgb(0xFFD088)},
                                        rgb(0xA87890),
                                        rgb(0x7A6078),
                                        rgb(0x9A9A50),
                                        rgb(0xA07848),
                                        rgb(0x5E7038),
                                        false,
                                        false},
                                       {"swamp",
                                        {rgb(0x5A7A6A), rgb(0xA0B890), rgb(0xE0DCA0)},
                                        rgb(0x7A9A80),
                                        rgb(0x5A7A58),
                                        rgb(0x7E9448),
                                        rgb(0x6E6438),
                                        rgb(0x4A6A34),
                                        false,
                                        false},
                                       {"dawn",
                                        {rgb(0x6A8AD0), rgb(0xF0B0A0), rgb(0xFFE8B0)},
                                        rgb(0xA8A0C0),
                                        rgb(0x7A9A88),
                                        rgb(0x9ABE58),
                                        rgb(0xBE9458),
                                        rgb(0x588E3C),
                                        false,
                                        false}};
  return all;
}

// The region that the words or the name speak of, else one by chance.
const Region& regionOf(const Order& order) {
  for (const Region& region : regions()) {
    if (order.has(region.word) || order.name().find(region.word) != std::string::npos) return region;
  }
  // Numbered grounds take the regions in turn.
  const std::string name = order.name();
  const size_t digits = name.find_last_not_of("0123456789") + 1;
  const int number =
      digits < name.size() ? std::atoi(name.substr(digits).c_str()) : Dice("region" + name).below(64);
  return regions()[size_t(number + 7) % regions().size()];
}

// A row of hills across the picture; they fade towards their feet.
void hills(Canvas& canvas, Dice& dice, double top, double high, double length, Color4 color, Color4 foot) {
  const Rect area = canvas.area();
  std::vector<Point> points{{-40, area.height + 30}};
  for (double x = -40; x < area.width + length; x += length * dice.between(0.35, 0.65)) {
    points.push_back({x, top + high * dice.between(0, 1)});
  }
  points.push_back({area.width + 40, top + high * 0.5});
  points.push_back({area.width + 40, area.height + 30});
  canvas.fill(Path::blob(points), Ink::down({0, top, 1, high * 3.2}, {color, foot}));
}

void mountains(Canvas& canvas, Dice& dice, double base, double high, Color4 color, Color4 snow) {
  const Rect area = canvas.area();
  for (double x = -60; x < area.width + 60; x += high * dice.between(0.5, 0.95)) {
    const double top = base - high * dice.between(0.55, 1);
    const double half = (base - top) * dice.between(0.7, 0.95);
    const double lean = dice.between(-0.15, 0.15) * half;
    const Point peak{x + lean, top};
    canvas.fill(Path::polygon({{x - half, base}, peak, {x + half, base}}),
                Ink::down({0, top, 1, base - top}, {lighter(color, 0.12), mix(color, snow, 0.35)}));
    canvas.fill(
        Path::polygon(
            {peak, {x + half, base}, {x + half * 0.15, base}, {x + half * 0.2, top + (base - top) * 0.5}}),
        faded(darker(color, 0.35), 0.5));
    canvas.fill(Path::polygon({peak,
                               {x + lean + half * 0.26, top + (base - top) * 0.28},
                               {x + lean + half * 0.08, top + (base - top) * 0.22},
                               {x + lean - half * 0.06, top + (base - top) * 0.32},
                               {x + lean - half * 0.24, top + (base - top) * 0.25}}),
                faded(snow, 0.85));
  }
}

void tree(Canvas& canvas, Dice& dice, Point foot, double high, const Region& region) {
  canvas.fill(Path::ellipse({foot.x + high * 0.05, foot.y}, high * 0.3, high * 0.06), rgb(0x000000, 60));
  canvas.fill(Path::polygon({{foot.x - high * 0.05, foot.y},
                             {foot.x - high * 0.03, foot.y - high * 0.5},
                             {foot.x + high * 0.03, foot.y - high * 0.5},
                             {foot.x + high * 0.06, foot.y}}),
              darker(region.soil, 0.45));
  const Color4 leaf = mix(region.leaf, region.grass, dice.between(0, 0.4));
  if (region.pines) {
    for (int tier = 0; tier < 3; ++tier) {
      const double y = foot.y - high * (0.2 + tier * 0.24);
      const double half = high * (0.27 - tier * 0.06);
      canvas.fill(
          Path::polygon({{foot.x - half, y}, {foot.x, y - high * 0.38}, {foot.x + half, y}}),
          Ink::linear({foot.x - half, 0}, {foot.x + half, 0}, {lighter(leaf, 0.25), darker(leaf, 0.3)}));
    }
    return;
  }
  Path crown;
  for (int bush = 0; bush < 5; ++bush) {
    const double angle = bush * 1.257 + dice.between(-0.3, 0.3);
    crown.add(Path::circle(
        {foot.x + std::cos(angle) * high * 0.17, foot.y - high * 0.66 + std::sin(angle) * high * 0.14},
        high * dice.between(0.15, 0.21)));
  }
  crown.add(Path::circle({foot.x, foot.y - high * 0.66}, high * 0.2));
  canvas.fill(crown.moved(high * 0.015, high * 0.03), darker(leaf, 0.35));
  canvas.fill(crown,
              Ink::linear({foot.x - high * 0.25, foot.y - high}, {foot.x + high * 0.25, foot.y - high * 0.4},
                          {lighter(leaf, 0.32), leaf, darker(leaf, 0.22)}));
}

void sky(Canvas& canvas, Dice& dice, const Region& region, double horizon) {
  const Rect area = canvas.area();
  canvas.fill(Path::rect({0, 0, area.width, horizon + 40}), Ink::down({0, 0, 1, horizon}, region.sky));
  const Point sun{area.width * dice.between(0.6, 0.85), horizon * 0.35};
  const double size = horizon * (region.night ? 0.13 : 0.17);
  canvas.fill(Path::circle(sun, size * 4),
              Ink::radial(sun, size * 4, {rgb(0xFFF6D0, region.night ? 110 : 170), rgb(0xFFF0C0, 0)}));
  canvas.fill(Path::circle(sun, size), region.night ? rgb(0xF4F0E0) : rgb(0xFFF8DC, 235));
  if (region.night) {
    for (int star = 0; star < 60; ++star) {
      canvas.fill(
          Path::circle({dice.between(0, area.width), dice.between(0, horizon * 0.6)}, dice.between(0.4, 1.3)),
          rgb(0xFFFFFF, 170));
    }
  }
  for (int cloud = 0; cloud < int(area.width / 140); ++cloud) {
    drawCloud(canvas, {dice.between(0, area.width), horizon * dice.between(0.12, 0.62)},
              area.height * dice.between(0.13, 0.27), region.night ? rgb(0xC0A8D0, 60) : rgb(0xFFFFFF, 190));
  }
}

// A landscape with an open field in front, where fights take place.
void ground(Canvas& canvas, const Order& order) {
  const Region& region = regionOf(order);
  Dice dice("ground" + order.name());
  const Rect area = canvas.area();
  const double horizon = area.height * 0.4;
  sky(canvas, dice, region, horizon);
  mountains(canvas, dice, horizon + 12, area.height * 0.25, region.far, region.sky.back());
  hills(canvas, dice, horizon - 22, 24, 240, mix(region.far, region.near, 0.6), region.near);
  for (int each = 0; each < 26; ++each) {
    tree(canvas, dice, {dice.between(-10, area.width + 10), horizon + dice.between(2, 12)},
         dice.between(24, 44), region);
  }
  hills(canvas, dice, horizon + 2, 10, 320, lighter(region.grass, 0.15), region.grass);
  for (int each = 0; each < 9; ++each) {
    const double x =
        each % 2 ? dice.between(-20, area.width * 0.3) : dice.between(area.width * 0.7, area.width + 20);
    tree(canvas, dice, {x, horizon + dice.between(16, 34)}, dice.between(62, 100), region);
  }
  // The field: a trodden path between grass.
  const Rect field{0, horizon + 26, area.width, area.height - horizon - 26};
  canvas.fill(Path::rect(field),
              Ink::down(field, {faded(region.grass, 0), region.grass, darker(region.grass, 0.12)}));
  const double middle = horizon + (area.height - horizon) * 0.5;
  std::vector<Point> trail;
  for (int step = 0; step <= 10; ++step)
    trail.push_back({step * (area.width + 80) / 10 - 40, middle - 34 + dice.between(-8, 8)});
  for (int step = 10; step >= 0; --step)
    trail.push_back({step * (area.width + 80) / 10 - 40, middle + 58 + dice.between(-10, 10)});
  const Path path = Path::blob(trail);
  canvas.fill(path.moved(0, 3), faded(darker(region.soil, 0.2), 0.5));
  canvas.fill(path, Ink::down({0, middle - 40, 1, 110}, {mix(region.soil, region.grass, 0.3), region.soil,
                                                         mix(region.soil, region.grass, 0.2)}));
  for (int stone = 0; stone < 46; ++stone) {
    const double y = dice.between(horizon + 44, area.height - 6);
    const double size = (y - horizon) / area.height * dice.between(4, 11);
    const Point at{dice.between(0, area.width), y};
    canvas.fill(Path::ellipse({at.x, at.y + size * 0.3}, size * 1.2, size * 0.5), rgb(0x000000, 40));
    canvas.fill(
        Path::ellipse(at, size, size * 0.55),
        Ink::down({0, at.y - size * 0.5, 1, size}, {lighter(region.soil, 0.35), darker(region.soil, 0.15)}));
  }
  for (int tuft = 0; tuft < 130; ++tuft) {
    const double y = dice.between(horizon + 36, area.height + 4);
    if (std::fabs(y - middle - 10) < 42 && dice.roll() < 0.85) continue;
    const double high = 4 + (y - horizon) * 0.035;
    const double x = dice.between(0, area.width);
    for (double lean : {-0.5, 0.0, 0.5}) {
      canvas.fill(Path::polygon({{x + lean * 4 - 1, y}, {x + lean * high, y - high}, {x + lean * 4 + 1, y}}),
                  lean > 0 ? darker(region.leaf, 0.05) : lighter(region.grass, 0.2));
    }
  }
  const Path all = Path::rect(area);
  canvas.grain(all, 0.02, 26, 12, 17);
  canvas.fill(
      Path::rect({0, area.height * 0.84, area.width, area.height * 0.16}),
      Ink::down({0, area.height * 0.84, 1, area.height * 0.16}, {rgb(0x0C0608, 0), rgb(0x0C0608, 90)}));
}

// A hall behind a new hero: drapes and light.
void backdrop(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("blue");
  const Point center{area.width / 2, area.height * 0.45};
  canvas.fill(Path::rect(area), Ink::radial(center, area.width * 0.6,
                                            {mix(tone.light, tone.base, 0.5), mix(tone.base, tone.dark, 0.5),
                                             tone.deep, darker(tone.deep, 0.5)}));
  for (int ray = 0; ray < 24; ++ray) {
    canvas.fill(Path::polygon({center, center + Point{-30, -area.width}, center + Point{30, -area.width}})
                    .turned(ray * 15, center),
                faded(tone.light, ray % 2 ? 0.07 : 0.14));
  }
  Dice dice(order.name());
  for (int spark = 0; spark < 70; ++spark) {
    const Point at{dice.between(0, area.width), dice.between(0, area.height)};
    const double size = dice.between(1, 5);
    canvas.fill(Path::star(at, size, size * 0.3, 4), faded(lighter(tone.light, 0.6), dice.between(0.3, 0.9)));
  }
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 170), 60);
}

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
  const bool purple = order.has("purple");
  const Region& region = purple ? regions()[4] : order.has("brown") ? regions()[2] : regionOf(order);
  const Tone& paper = toneOf("parchment");
  const Color4 land = mix(region.grass, paper.base, 0.42);
  canvas.fill(Path::rect(area),
              Ink::down(area, {mix(region.sky[0], paper.base, 0.35), mix(region.sky[1], paper.base, 0.45)}));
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
  canvas.fill(island.moved(0, 4), darker(region.soil, 0.3));
  canvas.fill(island, Ink::down(area, {lighter(land, 0.12), land, darker(land, 0.08)}));
  canvas.pushClip(island);
  for (int patch = 0; patch < 9; ++patch) {
    const Point at{dice.between(0, area.width), dice.between(0, area.height)};
    canvas.fill(Path::ellipse(at, dice.between(50, 120), dice.between(24, 56)),
                faded(patch % 2 ? region.soil : region.leaf, 0.28));
  }
  std::vector<Point> river;
  for (int step = 0; step <= 8; ++step)
    river.push_back({area.width * (0.2 + step * 0.07) + dice.between(-30, 30), area.height * step / 8});
  canvas.fill(Path::line(river, 15), faded(darker(region.soil, 0.1), 0.6));
  canvas.fill(Path::line(river, 10), mix(region.sky[0], rgb(0x6AB0D8), 0.5));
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
                        {lighter(region.far, 0.2), darker(region.far, 0.3)}));
        canvas.fill(Path::polygon({{foot.x - high * 0.19, foot.y - high * 0.72},
                                   {foot.x, foot.y - high},
                                   {foot.x + high * 0.19, foot.y - high * 0.72},
                                   {foot.x, foot.y - high * 0.64}}),
                    rgb(0xFFFFFF, 200));
      } else if (kind < 0.72) {
        tree(canvas, dice, foot, dice.between(18, 32), region);
      }
    }
  }
  canvas.popClip();
  canvas.grain(Path::rect(area), 0.04, 40, 30, 8);
  // An open one goes on where another ends.
  if (order.has("open")) return canvas.fadeFromLeft(90);
  canvas.innerShadow(Path::rect(area), rgb(0x5A3410, 170), 34);
}

void cloud(Canvas& canvas, const Order&) {
  const Rect area = canvas.area();
  drawCloud(canvas, {area.width * 0.5, area.height * 0.58}, area.width * 0.58, rgb(0xFFFFFF, 235));
}

void fog(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  Dice dice(order.name());
  // White fog hides what lies in it.
  const int puffs = order.has("white") ? 70 : 16;
  for (int puff = 0; puff < puffs; ++puff) {
    const double radius = dice.between(0.16, 0.26) * std::min(area.width, area.height);
    const Point at{dice.between(radius, area.width - radius), dice.between(radius, area.height - radius)};
    canvas.fill(Path::circle(at, radius),
                Ink::radial(at, radius, {rgb(0xE8E0EC, 200), rgb(0xD8D0E0, 120), rgb(0xD0C8DC, 0)}));
  }
}

void snow(Canvas& canvas, const Order&) {
  const Rect area = canvas.area();
  canvas.fill(Path::blob({{0, area.height * 0.5},
                          {area.width * 0.2, area.height * 0.2},
                          {area.width * 0.5, area.height * 0.35},
                          {area.width * 0.8, area.height * 0.15},
                          {area.width, area.height * 0.5},
                          {area.width * 0.7, area.height * 0.8},
                          {area.width * 0.3, area.height * 0.75}}),
              Ink::down(area, {rgb(0xFFFFFF), rgb(0xC8E0F4)}));
}

// One half of the hub's ground: meadows that rise away from the gap between the halves, with room for
// buildings.
void meadow(Canvas& canvas, const Order& order) {
  const Region& region = regions()[0];
  const Rect area = canvas.area();
  Dice dice("meadow");
  const bool left = order.has("left");
  // Drawn for the left half, whose gap is at its right end; the other one is its mirror.
  const auto at = [&](double x, double y) { return Point{left ? x : area.width - x, y}; };
  const double w = area.width;
  struct Terrace {
    double top;
    double end;
    Color4 color;
  };
  const Terrace terraces[] = {{150, w * 0.79, mix(region.grass, region.near, 0.5)},
                              {232, w * 0.765, mix(region.grass, region.near, 0.2)},
                              {318, w * 0.885, region.grass},
                              {404, w * 0.93, lighter(region.grass, 0.08)}};
  for (const Terrace& terrace : terraces) {
    std::vector<Point> edge;
    for (int step = 0; step <= 12; ++step) {
      edge.push_back({-30 + (terrace.end + 30) * step / 12,
                      terrace.top + dice.between(-9, 9) + (step > 10 ? (step - 10) * 9 : 0)});
    }
    Path grass = Path().moveTo(at(-60, 520));
    Path cliff = Path().moveTo(at(-60, 540));
    for (const Point& point : edge) {
      grass.lineTo(at(point.x, point.y));
      cliff.lineTo(at(point.x + 3, point.y + 7));
    }
    const double end = terrace.end;
    grass
        .curveTo(at(end + 26, terrace.top + 40), at(end + 16, terrace.top + 70),
                 at(end - 14, terrace.top + 86))
        .lineTo(at(end - 60, 520));
    cliff.curveTo(at(end + 40, terrace.top + 60), at(end + 34, terrace.top + 130), at(end + 4, 500))
        .lineTo(at(end - 20, 540));
    canvas.fill(cliff.straightened(),
                Ink::down({0, terrace.top, 1, 200}, {lighter(region.soil, 0.1), darker(region.soil, 0.35)}));
    canvas.fill(grass.straightened(),
                Ink::down({0, terrace.top, 1, 110},
                          {lighter(terrace.color, 0.25), terrace.color, darker(terrace.color, 0.1)}));
    for (int each = 0; each < 12; ++each) {
      tree(canvas, dice, at(dice.between(0, terrace.end - 40), terrace.top + dice.between(0, 12)),
           dice.between(26, 58), region);
    }
  }
  // Ways from house to house.
  for (double y : {262.0, 346.0, 438.0}) {
    std::vector<Point> trail;
    for (int step = 0; step <= 9; ++step)
      trail.push_back(at(step * w * 0.74 / 9, y + 10 * std::sin(step * 1.3 + y)));
    canvas.fill(Path::line(trail, 17), faded(darker(region.soil, 0.1), 0.6));
    canvas.fill(Path::line(trail, 13), lighter(region.soil, 0.18));
  }
  for (int tuft = 0; tuft < 260; ++tuft) {
    const double x = dice.between(0, w * 0.76);
    const double y = dice.between(190, 476);
    if (dice.roll() < 0.16) {
      canvas.fill(Path::star(at(x, y), 2.6, 1.3, 5), dice.roll() < 0.5 ? rgb(0xFFF0A0) : rgb(0xF4A0B0));
    } else {
      const Point foot = at(x, y);
      canvas.fill(Path::polygon({{foot.x - 2.5, foot.y},
                                 {foot.x - 2, foot.y - 6},
                                 {foot.x, foot.y - 2},
                                 {foot.x + 2, foot.y - 6},
                                 {foot.x + 2.5, foot.y}}),
                  faded(region.leaf, 0.7));
    }
  }
}

// Tall trees that close the hub at its ends.
void wood(Canvas& canvas, const Order& order) {
  const Region& region = regions()[0];
  const Rect area = canvas.area();
  Dice dice("wood");
  const bool left = order.has("left");
  for (int row = 0; row < 5; ++row) {
    for (int each = 0; each < 3; ++each) {
      const double x = dice.between(-20, area.width * (0.7 - row * 0.05));
      tree(canvas, dice, {left ? x : area.width - x, area.height * (0.52 + row * 0.13)},
           dice.between(130, 200), region);
    }
  }
}

// The island that floats over the gap of the hub. Its castle stands left of the middle.
void island(Canvas& canvas, const Order&) {
  const Region& region = regions()[0];
  const Rect area = canvas.area();
  const double w = area.width * 0.76;
  const double top = area.height * 0.66;
  const Path rock = Path::blob({{w * 0.03, top},
                                {w * 0.3, top - 8},
                                {w * 0.7, top - 8},
                                {w * 0.97, top},
                                {w * 0.82, top + 32},
                                {w * 0.62, top + 52},
                                {w * 0.5, area.height - 4},
                                {w * 0.38, top + 56},
                                {w * 0.18, top + 30}});
  canvas.fill(rock,
              Ink::down({0, top, 1, area.height - top},
                        {lighter(region.soil, 0.1), darker(region.soil, 0.25), darker(region.soil, 0.5)}));
  canvas.grain(rock, 0.09, 9, 26, 5);
  const Path grass = Path::blob({{w * 0.01, top},
                                 {w * 0.2, top - 22},
                                 {w * 0.5, top - 30},
                                 {w * 0.8, top - 22},
                                 {w * 0.99, top},
                                 {w * 0.84, top + 20},
                                 {w * 0.66, top + 13},
                                 {w * 0.5, top + 27},
                                 {w * 0.32, top + 15},
                                 {w * 0.16, top + 20}});
  canvas.fill(grass.moved(0, 5), darker(region.leaf, 0.3));
  canvas.fill(grass, Ink::down({0, top - 34, 1, 60}, {lighter(region.grass, 0.3), region.grass}));
  Dice dice("island");
  for (double x : {0.84, 0.92}) tree(canvas, dice, {w * x, top + 2}, dice.between(34, 50), region);
}

void mine(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  Dice dice(order.name());
  canvas.fill(Path::rect(area), Ink::radial({area.width / 2, area.height * 0.6}, area.width * 0.6,
                                            {rgb(0x7A5A44), rgb(0x4A3430), rgb(0x20161C)}));
  canvas.grain(Path::rect(area), 0.07, 34, 22, 5);
  for (int spike = 0; spike < 16; ++spike) {
    const double x = spike * area.width / 15;
    const double high = dice.between(20, 70);
    canvas.fill(Path::polygon({{x - 22, 0}, {x + dice.between(-6, 6), high}, {x + 22, 0}}), rgb(0x2A1C20));
  }
  const bool rich = order.name().ends_with("_l");
  const bool poor = order.name().ends_with("_s");
  const int stones = order.has("brown") ? 0 : rich ? 26 : poor ? 9 : 16;
  for (int stone = 0; stone < stones; ++stone) {
    const Point at{area.width * dice.between(0.12, 0.88),
                   area.height * (0.56 + 0.34 * stone / std::max(1, stones))};
    const double size = dice.between(14, 34);
    canvas.fill(Path::circle(at, size * 1.4),
                Ink::radial(at, size * 1.4, {faded(tone.light, 0.4), faded(tone.light, 0)}));
    for (double lean : {-26.0, 18.0, 0.0}) {
      const Path crystal = Path::polygon({{at.x - size * 0.24, at.y},
                                          {at.x - size * 0.24, at.y - size * 0.8},
                                          {at.x, at.y - size * 1.15},
                                          {at.x + size * 0.24, at.y - size * 0.8},
                                          {at.x + size * 0.24, at.y}})
                               .turned(lean, at);
      canvas.stroke(crystal, 1.8, dark);
      canvas.fill(crystal, Ink::linear({at.x - size * 0.3, 0}, {at.x + size * 0.3, 0},
                                       {tone.light, tone.base, tone.dark}));
    }
  }
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 190), 30);
}

// The far side of the hub: mountains under a wide sky.
void panorama(Canvas& canvas, const Order& order) {
  const Region& region = regions()[0];
  Dice dice("panorama" + order.name());
  const Rect area = canvas.area();
  const double horizon = area.height * 0.66;
  sky(canvas, dice, region, horizon);
  mountains(canvas, dice, horizon + 30, area.height * 0.4, mix(region.far, region.sky[0], 0.35),
            region.sky.back());
  mountains(canvas, dice, horizon + 50, area.height * 0.24, region.far, region.sky.back());
  hills(canvas, dice, horizon - 6, 26, 260, mix(region.near, region.far, 0.5), region.near);
  for (int each = 0; each < 50; ++each)
    tree(canvas, dice, {dice.between(0, area.width), horizon + dice.between(10, 26)}, dice.between(16, 30),
         region);
  canvas.fill(Path::rect({0, horizon + 20, area.width, area.height - horizon - 20}),
              Ink::down({0, horizon + 20, 1, 90}, {faded(region.near, 0), rgb(0x7AB8D8), rgb(0x3E7EB4)}));
  for (int wave = 0; wave < 90; ++wave) {
    const Point at{dice.between(0, area.width), dice.between(horizon + 70, area.height)};
    canvas.fill(Path::line({at, at + Point{dice.between(10, 34), 0}}, 1.2), rgb(0xFFFFFF, 70));
  }
}

}  // namespace

void drawCloud(Canvas& canvas, Point at, double size, Color4 color) {
  Path cloud;
  for (const auto& [x, y, r] : {std::array{-0.55, 0.06, 0.24},
                                {-0.25, -0.1, 0.34},
                                {0.12, -0.16, 0.4},
                                {0.48, 0.0, 0.28},
                                {0.0, 0.1, 0.3}}) {
    cloud.add(Path::ellipse({at.x + x * size, at.y + y * size * 0.6}, r * size, r * size * 0.6));
  }
  canvas.fill(cloud, Ink::down({0, at.y - size * 0.35, 1, size * 0.6}, {color, faded(color, 0.25)}));
}

const std::vector<NamedPainter>& placePainters() {
  static const std::vector<NamedPainter> painters{
      {"ground", ground}, {"backdrop", backdrop}, {"map", map},   {"cloud", cloud},
      {"route", route},   {"fog", fog},           {"snow", snow}, {"meadow", meadow},
      {"wood", wood},     {"island", island},     {"mine", mine}, {"panorama", panorama}};
  return painters;
}

}  // namespace engine::art
