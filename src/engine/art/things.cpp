/*
 * Draws scenery pieces from vector shapes, in colours that follow the light and land of an order.
 * A Scene holds the canvas, dice and palette; the functions paint straight onto its canvas, so
 * parts go from back to front and a later call covers an earlier one. The first functions make
 * building parts such as walls, boulders and flames, and the things combine these around an origin
 * at their foot, with y growing downwards, so heights are negative. place moves that origin to its
 * spot on the canvas. Sizes often come from the shared dice, so adding or reordering a draw
 * changes whatever is drawn from them later.
 */
#include "engine/art/things.h"

#include <array>
#include <cmath>

namespace engine::art {

// Members are set up in the order of their declaration, so light has to stay before land, which is
// coloured with it. light is a reference, so what lightOf returns must outlive the scene. The
// art:: is needed because the member function lit would otherwise hide the free one.
Scene::Scene(Canvas& canvas, const Order& order)
    : canvas(canvas),
      dice(order.look + order.name()),
      light(lightOf(order)),
      land(art::lit(landOf(order), light)) {}

// The sides rise straight to half a width below the full height, and one curve closes the top. Its
// control points lie a little above the full height, but the curve stays below them: for 60 wide
// and 100 high the sides end at 70, the control points lie at 103 and the crown reaches about 95.
// The height should be at least half the width, or the sides would start by running downwards.
Path arch(double middle, double foot, double wide, double high) {
  const double half = wide / 2;
  return Path()
      .moveTo({middle - half, foot})
      .lineTo({middle - half, foot - high + half})
      .curveTo({middle - half, foot - high - half * 0.1}, {middle + half, foot - high - half * 0.1},
               {middle + half, foot - high + half})
      .lineTo({middle + half, foot})
      .straightened();
}

// The gradient runs across the bounds of the shape, with both its ends at the same y, so it
// changes from left to right only. Shapes are turned before they come here, which keeps the light
// on the left however they lean. Parts joined into one path share one gradient; parts drawn by
// separate calls each get their own.
void block(Scene& scene, const Path& shape, Color4 color) {
  const Rect box = shape.bounds();
  scene.canvas.fill(shape, Ink::linear({box.x, 0}, {box.x + box.width, 0},
                                       {lighter(color, 0.2), color, darker(color, 0.25)}));
}

void block(Scene& scene, const Rect& box, Color4 color) {
  block(scene, Path::rect(box), color);
}

void masonry(Scene& scene, const Rect& box, Color4 color) {
  block(scene, box, color);
  // One stone for every 420 units of area, rounded down: a wall of 62 by 134 gets 19, and one
  // smaller than 420 gets none.
  const int stones = int(box.width * box.height / 420);
  for (int stone = 0; stone < stones; ++stone) {
    // Capping the width at 40 percent of the box leaves room to shift a stone sideways even in a
    // narrow wall.
    const double wide = std::min(18.0, box.width * 0.4);
    const double x = scene.dice.between(box.x, box.x + box.width - wide);
    // Rounding down to steps of 9 lines the stones up in courses, and their height of 7.5 leaves a
    // joint of 1.5. The draw stops 8 short of the height so that the lowest stone stays inside,
    // which needs a box higher than 8.
    const double y = box.y + 9 * std::floor(scene.dice.between(0, box.height - 8) / 9);
    scene.canvas.fill(Path::roundRect({x, y, wide, 7.5}, 1.5),
                      stone % 2 ? faded(lighter(color, 0.3), 0.5) : faded(darker(color, 0.3), 0.35));
  }
}

void battlements(Scene& scene, const Rect& wall, double tooth, Color4 color) {
  masonry(scene, wall, color);
  // Teeth start at the left edge with gaps of three quarters of a tooth, and half a unit of
  // tolerance lets a last one in that just fits. For a wall from -31 to 31 and a tooth of 13 they
  // stand at -31, -8.25 and 14.5; the next would pass the edge. The tooth must be above zero, or
  // the loop would not end.
  for (double x = wall.x; x + tooth <= wall.x + wall.width + 0.5; x += tooth * 1.75)
    block(scene, Rect{x, wall.y - tooth * 0.9, tooth, tooth}, color);
}

void boulder(Scene& scene, Point foot, double wide, double high, Color4 color) {
  // The shadow goes first so that the stone covers its middle. It reaches 0.62 of the width to
  // each side, the stone only 0.5, so a rim of it stays visible.
  shadowOf(scene, foot, wide * 0.62);
  // Moves the top sideways by up to 12 percent of the width, so boulders of one size still differ.
  // This takes one draw from the dice on every call.
  const double lean = scene.dice.between(-0.12, 0.12) * wide;
  const Path stone = Path::blob({{foot.x - wide * 0.5, foot.y},
                                 {foot.x - wide * 0.42, foot.y - high * 0.6},
                                 {foot.x + lean, foot.y - high},
                                 {foot.x + wide * 0.4, foot.y - high * 0.66},
                                 {foot.x + wide * 0.5, foot.y}});
  block(scene, stone, color);
}

// The width given here is measured from the middle to one side, so it is half of what the shadow
// covers.
void shadowOf(Scene& scene, Point foot, double wide) {
  scene.canvas.fill(Path::ellipse(foot, wide, wide * 0.2), rgb(0x000000, 50));
}

// The lamp colour fades to nothing exactly at the radius of the circle, so the glow has no visible
// edge. Whether lamps burn is not asked here; callers that care test it first.
void glow(Scene& scene, Point at, double radius, double strength) {
  const Color4 lamp = scene.light.lamp;
  scene.canvas.fill(Path::circle(at, radius),
                    Ink::radial(at, radius, {faded(lamp, strength), faded(lamp, 0)}));
}

void flame(Scene& scene, Point foot, double high) {
  // The glow lies under the flame and reaches five times its height: a flame of 14 lights a circle
  // of radius 70 around its own middle.
  glow(scene, foot - Point{0, high * 0.5}, high * 5);
  scene.canvas.fill(Path::blob({{foot.x - high * 0.3, foot.y - high * 0.3},
                                {foot.x, foot.y - high},
                                {foot.x + high * 0.3, foot.y - high * 0.3},
                                {foot.x, foot.y}}),
                    lighter(scene.light.lamp, 0.45));
}

// The point given is the upper left corner, not the middle. The lower edge is notched up to 78
// percent of the height, which leaves two tails.
void banner(Scene& scene, Point top, double wide, double high, Color4 color) {
  scene.canvas.fill(Path::polygon({top,
                                   {top.x + wide, top.y},
                                   {top.x + wide, top.y + high},
                                   {top.x + wide * 0.5, top.y + high * 0.78},
                                   {top.x, top.y + high}}),
                    Ink::down({0, top.y, 1, high}, {color, darker(color, 0.25)}));
}

// The thing draws around its own origin, and the transform scales it and moves that origin to the
// foot. Afterwards the default transform is set, not the one from before, so a caller with a
// transform of its own has to set it again, and a thing should not call place itself.
void place(Scene& scene, Thing thing, Point foot, double scale) {
  scene.canvas.setTransform({scale, 0, 0, scale, foot.x, foot.y});
  thing(scene);
  scene.canvas.setTransform({});
}

void bareTree(Scene& scene) {
  const double high = scene.dice.between(50, 96);
  // Trunk and branches are gathered in one path and filled once, so they read as a single
  // silhouette.
  Path bare = Path::polygon({{-5, 0}, {-1, -high}, {1, -high}, {5, 0}});
  for (int branch = 0; branch < 6; ++branch) {
    // Branches leave the trunk at 35 to 85 percent of its height, even ones to the left and odd
    // ones to the right. Each climbs by another 20 percent, so the last ends slightly above the
    // trunk.
    const Point from{0, -high * (0.35 + branch * 0.1)};
    const double side = branch % 2 ? high : -high;
    const Point elbow = from + Point{side * 0.16, -high * 0.06};
    bare.add(Path::line({from, elbow, elbow + Point{side * 0.08, -high * 0.14}}, 2.4));
  }
  scene.canvas.fill(bare, scene.lit(0x443848, 0.2));
}

void cactus(Scene& scene) {
  const double high = scene.dice.between(36, 58);
  shadowOf(scene, {}, 14);
  block(scene,
        Path::roundRect({-5, -high, 10, high}, 5)
            .add(Path::roundRect({-18, -high * 0.75, 7, high * 0.36}, 3.5))
            .add(Path::rect({-15, -high * 0.46, 12, 6}))
            .add(Path::roundRect({11, -high * 0.86, 7, high * 0.4}, 3.5))
            .add(Path::rect({3, -high * 0.54, 12, 6})),
        scene.hazy(scene.land.leaf, 0.15));
}

void candles(Scene& scene) {
  for (double x : {-9.0, 0.0, 8.0}) {
    const double high = scene.dice.between(8, 18);
    scene.canvas.fill(Path::rect({x - 2.5, -high, 5, high}), mix(rgb(0xF4ECD8), scene.light.air, 0.15));
    // The foot of the flame is the top of the candle. Candles burn in sunlight too, unlike
    // torches, which ask lampsBurn.
    flame(scene, {x, -high}, x == 0 ? 9 : 6);
  }
}

void castle(Scene& scene) {
  const Color4 wall = scene.lit(0xD0C8C8, 0.3);
  const Color4 roof = scene.lit(0x4A6AA8, 0.3);
  // Each row holds the left edge, width and height of one tower. Only the first names its type,
  // and the others take it over, so every row needs three numbers; a missing one would silently
  // become zero.
  for (const auto& [x, wide, high] :
       {std::array{-76.0, 20.0, 58.0}, {-38.0, 24.0, 92.0}, {10.0, 26.0, 112.0}, {56.0, 20.0, 66.0}}) {
    block(scene, Rect{x, -high, wide, high}, wall);
    block(scene, Path::polygon({{x - 4, -high}, {x + wide / 2, -high - wide * 1.3}, {x + wide + 4, -high}}),
          roof);
    scene.canvas.fill(arch(x + wide / 2, -high * 0.6, 6, 11),
                      scene.lampsBurn() ? scene.light.lamp : darker(wall, 0.4));
  }
  // The front wall comes last to hide the feet of the towers, and it reaches 4 below the ground
  // line.
  battlements(scene, {-84, -34, 168, 38}, 8, lighter(wall, 0.05));
}

void chapel(Scene& scene) {
  const Color4 wall = scene.hazy(darker(scene.land.near, 0.2), 0.15);
  const Color4 roof = darker(wall, 0.3);
  block(scene, Rect{-20, -44, 62, 46}, wall);
  block(scene, Path::polygon({{-26, -42}, {11, -76}, {48, -42}}), roof);
  // The tower overlaps the nave by 2 and is drawn after it, so its edge stays whole.
  block(scene, Rect{-44, -74, 26, 76}, wall);
  block(scene, Path::polygon({{-49, -72}, {-31, -112}, {-13, -72}}), roof);
  for (double window : {-31.0, -6.0, 22.0}) {
    // The glow comes before the window, or it would veil the pane. The first window belongs to the
    // tower, the other two to the nave.
    if (scene.lampsBurn()) glow(scene, {window, -22}, 24, 0.5);
    scene.canvas.fill(arch(window, -12, 9, 18), scene.lampsBurn() ? scene.light.lamp : darker(wall, 0.5));
  }
}

void column(Scene& scene) {
  const Color4 stone = lighter(mix(scene.land.near, scene.land.far, 0.3), 0.08);
  const double high = scene.dice.between(66, 146);
  block(scene, Rect{-11, -high, 22, high}, stone);
  // Grooves begin 6 below the top and are 14 shorter than the column, so they end at -8 for any
  // height, just where the base begins.
  for (double groove : {-5.0, 0.0, 5.0})
    scene.canvas.fill(Path::rect({groove, 6 - high, 1.4, high - 14}), faded(darker(stone, 0.4), 0.4));
  block(scene, Rect{-15, -8, 30, 8}, stone);
}

void copperPole(Scene& scene) {
  const Color4 copper = scene.lit(0xB87444);
  block(scene, Rect{-2, -118, 4, 118}, copper);
  scene.canvas.fill(Path::circle({0, -120}, 6), lighter(copper, 0.3));
  if (scene.lampsBurn()) glow(scene, {0, -120}, 24);
}

void crag(Scene& scene) {
  const double high = scene.dice.between(26, 72);
  block(scene,
        Path::polygon({{-high * 0.4, 4}, {-high * 0.1, -high}, {high * 0.12, -high * 0.8}, {high * 0.45, 4}}),
        scene.hazy(scene.land.near, 0.12));
}

void crane(Scene& scene) {
  const Color4 timber = scene.hazy(darker(scene.land.soil, 0.4), 0.2);
  block(scene, Rect{-3.5, -108, 7, 108}, timber);
  scene.canvas.fill(Path::line({{-24, 0}, {0, -44}, {24, 0}}, 4), timber);
  scene.canvas.fill(Path::line({{-34, -88}, {74, -122}}, 6), timber);
  // The rope hangs from the beam, which passes about y -120 at this x, and ends at -66 on top of
  // the load. Moving one of the three means moving the others.
  scene.canvas.fill(Path::rect({67, -120, 1.6, 54}), timber);
  block(scene, Rect{54, -66, 28, 20}, scene.hazy(scene.land.near, 0.1));
}

void crystal(Scene& scene) {
  const double high = scene.dice.between(18, 52);
  // The roll is taken whether or not the crystal glows, so the draws after it stay the same in
  // both cases.
  if (scene.dice.roll() < 0.35) glow(scene, {0, -high * 0.5}, high * 1.3, 0.5);
  block(scene,
        Path::polygon({{-high * 0.16, 0},
                       {-high * 0.16, -high * 0.72},
                       {0, -high},
                       {high * 0.16, -high * 0.72},
                       {high * 0.16, 0}})
            .turned(scene.dice.between(-24, 24), {}),
        mix(scene.light.lamp, scene.land.near, 0.35));
}

void drum(Scene& scene) {
  const Color4 red = scene.lit(0xB84A3A);
  shadowOf(scene, {0, 2}, 24);
  block(scene, Rect{-17, -26, 34, 24}, red);
  scene.canvas.fill(Path::ellipse({0, -2}, 17, 5), darker(red, 0.25));
  scene.canvas.fill(Path::ellipse({0, -26}, 18, 6), scene.lit(0xF0DCC0));
}

void kite(Scene& scene) {
  // The draw below(3) picks from this list, so that number has to follow its length.
  const uint32_t colors[] = {0xD85848, 0x4888C8, 0xE8B040};
  // Values in braces are evaluated from left to right, so x is always drawn before y.
  const Point at{scene.dice.between(40, 70), -scene.dice.between(90, 130)};
  // The string sags through a point beside the halfway mark: for a kite at 60, -100 it passes 40,
  // -58 on its way to the origin. The kite is turned around the same point where the string ends,
  // so they stay joined.
  scene.canvas.fill(Path::line({at, at * 0.5 + Point{10, -8}, {}}, 0.9), rgb(0xFFFFFF, 120));
  scene.canvas.fill(
      Path::polygon({at + Point{0, -16}, at + Point{11, 0}, at + Point{0, 20}, at + Point{-11, 0}})
          .turned(20, at),
      scene.lit(colors[scene.dice.below(3)], 0.2));
}

void lantern(Scene& scene) {
  const Color4 iron = scene.lit(0x40404C);
  block(scene, Rect{-2, -74, 4, 74}, iron);
  scene.canvas.fill(Path::rect({-6, -88, 12, 15}), iron);
  scene.canvas.fill(Path::rect({-4, -86, 8, 11}), lighter(scene.light.lamp, 0.3));
  if (scene.lampsBurn()) glow(scene, {0, -80}, 44);
}

void lavaFall(Scene& scene) {
  // Lava shines by itself, so its colours skip the light of the scene, and its halo is made here
  // because glow would use the lamp colour.
  const Color4 fire = rgb(0xFF9A3C);
  scene.canvas.fill(Path::circle({0, -40}, 80),
                    Ink::radial({0, -40}, 80, {faded(fire, 0.45), faded(fire, 0)}));
  // Seven steps of 16 lead from -112 to exactly 0, where the loop stops. Each step drifts from the
  // one before, so the foot can end up well beside the origin.
  std::vector<Point> fall{{0, -112}};
  while (fall.back().y < 0) fall.push_back(fall.back() + Point{scene.dice.between(-9, 9), 16});
  scene.canvas.fill(Path::line(fall, 11), fire);
  scene.canvas.fill(Path::line(fall, 5), rgb(0xFFE48C));
}

void lighthouse(Scene& scene) {
  const Color4 stone = scene.lit(0x7A8088, 0.25);
  boulder(scene, {0, 0}, 130, 34, stone);
  boulder(scene, {-60, 2}, 60, 20, stone);
  const Point foot{0, -24};
  // Turns each part around the foot of the tower before block shades it, so all parts lean
  // together and are still lit from the left.
  const auto leaning = [&](const Path& part, Color4 color) { block(scene, part.turned(7, foot), color); };
  leaning(Path::polygon({{-15, -24}, {-9, -118}, {9, -118}, {15, -24}}), scene.lit(0xF0EAE0, 0.2));
  for (double stripe : {-100.0, -70.0}) leaning(Path::rect({-12, stripe, 24, 13}), scene.lit(0xC86858, 0.2));
  leaning(Path::rect({-13, -124, 26, 6}).add(Path::rect({-8, -138, 16, 14})), darker(stone, 0.3));
  // The glow is not turned with the tower; its centre is set by hand to follow the lean, so a new
  // angle needs a new place here.
  if (scene.lampsBurn()) glow(scene, {11, -129}, 60, 0.8);
}

void nest(Scene& scene) {
  // The middle egg comes last to lie in front of its neighbours, and the sticks after it hide the
  // lower part of all three.
  for (double egg : {-20.0, 18.0, 0.0})
    block(scene, Path::ellipse({egg, -22}, 12, 17), scene.lit(0xD8C8D8, 0.1));
  for (int stick = 0; stick < 26; ++stick) {
    const Point at{scene.dice.between(-44, 44), scene.dice.between(-14, 4)};
    scene.canvas.fill(Path::rect({at.x - 18, at.y, 36, 3}).turned(scene.dice.between(-24, 24), at),
                      stick % 2 ? rgb(0x7A5238) : rgb(0x5A3A2C));
  }
}

void poplar(Scene& scene) {
  const double high = scene.dice.between(72, 96);
  block(scene, Path::ellipse({0, -high * 0.55}, 12, high * 0.5), scene.hazy(scene.land.leaf, 0.22));
}

void pyramid(Scene& scene) {
  const double high = scene.dice.between(60, 110);
  const Color4 stone = scene.hazy(scene.land.far, 0.35);
  scene.canvas.fill(Path::polygon({{-high, 0}, {0, -high}, {high, 0}}), lighter(stone, 0.15));
  // The shaded side is laid over the right part of the whole triangle. Its inner edge meets the
  // ground right of the middle, which makes the pyramid look turned.
  scene.canvas.fill(Path::polygon({{0, -high}, {high, 0}, {high * 0.25, 0}}), darker(stone, 0.15));
}

void ribs(Scene& scene) {
  const Color4 bone = scene.lit(0xE8DCC4);
  for (int rib = 0; rib < 6; ++rib) {
    const double x = rib * 19 - 54;
    // The ribs are highest in the middle of the row: 36, 48, 60, 60, 48 and 36.
    const double high = 66 - std::fabs(rib - 2.5) * 12;
    scene.canvas.fill(Path()
                          .moveTo({x, 4})
                          .curveTo({x - 14, -high * 0.6}, {x - 4, -high}, {x + 16, -high})
                          .curveTo({x + 2, -high * 0.86}, {x - 2, -high * 0.5}, {x + 7, 4})
                          .straightened(),
                      bone);
  }
}

void rock(Scene& scene) {
  const double wide = scene.dice.between(18, 46);
  boulder(scene, {}, wide, wide * scene.dice.between(0.5, 0.7), scene.hazy(scene.land.near, 0.1));
}

void runeStone(Scene& scene) {
  const double high = scene.dice.between(44, 62);
  shadowOf(scene, {}, 20);
  block(scene, arch(0, 0, 24, high).turned(scene.dice.between(-5, 5), {}), scene.lit(0x9AA8A0));
  // The sign does not turn with the stone, but five degrees shift the stone by only about 3 at
  // this height, so it stays on it.
  scene.canvas.fill(Path::star({0, -high * 0.6}, 6, 2, 4), faded(scene.light.lamp, 0.8));
}

void sleepingStone(Scene& scene) {
  const double wide = scene.dice.between(40, 66);
  const Color4 stone = scene.hazy(scene.land.near, 0.12);
  boulder(scene, {}, wide, wide * 0.72, stone);
  for (double eye : {-0.14, 0.14})
    scene.canvas.fill(Path::ellipse({wide * eye, -wide * 0.4}, wide * 0.08, 1.6), darker(stone, 0.5));
}

void stonePillar(Scene& scene) {
  const Color4 stone = scene.hazy(scene.land.near, scene.dice.between(0.2, 0.4));
  const double high = scene.dice.between(70, 130);
  const double wide = scene.dice.between(22, 38);
  std::vector<Point> edge;
  for (double side : {-1.0, 1.0}) {
    for (int step = 0; step <= 5; ++step) {
      // Goes up the left side and down the right, so that the points follow the outline in order
      // and it does not cross itself.
      const int ring = side < 0 ? step : 5 - step;
      // Odd rings bulge while the pillar narrows upwards, and the top flares again: the shares of
      // the width are 0.62, 0.65, 0.48, 0.51, 0.34 and 0.62.
      const double half = wide * (ring == 5 ? 0.62 : 0.62 - ring * 0.07 + ring % 2 * 0.1);
      edge.push_back({side * half, -high * ring / 6});
    }
  }
  block(scene, Path::blob(edge), stone);
  // The capstone starts at 80 percent of the height and so covers the top of the pillar, which
  // ends at five sixths. Its shadow falls on the pillar.
  boulder(scene, {0, -high * 0.8}, wide * 1.9, high * 0.24, lighter(stone, 0.06));
}

void temple(Scene& scene) {
  const Color4 marble = mix(scene.land.near, scene.land.far, 0.3);
  block(scene, Path::polygon({{-150, -144}, {0, -192}, {150, -144}}), mix(marble, scene.land.far, 0.3));
  block(scene, Rect{-144, -144, 288, 16}, mix(marble, scene.land.far, 0.2));
  scene.canvas.fill(arch(0, 0, 60, 100), darker(scene.land.far, 0.35));
  for (double x : {-124.0, -62.0, 62.0, 124.0}) {
    block(scene, Rect{x - 11, -128, 22, 128}, marble);
    for (double end : {-128.0, -8.0}) block(scene, Rect{x - 15, end, 30, 8}, marble);
  }
}

void tent(Scene& scene) {
  const double high = scene.dice.between(52, 72);
  const double half = high * 0.46;
  const Color4 hide = scene.lit(0xC89868);
  shadowOf(scene, {}, high * 0.6);
  // The poles cross above the top, from 6 on one side to 5 on the other, and are drawn before the
  // hide so that it covers them where they meet it.
  for (double side : {-1.0, 1.0})
    scene.canvas.fill(Path::line({{side * 6, -high - 12}, {side * -5, 8 - high}}, 2), darker(hide, 0.5));
  block(scene, Path::polygon({{-half, 0}, {0, -high}, {half, 0}}), hide);
  scene.canvas.fill(Path::polygon({{-7, 0}, {0, -high * 0.5}, {7, 0}}), darker(hide, 0.5));
  // A band at a share of the height is narrowed by the same share, so it ends at the slanting
  // edges: with a half width of 30, the one at 0.34 reaches 19.8 to each side.
  for (double band : {0.34, 0.44})
    scene.canvas.fill(Path::rect({-half * (1 - band), -high * band, half * 2 * (1 - band), 3}),
                      scene.lit(0xB84A3A));
}

void titansGate(Scene& scene) {
  const Color4 stone = scene.hazy(scene.land.near, 0.2);
  // It stands ajar.
  scene.canvas.fill(Path::polygon({{-9, -172}, {9, -172}, {13, 0}, {-13, 0}}),
                    lighter(scene.light.lamp, 0.3));
  glow(scene, {0, -60}, 90, 0.5);
  for (double side : {-1.0, 1.0}) {
    // A rectangle starts at its left edge and cannot be mirrored by a factor as points can. The
    // bands thus run from -82 to -14 and from 14 to 82.
    const double door = side < 0 ? -88 : 8;
    block(scene, Path::polygon({{side * 8, -172}, {side * 90, -172}, {side * 90, 0}, {side * 12, 0}}),
          darker(stone, 0.15));
    for (double band : {-150.0, -110.0, -70.0, -30.0})
      scene.canvas.fill(Path::rect({door + 6, band, 68, 5}), faded(darker(stone, 0.45), 0.6));
    masonry(scene, {side < 0 ? -136.0 : 90.0, -194, 46, 194}, stone);
    const Point ring{side * 40, -90};
    scene.canvas.fill(Path::circle(ring, 14).cut(Path::circle(ring, 9)), scene.lit(0x6A6058));
    if (scene.lampsBurn()) flame(scene, {side * 113, -106}, 14);
  }
  masonry(scene, {-146, -208, 292, 36}, lighter(stone, 0.05));
}

void tombstone(Scene& scene) {
  const double high = scene.dice.between(18, 32);
  const Color4 stone = scene.lit(0xA8AAB0, 0.2);
  shadowOf(scene, {}, high * 0.6);
  // A quarter of the graves get a cross. Only the other kind draws a tilt, so the two use up
  // different numbers of draws.
  if (scene.dice.roll() < 0.25) {
    block(scene, Path::rect({-2.5, -high * 1.2, 5, high * 1.2}).add(Path::rect({-9, -high * 0.95, 18, 5})),
          stone);
  } else {
    block(scene, arch(0, 0, high * 0.72, high).turned(scene.dice.between(-9, 9), {}), stone);
  }
}

void torch(Scene& scene) {
  block(scene, Rect{-2, -42, 4, 42}, scene.hazy(darker(scene.land.soil, 0.4), 0.2));
  if (scene.lampsBurn()) flame(scene, {0, -42}, 9);
}

void tower(Scene& scene) {
  const Color4 wall = lighter(scene.hazy(scene.land.near, 0.24), 0.06);
  battlements(scene, {-31, -134, 62, 134}, 13, wall);
  scene.canvas.fill(arch(0, -92, 10, 22), darker(wall, 0.55));
  banner(scene, {-11, -78}, 22, 46, scene.lit(0xA83A44, 0.2));
}

void vault(Scene& scene) {
  scene.canvas.fill(arch(0, 0, 106, 138), scene.land.near);
  scene.canvas.fill(arch(0, 0, 88, 126), Ink::down({0, -126, 1, 126}, {darker(scene.land.far, 0.55),
                                                                       darker(scene.land.far, 0.2)}));
  for (double shelf : {-62.0, -28.0}) {
    block(scene, Rect{-44, shelf, 88, 5}, scene.land.near);
    for (double x : {-24.0, 0.0, 24.0}) {
      // Leaves about three places in ten empty.
      if (scene.dice.roll() < 0.3) continue;
      // The head rests on the shelf: its circle of radius 8 touches the top edge, and the jaw
      // reaches one unit over it.
      const Point at{x, shelf - 8};
      scene.canvas.fill(Path::circle(at, 8).add(Path::rect({at.x - 5, at.y + 2, 10, 7})),
                        mix(rgb(0xD8CCB0), scene.land.far, 0.35));
      for (double eye : {-3.0, 3.0})
        scene.canvas.fill(Path::circle(at + Point{eye, 1}, 2), darker(scene.land.far, 0.5));
    }
  }
}

void weed(Scene& scene) {
  const double high = scene.dice.between(24, 74);
  const double turn = scene.dice.between(0, 6);
  std::vector<Point> stem;
  // The stem follows a wave whose start is drawn, so neighbouring weeds do not sway alike. The
  // wave applies at the foot as well, which may stand up to 5 beside the origin.
  for (int knot = 0; knot <= 5; ++knot) stem.push_back({5 * std::sin(knot * 1.5 + turn), -high * knot / 5});
  scene.canvas.fill(Path::line(stem, 4), faded(lighter(scene.land.leaf, scene.dice.between(0, 0.2)), 0.85));
}

void windmill(Scene& scene) {
  const Point hub{0, -72};
  block(scene, Path::polygon({{-15, 0}, {-9, -72}, {9, -72}, {15, 0}}), scene.lit(0xD8C8B0, 0.25));
  block(scene, Path::polygon({{-13, -70}, {0, -90}, {13, -70}}), scene.lit(0x9A5A44, 0.3));
  // One upright sail is turned around the hub in quarter turns, with 24 degrees added so that the
  // cross stands askew. Its arm runs down to the hub at -72, while the cloth ends 12 before it.
  for (int sail = 0; sail < 4; ++sail) {
    scene.canvas.fill(
        Path::rect({1, -130, 12, 46}).add(Path::rect({-2, -130, 3, 58})).turned(sail * 90 + 24, hub),
        scene.lit(0xB89878, 0.2));
  }
}

void wreck(Scene& scene) {
  const Color4 hull = scene.lit(0x7A5A44, 0.22);
  const Path mast =
      Path::rect({-12, -124, 6, 110}).add(Path::rect({-44, -100, 70, 4})).add(Path::rect({38, -92, 5, 70}));
  // Masts and sail come before the hull, which hides their lower ends. They lean by 13 degrees and
  // the hull by 9, both around the origin.
  block(scene, mast.turned(-13, {}), hull);
  scene.canvas.fill(Path::polygon({{-42, -96}, {22, -96}, {10, -60}, {-8, -68}, {-30, -52}}).turned(-13, {}),
                    scene.lit(0xE0D8C4, 0.3));
  const Path body = Path()
                        .moveTo({-86, -44})
                        .lineTo({74, -34})
                        .curveTo({66, 0}, {40, 8}, {-10, 8})
                        .curveTo({-60, 6}, {-78, -12}, {-86, -44})
                        .straightened();
  block(scene, body.turned(-9, {}), hull);
  for (int plank = 0; plank < 3; ++plank) {
    // Lower planks are shorter at both ends, as the hull narrows: they run from -74 to 66, -69 to
    // 55 and -64 to 44. The decimals keep these values doubles, since braces do not accept an int
    // variable as a double.
    scene.canvas.fill(
        Path::rect({plank * 5 - 74.0, plank * 11 - 30.0, 140.0 - plank * 16, 1.8}).turned(-9, {}),
        faded(darker(hull, 0.5), 0.5));
  }
  for (double hole : {-34.0, 20.0})
    scene.canvas.fill(Path::ellipse({hole, -16}, 12, 9).turned(-9, {}), darker(hull, 0.55));
}

}  // namespace engine::art
