#include <cmath>

#include "engine/art/land.h"

// The places where fights are fought: each has something of its own behind the field, and its own floor.
// Figures stand between 215 and 260 points from the top, so what is behind them is pale and calm.
namespace engine::art {
namespace {

struct Scene {
  Canvas& canvas;
  Dice dice;
  const Land land;
  const Light& light;
  const Rect area;
  const double horizon;

  // A colour as it looks from afar.
  Color4 hazy(Color4 color, double share) const { return mix(color, light.sky.back(), share); }
  double across(double beyond = 0) { return dice.between(-beyond, area.width + beyond); }
  bool lampsBurn() const { return light.body != Light::Body::Sun; }
};

// Something upright that is lit from the left.
void block(Scene& scene, const Path& shape, Color4 color) {
  const Rect box = shape.bounds();
  scene.canvas.fill(shape, Ink::linear({box.x, 0}, {box.x + box.width, 0},
                                       {lighter(color, 0.2), color, darker(color, 0.25)}));
}

void block(Scene& scene, const Rect& box, Color4 color) {
  block(scene, Path::rect(box), color);
}

// A wall in which single stones show.
void masonry(Scene& scene, const Rect& box, Color4 color) {
  block(scene, box, color);
  const int stones = int(box.width * box.height / 420);
  for (int stone = 0; stone < stones; ++stone) {
    const double wide = std::min(18.0, box.width * 0.4);
    const double x = scene.dice.between(box.x, box.x + box.width - wide);
    const double y = box.y + 9 * std::floor(scene.dice.between(0, box.height - 8) / 9);
    scene.canvas.fill(Path::roundRect({x, y, wide, 7.5}, 1.5),
                      stone % 2 ? faded(lighter(color, 0.3), 0.5) : faded(darker(color, 0.3), 0.35));
  }
}

void battlements(Scene& scene, const Rect& wall, double tooth, Color4 color) {
  masonry(scene, wall, color);
  for (double x = wall.x; x + tooth <= wall.x + wall.width + 0.5; x += tooth * 1.75)
    block(scene, Rect{x, wall.y - tooth * 0.9, tooth, tooth}, color);
}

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

void shadowOf(Scene& scene, Point foot, double wide) {
  scene.canvas.fill(Path::ellipse(foot, wide, wide * 0.2), rgb(0x000000, 50));
}

void boulder(Scene& scene, Point foot, double wide, double high, Color4 color) {
  shadowOf(scene, foot, wide * 0.62);
  const double lean = scene.dice.between(-0.12, 0.12) * wide;
  const Path stone = Path::blob({{foot.x - wide * 0.5, foot.y},
                                 {foot.x - wide * 0.42, foot.y - high * 0.6},
                                 {foot.x + lean, foot.y - high},
                                 {foot.x + wide * 0.4, foot.y - high * 0.66},
                                 {foot.x + wide * 0.5, foot.y}});
  block(scene, stone, color);
}

void glow(Scene& scene, Point at, double radius, double strength = 0.6) {
  const Color4 lamp = scene.light.lamp;
  scene.canvas.fill(Path::circle(at, radius),
                    Ink::radial(at, radius, {faded(lamp, strength), faded(lamp, 0)}));
}

void flame(Scene& scene, Point foot, double high) {
  glow(scene, foot - Point{0, high * 0.5}, high * 5);
  scene.canvas.fill(Path::blob({{foot.x - high * 0.3, foot.y - high * 0.3},
                                {foot.x, foot.y - high},
                                {foot.x + high * 0.3, foot.y - high * 0.3},
                                {foot.x, foot.y}}),
                    lighter(scene.light.lamp, 0.45));
}

void banner(Scene& scene, Point top, double wide, double high, Color4 color) {
  scene.canvas.fill(Path::polygon({top,
                                   {top.x + wide, top.y},
                                   {top.x + wide, top.y + high},
                                   {top.x + wide * 0.5, top.y + high * 0.78},
                                   {top.x, top.y + high}}),
                    Ink::down({0, top.y, 1, high}, {color, darker(color, 0.25)}));
}

void pole(Scene& scene, Point foot, double high, double wide, Color4 color) {
  block(scene, Rect{foot.x - wide / 2, foot.y - high, wide, high}, color);
}

// --- Floors

void tufts(Scene& scene, int count) {
  const double middle = scene.horizon + (scene.area.height - scene.horizon) * 0.5;
  for (int tuft = 0; tuft < count; ++tuft) {
    const double y = scene.dice.between(scene.horizon + 36, scene.area.height + 4);
    if (std::fabs(y - middle - 10) < 42 && scene.dice.roll() < 0.85) continue;
    const double high = 4 + (y - scene.horizon) * 0.035;
    const double x = scene.across();
    for (double lean : {-0.5, 0.0, 0.5}) {
      scene.canvas.fill(
          Path::polygon({{x + lean * 4 - 1, y}, {x + lean * high, y - high}, {x + lean * 4 + 1, y}}),
          lean > 0 ? darker(scene.land.leaf, 0.05) : lighter(scene.land.grass, 0.2));
    }
  }
}

void stones(Scene& scene, int count) {
  for (int stone = 0; stone < count; ++stone) {
    const double y = scene.dice.between(scene.horizon + 44, scene.area.height - 6);
    const double size = (y - scene.horizon) / scene.area.height * scene.dice.between(4, 11);
    const Point at{scene.across(), y};
    scene.canvas.fill(Path::ellipse({at.x, at.y + size * 0.3}, size * 1.2, size * 0.5), rgb(0x000000, 40));
    scene.canvas.fill(Path::ellipse(at, size, size * 0.55),
                      Ink::down({0, at.y - size * 0.5, 1, size},
                                {lighter(scene.land.soil, 0.35), darker(scene.land.soil, 0.15)}));
  }
}

// The field itself, which begins unevenly where nobody has paved it.
void plain(Scene& scene, double unevenness = 5) {
  const double top = scene.horizon + 9;
  const Color4 ground = scene.land.grass;
  std::vector<Point> edge{{scene.area.width + 40, scene.area.height}, {-40, scene.area.height}};
  for (double x = -40; x <= scene.area.width + 40; x += 22)
    edge.push_back({x, top + scene.dice.between(-unevenness, unevenness)});
  scene.canvas.fill(Path::polygon(edge),
                    Ink::down({0, top, 1, scene.area.height - top},
                              {lighter(ground, 0.12), ground, ground, darker(ground, 0.14)}));
}

// A trodden path across it.
void trail(Scene& scene) {
  const Color4 soil = scene.land.soil;
  const double middle = scene.horizon + (scene.area.height - scene.horizon) * 0.5;
  std::vector<Point> edge;
  const auto along = [&](int step) { return step * (scene.area.width + 80) / 10 - 40; };
  for (int step = 0; step <= 10; ++step)
    edge.push_back({along(step), middle - 34 + scene.dice.between(-8, 8)});
  for (int step = 10; step >= 0; --step)
    edge.push_back({along(step), middle + 58 + scene.dice.between(-10, 10)});
  scene.canvas.fill(Path::blob(edge),
                    Ink::down({0, middle - 40, 1, 110},
                              {mix(soil, scene.land.grass, 0.3), soil, mix(soil, scene.land.grass, 0.2)}));
}

void meadow(Scene& scene) {
  plain(scene);
  trail(scene);
  stones(scene, 30);
  tufts(scene, 130);
}

void gravel(Scene& scene) {
  plain(scene);
  trail(scene);
  stones(scene, 90);
}

void flowers(Scene& scene) {
  meadow(scene);
  for (int flower = 0; flower < 70; ++flower) {
    const Point at{scene.across(), scene.dice.between(scene.horizon + 40, scene.area.height)};
    const double size = 1.6 + (at.y - scene.horizon) * 0.012;
    scene.canvas.fill(Path::ellipse(at, size * 1.3, size), mix(flower % 3 ? rgb(0xF8B8D8) : rgb(0xFFF4B0),
                                                               scene.light.air, scene.light.thickness));
  }
}

// Flagstones that run together in the distance.
void paving(Scene& scene) {
  plain(scene, 0);
  Path joints;
  const double top = scene.horizon + 8;
  const double bottom = scene.area.height;
  const auto place = [&](double x, double y) {
    return Point{
        scene.area.width / 2 + (x - scene.area.width / 2) * (0.55 + 0.75 * (y - top) / (bottom - top)), y};
  };
  int row = 0;
  for (double y = top, high = 11; y < bottom; y += high, high *= 1.32, ++row) {
    const double next = std::min(bottom, y + high);
    joints.add(Path::rect({0, y, scene.area.width, 1.4 + row * 0.2}));
    for (double x = -420 + row % 2 * 38; x < scene.area.width + 420; x += 76) {
      const Point from = place(x, y);
      const Point to = place(x, next);
      if (to.x < -10 || from.x > scene.area.width + 10) continue;
      joints.add(Path::polygon({from, from + Point{1.6, 0}, to + Point{2, 0}, to}));
      if (scene.dice.roll() < 0.3) {
        scene.canvas.fill(
            Path::polygon({from, place(x + 76, y), place(x + 76, next), to}),
            faded(scene.dice.roll() < 0.5 ? lighter(scene.land.grass, 0.5) : scene.land.soil, 0.3));
      }
    }
  }
  scene.canvas.fill(joints, faded(darker(scene.land.soil, 0.35), 0.5));
}

// --- Places

// Under tall trees: trunks in three depths, leaves above them.
void wood(Scene& scene) {
  const Color4 trunk = darker(scene.land.soil, 0.35);
  scene.canvas.fill(Path::rect({0, scene.horizon - 60, scene.area.width, 90}),
                    Ink::down({0, scene.horizon - 60, 1, 70}, {faded(scene.hazy(scene.land.leaf, 0.6), 0),
                                                               scene.hazy(scene.land.leaf, 0.4)}));
  for (int depth = 0; depth < 3; ++depth) {
    const double haze = 0.66 - depth * 0.22;
    const double wide = 9 + depth * 8;
    const double foot = scene.horizon + 8 + depth * 8;
    const int count = 18 - depth * 5;
    for (int each = 0; each < count; ++each) {
      const double x = (each + scene.dice.between(0.1, 0.9)) * scene.area.width / count;
      const double lean = scene.dice.between(-12, 12);
      block(scene,
            Path::polygon({{x - wide * 0.85, foot + 3},
                           {x - wide * 0.45, foot - 16},
                           {x - wide * 0.4 + lean, -10},
                           {x + wide * 0.4 + lean, -10},
                           {x + wide * 0.45, foot - 16},
                           {x + wide * 0.85, foot + 3}}),
            scene.hazy(trunk, haze));
    }
    const Color4 leaf = scene.hazy(scene.land.leaf, haze * 0.8);
    for (int bush = 0; bush < 16; ++bush) {
      const double size = scene.dice.between(12, 24);
      scene.canvas.fill(Path::ellipse({scene.across(), foot + 2}, size * 1.5, size * 0.7),
                        Ink::down({0, foot - size * 0.7, 1, size}, {lighter(leaf, 0.15), darker(leaf, 0.1)}));
    }
    for (int crown = 0; crown < 22; ++crown) {
      const double size = scene.dice.between(34, 58);
      const Point at{scene.across(30), scene.dice.between(-10, 34 - depth * 18)};
      scene.canvas.fill(
          Path::ellipse(at, size, size * 0.62),
          Ink::down({0, at.y - size * 0.6, 1, size * 1.2}, {lighter(leaf, 0.12), darker(leaf, 0.22)}));
    }
  }
  for (int ray = 0; ray < 5; ++ray) {
    const double x = scene.across(-80);
    scene.canvas.fill(
        Path::polygon({{x, 0}, {x + 26, 0}, {x - 50, scene.horizon + 40}, {x - 110, scene.horizon + 40}}),
        Ink::down({0, 0, 1, scene.horizon + 40}, {faded(scene.light.lamp, 0.3), faded(scene.light.lamp, 0)}));
  }
}

// Steps cut into the rock, with a crane and lamps.
void quarry(Scene& scene) {
  for (int step = 0; step < 4; ++step) {
    const double top = scene.horizon - 104 + step * 30;
    const Color4 rock = scene.hazy(scene.land.near, 0.5 - step * 0.14);
    for (const bool left : {true, false}) {
      const double reach = scene.area.width * (0.34 + step * 0.035 + scene.dice.between(-0.03, 0.03));
      std::vector<Point> face{{-20, scene.horizon + 14}, {-20, top}};
      for (double x = 0; x < reach; x += scene.dice.between(40, 90)) {
        const double y = top + scene.dice.between(-5, 5);
        face.push_back({x, y});
        face.push_back({x + 30, y});
      }
      face.push_back({reach, top + 4});
      face.push_back({reach + 10, scene.horizon + 14});
      Path cliff = Path::polygon(face);
      if (!left) cliff = cliff.scaled(-1, 1, {scene.area.width / 2, 0});
      scene.canvas.fill(cliff, Ink::down({0, top, 1, 34}, {lighter(rock, 0.3), rock, darker(rock, 0.16)}));
      for (int crack = 0; crack < 9; ++crack) {
        const double x = scene.dice.between(0, reach - 8);
        scene.canvas.fill(
            Path::rect({left ? x : scene.area.width - x, top + 8, 1.6, scene.dice.between(10, 20)}),
            faded(darker(rock, 0.4), 0.4));
      }
    }
  }
  const Color4 timber = scene.hazy(darker(scene.land.soil, 0.4), 0.2);
  const double x = scene.area.width * 0.56;
  const double foot = scene.horizon + 10;
  pole(scene, {x, foot}, 108, 7, timber);
  scene.canvas.fill(Path::line({{x - 24, foot}, {x, foot - 44}, {x + 24, foot}}, 4), timber);
  scene.canvas.fill(Path::line({{x - 34, foot - 88}, {x + 74, foot - 122}}, 6), timber);
  scene.canvas.fill(Path::line({{x + 68, foot - 120}, {x + 68, foot - 66}}, 1.6), timber);
  block(scene, Rect{x + 54, foot - 66, 28, 20}, scene.hazy(scene.land.near, 0.1));
  for (double at : {0.13, 0.36, 0.83}) {
    const double lampX = scene.area.width * at;
    pole(scene, {lampX, foot + 4}, 46, 4, timber);
    if (scene.lampsBurn()) flame(scene, {lampX, foot - 40}, 9);
  }
  for (int heap = 0; heap < 12; ++heap)
    boulder(scene, {scene.across(), foot + scene.dice.between(0, 8)}, scene.dice.between(18, 44),
            scene.dice.between(10, 24), scene.hazy(scene.land.near, 0.1));
}

// Tombstones below a chapel.
void graves(Scene& scene) {
  drawMountains(scene.canvas, scene.dice, scene.horizon + 8, 90, scene.hazy(scene.land.far, 0.35),
                scene.light.sky.back());
  drawHills(scene.canvas, scene.dice, scene.horizon - 34, 26, 300, scene.hazy(scene.land.near, 0.3),
            scene.land.near);
  const Color4 wall = scene.hazy(darker(scene.land.near, 0.2), 0.15);
  const double x = scene.area.width * 0.3;
  const double foot = scene.horizon - 12;
  block(scene, Rect{x, foot - 44, 62, 50}, wall);
  block(scene, Path::polygon({{x - 6, foot - 42}, {x + 31, foot - 76}, {x + 68, foot - 42}}),
        darker(wall, 0.3));
  block(scene, Rect{x - 24, foot - 74, 26, 80}, wall);
  block(scene, Path::polygon({{x - 29, foot - 72}, {x - 11, foot - 112}, {x + 7, foot - 72}}),
        darker(wall, 0.3));
  for (double window : {x + 14, x + 42, x - 11}) {
    if (scene.lampsBurn()) glow(scene, {window, foot - 22}, 24, 0.5);
    scene.canvas.fill(arch(window, foot - 12, 9, 18),
                      scene.lampsBurn() ? scene.light.lamp : darker(wall, 0.5));
  }
  const Color4 bark = scene.hazy(rgb(0x3A3040), 0.25);
  for (int tree = 0; tree < 7; ++tree) {
    const Point root{scene.across(), scene.horizon + 6};
    const double high = scene.dice.between(50, 96);
    Path bare = Path::polygon(
        {root + Point{-5, 0}, root + Point{-1, -high}, root + Point{1, -high}, root + Point{5, 0}});
    for (int branch = 0; branch < 6; ++branch) {
      const Point from = root + Point{0, -high * (0.35 + branch * 0.1)};
      const double side = branch % 2 ? 1 : -1;
      const Point elbow = from + Point{side * high * 0.16, -high * 0.06};
      bare.add(Path::line({from, elbow, elbow + Point{side * high * 0.08, -high * 0.14}}, 2.4));
    }
    scene.canvas.fill(bare, bark);
  }
  for (int row = 0; row < 2; ++row) {
    for (int each = 0; each < 13; ++each) {
      const Point root{(each + scene.dice.between(0.1, 0.9)) * scene.area.width / 13,
                       scene.horizon + 8 + row * 10};
      const double high = scene.dice.between(17, 28) + row * 5;
      const Color4 stone =
          scene.hazy(mix(rgb(0xA8AAB0), scene.light.air, scene.light.thickness), 0.25 - row * 0.1);
      shadowOf(scene, root, high * 0.6);
      if (each % 4 == 1) {
        const Path cross = Path::rect({root.x - 2.5, root.y - high * 1.2, 5, high * 1.2})
                               .add(Path::rect({root.x - 9, root.y - high * 0.95, 18, 5}));
        block(scene, cross, stone);
      } else {
        block(scene, arch(root.x, root.y, high * 0.72, high).turned(scene.dice.between(-9, 9), root), stone);
      }
    }
  }
}

// The sea, with a wreck on the beach and a lighthouse that leans.
void coast(Scene& scene) {
  const double shore = scene.horizon + 12;
  const double line = scene.horizon - 46;
  scene.canvas.fill(Path::rect({0, line, scene.area.width, shore + 6 - line}),
                    Ink::down({0, line, 1, shore - line}, {scene.hazy(scene.land.far, 0.3), scene.land.near,
                                                           lighter(scene.land.near, 0.35)}));
  for (int wave = 0; wave < 70; ++wave) {
    const double y = line + 3 + (shore - line) * std::pow(scene.dice.roll(), 1.4);
    const double wide = (4 + (y - line) * 0.5) * scene.dice.between(0.6, 1.6);
    scene.canvas.fill(Path::ellipse({scene.across(), y}, wide, 0.9), rgb(0xFFFFFF, 110));
  }
  const Color4 rock = scene.hazy(mix(rgb(0x7A8088), scene.light.air, scene.light.thickness), 0.25);
  const double x = scene.area.width * 0.84;
  boulder(scene, {x, scene.horizon}, 130, 34, rock);
  boulder(scene, {x - 60, scene.horizon + 2}, 60, 20, rock);
  const Path tower =
      Path::polygon({{x - 15, scene.horizon - 24}, {x - 9, 74}, {x + 9, 74}, {x + 15, scene.horizon - 24}});
  const Point foot{x, scene.horizon - 24};
  block(scene, tower.turned(7, foot), scene.hazy(rgb(0xF0EAE0), 0.2));
  for (double stripe : {92.0, 122.0}) {
    block(scene, Path::rect({x - 12, stripe, 24, 13}).turned(7, foot), scene.hazy(rgb(0xC86858), 0.3));
  }
  block(scene, Path::rect({x - 13, 68, 26, 6}).add(Path::rect({x - 8, 54, 16, 14})).turned(7, foot),
        darker(rock, 0.3));
  if (scene.lampsBurn()) glow(scene, {x + 11, 63}, 60, 0.8);

  const Color4 hull = scene.hazy(mix(rgb(0x7A5A44), scene.light.air, scene.light.thickness), 0.22);
  const double wreck = scene.area.width * 0.26;
  const Point keel{wreck, shore};
  Path mast = Path::rect({wreck - 12, shore - 124, 6, 110}).add(Path::rect({wreck - 44, shore - 100, 70, 4}));
  mast.add(Path::rect({wreck + 38, shore - 92, 5, 70}));
  block(scene, mast.turned(-13, keel), hull);
  scene.canvas.fill(Path::polygon({{wreck - 42, shore - 96},
                                   {wreck + 22, shore - 96},
                                   {wreck + 10, shore - 60},
                                   {wreck - 8, shore - 68},
                                   {wreck - 30, shore - 52}})
                        .turned(-13, keel),
                    scene.hazy(rgb(0xE0D8C4), 0.3));
  const Path body = Path()
                        .moveTo({wreck - 86, shore - 44})
                        .lineTo({wreck + 74, shore - 34})
                        .curveTo({wreck + 66, shore}, {wreck + 40, shore + 8}, {wreck - 10, shore + 8})
                        .curveTo({wreck - 60, shore + 6}, {wreck - 78, shore - 12}, {wreck - 86, shore - 44})
                        .straightened();
  block(scene, body.turned(-9, keel), hull);
  for (int plank = 0; plank < 3; ++plank) {
    scene.canvas.fill(Path::rect({wreck - 74 + plank * 5, shore - 30 + plank * 11, 140.0 - plank * 16, 1.8})
                          .turned(-9, keel),
                      faded(darker(hull, 0.5), 0.5));
  }
  for (double hole : {-34.0, 20.0})
    scene.canvas.fill(Path::ellipse({wreck + hole, shore - 16}, 12, 9).turned(-9, keel), darker(hull, 0.55));
}

void beach(Scene& scene) {
  plain(scene);
  const auto edge = [&](double depth, Color4 color) {
    std::vector<Point> water{{-40, scene.horizon}, {scene.area.width + 40, scene.horizon}};
    for (int step = 12; step >= 0; --step) {
      water.push_back(
          {step * (scene.area.width + 80) / 12 - 40, scene.horizon + 12 + depth + 5 * std::sin(step * 1.9)});
    }
    scene.canvas.fill(Path::blob(water), color);
  };
  edge(13, scene.land.soil);
  edge(6, rgb(0xFFFFFF, 200));
  edge(2, lighter(scene.land.near, 0.35));
  for (int ripple = 0; ripple < 60; ++ripple) {
    const double y = scene.dice.between(scene.horizon + 44, scene.area.height);
    scene.canvas.fill(Path::ellipse({scene.across(), y}, scene.dice.between(16, 46), 1.6),
                      faded(scene.land.soil, 0.5));
  }
  for (int shell = 0; shell < 16; ++shell) {
    const Point at{scene.across(), scene.dice.between(scene.horizon + 50, scene.area.height)};
    const Color4 color =
        mix(shell % 2 ? rgb(0xF4B8A0) : rgb(0xFFF4E4), scene.light.air, scene.light.thickness);
    if (shell % 4 == 0) {
      scene.canvas.fill(Path::star(at, 7, 3.4, 5, shell * 20), darker(color, 0.1));
    } else {
      scene.canvas.fill(Path::ellipse(at, 4.4, 3), color);
    }
  }
  stones(scene, 20);
}

// Bare hills with tents, drums and a mill.
void hills(Scene& scene) {
  for (int row = 0; row < 3; ++row) {
    const Color4 slope = scene.hazy(mix(scene.land.far, scene.land.near, row * 0.5), 0.42 - row * 0.16);
    drawHills(scene.canvas, scene.dice, scene.horizon - 82 + row * 28, 44 - row * 10, 250 + row * 60,
              lighter(slope, 0.1), slope);
  }
  const Color4 wall = scene.hazy(rgb(0xD8C8B0), 0.25);
  const Point hub{scene.area.width * 0.74, scene.horizon - 92};
  block(scene,
        Path::polygon({hub + Point{-15, 72}, hub + Point{-9, 0}, hub + Point{9, 0}, hub + Point{15, 72}}),
        wall);
  block(scene, Path::polygon({hub + Point{-13, 2}, hub + Point{0, -18}, hub + Point{13, 2}}),
        scene.hazy(rgb(0x9A5A44), 0.3));
  for (int sail = 0; sail < 4; ++sail) {
    const Path cloth =
        Path::rect({hub.x + 1, hub.y - 58, 12, 46}).add(Path::rect({hub.x - 2, hub.y - 58, 3, 58}));
    scene.canvas.fill(cloth.turned(sail * 90 + 24, hub), scene.hazy(rgb(0xB89878), 0.2));
  }
  const Color4 hide = scene.hazy(mix(rgb(0xC89868), scene.light.air, scene.light.thickness), 0.12);
  const Color4 red = scene.hazy(mix(rgb(0xB84A3A), scene.light.air, scene.light.thickness), 0.12);
  const double foot = scene.horizon + 12;
  for (double at : {0.1, 0.2, 0.47, 0.9}) {
    const double x = scene.area.width * at;
    const double high = scene.dice.between(52, 72);
    shadowOf(scene, {x, foot}, high * 0.6);
    scene.canvas.fill(Path::line({{x - 6, foot - high - 12}, {x + 5, foot - high + 8}}, 2),
                      darker(hide, 0.5));
    scene.canvas.fill(Path::line({{x + 6, foot - high - 12}, {x - 5, foot - high + 8}}, 2),
                      darker(hide, 0.5));
    block(scene, Path::polygon({{x - high * 0.46, foot}, {x, foot - high}, {x + high * 0.46, foot}}), hide);
    scene.canvas.fill(Path::polygon({{x - 7, foot}, {x, foot - high * 0.5}, {x + 7, foot}}),
                      darker(hide, 0.5));
    for (double band : {0.34, 0.44})
      scene.canvas.fill(
          Path::rect({x - high * 0.46 * (1 - band), foot - high * band, high * 0.92 * (1 - band), 3}),
          faded(red, 0.8));
  }
  for (double at : {0.3, 0.6, 0.79}) {
    const double x = scene.area.width * at;
    shadowOf(scene, {x, foot + 4}, 24);
    block(scene, Rect{x - 17, foot - 22, 34, 24}, red);
    scene.canvas.fill(Path::ellipse({x, foot + 2}, 17, 5), darker(red, 0.25));
    scene.canvas.fill(Path::ellipse({x, foot - 22}, 18, 6), lighter(hide, 0.4));
  }
}

// A castle's yard behind a wall that did not hold.
void bastion(Scene& scene) {
  drawMountains(scene.canvas, scene.dice, scene.horizon + 4, 110, scene.hazy(scene.land.far, 0.4),
                scene.light.sky.back());
  const Color4 wall = scene.hazy(scene.land.near, 0.24);
  const double w = scene.area.width;
  const double foot = scene.horizon + 14;
  battlements(scene, {-10, foot - 84, w * 0.47, 84}, 15, wall);
  battlements(scene, {w * 0.66, foot - 84, w * 0.36, 84}, 15, wall);
  // The breach.
  for (const auto& [x, high] :
       {std::pair{0.46, 62.0}, {0.49, 44.0}, {0.52, 20.0}, {0.61, 24.0}, {0.645, 58.0}})
    masonry(scene, {w * x - 8, foot - high, 30, high}, wall);
  for (double x : {0.07, 0.3, 0.8}) {
    const Rect tower{w * x, foot - 134, 62, 134};
    battlements(scene, tower, 13, lighter(wall, 0.06));
    scene.canvas.fill(arch(tower.x + 31, foot - 92, 10, 22), darker(wall, 0.55));
    banner(scene, {tower.x + 20, foot - 78}, 22, 46,
           scene.hazy(mix(rgb(0xA83A44), scene.light.air, scene.light.thickness), 0.2));
    if (scene.lampsBurn()) flame(scene, {tower.x + 74, foot - 40}, 9);
  }
  for (int heap = 0; heap < 16; ++heap)
    boulder(scene, {w * scene.dice.between(0.42, 0.72), foot + scene.dice.between(-4, 8)},
            scene.dice.between(14, 34), scene.dice.between(9, 20), lighter(wall, 0.05));
}

// Pillars that the wind has left, and boulders that may be asleep.
void valley(Scene& scene) {
  drawMountains(scene.canvas, scene.dice, scene.horizon + 6, 120, scene.hazy(scene.land.far, 0.45),
                scene.hazy(scene.land.far, 0.3));
  for (int row = 0; row < 2; ++row) {
    const Color4 stone = scene.hazy(scene.land.near, 0.4 - row * 0.2);
    for (int each = 0; each < 7 - row; ++each) {
      const double x = (each + scene.dice.between(0.15, 0.85)) * scene.area.width / (7 - row);
      const double foot = scene.horizon + 6 + row * 8;
      const double high = scene.dice.between(70, 140) - row * 20;
      const double wide = scene.dice.between(20, 34) + row * 6;
      std::vector<Point> left, right;
      for (int ring = 0; ring <= 5; ++ring) {
        const double half = wide * (ring == 5 ? 0.62 : 0.62 - ring * 0.07 + ring % 2 * 0.1);
        left.push_back({x - half, foot - high * ring / 6});
        right.insert(right.begin(), {x + half, foot - high * ring / 6});
      }
      left.insert(left.end(), right.begin(), right.end());
      block(scene, Path::blob(left), stone);
      boulder(scene, {x, foot - high * 0.8}, wide * 1.9, high * 0.24, lighter(stone, 0.06));
    }
  }
  for (int each = 0; each < 9; ++each) {
    const Point foot{scene.across(), scene.horizon + scene.dice.between(10, 20)};
    const double wide = scene.dice.between(30, 66);
    const Color4 stone = scene.hazy(scene.land.near, 0.12);
    boulder(scene, foot, wide, wide * 0.72, stone);
    // Closed eyes.
    if (each % 3 == 0) {
      for (double eye : {-0.14, 0.14})
        scene.canvas.fill(Path::ellipse(foot + Point{wide * eye, -wide * 0.4}, wide * 0.08, 1.6),
                          darker(stone, 0.5));
    }
  }
}

void cavern(Scene& scene) {
  const Rect wall{0, 0, scene.area.width, scene.horizon + 20};
  scene.canvas.fill(Path::rect(wall), Ink::down(wall, {darker(scene.land.far, 0.5), scene.land.far,
                                                       mix(scene.land.far, scene.land.near, 0.5)}));
}

// Vaults full of bones, and a candle for each of them.
void catacombs(Scene& scene) {
  cavern(scene);
  const double foot = scene.horizon + 12;
  const double wide = scene.area.width / 6;
  masonry(scene, {0, 40, scene.area.width, foot - 40}, mix(scene.land.near, scene.land.far, 0.35));
  for (int vault = 0; vault < 6; ++vault) {
    const double middle = wide * (vault + 0.5);
    scene.canvas.fill(arch(middle, foot, wide * 0.74, 138), scene.land.near);
    scene.canvas.fill(
        arch(middle, foot, wide * 0.62, 126),
        Ink::down({0, foot - 126, 1, 126}, {darker(scene.land.far, 0.55), darker(scene.land.far, 0.2)}));
    for (double shelf : {foot - 62, foot - 28}) {
      block(scene, Rect{middle - wide * 0.31, shelf, wide * 0.62, 5}, scene.land.near);
      for (int skull = -1; skull <= 1; ++skull) {
        if (scene.dice.roll() < 0.3) continue;
        const Point at{middle + skull * 24, shelf - 8};
        const Color4 bone = mix(rgb(0xD8CCB0), scene.land.far, 0.35);
        scene.canvas.fill(Path::circle(at, 8).add(Path::rect({at.x - 5, at.y + 2, 10, 7})), bone);
        for (double eye : {-3.0, 3.0})
          scene.canvas.fill(Path::circle(at + Point{eye, 1}, 2), darker(scene.land.far, 0.5));
      }
    }
  }
  for (int pillar = 0; pillar <= 6; ++pillar) {
    const double x = wide * pillar;
    for (double candle : {-9.0, 0.0, 8.0}) {
      const double high = scene.dice.between(8, 18);
      scene.canvas.fill(Path::rect({x + candle - 2.5, foot - high, 5, high}),
                        mix(rgb(0xF4ECD8), scene.light.air, 0.15));
      flame(scene, {x + candle, foot - high}, candle == 0 ? 9 : 6);
    }
  }
}

// The oldest trees, around a ring of stones.
void grove(Scene& scene) {
  drawHills(scene.canvas, scene.dice, scene.horizon - 60, 40, 260, scene.hazy(scene.land.far, 0.4),
            scene.hazy(scene.land.near, 0.3));
  for (int birch = 0; birch < 16; ++birch) {
    const double x = scene.across();
    const Color4 bark = scene.hazy(mix(rgb(0xF0ECE0), scene.light.air, scene.light.thickness), 0.25);
    block(scene, Rect{x, 0, 7, scene.horizon + 8}, bark);
    for (int mark = 0; mark < 4; ++mark)
      scene.canvas.fill(Path::rect({x + mark % 2 * 3, scene.dice.between(50, scene.horizon), 4, 2}),
                        faded(rgb(0x404040), 0.5));
  }
  const double foot = scene.horizon + 16;
  for (double at : {0.04, 0.36, 0.68, 0.97}) {
    const double x = scene.area.width * at;
    const double half = scene.dice.between(26, 36);
    block(scene,
          Path()
              .moveTo({x - half * 2.2, foot})
              .curveTo({x - half, foot - 10}, {x - half, foot - 50}, {x - half * 0.9, -10})
              .lineTo({x + half * 0.9, -10})
              .curveTo({x + half, foot - 50}, {x + half, foot - 10}, {x + half * 2.2, foot})
              .straightened(),
          scene.hazy(darker(scene.land.soil, 0.3), 0.2));
    for (int rune = 0; rune < 3; ++rune)
      glow(scene, {x + scene.dice.between(-12, 12), scene.dice.between(80, 160)}, 9, 0.9);
  }
  for (int crown = 0; crown < 40; ++crown) {
    const double size = scene.dice.between(36, 62);
    const Point at{scene.across(30), scene.dice.between(-14, 26)};
    const Color4 leaf = scene.hazy(scene.land.leaf, scene.dice.between(0.05, 0.3));
    scene.canvas.fill(
        Path::ellipse(at, size, size * 0.6),
        Ink::down({0, at.y - size * 0.6, 1, size * 1.2}, {lighter(leaf, 0.2), darker(leaf, 0.15)}));
  }
  for (double at : {0.14, 0.22, 0.46, 0.55, 0.8, 0.87}) {
    const double high = scene.dice.between(44, 62);
    const Point root{scene.area.width * at, foot + 2};
    shadowOf(scene, root, 20);
    block(scene, arch(root.x, root.y, 24, high).turned(scene.dice.between(-5, 5), root),
          scene.hazy(mix(rgb(0x9AA8A0), scene.light.air, scene.light.thickness), 0.15));
    scene.canvas.fill(Path::star(root + Point{0, -high * 0.6}, 6, 2, 4), faded(scene.light.lamp, 0.8));
  }
}

// Grass up to a low horizon; kites and copper poles wait for the weather.
void steppe(Scene& scene) {
  drawHills(scene.canvas, scene.dice, scene.horizon - 20, 12, 420, scene.hazy(scene.land.far, 0.3),
            scene.land.near);
  for (int row = 0; row < 5; ++row) {
    const double y = scene.horizon - 8 + row * 6;
    const Color4 blade = scene.hazy(mix(scene.land.near, scene.land.grass, row * 0.2), 0.3 - row * 0.06);
    std::vector<Point> edge{{-10, y + 22}};
    for (double x = -10; x < scene.area.width + 10; x += 7) {
      edge.push_back({x, y});
      edge.push_back({x + 5, y - scene.dice.between(6, 15)});
    }
    edge.push_back({scene.area.width + 20, y + 22});
    scene.canvas.fill(Path::polygon(edge), Ink::down({0, y - 14, 1, 34}, {lighter(blade, 0.2), blade}));
  }
  const Color4 copper = scene.hazy(mix(rgb(0xB87444), scene.light.air, scene.light.thickness), 0.15);
  for (double at : {0.09, 0.33, 0.62, 0.92}) {
    const Point foot{scene.area.width * at, scene.horizon + 14};
    pole(scene, foot, 118, 4, copper);
    scene.canvas.fill(Path::circle(foot - Point{0, 120}, 6), lighter(copper, 0.3));
    if (scene.lampsBurn()) glow(scene, foot - Point{0, 120}, 24);
  }
  const Color4 kites[] = {rgb(0xD85848), rgb(0x4888C8), rgb(0xE8B040)};
  for (int kite = 0; kite < 3; ++kite) {
    const Point at{scene.area.width * (0.2 + kite * 0.27), scene.dice.between(50, 90)};
    scene.canvas.fill(Path::line({at, at + Point{-22, 46}, at + Point{-64, scene.horizon - at.y}}, 0.9),
                      rgb(0xFFFFFF, 120));
    scene.canvas.fill(
        Path::polygon({at + Point{0, -16}, at + Point{11, 0}, at + Point{0, 20}, at + Point{-11, 0}})
            .turned(20, at),
        scene.hazy(mix(kites[kite], scene.light.air, scene.light.thickness), 0.2));
  }
}

// Halls on the bottom of the sea.
void temple(Scene& scene) {
  const Rect water{0, 0, scene.area.width, scene.horizon + 20};
  scene.canvas.fill(Path::rect(water), Ink::down(water, {lighter(scene.land.far, 0.35), scene.land.far,
                                                         mix(scene.land.far, scene.land.near, 0.35)}));
  for (int ray = 0; ray < 7; ++ray) {
    const double x = scene.across();
    scene.canvas.fill(Path::polygon({{x, 0}, {x + 30, 0}, {x + 4, scene.horizon}, {x - 66, scene.horizon}}),
                      Ink::down({0, 0, 1, scene.horizon}, {rgb(0xE0FFF0, 80), rgb(0xE0FFF0, 0)}));
  }
  const double foot = scene.horizon + 14;
  const Color4 marble = mix(scene.land.near, scene.land.far, 0.3);
  const double middle = scene.area.width * 0.5;
  block(scene, Path::polygon({{middle - 150, 62}, {middle, 14}, {middle + 150, 62}}),
        mix(marble, scene.land.far, 0.3));
  block(scene, Rect{middle - 144, 62, 288, 16}, mix(marble, scene.land.far, 0.2));
  scene.canvas.fill(arch(middle, foot, 74, 112), darker(scene.land.far, 0.35));
  for (int column = 0; column < 11; ++column) {
    const double x = scene.area.width * (column + 0.5) / 11;
    const bool whole = std::fabs(x - middle) < 160;
    const double top = whole ? 78 : scene.dice.between(60, 140);
    const Color4 stone = whole ? marble : lighter(marble, 0.08);
    block(scene, Rect{x - 11, top, 22, foot - top}, stone);
    for (double groove : {-5.0, 0.0, 5.0})
      scene.canvas.fill(Path::rect({x + groove, top + 6, 1.4, foot - top - 14}),
                        faded(darker(stone, 0.4), 0.4));
    block(scene, Rect{x - 15, foot - 8, 30, 8}, stone);
    if (whole) block(scene, Rect{x - 15, top, 30, 7}, stone);
  }
  for (int weed = 0; weed < 26; ++weed) {
    const Point root{scene.across(), foot + scene.dice.between(0, 8)};
    const double high = scene.dice.between(24, 74);
    std::vector<Point> stem;
    for (int knot = 0; knot <= 5; ++knot)
      stem.push_back(root + Point{5 * std::sin(knot * 1.5 + weed), -high * knot / 5});
    scene.canvas.fill(Path::line(stem, 4),
                      faded(weed % 2 ? scene.land.leaf : lighter(scene.land.leaf, 0.2), 0.85));
  }
  for (int bubble = 0; bubble < 40; ++bubble) {
    const Point at{scene.across(), scene.dice.between(0, foot)};
    const double size = scene.dice.between(1.5, 5);
    scene.canvas.fill(Path::circle(at, size).cut(Path::circle(at, size * 0.75)), rgb(0xE8FFF8, 130));
  }
}

// Milestones and lamps along the way to a castle.
void road(Scene& scene) {
  drawMountains(scene.canvas, scene.dice, scene.horizon, 70, scene.hazy(scene.land.far, 0.4),
                scene.light.sky.back());
  drawHills(scene.canvas, scene.dice, scene.horizon - 50, 26, 320, scene.hazy(scene.land.near, 0.45),
            scene.hazy(scene.land.near, 0.25));
  const Color4 wall = scene.hazy(mix(rgb(0xD0C8C8), scene.light.air, scene.light.thickness), 0.3);
  const double x = scene.area.width * 0.55;
  const double foot = scene.horizon - 24;
  for (const auto& [at, wide, high] :
       {std::array{-72.0, 20.0, 58.0}, {-34.0, 24.0, 92.0}, {14.0, 26.0, 112.0}, {60.0, 20.0, 66.0}}) {
    block(scene, Rect{x + at, foot - high, wide, high}, wall);
    block(scene,
          Path::polygon({{x + at - 4, foot - high},
                         {x + at + wide / 2, foot - high - wide * 1.3},
                         {x + at + wide + 4, foot - high}}),
          scene.hazy(mix(rgb(0x4A6AA8), scene.light.air, scene.light.thickness), 0.3));
    scene.canvas.fill(arch(x + at + wide / 2, foot - high * 0.6, 6, 11),
                      scene.lampsBurn() ? scene.light.lamp : darker(wall, 0.4));
  }
  battlements(scene, {x - 80, foot - 34, 168, 38}, 8, lighter(wall, 0.05));
  drawHills(scene.canvas, scene.dice, scene.horizon - 20, 12, 300, scene.hazy(scene.land.near, 0.2),
            scene.land.near);
  // Poplars, a hedge in front of them.
  const double edge = scene.horizon + 12;
  for (int each = 0; each < 13; ++each) {
    const double at = scene.area.width * (each + 0.5) / 13;
    const double high = scene.dice.between(72, 96);
    const Color4 leaf = scene.hazy(scene.land.leaf, 0.22);
    if (std::fabs(at - x) < 90) continue;
    block(scene, Path::ellipse({at, edge - high * 0.55}, 12, high * 0.5), leaf);
  }
  block(scene, Path::roundRect({-10, edge - 18, scene.area.width + 20, 22}, 8),
        scene.hazy(scene.land.leaf, 0.1));
  for (double at : {0.08, 0.38, 0.7, 0.95}) {
    const Point root{scene.area.width * at, edge + 8};
    pole(scene, root, 74, 4, scene.hazy(rgb(0x40404C), 0.15));
    scene.canvas.fill(Path::rect({root.x - 6, root.y - 88, 12, 15}), scene.hazy(rgb(0x40404C), 0.1));
    scene.canvas.fill(Path::rect({root.x - 4, root.y - 86, 8, 11}), lighter(scene.light.lamp, 0.3));
    if (scene.lampsBurn()) glow(scene, root - Point{0, 80}, 44);
  }
}

void highway(Scene& scene) {
  plain(scene);
  tufts(scene, 60);
  const double middle = scene.horizon + (scene.area.height - scene.horizon) * 0.5;
  const Rect way{0, middle - 40, scene.area.width, 104};
  const Color4 stone = scene.land.soil;
  scene.canvas.fill(Path::rect(way), Ink::down(way, {lighter(stone, 0.1), stone, darker(stone, 0.08)}));
  for (int row = 0; row < 7; ++row) {
    const double high = 9 + row * 1.6;
    const double y = way.y + 3 + row * 9 + row * row * 0.8;
    for (double x = scene.dice.between(-30, 0); x < scene.area.width; x += 42) {
      if (scene.dice.roll() < 0.45) continue;
      scene.canvas.fill(Path::roundRect({x, y + 1, 39, high - 1.5}, 4),
                        faded(scene.dice.roll() < 0.5 ? lighter(stone, 0.5) : darker(stone, 0.25), 0.4));
    }
  }
  for (double y : {way.y - 4, way.y + way.height - 3})
    scene.canvas.fill(Path::rect({0, y, scene.area.width, 7}), lighter(darker(stone, 0.2), 0.1));
}

// A door for giants, in the snow.
void gate(Scene& scene) {
  drawMountains(scene.canvas, scene.dice, scene.horizon + 12, 170, scene.hazy(scene.land.far, 0.3),
                scene.hazy(rgb(0xFFFFFF), 0.2));
  const Color4 stone = scene.hazy(scene.land.near, 0.2);
  const double middle = scene.area.width * 0.52;
  const double foot = scene.horizon + 14;
  scene.canvas.fill(Path::rect({middle - 90, 30, 180, foot - 30}),
                    Ink::down({0, 30, 1, foot - 30}, {darker(stone, 0.5), darker(stone, 0.3)}));
  // It stands ajar.
  scene.canvas.fill(
      Path::polygon({{middle - 5, 34}, {middle + 5, 34}, {middle + 9, foot}, {middle - 9, foot}}),
      lighter(scene.light.lamp, 0.3));
  glow(scene, {middle, foot - 60}, 90, 0.5);
  for (double side : {-1.0, 1.0}) {
    const double inner = middle + side * 8;
    const double outer = middle + side * 88;
    block(scene, Path::polygon({{inner, 34}, {outer, 34}, {outer, foot}, {inner + side * 4, foot}}),
          darker(stone, 0.15));
    for (double rivet : {56.0, 96.0, 136.0, 176.0})
      scene.canvas.fill(Path::rect({std::min(inner, outer) + 6, rivet, 68, 5}),
                        faded(darker(stone, 0.45), 0.6));
    masonry(scene, {middle + (side < 0 ? -136.0 : 90.0), 12, 46, foot - 12}, stone);
    const Point ring{middle + side * 40, 116};
    scene.canvas.fill(Path::circle(ring, 14).cut(Path::circle(ring, 9)), scene.hazy(rgb(0x6A6058), 0.15));
    if (scene.lampsBurn()) flame(scene, {middle + side * 113, 100}, 14);
  }
  masonry(scene, {middle - 146, -6, 292, 36}, lighter(stone, 0.05));
  for (int tree = 0; tree < 16; ++tree) {
    const double x = scene.across();
    if (std::fabs(x - middle) < 160) continue;
    drawTree(scene.canvas, scene.dice, {x, foot + scene.dice.between(-6, 4)}, scene.dice.between(46, 84),
             scene.land);
  }
}

// Crags over burning rock, where something hatched.
void roost(Scene& scene) {
  drawMountains(scene.canvas, scene.dice, scene.horizon + 10, 170, scene.hazy(scene.land.far, 0.25),
                scene.hazy(scene.land.far, 0.4));
  const Color4 fire = rgb(0xFF9A3C);
  const double foot = scene.horizon + 14;
  for (double at : {0.17, 0.64, 0.88}) {
    const double x = scene.area.width * at;
    scene.canvas.fill(Path::circle({x, foot - 40}, 80),
                      Ink::radial({x, foot - 40}, 80, {faded(fire, 0.45), faded(fire, 0)}));
    std::vector<Point> fall{{x, foot - 112}};
    while (fall.back().y < foot) fall.push_back(fall.back() + Point{scene.dice.between(-9, 9), 16});
    scene.canvas.fill(Path::line(fall, 11), fire);
    scene.canvas.fill(Path::line(fall, 5), rgb(0xFFE48C));
  }
  for (int crag = 0; crag < 15; ++crag) {
    const double x = scene.across(20);
    const double high = scene.dice.between(26, 72);
    block(scene,
          Path::polygon({{x - high * 0.4, foot + 4},
                         {x - high * 0.1, foot - high},
                         {x + high * 0.12, foot - high * 0.8},
                         {x + high * 0.45, foot + 4}}),
          scene.hazy(scene.land.near, 0.12));
  }
  // Ribs of whoever lived here before, and a nest.
  const Color4 bone = scene.hazy(mix(rgb(0xE8DCC4), scene.light.air, scene.light.thickness), 0.15);
  for (int rib = 0; rib < 6; ++rib) {
    const double x = scene.area.width * 0.38 + rib * 19;
    const double high = 66 - std::fabs(rib - 2.5) * 12;
    scene.canvas.fill(Path()
                          .moveTo({x, foot + 4})
                          .curveTo({x - 14, foot - high * 0.6}, {x - 4, foot - high}, {x + 16, foot - high})
                          .curveTo({x + 2, foot - high * 0.86}, {x - 2, foot - high * 0.5}, {x + 7, foot + 4})
                          .straightened(),
                      bone);
  }
  const double nest = scene.area.width * 0.77;
  for (double egg : {-20.0, 18.0, 0.0})
    block(scene, Path::ellipse({nest + egg, foot - 22}, 12, 17), scene.hazy(rgb(0xD8C8D8), 0.1));
  for (int stick = 0; stick < 26; ++stick) {
    const Point at{nest + scene.dice.between(-44, 44), foot + scene.dice.between(-14, 4)};
    scene.canvas.fill(Path::rect({at.x - 18, at.y, 36, 3}).turned(scene.dice.between(-24, 24), at),
                      stick % 2 ? rgb(0x7A5238) : rgb(0x5A3A2C));
  }
}

void ashes(Scene& scene) {
  gravel(scene);
  for (int crack = 0; crack < 16; ++crack) {
    std::vector<Point> line{{scene.across(), scene.dice.between(scene.horizon + 60, scene.area.height)}};
    for (int turn = 0; turn < 4; ++turn)
      line.push_back(line.back() + Point{scene.dice.between(10, 26), scene.dice.between(-7, 7)});
    scene.canvas.fill(Path::line(line, 5), rgb(0xFF7A2C, 90));
    scene.canvas.fill(Path::line(line, 1.8), rgb(0xFFC468));
  }
}

// A ring of sand below full rows.
void arena(Scene& scene) {
  const double foot = scene.horizon + 12;
  const double w = scene.area.width;
  const Color4 wall = scene.hazy(scene.land.near, 0.2);
  const Color4 coats[] = {rgb(0xB85A4A), rgb(0x5A7AA8), rgb(0xC8A050), rgb(0x6A9458), rgb(0x8A6AA0)};
  for (int row = 0; row < 5; ++row) {
    const double y = foot - 128 + row * 17;
    scene.canvas.fill(Path::rect({0, y, w, 20}), scene.hazy(scene.land.far, 0.4 - row * 0.06));
    for (double x = scene.dice.between(-10, 0); x < w; x += 15) {
      const Point head{x + scene.dice.between(-3, 3), y + 6};
      const Color4 coat =
          scene.hazy(mix(coats[scene.dice.below(5)], scene.light.air, scene.light.thickness), 0.5);
      scene.canvas.fill(Path::roundRect({head.x - 6, head.y + 3, 12, 14}, 4), coat);
      scene.canvas.fill(Path::circle(head, 4), scene.hazy(rgb(0xE0B898), 0.35));
    }
  }
  masonry(scene, {0, foot - 44, w, 48}, wall);
  block(scene, Rect{0, foot - 48, w, 7}, lighter(wall, 0.2));
  for (int post = 0; post < 9; ++post) {
    const double x = w * (post + 0.5) / 9;
    pole(scene, {x, foot}, 160, 6, darker(wall, 0.2));
    banner(scene, {x + 3, foot - 158}, 30, 34, scene.hazy(post % 2 ? rgb(0xC04A3C) : rgb(0xD8A83C), 0.2));
  }
  scene.canvas.fill(arch(w * 0.5 + 47, foot + 2, 62, 42), darker(wall, 0.6));
}

// Dunes around what is left of a city.
void desert(Scene& scene) {
  const Color4 stone = scene.hazy(scene.land.far, 0.35);
  for (const auto& [at, high] : {std::pair{0.2, 92.0}, {0.36, 62.0}, {0.78, 110.0}}) {
    const Point top{scene.area.width * at, scene.horizon - high};
    scene.canvas.fill(Path::polygon({{top.x - high, scene.horizon}, top, {top.x + high, scene.horizon}}),
                      lighter(stone, 0.15));
    scene.canvas.fill(
        Path::polygon({top, {top.x + high, scene.horizon}, {top.x + high * 0.25, scene.horizon}}),
        darker(stone, 0.15));
  }
  for (int row = 0; row < 3; ++row) {
    const Color4 dune =
        scene.hazy(mix(scene.land.near, scene.land.grass, 0.4 + row * 0.2), 0.24 - row * 0.08);
    drawHills(scene.canvas, scene.dice, scene.horizon - 34 + row * 14, 18, 300, lighter(dune, 0.15), dune);
  }
  for (int each = 0; each < 7; ++each) {
    const Point foot{scene.across(), scene.horizon + 14};
    if (each % 2) {
      boulder(scene, foot, 44, 22, scene.hazy(scene.land.near, 0.15));
      continue;
    }
    const double high = scene.dice.between(36, 58);
    const Path cactus = Path::roundRect({foot.x - 5, foot.y - high, 10, high}, 5)
                            .add(Path::roundRect({foot.x - 18, foot.y - high * 0.75, 7, high * 0.36}, 3.5))
                            .add(Path::rect({foot.x - 15, foot.y - high * 0.46, 12, 6}))
                            .add(Path::roundRect({foot.x + 11, foot.y - high * 0.86, 7, high * 0.4}, 3.5))
                            .add(Path::rect({foot.x + 3, foot.y - high * 0.54, 12, 6}));
    shadowOf(scene, foot, 14);
    block(scene, cactus, scene.hazy(scene.land.leaf, 0.15));
  }
}

// Galleries held up by timber; what is dug for shines.
void mine(Scene& scene) {
  cavern(scene);
  const double foot = scene.horizon + 14;
  for (int spike = 0; spike < 26; ++spike) {
    const double x = scene.across();
    const double high = scene.dice.between(16, 66);
    scene.canvas.fill(Path::polygon({{x - high * 0.3, 0}, {x, high}, {x + high * 0.3, 0}}),
                      darker(scene.land.far, 0.45));
  }
  for (int crystal = 0; crystal < 22; ++crystal) {
    const Point root{scene.across(), foot + scene.dice.between(-8, 2)};
    const double high = scene.dice.between(18, 52);
    if (crystal % 3 == 0) glow(scene, root - Point{0, high * 0.5}, high * 1.3, 0.5);
    block(scene,
          Path::polygon({{root.x - high * 0.16, root.y},
                         {root.x - high * 0.16, root.y - high * 0.72},
                         {root.x, root.y - high},
                         {root.x + high * 0.16, root.y - high * 0.72},
                         {root.x + high * 0.16, root.y}})
              .turned(scene.dice.between(-24, 24), root),
          mix(scene.light.lamp, scene.land.near, 0.35));
  }
  const Color4 timber = scene.land.soil;
  for (int frame = 0; frame < 4; ++frame) {
    const double x = scene.area.width * (frame + 0.5) / 4;
    for (double side : {-74.0, 74.0}) pole(scene, {x + side, foot + 6}, 150, 12, timber);
    block(scene, Rect{x - 92, foot - 154, 184, 13}, lighter(timber, 0.1));
    scene.canvas.fill(Path::line({{x, foot - 142}, {x, foot - 122}}, 1.6), darker(timber, 0.4));
    flame(scene, {x, foot - 110}, 10);
  }
}

struct Place {
  std::string_view word;
  void (*behind)(Scene& scene);
  void (*floor)(Scene& scene);
  bool roofed = false;
};

constexpr Place places[] = {
    {"wood", wood, meadow},           {"quarry", quarry, gravel},  {"graves", graves, meadow},
    {"coast", coast, beach},          {"hills", hills, meadow},    {"bastion", bastion, paving},
    {"valley", valley, gravel},       {"grove", grove, flowers},   {"steppe", steppe, meadow},
    {"road", road, highway},          {"gate", gate, gravel},      {"roost", roost, ashes},
    {"arena", arena, gravel},         {"desert", desert, gravel},  {"catacombs", catacombs, paving, true},
    {"temple", temple, paving, true}, {"mine", mine, gravel, true}};

void ground(Canvas& canvas, const Order& order) {
  const Land& land = landOf(order);
  const Light& light = lightOf(order);
  const Rect area = canvas.area();
  Scene scene{canvas, Dice("ground" + order.name()), lit(land, light), light, area, area.height * 0.4};
  const Place& place = *std::find_if(std::begin(places), std::end(places),
                                     [&](const Place& one) { return one.word == land.word; });
  if (!place.roofed) drawSky(canvas, scene.dice, light, scene.horizon);
  place.behind(scene);
  place.floor(scene);
  if (light.word == "mist") {
    for (double y : {scene.horizon - 40, scene.horizon + 6}) {
      canvas.fill(Path::rect({0, y - 26, area.width, 52}),
                  Ink::down({0, y - 26, 1, 52}, {rgb(0xE8F0F0, 0), rgb(0xE8F0F0, 120), rgb(0xE8F0F0, 0)}));
    }
  }
  const Rect foot{0, area.height * 0.84, area.width, area.height * 0.16};
  canvas.fill(Path::rect(foot), Ink::down(foot, {rgb(0x0C0608, 0), rgb(0x0C0608, 90)}));
}

}  // namespace

const std::vector<NamedPainter>& groundPainters() {
  static const std::vector<NamedPainter> painters{{"ground", ground}};
  return painters;
}

}  // namespace engine::art
