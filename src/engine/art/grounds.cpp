/*
 * Paints the backdrop of a fight or a menu: a sky where the place has one, what stands behind the
 * field, the floor, then haze and shade. The painter "ground" builds a View from the order, finds
 * the land's word in a table and calls that row's two functions, first for the back, then for the
 * floor. Both draw on the same canvas and roll the same view.dice, so the order of calls settles
 * what covers what and which roll falls to which thing. Adding or dropping a roll in one place
 * therefore moves things drawn later.
 */
#include <algorithm>
#include <cmath>

#include "engine/art/person.h"
#include "engine/art/things.h"

// The places where fights are fought: each has something of its own behind the field, and its own floor.
// Figures stand between 150 and 290 points from the top, so what is behind them is pale and calm.
namespace engine::art {
namespace {

struct View : Scene {
  // Must stay above horizon: members are set in the order they are declared, and horizon reads
  // area.height. On a canvas 500 high the horizon lies at 200 when the order carries words, at 155
  // when it carries none.
  const Rect area = canvas.area();
  const double horizon;

  // A crowd that fights needs ground up to its hindmost; behind menus, whose lists name their place, nobody
  // stands.
  View(Canvas& canvas, const Order& order)
      : Scene(canvas, order), horizon(area.height * (order.words.empty() ? 0.31 : 0.4)) {}
  // A negative `beyond` keeps clear of the sides instead of passing them: across(-60) on a width
  // of 900 gives 60 to 840, across(30) gives -30 to 930.
  double across(double beyond = 0) { return dice.between(-beyond, area.width + beyond); }
  // Things at shares of the width, or that many anywhere, `below` the horizon.
  void row(Thing thing, double below, std::initializer_list<double> shares) {
    // Share 0 is the left edge and 1 the right one. A `below` under zero puts the foot above the
    // horizon, as for things that stand on hills.
    for (double share : shares) place(*this, thing, {area.width * share, horizon + below});
  }
  // Cuts the width into `count` equal slices and puts one thing in the middle four fifths of each,
  // so that they look strewn but don't heap up. With a width of 900 and a count of 9, the third
  // lands between 210 and 290.
  void scatter(Thing thing, double below, int count) {
    for (int each = 0; each < count; ++each) {
      const double x = (each + dice.between(0.1, 0.9)) * area.width / count;
      place(*this, thing, {x, horizon + below + dice.between(-3, 3)});
    }
  }
};

// --- Floors

void tufts(View& view, int count) {
  // The same middle line that trail() and highway() reckon from; the three have to agree, or the
  // bare band below would miss the path.
  const double middle = view.horizon + (view.area.height - view.horizon) * 0.5;
  for (int tuft = 0; tuft < count; ++tuft) {
    const double y = view.dice.between(view.horizon + 36, view.area.height + 4);
    // Grass is thin where people walk: from 32 above the middle to 52 below it, 85 of 100 tufts
    // are dropped. `count` is thus the number of tries, not of tufts.
    if (std::fabs(y - middle - 10) < 42 && view.dice.roll() < 0.85) continue;
    // Nearer tufts stand taller: 36 points below the horizon gives about 5.3, 200 points below
    // gives 11.
    const double high = 4 + (y - view.horizon) * 0.035;
    const double x = view.across();
    // Three blades to a tuft, one to each side and one upright; the one that leans right takes the
    // darker leaf colour, as if in shade.
    for (double lean : {-0.5, 0.0, 0.5}) {
      view.canvas.fill(
          Path::polygon({{x + lean * 4 - 1, y}, {x + lean * high, y - high}, {x + lean * 4 + 1, y}}),
          lean > 0 ? darker(view.land.leaf, 0.05) : lighter(view.land.grass, 0.2));
    }
  }
}

void stones(View& view, int count) {
  for (int stone = 0; stone < count; ++stone) {
    const double y = view.dice.between(view.horizon + 44, view.area.height - 6);
    // Size grows with the way from the horizon. On a height of 500 with the horizon at 200, a
    // stone at 350 gets a share of 0.3, so 1.2 to 3.3 points.
    const double size = (y - view.horizon) / view.area.height * view.dice.between(4, 11);
    const Point at{view.across(), y};
    // The shadow goes first and a little lower and wider, so that the stone leaves only its rim to
    // be seen.
    view.canvas.fill(Path::ellipse({at.x, at.y + size * 0.3}, size * 1.2, size * 0.5), rgb(0x000000, 40));
    view.canvas.fill(Path::ellipse(at, size, size * 0.55),
                     Ink::down({0, at.y - size * 0.5, 1, size},
                               {lighter(view.land.soil, 0.35), darker(view.land.soil, 0.15)}));
  }
}

// The field itself, which begins unevenly where nobody has paved it.
void plain(View& view, double unevenness = 5) {
  // Floors are painted after what is behind them, so this edge hides the feet of things. With the
  // usual unevenness it runs from 4 to 14 below the horizon; a foot set at 14 loses up to 10
  // points.
  const double top = view.horizon + 9;
  const Color4 ground = view.land.grass;
  // The outline begins with the two lower corners, right then left, and then follows the top from
  // left to right, which keeps it from crossing itself.
  std::vector<Point> edge{{view.area.width + 40, view.area.height}, {-40, view.area.height}};
  // Steps of 22 may end short of width + 40, but by less than 22, so the closing side still lies
  // outside the picture.
  for (double x = -40; x <= view.area.width + 40; x += 22)
    edge.push_back({x, top + view.dice.between(-unevenness, unevenness)});
  view.canvas.fill(Path::polygon(edge),
                   Ink::down({0, top, 1, view.area.height - top},
                             {lighter(ground, 0.12), ground, ground, darker(ground, 0.14)}));
}

// A trodden path across it.
void trail(View& view) {
  const Color4 soil = view.land.soil;
  const double middle = view.horizon + (view.area.height - view.horizon) * 0.5;
  std::vector<Point> edge;
  // Eleven points from 40 left of the picture to 40 right of it: with a width of 920, step 0 is at
  // -40, step 1 at 60 and step 10 at 960.
  const auto along = [&](int step) { return step * (view.area.width + 80) / 10 - 40; };
  // The upper edge runs to the right and the lower one back to the left, so that both make one
  // closed band. Even at their worst rolls the edges stay 74 points apart, from middle - 26 to
  // middle + 48.
  for (int step = 0; step <= 10; ++step)
    edge.push_back({along(step), middle - 34 + view.dice.between(-8, 8)});
  for (int step = 10; step >= 0; --step)
    edge.push_back({along(step), middle + 58 + view.dice.between(-10, 10)});
  view.canvas.fill(Path::blob(edge),
                   Ink::down({0, middle - 40, 1, 110},
                             {mix(soil, view.land.grass, 0.3), soil, mix(soil, view.land.grass, 0.2)}));
}

// From the ground upwards: the path covers the field, stones lie on the path, and grass may stand
// before stones.
void meadow(View& view) {
  plain(view);
  trail(view);
  stones(view, 30);
  tufts(view, 130);
}

void gravel(View& view) {
  plain(view);
  trail(view);
  stones(view, 90);
}

void flowers(View& view) {
  meadow(view);
  // Runs after the whole meadow, so flowers lie over its grass. Each flower whose number divides
  // by 3 takes the second colour, 24 of the 70, and all are tinted by the air as far as the light
  // is thick.
  for (int flower = 0; flower < 70; ++flower) {
    const Point at{view.across(), view.dice.between(view.horizon + 40, view.area.height)};
    const double size = 1.6 + (at.y - view.horizon) * 0.012;
    view.canvas.fill(Path::ellipse(at, size * 1.3, size),
                     mix(flower % 3 ? rgb(0xF8B8D8) : rgb(0xFFF4B0), view.light.air, view.light.thickness));
  }
}

// Flagstones that run together in the distance.
void paving(View& view) {
  // No unevenness here: paved ground begins in a straight line, at 9 below the horizon, just under
  // the first joint at 8.
  plain(view, 0);
  Path joints;
  const double top = view.horizon + 8;
  const double bottom = view.area.height;
  // Pulls a point towards the middle of the width by its depth: 0.55 at the top, 1.3 at the lower
  // edge. A joint 100 right of the middle starts at 55 and ends at 130. Within paving() this name
  // hides the place() that sets things.
  const auto place = [&](double x, double y) {
    return Point{view.area.width / 2 + (x - view.area.width / 2) * (0.55 + 0.75 * (y - top) / (bottom - top)),
                 y};
  };
  int row = 0;
  // Rows start at top, top + 11, top + 25.52 and so on. y has to grow by the old height before the
  // height itself grows, or the next row would not begin where `next` ended this one.
  for (double y = top, high = 11; y < bottom; y += high, high *= 1.32, ++row) {
    const double next = std::min(bottom, y + high);
    joints.add(Path::rect({0, y, view.area.width, 1.4 + row * 0.2}));
    // Odd rows are shifted by 38, half a stone, so that joints don't run through. The 420 to spare
    // on both sides are for the far rows: with a width of 960, the 0.55 at the top needs stones
    // from about 393 beyond the edge to fill it.
    for (double x = -420 + row % 2 * 38; x < view.area.width + 420; x += 76) {
      const Point from = place(x, y);
      const Point to = place(x, next);
      if (to.x < -10 || from.x > view.area.width + 10) continue;
      joints.add(Path::polygon({from, from + Point{1.6, 0}, to + Point{2, 0}, to}));
      // About three stones in ten get a tint, either pale or the colour of soil, so that the floor
      // isn't one flat sheet.
      if (view.dice.roll() < 0.3) {
        view.canvas.fill(Path::polygon({from, place(x + 76, y), place(x + 76, next), to}),
                         faded(view.dice.roll() < 0.5 ? lighter(view.land.grass, 0.5) : view.land.soil, 0.3));
      }
    }
  }
  // All joints are gathered and filled once, after the tinted stones: so they lie over the tints,
  // and the half-clear colour isn't laid on again row by row.
  view.canvas.fill(joints, faded(darker(view.land.soil, 0.35), 0.5));
}

// --- Places

void leaves(View& view, int count, double deepest, Color4 leaf) {
  // Centres lie between 12 above the picture and `deepest`, so crowns hang in from the upper edge
  // and many are cut by it.
  for (int crown = 0; crown < count; ++crown) {
    const double size = view.dice.between(34, 60);
    const Point at{view.across(30), view.dice.between(-12, deepest)};
    view.canvas.fill(
        Path::ellipse(at, size, size * 0.62),
        Ink::down({0, at.y - size * 0.6, 1, size * 1.2}, {lighter(leaf, 0.14), darker(leaf, 0.2)}));
  }
}

// Light that falls in from above.
void lightShafts(View& view, int count, Color4 color) {
  for (int ray = 0; ray < count; ++ray) {
    const double x = view.across(-60);
    const double low = view.horizon + 30;
    // A shaft is 28 wide at the top and 70 at its foot, and slants to the left: from x = 200 it
    // falls to between 90 and 160. Its light is gone at 30 below the horizon, so it has no visible
    // end.
    view.canvas.fill(Path::polygon({{x, 0}, {x + 28, 0}, {x - 40, low}, {x - 110, low}}),
                     Ink::down({0, 0, 1, low}, {faded(color, 0.3), faded(color, 0)}));
  }
}

// Under tall trees: trunks in three depths, leaves above them.
void wood(View& view) {
  const Color4 trunk = darker(view.land.soil, 0.35);
  const double top = view.horizon - 60;
  // A veil of leaf colour that thickens downwards closes the gaps between the far trunks; it comes
  // before them and lies behind.
  view.canvas.fill(
      Path::rect({0, top, view.area.width, 90}),
      Ink::down({0, top, 1, 70}, {faded(view.hazy(view.land.leaf, 0.6), 0), view.hazy(view.land.leaf, 0.4)}));
  // From the far row to the near one, so that near trunks cover far ones. Haze falls 0.66, 0.44,
  // 0.22, width grows 9, 17, 25, and the number of trunks shrinks 18, 13, 8.
  for (int depth = 0; depth < 3; ++depth) {
    const double haze = 0.66 - depth * 0.22;
    const double wide = 9 + depth * 8;
    const double foot = view.horizon + 8 + depth * 8;
    const int count = 18 - depth * 5;
    for (int each = 0; each < count; ++each) {
      const double x = (each + view.dice.between(0.1, 0.9)) * view.area.width / count;
      const double lean = view.dice.between(-12, 12);
      block(view,
            Path::polygon({{x - wide * 0.85, foot + 3},
                           {x - wide * 0.45, foot - 16},
                           {x - wide * 0.4 + lean, -10},
                           {x + wide * 0.4 + lean, -10},
                           {x + wide * 0.45, foot - 16},
                           {x + wide * 0.85, foot + 3}}),
            view.hazy(trunk, haze));
    }
    const Color4 leaf = view.hazy(view.land.leaf, haze * 0.8);
    // Bushes sit on the feet of this row's trunks and come before the next row, which stands in
    // front of them.
    for (int bush = 0; bush < 16; ++bush) {
      const double size = view.dice.between(12, 24);
      view.canvas.fill(Path::ellipse({view.across(), foot + 2}, size * 1.5, size * 0.7),
                       Ink::down({0, foot - size * 0.7, 1, size}, {lighter(leaf, 0.15), darker(leaf, 0.1)}));
    }
    // Crowns reach down to 34, 16 and -2: the near ones hang highest, so the far ones still show
    // beneath them.
    leaves(view, 22, 34 - depth * 18, leaf);
  }
  // Last of all, since the light has to fall over trunks and leaves alike.
  lightShafts(view, 5, view.light.lamp);
}

// Steps cut into the rock, with a crane and lamps.
void quarry(View& view) {
  // The topmost step is the farthest: tops at 104, 74, 44 and 14 above the horizon, each less hazy
  // and reaching further in, drawn over the foot of the one before.
  for (int step = 0; step < 4; ++step) {
    const double top = view.horizon - 104 + step * 30;
    const Color4 stone = view.hazy(view.land.near, 0.5 - step * 0.14);
    for (const bool left : {true, false}) {
      const double reach = view.area.width * (0.34 + step * 0.035 + view.dice.between(-0.03, 0.03));
      std::vector<Point> face{{-20, view.horizon + 14}, {-20, top}};
      // Each ledge is flat for 30 points and the next begins 40 to 90 after its start, so at least
      // 10 points remain for the slope between them.
      for (double x = 0; x < reach; x += view.dice.between(40, 90)) {
        const double y = top + view.dice.between(-5, 5);
        face.push_back({x, y});
        face.push_back({x + 30, y});
      }
      face.push_back({reach, top + 4});
      face.push_back({reach + 10, view.horizon + 14});
      Path cliff = Path::polygon(face);
      // Both sides are built as if on the left; the right one is then turned over about the middle
      // of the width. Cracks aren't part of the cliff, so they mirror their x themselves.
      if (!left) cliff = cliff.scaled(-1, 1, {view.area.width / 2, 0});
      view.canvas.fill(cliff, Ink::down({0, top, 1, 34}, {lighter(stone, 0.3), stone, darker(stone, 0.16)}));
      for (int crack = 0; crack < 9; ++crack) {
        const double x = view.dice.between(0, reach - 8);
        view.canvas.fill(
            Path::rect({left ? x : view.area.width - x, top + 8, 1.6, view.dice.between(10, 20)}),
            faded(darker(stone, 0.4), 0.4));
      }
    }
  }
  view.row(crane, 10, {0.56});
  view.row(torch, 14, {0.13, 0.36, 0.83});
  view.scatter(rock, 14, 12);
}

// Tombstones below a chapel.
void graves(View& view) {
  // Takes the last colour of the sky, so light.sky must hold at least one.
  drawMountains(view.canvas, view.dice, view.horizon + 8, 90, view.hazy(view.land.far, 0.35),
                view.light.sky.back());
  drawHills(view.canvas, view.dice, view.horizon - 34, 26, 300, view.hazy(view.land.near, 0.3),
            view.land.near);
  view.row(chapel, -12, {0.32});
  view.scatter(bareTree, 6, 7);
  // Two rows of stones, the one with its foot at 18 after the one at 8, because the nearer has to
  // cover the farther.
  view.scatter(tombstone, 8, 13);
  view.scatter(tombstone, 18, 12);
}

// The sea, with a wreck on the beach and a lighthouse that leans.
void coast(View& view) {
  const double shore = view.horizon + 12;
  // The sea's own skyline, 46 above the view's horizon; water fills the 58 points from there to
  // the shore and 6 more, which the sand then covers.
  const double line = view.horizon - 46;
  view.canvas.fill(Path::rect({0, line, view.area.width, shore + 6 - line}),
                   Ink::down({0, line, 1, shore - line},
                             {view.hazy(view.land.far, 0.3), view.land.near, lighter(view.land.near, 0.35)}));
  for (int wave = 0; wave < 70; ++wave) {
    // The power crowds waves towards the skyline: a roll of 0.5 becomes about 0.38, so the wave
    // lies 25 points below the line and not 32. Width follows depth, from 5.5 at the far end to
    // 34.5 at the shore, before its own roll.
    const double y = line + 3 + (shore - line) * std::pow(view.dice.roll(), 1.4);
    const double wide = (4 + (y - line) * 0.5) * view.dice.between(0.6, 1.6);
    view.canvas.fill(Path::ellipse({view.across(), y}, wide, 0.9), rgb(0xFFFFFF, 110));
  }
  view.row(lighthouse, 0, {0.84});
  view.row(wreck, 12, {0.26});
}

void beach(View& view) {
  plain(view);
  // One water shape, reaching `depth` further down the sand. Its swing comes from a sine and not
  // from dice, so that the three calls below get the same curve and leave even strips.
  const auto edge = [&](double depth, Color4 color) {
    std::vector<Point> water{{-40, view.horizon}, {view.area.width + 40, view.horizon}};
    for (int step = 12; step >= 0; --step) {
      water.push_back(
          {step * (view.area.width + 80) / 12 - 40, view.horizon + 12 + depth + 5 * std::sin(step * 1.9)});
    }
    view.canvas.fill(Path::blob(water), color);
  };
  // Deepest first, as each next call covers all but the rim of the last: 7 points of wet sand
  // remain, then 4 of foam, then the water.
  edge(13, view.land.soil);
  edge(6, rgb(0xFFFFFF, 200));
  edge(2, lighter(view.land.near, 0.35));
  for (int ripple = 0; ripple < 60; ++ripple) {
    const double y = view.dice.between(view.horizon + 44, view.area.height);
    view.canvas.fill(Path::ellipse({view.across(), y}, view.dice.between(16, 46), 1.6),
                     faded(view.land.soil, 0.5));
  }
  for (int shell = 0; shell < 16; ++shell) {
    const Point at{view.across(), view.dice.between(view.horizon + 50, view.area.height)};
    // Of 16 shells, numbers 0, 4, 8 and 12 are stars; the rest are ovals, 8 in the first colour
    // and 4 in the second.
    if (shell % 4 == 0) {
      view.canvas.fill(Path::star(at, 7, 3.4, 5, shell * 20), view.lit(0xE09078, 0));
    } else {
      view.canvas.fill(Path::ellipse(at, 4.4, 3), view.lit(shell % 2 ? 0xF4B8A0 : 0xFFF4E4, 0));
    }
  }
  stones(view, 20);
}

// Bare hills with tents, drums and a mill.
void hills(View& view) {
  // Three ranges from far to near: 82, 54 and 26 above the horizon, lower and longer each time,
  // while the colour goes from the land's far one to its near one.
  for (int row = 0; row < 3; ++row) {
    const Color4 slope = view.hazy(mix(view.land.far, view.land.near, row * 0.5), 0.42 - row * 0.16);
    drawHills(view.canvas, view.dice, view.horizon - 82 + row * 28, 44 - row * 10, 250 + row * 60,
              lighter(slope, 0.1), slope);
  }
  view.row(windmill, -18, {0.74});
  view.row(tent, 12, {0.1, 0.2, 0.47, 0.9});
  view.row(drum, 16, {0.3, 0.6, 0.79});
}

// A castle's yard behind a wall that did not hold.
void bastion(View& view) {
  drawMountains(view.canvas, view.dice, view.horizon + 4, 110, view.hazy(view.land.far, 0.4),
                view.light.sky.back());
  const Color4 wall = view.hazy(view.land.near, 0.24);
  const double w = view.area.width;
  const double foot = view.horizon + 14;
  // This wall ends at 0.47 of the width, less 10, and the next begins at 0.66. The stumps between
  // them sink from 62 to 20 and rise again to 58; with a width of 1000, the ground from 542 to 602
  // stays open.
  battlements(view, {-10, foot - 84, w * 0.47, 84}, 15, wall);
  battlements(view, {w * 0.66, foot - 84, w * 0.36, 84}, 15, wall);
  // The breach.
  for (const auto& [x, high] :
       {std::pair{0.46, 62.0}, {0.49, 44.0}, {0.52, 20.0}, {0.61, 24.0}, {0.645, 58.0}})
    masonry(view, {w * x - 8, foot - high, 30, high}, wall);
  view.row(tower, 14, {0.1, 0.34, 0.84});
  view.row(torch, 16, {0.17, 0.41, 0.76});
  // Rubble comes last and spreads from 0.42 to 0.72 of the width, a little wider than the gap, so
  // that it also lies before the broken ends.
  for (int heap = 0; heap < 16; ++heap)
    place(view, rock, {w * view.dice.between(0.42, 0.72), foot + view.dice.between(-4, 8)}, 0.8);
}

// Pillars that the wind has left, and boulders that may be asleep.
void valley(View& view) {
  drawMountains(view.canvas, view.dice, view.horizon + 6, 120, view.hazy(view.land.far, 0.45),
                view.hazy(view.land.far, 0.3));
  // Rows go by their feet, 6, 14, 14 and 18 below the horizon, so that what stands nearer is drawn
  // later.
  view.scatter(stonePillar, 6, 7);
  view.scatter(stonePillar, 14, 6);
  view.scatter(rock, 14, 7);
  view.scatter(sleepingStone, 18, 3);
}

void cavern(View& view) {
  // Stands in for the sky under a roof, so it has to fill everything down to the floor. 20 below
  // the horizon is past the lowest point, 14, at which plain() can begin, and no bare strip is
  // left.
  const Rect wall{0, 0, view.area.width, view.horizon + 20};
  view.canvas.fill(Path::rect(wall), Ink::down(wall, {darker(view.land.far, 0.5), view.land.far,
                                                      mix(view.land.far, view.land.near, 0.5)}));
}

// Vaults full of bones, and candles for them.
void catacombs(View& view) {
  cavern(view);
  masonry(view, {0, 40, view.area.width, view.horizon - 28}, mix(view.land.near, view.land.far, 0.35));
  // Six bays of equal width: vaults at their middles, the odd twelfths, and candles on the
  // borders, the sixths. With a width of 1200 that is 100, 300, 500 and 0, 200, 400. The ".0"
  // matters, since 1 / 12 in whole numbers is 0.
  view.row(vault, 12, {1 / 12.0, 3 / 12.0, 5 / 12.0, 7 / 12.0, 9 / 12.0, 11 / 12.0});
  view.row(candles, 12, {0, 1 / 6.0, 2 / 6.0, 3 / 6.0, 4 / 6.0, 5 / 6.0, 1});
}

// The oldest trees, around a ring of stones.
void grove(View& view) {
  drawHills(view.canvas, view.dice, view.horizon - 60, 40, 260, view.hazy(view.land.far, 0.4),
            view.hazy(view.land.near, 0.3));
  for (int birch = 0; birch < 16; ++birch) {
    const double x = view.across();
    block(view, Rect{x, 0, 7, view.horizon + 8}, view.lit(0xF0ECE0, 0.25));
    // Marks are 4 wide and sit by turns at 0 and 3 of a trunk 7 wide, so they touch its left or
    // its right edge and don't stick out.
    for (int mark = 0; mark < 4; ++mark)
      view.canvas.fill(Path::rect({x + mark % 2 * 3, view.dice.between(50, view.horizon), 4, 2}),
                       rgb(0x404040, 128));
  }
  const double foot = view.horizon + 16;
  // Four old trees whose trunks flare into roots: with a half width of 30 they measure 132 at the
  // foot and 54 at the upper edge, where the crowns below will hide them.
  for (double share : {0.04, 0.36, 0.68, 0.97}) {
    const double x = view.area.width * share;
    const double half = view.dice.between(26, 36);
    block(view,
          Path()
              .moveTo({x - half * 2.2, foot})
              .curveTo({x - half, foot - 10}, {x - half, foot - 50}, {x - half * 0.9, -10})
              .lineTo({x + half * 0.9, -10})
              .curveTo({x + half, foot - 50}, {x + half, foot - 10}, {x + half * 2.2, foot})
              .straightened(),
          view.hazy(darker(view.land.soil, 0.3), 0.2));
    for (int firefly = 0; firefly < 3; ++firefly)
      glow(view, {x + view.dice.between(-12, 12), view.dice.between(80, 160)}, 9, 0.9);
  }
  leaves(view, 40, 26, view.hazy(view.land.leaf, 0.15));
  view.row(runeStone, 18, {0.14, 0.22, 0.46, 0.55, 0.8, 0.87});
}

// Grass up to a low horizon; kites and copper poles wait for the weather.
void steppe(View& view) {
  drawHills(view.canvas, view.dice, view.horizon - 20, 12, 420, view.hazy(view.land.far, 0.3),
            view.land.near);
  // Five rows of grass, each 6 lower, greener and clearer than the last. A blade rises 6 to 15
  // points over 5 and drops within 2 to the next root, so the whole steppe leans to the right, as
  // in wind.
  for (int row = 0; row < 5; ++row) {
    const double y = view.horizon - 8 + row * 6;
    const Color4 blade = view.hazy(mix(view.land.near, view.land.grass, row * 0.2), 0.3 - row * 0.06);
    std::vector<Point> edge{{-10, y + 22}};
    for (double x = -10; x < view.area.width + 10; x += 7) {
      edge.push_back({x, y});
      edge.push_back({x + 5, y - view.dice.between(6, 15)});
    }
    edge.push_back({view.area.width + 20, y + 22});
    view.canvas.fill(Path::polygon(edge), Ink::down({0, y - 14, 1, 34}, {lighter(blade, 0.2), blade}));
  }
  view.row(copperPole, 14, {0.09, 0.33, 0.62, 0.92});
  view.row(kite, 10, {0.18, 0.46, 0.72});
}

// Halls on the bottom of the sea.
void sunkenTemple(View& view) {
  const Rect water{0, 0, view.area.width, view.horizon + 20};
  view.canvas.fill(Path::rect(water), Ink::down(water, {lighter(view.land.far, 0.35), view.land.far,
                                                        mix(view.land.far, view.land.near, 0.35)}));
  // Before the temple, unlike in the wood: here the light stays behind the halls.
  lightShafts(view, 7, rgb(0xE0FFF0));
  view.row(temple, 14, {0.5});
  view.row(column, 14, {0.05, 0.14, 0.23, 0.3, 0.72, 0.8, 0.88, 0.96});
  view.scatter(weed, 18, 26);
  for (int bubble = 0; bubble < 40; ++bubble) {
    const Point at{view.across(), view.dice.between(0, view.horizon)};
    const double size = view.dice.between(1.5, 5);
    // A bubble is a ring: the inner circle of three quarters the size is cut out, and the water
    // shows through.
    view.canvas.fill(Path::circle(at, size).cut(Path::circle(at, size * 0.75)), rgb(0xE8FFF8, 130));
  }
}

// Poplars and lanterns along the way to a castle.
void road(View& view) {
  drawMountains(view.canvas, view.dice, view.horizon, 70, view.hazy(view.land.far, 0.4),
                view.light.sky.back());
  drawHills(view.canvas, view.dice, view.horizon - 50, 26, 320, view.hazy(view.land.near, 0.45),
            view.hazy(view.land.near, 0.25));
  // Set between two ranges of hills, so that the one drawn next can rise before its foot.
  view.row(castle, -24, {0.55});
  drawHills(view.canvas, view.dice, view.horizon - 20, 12, 300, view.hazy(view.land.near, 0.2),
            view.land.near);
  // No poplar between 0.42 and 0.69, which leaves the castle at 0.55 in view.
  view.row(poplar, 12, {0.03, 0.12, 0.2, 0.27, 0.35, 0.42, 0.69, 0.76, 0.83, 0.9, 0.98});
  // A hedge from 6 above the horizon to 16 below it hides the poplars' feet at 12. It sticks out
  // 10 on both sides to keep its round ends out of the picture.
  block(view, Path::roundRect({-10, view.horizon - 6, view.area.width + 20, 22}, 8),
        view.hazy(view.land.leaf, 0.1));
  view.row(lantern, 20, {0.08, 0.38, 0.7, 0.95});
}

void highway(View& view) {
  plain(view);
  tufts(view, 60);
  const double middle = view.horizon + (view.area.height - view.horizon) * 0.5;
  // Laid after the tufts, so it covers the few that grew in its way.
  const Rect way{0, middle - 40, view.area.width, 104};
  const Color4 stone = view.land.soil;
  view.canvas.fill(Path::rect(way), Ink::down(way, {lighter(stone, 0.1), stone, darker(stone, 0.08)}));
  for (int row = 0; row < 7; ++row) {
    const double high = 9 + row * 1.6;
    // Rows move down by 9.8, 11.4, 13 and so on, always 0.8 more than the height of the row they
    // leave. The seventh starts at 85.8 and its stones end at 103.9, just within the road's 104;
    // changing one of these numbers means checking the others.
    const double y = way.y + 3 + row * 9 + row * row * 0.8;
    for (double x = view.dice.between(-30, 0); x < view.area.width; x += 42) {
      // Nearly half of the stones are left out and show the bare road; each row also starts at its
      // own x, so joints don't line up.
      if (view.dice.roll() < 0.45) continue;
      view.canvas.fill(Path::roundRect({x, y + 1, 39, high - 1.5}, 4),
                       faded(view.dice.roll() < 0.5 ? lighter(stone, 0.5) : darker(stone, 0.25), 0.4));
    }
  }
  // Kerbs 7 high straddle the road's two edges and cover the seam with the grass.
  for (double y : {way.y - 4, way.y + way.height - 3})
    view.canvas.fill(Path::rect({0, y, view.area.width, 7}), lighter(darker(stone, 0.2), 0.1));
}

// A door for giants, in the snow.
void gate(View& view) {
  drawMountains(view.canvas, view.dice, view.horizon + 12, 170, view.hazy(view.land.far, 0.3),
                view.hazy(rgb(0xFFFFFF), 0.2));
  view.row(titansGate, 14, {0.52});
  for (int tree = 0; tree < 16; ++tree) {
    const double x = view.across();
    // Keeps trees away from the gate, which stands at 0.52: with a width of 1000 none has its foot
    // between 330 and 710. So 16 is the most there can be.
    if (std::fabs(x / view.area.width - 0.52) < 0.19) continue;
    drawTree(view.canvas, view.dice, {x, view.horizon + view.dice.between(8, 18)}, view.dice.between(46, 84),
             view.land);
  }
}

// Crags over burning rock, where something hatched.
void roost(View& view) {
  drawMountains(view.canvas, view.dice, view.horizon + 10, 170, view.hazy(view.land.far, 0.25),
                view.hazy(view.land.far, 0.4));
  view.row(lavaFall, 14, {0.17, 0.64, 0.88});
  view.scatter(crag, 14, 15);
  view.row(ribs, 14, {0.44});
  view.row(nest, 14, {0.77});
}

void ashes(View& view) {
  gravel(view);
  for (int crack = 0; crack < 16; ++crack) {
    // A crack wanders from its start to the right by four strokes of 10 to 26 points each, 40 to
    // 104 in all.
    std::vector<Point> line{{view.across(), view.dice.between(view.horizon + 60, view.area.height)}};
    for (int turn = 0; turn < 4; ++turn)
      line.push_back(line.back() + Point{view.dice.between(10, 26), view.dice.between(-7, 7)});
    // The wide, faint line is the glow and has to lie under the thin, bright one.
    view.canvas.fill(Path::line(line, 5), rgb(0xFF7A2C, 90));
    view.canvas.fill(Path::line(line, 1.8), rgb(0xFFC468));
  }
}

// A ring of sand below full rows.
void arena(View& view) {
  const double foot = view.horizon + 12;
  const double w = view.area.width;
  const Color4 wall = view.hazy(view.land.near, 0.2);
  const uint32_t coats[] = {0xB85A4A, 0x5A7AA8, 0xC8A050, 0x6A9458, 0x8A6AA0};
  // Rows from the back to the front, 21 apart. Each begins with a band 24 high that covers the
  // lower ends of the people behind, and the wall hides the last row's.
  for (int row = 0; row < 4; ++row) {
    const double y = foot - 128 + row * 21;
    view.canvas.fill(Path::rect({0, y, w, 24}), view.hazy(darker(view.land.near, 0.3), 0.5 - row * 0.08));
    // Odd rows are moved by 10, half a seat, so that heads show between the heads in front.
    for (double x = row % 2 * 10; x < w; x += 20) {
      const Point head{x + view.dice.between(-3, 3), y + 7 + view.dice.between(-2, 2)};
      view.canvas.fill(Path::roundRect({head.x - 7, head.y + 3, 14, 16}, 6),
                       view.lit(coats[view.dice.below(5)], 0.3));
      view.canvas.fill(Path::circle(head, 4.8), view.lit(0xF0CCA8, 0.1));
    }
  }
  masonry(view, {0, foot - 44, w, 48}, wall);
  block(view, Rect{0, foot - 48, w, 7}, lighter(wall, 0.2));
  // Nine posts at the middles of nine equal parts: with a width of 900 at 50, 150 and so on. The
  // fifth stands exactly in the middle, which is why the dark arch below is moved 47 aside.
  for (int post = 0; post < 9; ++post) {
    const double x = w * (post + 0.5) / 9;
    block(view, Rect{x - 3, foot - 160, 6, 160}, darker(wall, 0.2));
    banner(view, {x + 3, foot - 158}, 30, 34, view.lit(post % 2 ? 0xC04A3C : 0xD8A83C, 0.2));
  }
  view.canvas.fill(arch(w * 0.5 + 47, foot + 2, 62, 42), darker(wall, 0.6));
}

// Dunes around what is left of a city.
void desert(View& view) {
  // First, so that the three lines of dunes can bury their feet.
  view.row(pyramid, 0, {0.2, 0.36, 0.78});
  for (int row = 0; row < 3; ++row) {
    const Color4 dune = view.hazy(mix(view.land.near, view.land.grass, 0.4 + row * 0.2), 0.24 - row * 0.08);
    drawHills(view.canvas, view.dice, view.horizon - 34 + row * 14, 18, 300, lighter(dune, 0.15), dune);
  }
  view.scatter(cactus, 14, 5);
  view.scatter(rock, 14, 5);
}

// Galleries held up by timber; what is dug for shines.
void mine(View& view) {
  cavern(view);
  for (int spike = 0; spike < 26; ++spike) {
    const double x = view.across();
    const double high = view.dice.between(16, 66);
    view.canvas.fill(Path::polygon({{x - high * 0.3, 0}, {x, high}, {x + high * 0.3, 0}}),
                     darker(view.land.far, 0.45));
  }
  view.scatter(crystal, 12, 22);
  const Color4 timber = view.land.soil;
  const double foot = view.horizon + 14;
  // Four frames at the middles of four equal parts. Posts are 12 wide and given by their left
  // edge, so x - 80 and x + 68 lie evenly about x; the beam overlaps their heads by 3 and sticks
  // out 12 at both sides.
  for (int frame = 0; frame < 4; ++frame) {
    const double x = view.area.width * (frame + 0.5) / 4;
    for (double post : {x - 80, x + 68}) block(view, Rect{post, foot - 144, 12, 150}, timber);
    block(view, Rect{x - 92, foot - 154, 184, 13}, lighter(timber, 0.1));
    view.canvas.fill(Path::rect({x, foot - 142, 1.6, 20}), darker(timber, 0.4));
    flame(view, {x, foot - 110}, 10);
  }
}

// One place: the land's word that leads to it, what is behind and what is underfoot. A roofed one
// gets no sky, so its `behind` has to cover the canvas from the top down to the floor.
struct Site {
  std::string_view land;
  void (*behind)(View& view);
  void (*floor)(View& view);
  bool roofed = false;
};

// ground() finds the row by its word, so a new land needs its row here. Floors are shared freely;
// a back belongs to one row.
constexpr Site sites[] = {{"wood", wood, meadow},
                          {"quarry", quarry, gravel},
                          {"graves", graves, meadow},
                          {"coast", coast, beach},
                          {"hills", hills, meadow},
                          {"bastion", bastion, paving},
                          {"valley", valley, gravel},
                          {"grove", grove, flowers},
                          {"steppe", steppe, meadow},
                          {"road", road, highway},
                          {"gate", gate, gravel},
                          {"roost", roost, ashes},
                          {"arena", arena, gravel},
                          {"desert", desert, gravel},
                          {"catacombs", catacombs, paving, true},
                          {"temple", sunkenTemple, paving, true},
                          {"mine", mine, gravel, true}};

// Heroes who wait at both sides of the way, the nearest last.
void company(Canvas& canvas) {
  struct Waiting {
    const char* name;
    double x, foot;  // from the middle and from the lower edge
    double size;     // below 0 for those who look to the left
  };
  constexpr Waiting heroes[] = {{"Lina", -322, 196, 1.3}, {"Panda", 322, 196, -1.3},
                                {"Ursa", -236, 190, 1.3}, {"DR", 244, 190, -1.3},
                                {"CM", -288, 64, 1.65},   {"Vare", 290, 64, -1.65}};
  const Rect area = canvas.area();
  for (const Waiting& hero : heroes) {
    // On a canvas 1200 by 600 the first hero stands at 278 from the left and 404 from the top.
    const Point foot{area.width / 2 + hero.x, area.height - hero.foot};
    const double high = std::abs(hero.size);
    canvas.fill(Path::ellipse(foot, 30 * high, 6 * high), rgb(0x0C0608, 90));
    // A negative size turns the figure to the left, while its height always comes from the
    // absolute value. The minus before `high` turns y over.
    drawPerson(canvas, personOf(hero.name), {hero.size, 0, 0, -high, foot.x, foot.y});
  }
}

void ground(Canvas& canvas, const Order& order) {
  View view(canvas, order);
  const Site& site = *std::find_if(std::begin(sites), std::end(sites),
                                   [&](const Site& one) { return one.land == view.land.word; });
  if (!site.roofed) drawSky(canvas, view.dice, view.light, view.horizon);
  site.behind(view);
  site.floor(view);
  const Rect area = canvas.area();
  // Two bands of 52, clear at both rims and thickest in their middles; they overlap by 6 around
  // the horizon. They come after the floor because mist also lies on its far edge.
  if (view.light.word == "mist") {
    for (double y : {view.horizon - 66, view.horizon - 20}) {
      canvas.fill(Path::rect({0, y, area.width, 52}),
                  Ink::down({0, y, 1, 52}, {rgb(0xE8F0F0, 0), rgb(0xE8F0F0, 120), rgb(0xE8F0F0, 0)}));
    }
  }
  // Darkens the lowest 16 of 100 parts, from nothing to its full shade: with a height of 600, from
  // 504 down.
  const Rect foot{0, area.height * 0.84, area.width, area.height * 0.16};
  canvas.fill(Path::rect(foot), Ink::down(foot, {rgb(0x0C0608, 0), rgb(0x0C0608, 90)}));
  // Between the two shades on purpose: the heroes stand clear of the one at the foot, but the soft
  // veil falls over them too.
  if (order.has("company")) company(canvas);
  if (order.has("soft")) {
    // Behind menus a place is a mood, not a view: dark, and darkest at the edges.
    const Point middle{area.width / 2, area.height * 0.46};
    // An even veil first, then a round one that is warm and thin in the middle and nearly black at
    // the rim, 0.62 of the width away.
    canvas.fill(Path::rect(area), rgb(0x17122E, 118));
    canvas.fill(Path::rect(area), Ink::radial(middle, area.width * 0.62,
                                              {rgb(0xFFC46A, 46), rgb(0x3A2A50, 30), rgb(0x0A0616, 205)}));
  }
}

}  // namespace

const std::vector<NamedPainter>& groundPainters() {
  // Built at the first call and kept, so the reference handed out stays good for later callers.
  static const std::vector<NamedPainter> painters{{"ground", ground}};
  return painters;
}

}  // namespace engine::art
