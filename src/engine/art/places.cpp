/*
 * Paints scenery: a hall, a cloud, fog, snow, a mine and the layers of the hub. Callers reach the
 * painters through placePainters, which pairs each with a name. Every painter takes its size from
 * the canvas and lays one fill over another, so the order of the fills decides what covers what.
 * Scatter comes from Dice built from a name or a fixed word and drawn from in sequence, so an
 * extra draw in the middle shifts whatever is drawn after it.
 */
#include <cmath>
#include <cstdio>

#include "engine/art/land.h"

// Landscapes, maps and buildings.
namespace engine::art {
namespace {

// A hall behind a new hero: drapes and light.
void backdrop(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("blue");
  const Point center{area.width / 2, area.height * 0.45};
  canvas.fill(Path::rect(area), Ink::radial(center, area.width * 0.6,
                                            {mix(tone.light, tone.base, 0.5), mix(tone.base, tone.dark, 0.5),
                                             tone.deep, darker(tone.deep, 0.5)}));
  // 24 wedges at steps of 15 degrees close the full circle, the last one at 345. Even wedges are
  // twice as strong as odd ones, so the count must stay even or two of a kind would meet at the
  // top.
  for (int ray = 0; ray < 24; ++ray) {
    canvas.fill(Path::polygon({center, center + Point{-30, -area.width}, center + Point{30, -area.width}})
                    .turned(ray * 15, center),
                faded(tone.light, ray % 2 ? 0.07 : 0.14));
  }
  Dice dice(order.name());
  for (int spark = 0; spark < 70; ++spark) {
    // Braces evaluate from left to right, so x is drawn before y with any compiler.
    const Point at{dice.between(0, area.width), dice.between(0, area.height)};
    const double size = dice.between(1, 5);
    canvas.fill(Path::star(at, size, size * 0.3, 4), faded(lighter(tone.light, 0.6), dice.between(0.3, 0.9)));
  }
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 170), 60);
}

void cloud(Canvas& canvas, const Order&) {
  const Rect area = canvas.area();
  // With the puffs of drawCloud this reaches from 0.5 - 0.79 * 0.58 = 0.04 to 0.5 + 0.76 * 0.58 =
  // 0.94 of the width, so the cloud just fits the picture.
  drawCloud(canvas, {area.width * 0.5, area.height * 0.58}, area.width * 0.58, rgb(0xFFFFFF, 235));
}

void fog(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  Dice dice(order.name());
  // White fog hides what lies in it.
  const int puffs = order.has("white") ? 70 : 16;
  for (int puff = 0; puff < puffs; ++puff) {
    // The radius is drawn first because the range of the centre depends on it: a puff stays one
    // radius away from each edge and is never cut off. At most 0.26 of the shorter side, it can't
    // turn that range around. On 400 by 300 it lies between 48 and 78.
    const double radius = dice.between(0.16, 0.26) * std::min(area.width, area.height);
    const Point at{dice.between(radius, area.width - radius), dice.between(radius, area.height - radius)};
    canvas.fill(Path::circle(at, radius),
                Ink::radial(at, radius, {rgb(0xE8E0EC, 200), rgb(0xD8D0E0, 120), rgb(0xD0C8DC, 0)}));
  }
}

// It lies on the upper edge of a round frame and drips.
void snow(Canvas& canvas, const Order&) {
  const Rect area = canvas.area();
  // Shares of the area, in order round the outline: five points over the top from left to right,
  // then back along the lower edge, where low drips and the gaps between them take turns. A point
  // out of order would make the outline cross itself.
  std::vector<Point> points{{0.03, 0.82}, {0.2, 0.36},  {0.5, 0.08}, {0.8, 0.36}, {0.97, 0.82},
                            {0.9, 0.96},  {0.8, 0.7},   {0.69, 0.8}, {0.6, 0.46}, {0.48, 0.62},
                            {0.37, 0.46}, {0.27, 0.84}, {0.19, 0.7}, {0.09, 0.96}};
  for (Point& point : points) point = {point.x * area.width, point.y * area.height};
  const Path cap = Path::blob(points);
  canvas.fill(cap, Ink::down(area, {rgb(0xFFFFFF), rgb(0xD4E8F8)}));
  canvas.stroke(cap, 1.5, rgb(0x5A7C9C));
}

// One half of the hub's ground: meadows that rise away from the gap between the halves, with room for
// buildings.
void hubMeadow(Canvas& canvas, const Order& order) {
  const Land& land = landOf(order);
  const Rect area = canvas.area();
  Dice dice("meadow");
  const bool left = order.has("left");
  // Drawn for the left half, whose gap is at its right end; the other one is its mirror.
  const auto at = [&](double x, double y) { return Point{left ? x : area.width - x, y}; };
  const double w = area.width;
  struct Terrace {
    // The height of the upper edge in pixels, not a share of the picture; y grows downwards.
    double top;
    // Where the ground stops at the gap, measured as in the left half; the lambda at mirrors it
    // for the right one.
    double end;
    Color4 color;
  };
  // The volcano stands behind the upper end of the right half, and its name has to stay readable.
  const Terrace terraces[] = {{150, w * (left ? 0.79 : 0.66), mix(land.grass, land.near, 0.5)},
                              {232, w * 0.765, mix(land.grass, land.near, 0.2)},
                              {318, w * 0.885, land.grass},
                              {404, w * 0.93, lighter(land.grass, 0.08)}};
  // From the farthest terrace to the nearest: each later one starts lower and covers the foot of
  // the one before.
  for (const Terrace& terrace : terraces) {
    std::vector<Point> edge;
    // Thirteen points from x = -30, outside the picture, to the end of the terrace, with up to 9
    // of jitter. The last two sink by 9 and 18, so the ground rounds off before the gap.
    for (int step = 0; step <= 12; ++step) {
      edge.push_back({-30 + (terrace.end + 30) * step / 12,
                      terrace.top + dice.between(-9, 9) + (step > 10 ? (step - 10) * 9 : 0)});
    }
    Path grass = Path().moveTo(at(-60, 520));
    Path cliff = Path().moveTo(at(-60, 540));
    // Both outlines follow the same jittered edge, the cliff 3 further and 7 lower, so that soil
    // shows as an even rim under the grass.
    for (const Point& point : edge) {
      grass.lineTo(at(point.x, point.y));
      cliff.lineTo(at(point.x + 3, point.y + 7));
    }
    // At the gap the cliff bulges to 40 beyond the end and the grass only to 26, which leaves a
    // strip of soil visible down the side.
    const double end = terrace.end;
    grass
        .curveTo(at(end + 26, terrace.top + 40), at(end + 16, terrace.top + 70),
                 at(end - 14, terrace.top + 86))
        .lineTo(at(end - 60, 520));
    cliff.curveTo(at(end + 40, terrace.top + 60), at(end + 34, terrace.top + 130), at(end + 4, 500))
        .lineTo(at(end - 20, 540));
    // The cliff has to come first, for the grass covers all but its rim. Both gradients start at
    // the terrace's own top, so each terrace is shaded over the same depth.
    canvas.fill(cliff.straightened(),
                Ink::down({0, terrace.top, 1, 200}, {lighter(land.soil, 0.1), darker(land.soil, 0.35)}));
    canvas.fill(grass.straightened(),
                Ink::down({0, terrace.top, 1, 110},
                          {lighter(terrace.color, 0.25), terrace.color, darker(terrace.color, 0.1)}));
    for (int each = 0; each < 12; ++each) {
      // Trees stop 40 short of the end, where the edge starts to sink.
      drawTree(canvas, dice, at(dice.between(0, terrace.end - 40), terrace.top + dice.between(0, 12)),
               dice.between(26, 58), land);
    }
  }
  // Ways from house to house: the upper two meet in a bend before the gap, the lowest leaves the picture there.
  const auto way = [&](double y) {
    // Ten points from the side of the picture to 0.68 of its width. Adding y to the phase of the
    // sine keeps the ways from winding in parallel.
    std::vector<Point> trail;
    for (int step = 0; step <= 9; ++step)
      trail.push_back(at(step * w * 0.68 / 9, y + 10 * std::sin(step * 1.3 + y)));
    return trail;
  };
  std::vector<Point> bend = way(262);
  // Here x is a share of the width but y is in pixels, like the heights given to way.
  for (const Point& turn : {Point{0.71, 268}, Point{0.735, 284}, Point{0.74, 306}, Point{0.72, 326}, Point{0.7, 336}})
    bend.push_back(at(turn.x * w, turn.y));
  // The second way is appended backwards, so the trail runs in along the upper one, round the bend
  // and out along the lower one without a jump. It needs a variable of its own, since both
  // iterators must come from the same vector.
  const std::vector<Point> back = way(346);
  bend.insert(bend.end(), back.rbegin(), back.rend());
  std::vector<Point> down = way(438);
  for (const Point& turn : {Point{0.72, 446}, Point{0.755, 460}, Point{0.78, 484}, Point{0.79, 510}})
    down.push_back(at(turn.x * w, turn.y));
  // The wide dark line goes under the narrow light one and leaves a border of (17 - 13) / 2 = 2 on
  // both sides.
  for (const std::vector<Point>& trail : {bend, down}) {
    canvas.fill(Path::line(trail, 17), faded(darker(land.soil, 0.1), 0.6));
    canvas.fill(Path::line(trail, 13), lighter(land.soil, 0.18));
  }
  for (int tuft = 0; tuft < 260; ++tuft) {
    const double x = dice.between(0, w * 0.76);
    const double y = dice.between(190, 476);
    // A roll below 0.16 gives a flower, whose colour takes a second roll; otherwise it is a tuft
    // of grass.
    if (dice.roll() < 0.16) {
      canvas.fill(Path::star(at(x, y), 2.6, 1.3, 5), dice.roll() < 0.5 ? rgb(0xFFF0A0) : rgb(0xF4A0B0));
    } else {
      // Only the foot goes through the mirror. The tuft is symmetrical about it, so its corners
      // can be plain offsets.
      const Point foot = at(x, y);
      canvas.fill(Path::polygon({{foot.x - 2.5, foot.y},
                                 {foot.x - 2, foot.y - 6},
                                 {foot.x, foot.y - 2},
                                 {foot.x + 2, foot.y - 6},
                                 {foot.x + 2.5, foot.y}}),
                  faded(land.leaf, 0.7));
    }
  }
}

// Tall trees that close the hub at its ends.
void hubWood(Canvas& canvas, const Order& order) {
  const Land& land = landOf(order);
  const Rect area = canvas.area();
  Dice dice("wood");
  const bool left = order.has("left");
  // Rows come nearer from 0.52 to 1.04 of the height, so the last one has its feet below the
  // picture. Meanwhile their reach towards the gap shrinks from 0.7 to 0.5 of the width.
  for (int row = 0; row < 5; ++row) {
    for (int each = 0; each < 3; ++each) {
      const double x = dice.between(-20, area.width * (0.7 - row * 0.05));
      drawTree(canvas, dice, {left ? x : area.width - x, area.height * (0.52 + row * 0.13)},
               dice.between(130, 200), land);
    }
  }
}

// The island that floats over the gap of the hub. Its castle stands left of the middle.
void island(Canvas& canvas, const Order& order) {
  const Land& land = landOf(order);
  const Rect area = canvas.area();
  // Rock, grass and trees are all placed as shares of this width, which keeps the island in the
  // left 76 percent of the picture.
  const double w = area.width * 0.76;
  const double top = area.height * 0.66;
  // Clockwise from the left end. The tip hangs from the bottom of the picture, the other points
  // from top, so the tip is the lowest one only while 0.34 of the height exceeds 60, that is above
  // a height of about 176.
  const Path rock = Path::blob({{w * 0.03, top},
                                {w * 0.3, top - 8},
                                {w * 0.7, top - 8},
                                {w * 0.97, top},
                                {w * 0.82, top + 32},
                                {w * 0.62, top + 52},
                                {w * 0.5, area.height - 4},
                                {w * 0.38, top + 56},
                                {w * 0.18, top + 30}});
  canvas.fill(rock, Ink::down({0, top, 1, area.height - top},
                              {lighter(land.soil, 0.1), darker(land.soil, 0.25), darker(land.soil, 0.5)}));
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
  // The same shape in a dark colour, 5 lower, shows as a shaded edge below the grass.
  canvas.fill(grass.moved(0, 5), darker(land.leaf, 0.3));
  canvas.fill(grass, Ink::down({0, top - 34, 1, 60}, {lighter(land.grass, 0.3), land.grass}));
  Dice dice("island");
  // Low ones, for the island passes before the signs behind it.
  for (double x : {0.84, 0.92}) drawTree(canvas, dice, {w * x, top + 2}, dice.between(18, 26), land);
}

void crystalMine(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  Dice dice(order.name());
  canvas.fill(Path::rect(area), Ink::radial({area.width / 2, area.height * 0.6}, area.width * 0.6,
                                            {rgb(0x7A5A44), rgb(0x4A3430), rgb(0x20161C)}));
  canvas.grain(Path::rect(area), 0.02, 34, 22, 5);
  // y is the lower edge of a row of stones. The loop runs 30 past the bottom so that the last row
  // leaves no bare strip.
  for (double y = 40; y < area.height + 30; y += 38) {
    // Each row starts at a different place left of the picture, so the joints don't line up. The
    // body moves x on by the full width, while the stone is 5 narrower: that is the joint.
    for (double x = dice.between(-40, 0); x < area.width + 40;) {
      const double wide = dice.between(50, 110), high = dice.between(28, 40);
      const Path stone = Path::roundRect({x, y - high, wide - 5, high}, 12);
      canvas.fill(stone, rgb(0xFFE0C0, int(dice.between(5, 20))));
      canvas.stroke(stone, 1.5, rgb(0x140C10, 60));
      x += wide;
    }
  }
  // Dividing by 15 puts the first of the 16 spikes on the left edge and the last on the right one.
  for (int spike = 0; spike < 16; ++spike) {
    const double x = spike * area.width / 15;
    const double high = dice.between(20, 70);
    canvas.fill(Path::polygon({{x - 22, 0}, {x + dice.between(-6, 6), high}, {x + 22, 0}}), rgb(0x2A1C20));
  }
  // The ending of the name sets how many crystals there are: 26 for _l, 9 for _s, 16 for others.
  // An order with brown gets none, whatever its name.
  const bool rich = order.name().ends_with("_l");
  const bool poor = order.name().ends_with("_s");
  const int stones = order.has("brown") ? 0 : rich ? 26 : poor ? 9 : 16;
  // Each group stands a little lower than the one before and so overlaps it as the nearer one.
  // With 16 groups they go from 0.56 to 0.56 + 0.34 * 15 / 16 = 0.88 of the height.
  for (int stone = 0; stone < stones; ++stone) {
    const Point at{area.width * dice.between(0.12, 0.88),
                   area.height * (0.56 + 0.34 * stone / std::max(1, stones))};
    const double size = dice.between(14, 34);
    canvas.fill(Path::circle(at, size * 1.4),
                Ink::radial(at, size * 1.4, {faded(tone.light, 0.4), faded(tone.light, 0)}));
    // The upright crystal comes last and stands in front of the two leaning ones. All turn about
    // the same foot.
    for (double lean : {-26.0, 18.0, 0.0}) {
      const Path crystal = Path::polygon({{at.x - size * 0.24, at.y},
                                          {at.x - size * 0.24, at.y - size * 0.8},
                                          {at.x, at.y - size * 1.15},
                                          {at.x + size * 0.24, at.y - size * 0.8},
                                          {at.x + size * 0.24, at.y}})
                               .turned(lean, at);
      // The fill afterwards covers the inner half of this line, so the outline stays thin.
      canvas.stroke(crystal, 1.8, outlineColor);
      canvas.fill(crystal, Ink::linear({at.x - size * 0.3, 0}, {at.x + size * 0.3, 0},
                                       {tone.light, tone.base, tone.dark}));
    }
  }
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 190), 30);
}

// The far side of the hub: mountains under a wide sky.
void panorama(Canvas& canvas, const Order& order) {
  const Land& land = landOf(order);
  const Light& light = lightOf(order);
  Dice dice("panorama" + order.name());
  const Rect area = canvas.area();
  const double horizon = area.height * 0.66;
  drawSky(canvas, dice, light, horizon);
  // The farther range is taller and mixed with the sky's colour, so it looks more distant than the
  // one painted over it.
  drawMountains(canvas, dice, horizon + 30, area.height * 0.4, mix(land.far, light.sky[0], 0.35),
                light.sky.back());
  drawMountains(canvas, dice, horizon + 50, area.height * 0.24, land.far, light.sky.back());
  drawHills(canvas, dice, horizon - 6, 26, 260, mix(land.near, land.far, 0.5), land.near);
  for (int each = 0; each < 50; ++each)
    drawTree(canvas, dice, {dice.between(0, area.width), horizon + dice.between(10, 26)},
             dice.between(16, 30), land);
  // The water starts fully transparent and gains colour further down, so the shore has no hard
  // edge.
  canvas.fill(Path::rect({0, horizon + 20, area.width, area.height - horizon - 20}),
              Ink::down({0, horizon + 20, 1, 90}, {faded(land.near, 0), rgb(0x7AB8D8), rgb(0x3E7EB4)}));
  for (int wave = 0; wave < 90; ++wave) {
    // Waves begin 50 below the start of the water, where it already has colour. The range needs
    // 0.34 of the height to exceed 70, so a picture taller than about 206.
    const Point at{dice.between(0, area.width), dice.between(horizon + 70, area.height)};
    canvas.fill(Path::line({at, at + Point{dice.between(10, 34), 0}}, 1.2), rgb(0xFFFFFF, 70));
  }
}

}  // namespace

// Size is a scale, not the width: the puffs reach from -0.79 to 0.76 of it about at.x.
void drawCloud(Canvas& canvas, Point at, double size, Color4 color) {
  Path cloud;
  // Offsets and radii are shares of size, flattened to 0.6 in height. The puffs are gathered in
  // one path and filled once, so a translucent colour isn't laid on twice where they overlap.
  for (const auto& [x, y, r] : {std::array{-0.55, 0.06, 0.24},
                                {-0.25, -0.1, 0.34},
                                {0.12, -0.16, 0.4},
                                {0.48, 0.0, 0.28},
                                {0.0, 0.1, 0.3}}) {
    cloud.add(Path::ellipse({at.x + x * size, at.y + y * size * 0.6}, r * size, r * size * 0.6));
  }
  // The puffs span -0.336 to 0.24 of size in height, and the gradient covers just that, from -0.35
  // to 0.25.
  canvas.fill(cloud, Ink::down({0, at.y - size * 0.35, 1, size * 0.6}, {color, faded(color, 0.25)}));
}

// The painters above are local to this file, so one without an entry here can't be reached. The
// table is built on the first call and lives until the program ends, so the reference stays valid.
const std::vector<NamedPainter>& placePainters() {
  static const std::vector<NamedPainter> painters{
      {"backdrop", backdrop}, {"cloud", cloud},      {"fog", fog},
      {"snow", snow},         {"meadow", hubMeadow}, {"wood", hubWood},
      {"island", island},     {"mine", crystalMine}, {"panorama", panorama}};
  return painters;
}

}  // namespace engine::art
