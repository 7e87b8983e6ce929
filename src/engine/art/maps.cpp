/*
 * Paints the map of a chapter and, as a second picture, the trail laid over it, both from points
 * written in an order. wayOf turns the words into corners and stages, and a Chart keeps these as
 * circles where nothing may be planted. map finds the Country of the land, lets its ground paint
 * first and perhaps claim more room, then plants growths by lot into free boxes and paints them
 * from far to near. route reads the way through the same wayOf, so the trail lies in the space map
 * kept clear when both orders give the same corners.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/art/things.h"

// The maps of the campaign, the crusade and the trials.
namespace engine::art {
namespace {

// A circle that planted things must not reach into, in the units of the canvas.
struct Spot {
  Point at;
  double radius;
};

// The way across a map: the words "x y" of the order. Words "x y radius" are the stages on it.
std::vector<Point> wayOf(const Order& order, std::vector<Spot>* stages = nullptr) {
  std::vector<Point> way;
  for (const std::string& word : order.words) {
    Point at;
    double radius = 0;
    // The count of numbers read decides what a word is: "120 80" gives 2 and is a corner, "120 80
    // 30" gives 3 and is a stage, and "open" gives 0 and is passed over. Corners keep the order of
    // the words, which is the order in which the way is walked.
    const int numbers = std::sscanf(word.c_str(), "%lf %lf %lf", &at.x, &at.y, &radius);
    if (numbers >= 2) order.has(word);
    if (numbers == 2) way.push_back(at);
    // Without a list to fill, as in route, stages are dropped and do not turn into corners.
    if (numbers == 3 && stages) stages->push_back({at, radius});
  }
  return way;
}

// A map while it is drawn: what is taken by the way, by stages and by what stands there already.
struct Chart : Scene {
  const Rect area = canvas.area();
  // Must be declared before way: members are built in the order of their declaration, and building
  // way already writes the stages into this list.
  std::vector<Spot> taken;
  const std::vector<Point> way;
  // Filled by map as it plants. While the ground is painted it is still empty, so a ground that
  // asks free learns about the margin, the way and the stages.
  std::vector<Rect> built;

  Chart(Canvas& canvas, const Order& order) : Scene(canvas, order), way(wayOf(order, &taken)) {
    for (size_t corner = 1; corner < way.size(); ++corner) {
      // Four circles stand for a whole stretch of the way. With radius 13 they join without a gap
      // on stretches up to about 76 long, since 0.34 * 76 is just under 26. A corner between two
      // stretches is entered twice, which does no harm.
      for (double share : {0.0, 0.34, 0.67, 1.0})
        taken.push_back({way[corner - 1] + (way[corner] - way[corner - 1]) * share, 13});
    }
  }

  // Whether nothing would be cut or covered there.
  bool free(const Rect& box) const {
    // The margin keeps things whole and clear of the dark rim that map may paint last.
    constexpr double edge = 14;
    if (box.x < edge || box.y < edge || box.x + box.width > area.width - edge ||
        box.y + box.height > area.height - edge) {
      return false;
    }
    const auto inTheWay = [&](const Spot& spot) {
      // Clamping the centre of the circle to the box gives the point of the box closest to it. For
      // a circle at 100, 100 with radius 13 and a box from 110, 90 to 150, 120 that point is 110,
      // 100; its distance of 10 is under 13, so the box is refused.
      const Point nearest{std::clamp(spot.at.x, box.x, box.x + box.width),
                          std::clamp(spot.at.y, box.y, box.y + box.height)};
      return distance(spot.at, nearest) < spot.radius;
    };
    const auto overlaps = [&](const Rect& other) {
      // The comparisons are strict, so boxes may touch along an edge.
      return box.x < other.x + other.width && other.x < box.x + box.width && box.y < other.y + other.height &&
             other.y < box.y + box.height;
    };
    return std::none_of(taken.begin(), taken.end(), inTheWay) &&
           std::none_of(built.begin(), built.end(), overlaps);
  }
};

// --- What only maps show

void tree(Scene& scene) {
  // Like the other things here, a tree has its foot at the origin and grows into negative y. Place
  // and scale are given later by map, so a thing must not add its own.
  drawTree(scene.canvas, scene.dice, {}, scene.dice.between(54, 80), scene.land);
}

void mountain(Scene& scene) {
  // The base is 1.5 times the height, so the tallest mountain is 126 wide and 84 high, the very
  // size that its growth reserves. Raising the 84 here means raising both numbers there.
  const double high = scene.dice.between(60, 84);
  const double lean = scene.dice.between(-10, 10);
  const Color4 stone = scene.land.far;
  scene.canvas.fill(Path::polygon({{-high * 0.75, 0}, {lean, -high}, {high * 0.75, 0}}),
                    lighter(stone, 0.15));
  scene.canvas.fill(
      Path::polygon({{lean, -high}, {high * 0.75, 0}, {high * 0.1, 0}, {lean + 8, -high * 0.5}}),
      darker(stone, 0.2));
  // The snow hangs on lean and high like the summit, so it stays on the peak however the mountain
  // tilts.
  scene.canvas.fill(Path::polygon({{lean - high * 0.22, -high * 0.7},
                                   {lean, -high},
                                   {lean + high * 0.22, -high * 0.7},
                                   {lean + high * 0.08, -high * 0.76},
                                   {lean - high * 0.06, -high * 0.66}}),
                    rgb(0xFFFFFF, 220));
}

void volcano(Scene& scene) {
  // The glow comes first so that the cone hides its lower part and it seems to rise from the
  // crater.
  scene.canvas.fill(Path::circle({0, -96}, 50),
                    Ink::radial({0, -96}, 50, {rgb(0xFF9A3C, 170), rgb(0xFF9A3C, 0)}));
  block(scene, Path::polygon({{-84, 0}, {-24, -92}, {24, -92}, {84, 0}}), scene.land.near);
  scene.canvas.fill(Path::ellipse({0, -92}, 24, 7), rgb(0xFFC868));
  // One number shapes a whole stream: it leaves the crater at 0.4 of its end, so 46 starts at
  // 18.4, inside the half width of 24, and spreads as it runs down.
  for (double end : {-34.0, 8.0, 46.0})
    scene.canvas.fill(Path::line({{end * 0.4, -90}, {end * 0.5, -50}, {end, -14}}, 6), rgb(0xFF8A34));
}

void mound(Scene& scene) {
  const double wide = scene.dice.between(50, 80);
  scene.canvas.fill(
      Path()
          .moveTo({-wide, 0})
          .curveTo({-wide * 0.6, -wide * 0.7}, {wide * 0.5, -wide * 0.8}, {wide, 0})
          .straightened(),
      Ink::down({0, -wide * 0.6, 1, wide * 0.6}, {lighter(scene.land.near, 0.3), scene.land.grass}));
}

// A hole that is dug in steps.
void pit(Scene& scene) {
  // Each step lies inside the one before, with half widths 92, 75, 58, 41 and 24, and must be
  // painted after it. The share of grass falls from 0.4 to exactly 0 at the fifth step; a sixth
  // would make it negative.
  for (int step = 0; step < 5; ++step) {
    const double wide = 92 - step * 17;
    scene.canvas.fill(Path::ellipse({0, -42 + step * 3.0}, wide, wide * 0.45),
                      darker(scene.land.near, step * 0.13));
    scene.canvas.fill(Path::ellipse({0, -39 + step * 3.0}, wide - 4, wide * 0.43),
                      lighter(mix(scene.land.soil, scene.land.grass, 0.4 - step * 0.1), 0.1 - step * 0.02));
  }
}

void cottage(Scene& scene) {
  block(scene, Rect{-20, -26, 40, 26}, scene.lit(0xF0E4CC, 0));
  block(scene, Path::polygon({{-27, -24}, {-12, -50}, {12, -50}, {27, -24}}), scene.lit(0xB85A3C, 0));
  scene.canvas.fill(Path::rect({-4, -15, 9, 15}), scene.lit(0x6A4630, 0));
}

void acre(Scene& scene) {
  const Color4 crop = scene.dice.roll() < 0.5 ? scene.lit(0xE0C45C, 0) : scene.land.leaf;
  scene.canvas.fill(Path::polygon({{-56, 0}, {-44, -44}, {56, -44}, {48, 0}}), lighter(crop, 0.15));
  // Furrows lie 21 apart at the near edge and 20 at the far one, and narrow from 8 to 6, so the
  // field seems to recede. The fifth runs from 32 to 40 below and from 40 to 46 above, still
  // within the field.
  for (int row = 0; row < 5; ++row)
    scene.canvas.fill(
        Path::polygon(
            {{-52 + row * 21.0, 0}, {-40 + row * 20.0, -44}, {-34 + row * 20.0, -44}, {-44 + row * 21.0, 0}}),
        faded(darker(crop, 0.25), 0.6));
}

void reed(Scene& scene) {
  for (double x : {-14.0, -7.0, 0.0, 8.0, 15.0}) {
    const double high = scene.dice.between(18, 34);
    scene.canvas.fill(Path::polygon({{x - 3, 0}, {x + scene.dice.between(-5, 5), -high}, {x + 3, 0}}),
                      darker(scene.land.leaf, scene.dice.between(0, 0.2)));
  }
}

void thundercloud(Scene& scene) {
  // The lightning is painted before the cloud, which then covers its upper end.
  scene.canvas.fill(Path::polygon({{4, -40}, {-12, -14}, {0, -16}, {-8, 0}, {16, -24}, {4, -22}, {14, -40}}),
                    rgb(0xFFE468));
  drawCloud(scene.canvas, {0, -54}, 44, rgb(0x6A7484));
}

void reef(Scene& scene) {
  scene.canvas.fill(Path::ellipse({}, 34, 9), rgb(0xFFFFFF, 120));
  // The offset also varies the rocks: 20 + x * 0.5 gives 13 for the left one and 26 for the right
  // one.
  for (double x : {-14.0, 12.0}) boulder(scene, {x, 0}, 32, 20 + x * 0.5, scene.lit(0x8A8E94, 0));
}

// What is left of a wall.
void ruin(Scene& scene) {
  const Color4 stone = darker(scene.land.near, 0.05);
  // The three pieces join edge to edge at 6 and 28 and step down from 42 to 30 to 14, which makes
  // the wall look broken.
  battlements(scene, {-60, -42, 66, 42}, 12, stone);
  masonry(scene, {6, -30, 22, 30}, stone);
  masonry(scene, {28, -14, 26, 14}, stone);
}

void flowerbed(Scene& scene) {
  for (int flower = 0; flower < 9; ++flower) {
    const Point at{scene.dice.between(-24, 24), scene.dice.between(-22, 0)};
    scene.canvas.fill(Path::star(at, 6, 3, 5, flower * 17), flower % 2 ? rgb(0xFFB0D0) : rgb(0xFFF0A0));
  }
}

// --- Grounds

// Soft spots of another colour.
void spots(Chart& chart, int count, Color4 color) {
  for (int spot = 0; spot < count; ++spot) {
    // The circle is drawn about the origin; the transform moves it to its place and halves its
    // height, so it lies flat on the ground.
    chart.canvas.setTransform(
        {1, 0, 0, 0.5, chart.dice.between(0, chart.area.width), chart.dice.between(0, chart.area.height)});
    const double radius = chart.dice.between(60, 130);
    chart.canvas.fill(Path::circle({}, radius),
                      Ink::radial({}, radius, {faded(color, 0.55), faded(color, 0)}));
  }
  // Without this reset, whatever is painted next would be squashed and shifted like the last spot.
  chart.canvas.setTransform({});
}

// Covers the whole map, so a ground has to call it before anything else it paints.
void all(Chart& chart, Color4 color) {
  chart.canvas.fill(Path::rect(chart.area),
                    Ink::down(chart.area, {lighter(color, 0.14), color, darker(color, 0.06)}));
}

void open(Chart& chart) {
  all(chart, chart.land.grass);
  spots(chart, 9, chart.land.soil);
  spots(chart, 6, lighter(chart.land.grass, 0.5));
}

void overgrown(Chart& chart) {
  all(chart, mix(chart.land.grass, chart.land.leaf, 0.35));
  spots(chart, 14, chart.land.grass);
}

void brook(Chart& chart) {
  open(chart);
  std::vector<Point> line;
  const double turn = chart.dice.between(0, 6);
  for (int step = 0; step <= 40; ++step) {
    const double share = step / 40.0;
    // From top to bottom the brook drifts from 0.26 to 0.66 of the width and swings up to 30 to
    // either side. The height runs from -0.02 to 1.02, so both ends lie beyond the picture.
    line.push_back({chart.area.width * (0.26 + share * 0.4) + 30 * std::sin(share * 9 + turn),
                    chart.area.height * (share * 1.04 - 0.02)});
    // Claims the water, so that nothing is planted in it. This works because map runs the ground
    // before it plants.
    chart.taken.push_back({line.back(), 9});
  }
  chart.canvas.fill(Path::line(line, 15), faded(darker(chart.land.soil, 0.1), 0.5));
  chart.canvas.fill(Path::line(line, 11), rgb(0x6CB4DC));
}

// Land only along the way, and something else around it.
void causeway(Chart& chart, double wide, Color4 around, Color4 edge) {
  all(chart, around);
  // With no way there is no land, and the surroundings alone remain.
  if (chart.way.empty()) return;
  // The wider line goes first and shows as a border of 7 on both sides.
  chart.canvas.fill(Path::line(chart.way, wide + 14), edge);
  chart.canvas.fill(Path::line(chart.way, wide), chart.land.grass);
}

void sea(Chart& chart) {
  causeway(chart, 62, chart.land.near, rgb(0xFFFFFF, 120));
  for (int wave = 0; wave < 150; ++wave) {
    const Point at{chart.dice.between(10, chart.area.width - 10),
                   chart.dice.between(8, chart.area.height - 8)};
    // The 150 are tries and not waves: one that comes too near the way, a stage or the margin is
    // left out.
    if (chart.free({at.x - 14, at.y - 14, 28, 28}))
      chart.canvas.fill(
          Path::line({at + Point{-7, 0}, at + Point{-2, -3}, at + Point{2, 0}, at + Point{7, -3}}, 1.4),
          rgb(0xFFFFFF, 130));
  }
}

void seabed(Chart& chart) {
  causeway(chart, 66, mix(chart.land.far, chart.land.near, 0.3), faded(chart.land.near, 0.6));
  for (int bubble = 0; bubble < 60; ++bubble) {
    const Point at{chart.dice.between(0, chart.area.width), chart.dice.between(0, chart.area.height)};
    const double size = chart.dice.between(1.5, 5);
    // Cutting the smaller circle out leaves a thin ring, so the ground shows through the bubble.
    chart.canvas.fill(Path::circle(at, size).cut(Path::circle(at, size * 0.7)), rgb(0xE8FFF8, 120));
  }
}

void corridors(Chart& chart) {
  causeway(chart, 66, darker(chart.land.far, 0.25), chart.land.near);
  // Comes after the causeway, so the shadows fall on the floor as well as on the rock.
  spots(chart, 8, darker(chart.land.far, 0.5));
}

void embers(Chart& chart) {
  causeway(chart, 70, chart.land.near, faded(darker(chart.land.near, 0.4), 0.8));
  for (int crack = 0; crack < 40; ++crack) {
    std::vector<Point> line{
        {chart.dice.between(0, chart.area.width), chart.dice.between(0, chart.area.height)}};
    for (int turn = 0; turn < 3; ++turn)
      line.push_back(line.back() + Point{chart.dice.between(8, 20), chart.dice.between(-8, 8)});
    // A crack is rolled in full before its room is tested, so a refused one uses as many rolls as
    // a painted one and the later cracks do not depend on the outcome.
    if (!chart.free({line[0].x - 10, line[0].y - 20, 60, 40})) continue;
    chart.canvas.fill(Path::line(line, 6), rgb(0xFF7A2C, 110));
    chart.canvas.fill(Path::line(line, 2.4), rgb(0xFFC468));
  }
}

// --- Maps

struct Growth {
  // The room a thing asks for is a box of wide by high times scale, standing on the middle of its
  // foot. The box has to be as large as what the thing paints, since free knows nothing else about
  // it.
  Thing thing;
  double scale;
  double wide;  // before it is scaled
  double high;
  int count;
};

struct Country {
  std::string_view land;
  void (*ground)(Chart& chart);
  std::vector<Growth> growths;  // the largest first, while there is room
};

// The first entry also serves a land that is not listed, so it must stay one that suits any order.
// The list is built at the first call and kept.
const std::vector<Country>& countries() {
  static const std::vector<Country> all{
      {"wood", brook, {{tree, 0.8, 60, 80, 6}, {tree, 0.5, 40, 74, 90}, {rock, 0.4, 50, 30, 6}}},
      {"quarry",
       open,
       {{pit, 0.62, 190, 90, 5},
        {crane, 0.5, 130, 126, 3},
        {rock, 0.6, 50, 34, 26},
        {torch, 0.6, 20, 54, 6}}},
      {"graves",
       open,
       {{chapel, 0.55, 106, 116, 3}, {bareTree, 0.5, 50, 96, 14}, {tombstone, 0.7, 30, 40, 46}}},
      {"coast", sea, {{lighthouse, 0.5, 170, 142, 2}, {wreck, 0.45, 180, 124, 4}, {reef, 0.6, 68, 30, 12}}},
      {"hills",
       open,
       {{windmill, 0.5, 110, 130, 2},
        {mound, 0.6, 150, 52, 16},
        {tent, 0.5, 70, 84, 12},
        {drum, 0.6, 40, 36, 10}}},
      {"bastion", overgrown, {{tower, 0.45, 70, 148, 6}, {ruin, 0.6, 124, 54, 12}, {rock, 0.5, 50, 34, 24}}},
      {"valley",
       open,
       {{stonePillar, 0.5, 76, 130, 16}, {sleepingStone, 0.6, 70, 50, 9}, {rock, 0.6, 50, 34, 20}}},
      {"catacombs", corridors, {{vault, 0.4, 110, 140, 9}, {candles, 0.8, 36, 36, 24}}},
      {"grove", brook, {{tree, 1, 70, 82, 12}, {runeStone, 0.5, 30, 62, 14}, {flowerbed, 0.6, 56, 28, 34}}},
      {"steppe",
       open,
       {{thundercloud, 0.8, 90, 84, 5}, {copperPole, 0.45, 20, 128, 9}, {reed, 0.6, 40, 34, 60}}},
      {"temple", seabed, {{temple, 0.32, 304, 196, 2}, {column, 0.4, 34, 146, 12}, {weed, 0.6, 20, 74, 40}}},
      {"road",
       brook,
       {{castle, 0.5, 172, 146, 1},
        {acre, 0.6, 116, 46, 10},
        {cottage, 0.6, 56, 52, 9},
        {poplar, 0.5, 26, 96, 24}}},
      {"gate",
       open,
       {{titansGate, 0.36, 296, 212, 1}, {mountain, 0.7, 126, 84, 14}, {tree, 0.5, 46, 80, 40}}},
      {"roost",
       embers,
       {{volcano, 0.55, 170, 120, 3},
        {nest, 0.6, 124, 42, 4},
        {ribs, 0.5, 136, 70, 4},
        {crag, 0.6, 62, 74, 22}}},
      {"desert", open, {{pyramid, 0.5, 222, 110, 5}, {cactus, 0.6, 40, 58, 20}, {rock, 0.6, 50, 34, 12}}}};
  return all;
}

void map(Canvas& canvas, const Order& order) {
  Chart chart(canvas, order);
  const auto found = std::find_if(countries().begin(), countries().end(),
                                  [&](const Country& one) { return one.land == chart.land.word; });
  const Country& country = found == countries().end() ? countries().front() : *found;
  country.ground(chart);

  struct Planted {
    Thing thing;
    Point foot;
    double scale;
  };
  std::vector<Planted> planted;
  // Whatever finds no room is made smaller, and left out in the end.
  const auto plant = [&](const Growth& growth) {
    constexpr int attempts = 160;
    for (int attempt = 0; attempt < attempts; ++attempt) {
      // Tries shrink evenly from full size to about 0.6 of it: a tree of scale 0.8 is tried at
      // 0.64 in the 80th. The product with 0.4 is taken first, which keeps the division out of
      // whole numbers.
      const double scale = growth.scale * (1 - 0.4 * attempt / attempts);
      const Point foot{chart.dice.between(0, chart.area.width), chart.dice.between(0, chart.area.height)};
      // A windmill of 110 by 130 at scale 0.5 with its foot at 300, 200 takes the box from 272.5,
      // 135 to 327.5, 200.
      const Rect box{foot.x - growth.wide * scale / 2, foot.y - growth.high * scale, growth.wide * scale,
                     growth.high * scale};
      if (!chart.free(box)) continue;
      chart.built.push_back(box);
      planted.push_back({growth.thing, foot, scale});
      return true;
    }
    return false;
  };
  for (const Growth& growth : country.growths) {
    // The count goes up when one is planted, and the first failure ends this growth, as 160 tries
    // found no room. The next growth still gets its chance.
    for (int each = 0; each < growth.count && plant(growth);) ++each;
  }
  // Near things stand before far ones.
  std::sort(planted.begin(), planted.end(),
            [](const Planted& a, const Planted& b) { return a.foot.y < b.foot.y; });
  for (const Planted& one : planted) place(chart, one.thing, one.foot, one.scale);

  // An open one goes on where another ends.
  if (order.has("open")) return canvas.fadeFromLeft(90);
  const Rect area = chart.area;
  const Color4 shade = rgb(0x4A2810, 150);
  constexpr double rim = 22;
  canvas.fill(Path::rect({0, 0, area.width, rim}), Ink::linear({0, 0}, {0, rim}, {shade, faded(shade, 0)}));
  canvas.fill(Path::rect({0, area.height - rim, area.width, rim}),
              Ink::linear({0, area.height}, {0, area.height - rim}, {shade, faded(shade, 0)}));
  canvas.fill(Path::rect({0, 0, rim, area.height}), Ink::linear({0, 0}, {rim, 0}, {shade, faded(shade, 0)}));
  canvas.fill(Path::rect({area.width - rim, 0, rim, area.height}),
              Ink::linear({area.width, 0}, {area.width - rim, 0}, {shade, faded(shade, 0)}));
}

// The trail that joins the stages of a chapter, upon its map.
void route(Canvas& canvas, const Order& order) {
  const std::vector<Point> way = wayOf(order);
  if (way.size() < 2) return;
  const Path trail = Path::line(way, 15);
  // The shadow comes first; the dark line of 17 under the light one of 12 leaves a border of 2.5
  // on both sides.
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
    // The distance is carried over the corners to keep the prints 11 apart. On a stretch of 25
    // they fall at 0, 11 and 22, walked ends at 33, and the next stretch starts at 8. A stretch of
    // no length fails the test at once, so length is never zero in the divisions below.
    for (; walked < length; walked += 11, ++step) {
      // The stretch turned by a right angle and brought to a length of 2.6, to one side for even
      // steps and to the other for odd ones.
      const Point side = Point{-along.y, along.x} * ((step % 2 ? 2.6 : -2.6) / length);
      canvas.fill(Path::ellipse(way[corner - 1] + along * (walked / length) + side, 2, 1.6),
                  rgb(0x8A6236, 150));
    }
    walked -= length;
  }
}

}  // namespace

const std::vector<NamedPainter>& mapPainters() {
  static const std::vector<NamedPainter> painters{{"map", map}, {"route", route}};
  return painters;
}

}  // namespace engine::art
