/*
 * Draws pictures by name. Small functions add coloured parts to a sketch on a sheet of 100 by 100,
 * with y growing downwards, and a table binds names to those functions. To draw, a name is looked
 * up in that table and then among the wares, its function fills a sketch, and finishing the sketch
 * puts it on the canvas. Parts added later lie on top. All outlines are stroked before the first
 * fill, so parts that overlap show no dark line between them, and their order alone decides what
 * covers what.
 */
#include <cmath>

#include "engine/art/sketch.h"
#include "host/spelling.h"

namespace engine::art {
namespace {

// Drawn upright and turned as the last step, because a turn moves only the parts added before it.
// With 45 degrees the tip at (50, 2), 48 above the middle, ends near (84, 16).
void sword(Sketch& s, double lean = 45) {
  s.shape({{44, 62}, {44, 14}, {50, 2}, {56, 14}, {56, 62}}, steel);
  // Darkens the right half of the blade, which makes the ridge down the middle.
  s.shape({{50, 6}, {55, 15}, {55, 62}, {50, 62}}, rgb(0x9FB0C4));
  s.rod({{50, 70}, {50, 88}}, 8, leather);
  s.rod({{32, 65}, {68, 65}}, 9, s.tone.base);
  s.round({50, 93}, 6, s.tone.base);
  s.turn(lean);
}

void swords(Sketch& s) {
  for (double lean : {-1.0, 1.0}) {
    // Mirrors a sword about x = 50: an offset of -30 is x = 20 for a lean of 1 and x = 80 for -1.
    // The sword leaning to the right is drawn second and lies on top.
    const auto at = [&](double x, double y) { return Point{50 + lean * x, y}; };
    s.shape({at(-30, 72), at(22, 14), at(36, 8), at(32, 22), at(-22, 80)}, steel);
    s.rod({at(-38, 62), at(-16, 86)}, 8, s.tone.base);
    s.rod({at(-30, 78), at(-38, 90)}, 9, leather);
  }
}

void axe(Sketch& s) {
  // The handle goes first so that the blade and the piece at the back close over it.
  s.rod({{50, 8}, {50, 94}}, 9, leather);
  s.part(Path()
             .moveTo({54, 16})
             .curveTo({70, 14}, {82, 8}, {86, 4})
             .curveTo({96, 28}, {92, 48}, {84, 60})
             .curveTo({76, 50}, {68, 46}, {54, 46}),
         steel);
  s.shape({{46, 20}, {30, 26}, {30, 38}, {46, 42}}, s.tone.base);
  s.turn(25);
}

void hammer(Sketch& s) {
  s.rod({{50, 30}, {50, 94}}, 10, leather);
  s.box({18, 10, 64, 32}, 6, steel);
  // The bands run from 8 to 44, while the head runs from 10 to 42, so they stand out by 2 above
  // and below.
  s.box({30, 8, 10, 36}, 2, s.tone.base);
  s.box({60, 8, 10, 36}, 2, s.tone.base);
  s.turn(30);
}

void bow(Sketch& s) {
  // The string comes first, so the tips of the bow cover its ends and the arrow passes in front.
  s.rod({{34, 8}, {34, 92}}, 3, bone);
  s.part(Path()
             .moveTo({32, 6})
             .curveTo({84, 20}, {84, 80}, {32, 94})
             .lineTo({38, 94})
             .curveTo({98, 82}, {98, 18}, {38, 6}),
         s.tone.base);
  s.rod({{14, 50}, {78, 50}}, 4, leather);
  s.shape({{76, 42}, {94, 50}, {76, 58}}, steel);
}

void staff(Sketch& s) {
  s.rod({{50, 30}, {50, 95}}, 8, leather);
  // The hole sits 4 higher than the ring's own centre, which makes the ring 5 thick at the top and
  // 13 at the bottom. The stone of radius 12 then nearly fills the hole of 13.
  s.part(Path::ellipse({50, 22}, 22, 22).cut(Path::ellipse({50, 18}, 13, 13)), gold);
  s.round({50, 20}, 12, s.tone.base);
  s.turn(25);
}

void dagger(Sketch& s) {
  s.shape({{38, 56}, {42, 14}, {54, 4}, {62, 56}}, steel);
  s.rod({{28, 60}, {72, 60}}, 9, s.tone.base);
  s.rod({{50, 66}, {50, 90}}, 11, leather);
  // The whole dagger is built upright, so this must stay behind the last part.
  s.turn(40);
}

void shield(Sketch& s) {
  // The same outline drawn smaller: with 9, the top point moves from 6 to 15, the bottom from 95
  // to 86, and the upper corners from 12 and 88 to 21 and 79. The larger gold shape below then
  // shows as a rim.
  const auto outline = [](double in) {
    return Path()
        .moveTo({50, 6 + in})
        .curveTo({62, 14 + in}, {76, 16 + in}, {88 - in, 16 + in})
        .curveTo({90 - in, 56}, {74 - in, 82 - in}, {50, 95 - in})
        .curveTo({26 + in, 82 - in}, {10 + in, 56}, {12 + in, 16 + in})
        .curveTo({24, 16 + in}, {38, 14 + in}, {50, 6 + in});
  };
  s.part(outline(0), gold);
  s.part(outline(9), s.tone.base);
  s.part(Path::star({50, 50}, 20, 9, 4), gold);
}

void helmet(Sketch& s) {
  // The plume goes under the steel, which hides its lower edge.
  s.part(Path().moveTo({50, 4}).curveTo({74, -2}, {84, 16}, {80, 34}).curveTo({70, 22}, {60, 18}, {50, 22}),
         s.tone.base);
  s.part(Path()
             .moveTo({16, 88})
             .curveTo({8, 40}, {24, 16}, {50, 16})
             .curveTo({76, 16}, {92, 40}, {84, 88})
             .lineTo({62, 92})
             .lineTo({62, 62})
             .lineTo({38, 62})
             .lineTo({38, 92}),
         steel);
  // The dark slit crosses the face, and the gold strip after it must come later to run over the
  // slit.
  s.shape({{22, 46}, {78, 46}, {74, 58}, {26, 58}}, rgb(0x3A2A30));
  s.box({45, 16, 10, 66}, 4, gold);
}

void armor(Sketch& s) {
  s.part(Path()
             .moveTo({30, 12})
             .curveTo({40, 24}, {60, 24}, {70, 12})
             .lineTo({92, 24})
             .lineTo({82, 46})
             .lineTo({76, 44})
             .lineTo({74, 92})
             .lineTo({26, 92})
             .lineTo({24, 44})
             .lineTo({18, 46})
             .lineTo({8, 24}),
         s.tone.base);
  // The plate and the belt lie inside the body, so they get their edge from colour and shading,
  // not from a dark line.
  s.shape({{34, 38}, {66, 38}, {60, 62}, {50, 68}, {40, 62}}, gold);
  s.box({26, 74, 48, 9}, 2, leather);
}

void boots(Sketch& s) {
  s.part(Path()
             .moveTo({34, 8})
             .lineTo({64, 8})
             .lineTo({62, 54})
             .curveTo({76, 62}, {94, 66}, {92, 86})
             .lineTo({32, 86}),
         s.tone.base);
  // The cuff is wider than the shaft, 28 to 68 against 34 to 64, so it looks wrapped around it.
  s.box({28, 6, 40, 14}, 5, bone);
  s.box({30, 84, 64, 9}, 3, leather);
}

void gloves(Sketch& s) {
  s.part(Path::blob({{30, 50}, {34, 16}, {50, 10}, {66, 14}, {74, 34}, {72, 58}, {50, 64}}), s.tone.base);
  // The thumb is a part of its own, overlapping the hand in the same colour so that the two read
  // as one glove.
  s.part(Path::blob({{20, 40}, {30, 34}, {40, 52}, {34, 62}}), s.tone.base);
  s.box({30, 60, 42, 30}, 6, gold);
  s.box({30, 70, 42, 7}, 1, leather);
}

void ringSymbol(Sketch& s) {
  s.part(Path::circle({50, 62}, 32).cut(Path::circle({50, 62}, 20)), gold);
  // The stone reaches down to 36 and the band begins at 30, so the stone covers the top of the
  // band and seems set into it.
  s.shape({{50, 4}, {68, 16}, {62, 36}, {38, 36}, {32, 16}}, s.tone.base);
}

void amulet(Sketch& s) {
  // The hole is smaller by 6 each way and 2 higher, which leaves the chain 4 thick at the top and
  // 8 at the bottom.
  s.part(Path::ellipse({50, 34}, 34, 32).cut(Path::ellipse({50, 32}, 28, 26)), gold);
  s.shape({{50, 46}, {70, 64}, {50, 96}, {30, 64}}, s.tone.base);
  s.shape({{50, 54}, {60, 65}, {50, 82}, {40, 65}}, lighter(s.tone.base, 0.4));
}

void crown(Sketch& s) {
  s.shape({{10, 30}, {30, 50}, {50, 14}, {70, 50}, {90, 30}, {80, 84}, {20, 84}}, gold);
  s.round({10, 26}, 7, s.tone.base);
  s.round({50, 12}, 8, s.tone.base);
  s.round({90, 26}, 7, s.tone.base);
  // The band comes after the gold so that it lies on it; its ends stay within the slanting sides.
  s.box({22, 70, 56, 10}, 2, s.tone.base);
}

void cloak(Sketch& s) {
  s.part(Path()
             .moveTo({36, 10})
             .lineTo({64, 10})
             .curveTo({78, 40}, {84, 66}, {90, 92})
             .curveTo({70, 84}, {62, 96}, {50, 88})
             .curveTo({38, 96}, {30, 84}, {10, 92})
             .curveTo({16, 66}, {22, 40}, {36, 10}),
         s.tone.base);
  // A darker strip down the middle gives the cloth its fold, and the clasp covers the neck above
  // it.
  s.shape({{44, 20}, {56, 20}, {58, 84}, {42, 84}}, darker(s.tone.base, 0.25));
  s.round({50, 14}, 9, gold);
}

void potion(Sketch& s) {
  s.part(Path::circle({50, 62}, 32), rgb(0xD9EEF2));
  s.box({40, 14, 20, 24}, 3, rgb(0xD9EEF2));
  // The liquid ends at 91 and the glass at 94, which leaves a rim of glass below. Its colour is
  // the tone's, so one bottle serves for many potions, while glass and cork stay the same.
  s.part(Path()
             .moveTo({21, 58})
             .curveTo({36, 50}, {62, 66}, {79, 56})
             .curveTo({84, 82}, {66, 91}, {50, 91})
             .curveTo({34, 91}, {16, 82}, {21, 58}),
         s.tone.base);
  s.box({37, 5, 26, 14}, 4, leather);
  s.round({40, 70}, 5, lighter(s.tone.base, 0.5));
}

void scroll(Sketch& s) {
  s.box({22, 16, 56, 68}, 2, paper);
  for (double y : {34.0, 46.0, 58.0}) s.rod({{34, y}, {66, y}}, 3, ink);
  // The rolls are 76 wide against 56 for the sheet, so they stick out by 10 on both sides, and
  // they cover its upper and lower edge.
  s.box({12, 8, 76, 14}, 7, lighter(paper, 0.2));
  s.box({12, 78, 76, 14}, 7, lighter(paper, 0.2));
  s.round({50, 72}, 9, s.tone.base);
}

void list(Sketch& s) {
  s.box({18, 10, 64, 82}, 6, paper);
  // Three rows, 18 apart, each with a line and a dot before it.
  for (double y : {34.0, 52.0, 70.0}) {
    s.rod({{44, y}, {70, y}}, 4, ink);
    s.round({31, y}, 5, s.tone.base);
  }
  s.box({36, 4, 28, 14}, 5, gold);
}

void book(Sketch& s) {
  s.box({16, 10, 70, 80}, 6, s.tone.base);
  s.box({26, 78, 60, 10}, 3, paper);
  // The spine comes after the pages because it has to cover their left end, from 26 to 30.
  s.box({16, 10, 14, 80}, 4, darker(s.tone.base, 0.3));
  s.part(Path::star({58, 42}, 20, 9, 6), gold);
}

void gem(Sketch& s) {
  s.shape({{28, 14}, {72, 14}, {94, 40}, {50, 92}, {6, 40}}, s.tone.base);
  // The three facets meet at (50, 40) and use the corners of the stone itself, so no gap opens at
  // its edge. The lower part keeps the plain colour; the top is lightest and the right side
  // darkest.
  s.shape({{28, 14}, {50, 40}, {6, 40}}, lighter(s.tone.base, 0.35));
  s.shape({{72, 14}, {94, 40}, {50, 40}}, darker(s.tone.base, 0.12));
  s.shape({{28, 14}, {72, 14}, {50, 40}}, lighter(s.tone.base, 0.6));
}

void orb(Sketch& s) {
  s.round({50, 44}, 36, s.tone.base);
  // This turns the one ellipse about its own centre, before it is added. Turning the sketch
  // instead would move the parts already there.
  s.part(Path::ellipse({38, 30}, 11, 7).turned(-35, {38, 30}), rgb(0xFFFFFF, 220));
  s.part(Path().moveTo({22, 76}).lineTo({78, 76}).lineTo({88, 94}).lineTo({12, 94}), gold);
}

// All sizes follow the radius: at 30 the dark ring lies between 17.4 and 21.6, and the star
// reaches 12.6.
void coin(Sketch& s, Point center, double radius) {
  s.round(center, radius, gold);
  s.part(Path::circle(center, radius * 0.72).cut(Path::circle(center, radius * 0.58)), rgb(0xB8761E));
  s.part(Path::star(center, radius * 0.42, radius * 0.19, 5), rgb(0xFFE79A));
}

void coins(Sketch& s) {
  coin(s, {34, 66}, 27);
  coin(s, {68, 62}, 27);
  // The upper coin is added last, so it lies over the two below.
  coin(s, {50, 34}, 30);
}

void feather(Sketch& s) {
  s.part(Path().moveTo({18, 92}).curveTo({20, 40}, {52, 10}, {86, 8}).curveTo({88, 44}, {60, 76}, {26, 78}),
         s.tone.base);
  s.rod({{12, 96}, {70, 24}}, 4, bone);
}

void claw(Sketch& s) {
  // Three equal claws, 24 apart; each is drawn from its own upper end at x.
  for (double x : {18.0, 42.0, 66.0}) {
    s.part(Path()
               .moveTo({x, 10})
               .curveTo({x + 26, 30}, {x + 22, 66}, {x - 4, 92})
               .curveTo({x + 8, 62}, {x + 8, 36}, {x, 10}),
           bone);
  }
}

void wing(Sketch& s) {
  s.part(Path()
             .moveTo({12, 76})
             .curveTo({10, 30}, {46, 8}, {94, 8})
             .curveTo({88, 22}, {82, 26}, {76, 28})
             .curveTo({82, 32}, {76, 44}, {66, 46})
             .curveTo({70, 54}, {60, 62}, {52, 62})
             .curveTo({52, 74}, {36, 88}, {12, 76}),
         bone);
  s.round({22, 76}, 10, s.tone.base);
}

void flameSymbol(Sketch& s) {
  s.part(Path()
             .moveTo({52, 4})
             .curveTo({62, 28}, {88, 42}, {82, 68})
             .curveTo({78, 88}, {62, 95}, {50, 95})
             .curveTo({30, 95}, {14, 82}, {18, 60})
             .curveTo({20, 46}, {30, 42}, {32, 28})
             .curveTo({40, 34}, {42, 42}, {42, 46})
             .curveTo({52, 34}, {54, 18}, {52, 4}),
         s.tone.base);
  // The inner flame keeps its yellow in any tone, so it stands out from the coloured one.
  s.part(Path()
             .moveTo({52, 44})
             .curveTo({58, 58}, {68, 64}, {64, 78})
             .curveTo({60, 90}, {40, 90}, {36, 78})
             .curveTo({34, 66}, {48, 60}, {52, 44}),
         rgb(0xFFE68A));
}

// Three bars through the middle, 60 degrees apart, make six arms, since each bar reaches 42 both
// ways.
void frost(Sketch& s) {
  for (int arm = 0; arm < 3; ++arm) {
    const double angle = arm * 3.14159265 / 3;
    const Point way{std::sin(angle), std::cos(angle)};
    // At right angles to the bar. For the first bar the way is (0, 1) and the side (1, 0), so one
    // branch runs from (63, 84) over (50, 72) to (37, 84): a V that opens outwards.
    const Point side{way.y, -way.x};
    const Point middle{50, 50};
    s.rod({middle - way * 42, middle + way * 42}, 7, s.tone.light);
    for (double sign : {-1.0, 1.0}) {
      s.rod({middle + way * (sign * 34) + side * 13, middle + way * (sign * 22),
             middle + way * (sign * 34) - side * 13},
            5, s.tone.light);
    }
  }
}

void bolt(Sketch& s) {
  s.shape({{60, 2}, {20, 56}, {46, 56}, {36, 98}, {82, 38}, {54, 38}}, s.tone.base);
}

void leaf(Sketch& s) {
  s.part(Path().moveTo({14, 88}).curveTo({4, 36}, {40, 10}, {92, 8}).curveTo({94, 60}, {62, 92}, {14, 88}),
         s.tone.base);
  // The rib runs past the tip of the leaf to make its stalk.
  s.rod({{10, 94}, {68, 32}}, 4, s.tone.dark);
}

void drop(Sketch& s) {
  s.part(Path()
             .moveTo({50, 4})
             .curveTo({62, 32}, {82, 46}, {82, 66})
             .curveTo({82, 104}, {18, 104}, {18, 66})
             .curveTo({18, 46}, {38, 32}, {50, 4}),
         s.tone.base);
  s.part(Path::ellipse({36, 64}, 6, 12), rgb(0xFFFFFF, 200));
}

void heart(Sketch& s) {
  s.part(Path()
             .moveTo({50, 92})
             .curveTo({-10, 50}, {10, 6}, {34, 10})
             .curveTo({44, 12}, {50, 22}, {50, 28})
             .curveTo({50, 22}, {56, 12}, {66, 10})
             .curveTo({90, 6}, {110, 50}, {50, 92}),
         s.tone.base);
}

void star(Sketch& s) {
  s.part(Path::star({50, 53}, 50, 23, 5), s.tone.base);
}

void moon(Sketch& s) {
  s.part(Path()
             .moveTo({62, 6})
             .curveTo({14, 4}, {0, 60}, {34, 86})
             .curveTo({56, 100}, {84, 90}, {92, 70})
             .curveTo({52, 80}, {38, 38}, {62, 6}),
         s.tone.base);
}

void sun(Sketch& s) {
  s.part(Path::star({50, 50}, 48, 30, 10), gold);
  // The rays go in as far as 30, so the disc of 26 leaves 4 of gold around it.
  s.round({50, 50}, 26, s.tone.light);
}

void eyeSymbol(Sketch& s) {
  s.part(Path().moveTo({4, 50}).curveTo({28, 14}, {72, 14}, {96, 50}).curveTo({72, 86}, {28, 86}, {4, 50}),
         bone);
  // At the middle the lids are at 23 and 77, so the iris, from 29 to 71, fits between them.
  s.round({50, 50}, 21, s.tone.base);
  s.round({50, 50}, 10, rgb(0x24141C));
}

void fist(Sketch& s) {
  const Color4 skin = rgb(0xEDB98A);
  // Fingers are 18 wide but 16 apart, so they overlap by 2 and leave no gap. The palm covers their
  // lower ends.
  for (double x : {20.0, 36.0, 52.0, 68.0}) s.box({x, 20, 18, 34}, 8, skin);
  s.box({20, 44, 66, 32}, 12, skin);
  // The thumb is a little lighter because no dark line parts it from the palm.
  s.box({12, 42, 44, 17}, 8, lighter(skin, 0.1));
  s.box({32, 74, 46, 20}, 5, s.tone.base);
}

void skull(Sketch& s) {
  s.part(Path::ellipse({50, 42}, 38, 36), bone);
  // The jaw starts at 64, inside the ellipse that ends at 78, so both make one shape.
  s.box({30, 64, 40, 28}, 6, bone);
  s.part(Path::ellipse({34, 46}, 10, 11), rgb(0x3A1E22));
  s.part(Path::ellipse({66, 46}, 10, 11), rgb(0x3A1E22));
  s.shape({{50, 56}, {56, 68}, {44, 68}}, rgb(0x3A1E22));
}

void soul(Sketch& s) {
  s.shape({{50, 2}, {82, 28}, {74, 78}, {50, 98}, {26, 78}, {18, 28}}, s.tone.base);
  s.shape({{50, 16}, {68, 34}, {50, 82}, {32, 34}}, lighter(s.tone.base, 0.5));
}

void wisp(Sketch& s) {
  s.part(Path()
             .moveTo({46, 6})
             .curveTo({82, 2}, {92, 40}, {76, 60})
             .curveTo({66, 72}, {74, 86}, {94, 94})
             .curveTo({58, 102}, {30, 88}, {22, 60})
             .curveTo({10, 34}, {20, 10}, {46, 6}),
         lighter(s.tone.base, 0.55));
  // The eyes take the deepest colour of the tone to show against the lightened body.
  for (double x : {38.0, 62.0}) s.part(Path::ellipse({x, 38}, 7, 11), s.tone.deep);
}

void note(Sketch& s) {
  // One line makes both stems and the beam between them; the heads then cover the lower ends.
  s.rod({{38, 78}, {38, 16}, {82, 8}, {82, 68}}, 8, s.tone.base);
  s.part(Path::ellipse({26, 80}, 16, 12), s.tone.base);
  s.part(Path::ellipse({70, 70}, 16, 12), s.tone.base);
}

void keg(Sketch& s) {
  s.part(Path()
             .moveTo({26, 8})
             .lineTo({74, 8})
             .curveTo({92, 34}, {92, 66}, {74, 92})
             .lineTo({26, 92})
             .curveTo({8, 66}, {8, 34}, {26, 8}),
         leather);
  s.box({16, 22, 68, 9}, 2, s.tone.base);
  s.box({16, 69, 68, 9}, 2, s.tone.base);
  s.round({50, 50}, 7, rgb(0x3A1E22));
}

// The sun behind a dark disc.
void eclipse(Sketch& s) {
  // The disc of 38 on this one of 46 leaves a bright ring 8 wide.
  s.round({50, 50}, 46, lighter(s.tone.base, 0.75));
  s.round({50, 50}, 38, rgb(0x1B1230));
}

// A word that nobody may say.
void hush(Sketch& s) {
  s.shape({{26, 66}, {52, 72}, {24, 94}}, bone);
  // The bubble hides the upper end of its tail, and the red bar has to come last to cross both.
  s.box({6, 14, 88, 60}, 24, bone);
  s.rod({{14, 88}, {86, 6}}, 12, rgb(0xD2403A));
}

void fragment(Sketch& s) {
  s.part(Path()
             .moveTo({14, 30})
             .lineTo({38, 30})
             .curveTo({26, 4}, {74, 4}, {60, 30})
             .lineTo({84, 30})
             .lineTo({84, 50})
             .curveTo({58, 42}, {58, 80}, {84, 70})
             .lineTo({84, 94})
             .lineTo({14, 94}),
         s.tone.base);
}

void bag(Sketch& s) {
  s.part(Path()
             .moveTo({36, 26})
             .curveTo({0, 50}, {4, 94}, {26, 94})
             .lineTo({74, 94})
             .curveTo({96, 94}, {100, 50}, {64, 26}),
         leather);
  // The open top, the cord and the button follow in this order, each over the one before.
  s.shape({{32, 6}, {50, 14}, {68, 6}, {62, 26}, {38, 26}}, lighter(leather, 0.2));
  s.rod({{34, 28}, {66, 28}}, 8, gold);
  s.round({50, 62}, 13, gold);
}

void chestSymbol(Sketch& s) {
  s.part(Path()
             .moveTo({8, 44})
             .curveTo({8, 12}, {24, 12}, {32, 12})
             .lineTo({68, 12})
             .curveTo({76, 12}, {92, 12}, {92, 44}),
         leather);
  s.box({8, 42, 84, 46}, 4, darker(leather, 0.1));
  // The gold band, from 40 to 50, hides the seam where the lid ends at 44 and the body starts at
  // 42.
  s.box({4, 40, 92, 10}, 2, gold);
  s.box({40, 36, 20, 26}, 4, gold);
  s.round({50, 50}, 4, rgb(0x4A2A14));
}

void gift(Sketch& s) {
  s.box({12, 40, 76, 52}, 4, s.tone.base);
  s.box({6, 28, 88, 18}, 4, lighter(s.tone.base, 0.2));
  s.box({42, 28, 16, 64}, 1, gold);
  // The loops are turned by 20 and -20 about their own centres, 16 to each side of the middle, so
  // they mirror each other.
  s.part(Path::ellipse({34, 18}, 17, 10).turned(20, {34, 18}), gold);
  s.part(Path::ellipse({66, 18}, 17, 10).turned(-20, {66, 18}), gold);
}

// A piggy bank, with a coin on its way in.
void pig(Sketch& s) {
  // The legs start at 72, within the body that ends at 84, and go first so that the body covers
  // their tops.
  for (double x : {28.0, 60.0}) s.box({x, 72, 12, 20}, 3, s.tone.dark);
  // The lower edge of the coin, 16 + 12 = 28, just meets the upper edge of the slot.
  s.round({50, 16}, 12, gold);
  s.part(Path::ellipse({48, 56}, 36, 28), s.tone.base);
  s.box({38, 28, 24, 5}, 2, ink);
  s.part(Path::ellipse({82, 56}, 10, 13), lighter(s.tone.base, 0.25));
  s.shape({{62, 34}, {78, 22}, {76, 42}}, s.tone.dark);
  s.round({68, 48}, 4, ink);
  s.round({84, 53}, 2.5, ink);
  s.round({84, 60}, 2.5, ink);
}

void mail(Sketch& s) {
  s.box({6, 20, 88, 62}, 6, paper);
  // The flap is lighter than the envelope, and the seal sits on its tip.
  s.shape({{8, 22}, {92, 22}, {50, 58}}, lighter(paper, 0.4));
  s.round({50, 56}, 10, rgb(0xC83A2C));
}

void openMail(Sketch& s) {
  s.shape({{6, 40}, {50, 4}, {94, 40}}, darker(paper, 0.2));
  s.box({18, 16, 64, 50}, 2, rgb(0xFFFFFF));
  for (double y : {28.0, 40.0}) s.rod({{28, y}, {72, y}}, 4, ink);
  // The front comes last, so the letter stands in the envelope: its foot at 66 is hidden, while
  // both written lines stay above the front's slanting edges.
  s.shape({{6, 40}, {50, 70}, {94, 40}, {94, 92}, {6, 92}}, paper);
}

void lens(Sketch& s) {
  // The handle begins 31 from the centre of the lens, between the ring's 26 and 36, so the ring
  // hides its end.
  s.rod({{64, 64}, {90, 90}}, 14, leather);
  s.part(Path::circle({42, 42}, 36).cut(Path::circle({42, 42}, 26)), s.tone.base);
  s.round({42, 42}, 26, rgb(0xBFE8F2));
}

void lock(Sketch& s) {
  // The piece cut out runs down to 78, past the bow's own end at 66, so the bow stays open below.
  // The body covers both ends from 42 on.
  s.part(Path::roundRect({24, 6, 52, 60}, 26).cut(Path::roundRect({36, 18, 28, 60}, 14)), steel);
  s.box({14, 42, 72, 50}, 9, s.tone.base);
  s.round({50, 62}, 7, rgb(0x4A2A14));
  s.rod({{50, 64}, {50, 78}}, 6, rgb(0x4A2A14));
}

void hourglass(Sketch& s) {
  s.shape({{22, 14}, {78, 14}, {56, 50}, {78, 86}, {22, 86}, {44, 50}}, rgb(0xD9EEF2));
  s.shape({{32, 30}, {68, 30}, {50, 52}}, s.tone.base);
  s.shape({{50, 62}, {72, 86}, {28, 86}}, s.tone.base);
  // The wooden ends come last to cover the edges of glass and sand.
  s.box({14, 4, 72, 12}, 4, leather);
  s.box({14, 84, 72, 12}, 4, leather);
}

void calendar(Sketch& s) {
  s.box({10, 14, 80, 78}, 8, paper);
  s.box({10, 14, 80, 24}, 6, s.tone.base);
  s.rod({{30, 6}, {30, 22}}, 7, steel);
  s.rod({{70, 6}, {70, 22}}, 7, steel);
  // The tick keeps its green in any tone.
  s.rod({{32, 66}, {46, 80}, {72, 52}}, 9, rgb(0x4E9A34));
}

void flagSymbol(Sketch& s) {
  s.part(Path()
             .moveTo({28, 12})
             .curveTo({50, 0}, {64, 26}, {92, 12})
             .lineTo({86, 36})
             .lineTo({92, 58})
             .curveTo({64, 72}, {50, 46}, {28, 58}),
         s.tone.base);
  s.rod({{24, 6}, {24, 96}}, 8, leather);
}

void medalSymbol(Sketch& s) {
  s.shape({{24, 4}, {44, 4}, {58, 44}, {40, 48}}, rgb(0xC83A2C));
  s.shape({{76, 4}, {56, 4}, {42, 44}, {60, 48}}, rgb(0x3C6FC0));
  // The medal starts at 38 and so covers the lower ends of both ribbons, which cross above it.
  s.round({50, 66}, 28, gold);
  s.part(Path::star({50, 66}, 17, 8, 5), s.tone.base);
}

void dice(Sketch& s) {
  s.box({12, 12, 76, 76}, 16, paper);
  // The loop takes the type of the list from the first pip, so that one has to name it.
  for (Point pip : {Point{32, 32}, {68, 32}, {50, 50}, {32, 68}, {68, 68}}) s.round(pip, 6, rgb(0xB02818));
}
void toggle(Sketch& s, bool on) {
  s.box({2, 26, 96, 48}, 24, on ? rgb(0x5CB02C) : rgb(0x6E6470));
  // The knob of 17 keeps the same 7 from the end of the track on both sides: 98 - 74 - 17 and 26 -
  // 17 - 2.
  s.round({on ? 74.0 : 26.0, 50}, 17, paper);
}
void token(Sketch& s) {
  s.shape({{50, 4}, {90, 26}, {90, 74}, {50, 96}, {10, 74}, {10, 26}}, gold);
  s.shape({{50, 18}, {78, 33}, {78, 67}, {50, 82}, {22, 67}, {22, 33}}, s.tone.base);
  s.part(Path::star({50, 50}, 20, 9, 4), gold);
}

void scale(Sketch& s) {
  s.part(Path().moveTo({50, 4}).curveTo({92, 20}, {96, 70}, {50, 97}).curveTo({4, 70}, {8, 20}, {50, 4}),
         s.tone.base);
  s.part(Path().moveTo({50, 24}).curveTo({74, 34}, {76, 62}, {50, 80}).curveTo({24, 62}, {26, 34}, {50, 24}),
         lighter(s.tone.base, 0.35));
}

void ticket(Sketch& s) {
  // The two circles are centred on the ends of the ticket, so each cut takes out a half circle.
  s.part(Path::roundRect({4, 26, 92, 50}, 5).cut(Path::circle({4, 51}, 9)).cut(Path::circle({96, 51}, 9)),
         s.tone.base);
  s.part(Path::star({50, 51}, 17, 8, 5), rgb(0xFFF3C8));
  s.turn(-18);
}

void cardSymbol(Sketch& s) {
  s.box({20, 4, 60, 92}, 8, s.tone.base);
  // Smaller by 8 on all sides, which leaves the card's colour as a frame.
  s.box({28, 12, 44, 76}, 4, s.tone.deep);
  s.part(Path::star({50, 50}, 20, 8, 4), s.tone.light);
  s.turn(12);
}

void mapSymbol(Sketch& s) {
  s.shape({{6, 20}, {35, 10}, {35, 82}, {6, 92}}, paper);
  // The panels share their edges at 35 and 65. The middle one slopes the other way and is darker,
  // which makes the folds; the route goes on last, across all three.
  s.shape({{35, 10}, {65, 20}, {65, 92}, {35, 82}}, darker(paper, 0.15));
  s.shape({{65, 20}, {94, 10}, {94, 82}, {65, 92}}, paper);
  s.rod({{20, 70}, {34, 50}, {50, 58}, {74, 34}}, 5, rgb(0xC83A2C));
}

void talk(Sketch& s) {
  // Bubble and tail are joined into one path, so one run of light to dark covers both.
  s.part(Path::ellipse({50, 42}, 44, 34).add(Path::polygon({{24, 66}, {52, 72}, {22, 96}})), bone);
  for (double x : {30.0, 50.0, 70.0}) s.round({x, 42}, 6, s.tone.base);
}

void person(Sketch& s) {
  s.part(Path().moveTo({10, 94}).curveTo({12, 54}, {88, 54}, {90, 94}), s.tone.base);
  s.round({50, 34}, 24, rgb(0xEDB98A));
}

void hand(Sketch& s) {
  const Color4 glove = rgb(0xFFF4DC);
  s.part(Path()
             .moveTo({36, 6})
             .curveTo({46, 2}, {50, 8}, {50, 16})
             .lineTo({50, 44})
             .curveTo({74, 46}, {88, 48}, {86, 66})
             .curveTo({84, 88}, {72, 96}, {56, 96})
             .curveTo({40, 96}, {26, 80}, {14, 62})
             .curveTo({18, 52}, {28, 56}, {34, 62})
             .lineTo({34, 14}),
         glove);
  s.turn(-14);
}

void pointer(Sketch& s) {
  s.part(Path().moveTo({50, 96}).curveTo({10, 50}, {8, 4}, {50, 4}).curveTo({92, 4}, {90, 50}, {50, 96}),
         s.tone.base);
  // The pale dot stands for the hole of the pin, as a part on top, not a cut.
  s.round({50, 36}, 14, rgb(0xFFF3C8));
}

void bomb(Sketch& s) {
  // The fuse starts under the cap, which is added later, and ends next to the spark.
  s.rod({{66, 26}, {76, 14}, {88, 12}}, 5, rgb(0xD8C8A0));
  s.round({46, 58}, 36, rgb(0x3E3A48));
  s.box({54, 20, 18, 14}, 4, steel);
  s.part(Path::star({90, 12}, 11, 5, 7), rgb(0xFFC040));
}

void stone(Sketch& s) {
  s.shape({{20, 30}, {52, 10}, {84, 26}, {92, 62}, {64, 90}, {24, 84}, {8, 56}}, rgb(0x9A948C));
  // Two of its corners are those of the stone, so the lit face ends exactly at the edge.
  s.shape({{52, 10}, {84, 26}, {60, 44}}, rgb(0xB4AEA4));
}

void net(Sketch& s) {
  for (double line : {20.0, 40.0, 60.0, 80.0}) {
    s.rod({{line, 8}, {line, 92}}, 4, rgb(0xD8C090));
    s.rod({{8, line}, {92, line}}, 4, rgb(0xD8C090));
  }
  s.turn(45);
}

// Starts at the top, (50, 14), and goes round clockwise; petal 2 is at (86, 50). The radius grows
// from 6 to 11.6, so the largest petal comes just before the smallest.
void spinner(Sketch& s) {
  for (int petal = 0; petal < 8; ++petal) {
    const double angle = petal * 3.14159265 / 4;
    s.round({50 + 36 * std::sin(angle), 50 - 36 * std::cos(angle)}, 6 + petal * 0.8,
            mix(s.tone.dark, s.tone.light, petal / 7.0));
  }
}

// Plain signs, in one bright colour.
void plus(Sketch& s) {
  s.part(Path::polygon({{38, 10},
                        {62, 10},
                        {62, 38},
                        {90, 38},
                        {90, 62},
                        {62, 62},
                        {62, 90},
                        {38, 90},
                        {38, 62},
                        {10, 62},
                        {10, 38},
                        {38, 38}}),
         s.tone.light);
}
void minus(Sketch& s) {
  s.part(Path::polygon({{10, 38}, {90, 38}, {90, 62}, {10, 62}}), s.tone.light);
}
void cross(Sketch& s) {
  // Takes the plus as it is and turns it, so a change to the plus shows here too.
  plus(s);
  s.turn(45);
}
void check(Sketch& s) {
  s.part(Path::polygon({{6, 54}, {22, 38}, {40, 58}, {80, 12}, {96, 28}, {42, 90}}), s.tone.light);
}
// Points right at 0 and turns clockwise, so 90 is down, 180 left and 270 up.
void arrow(Sketch& s, double degrees) {
  s.shape({{90, 50}, {48, 10}, {48, 34}, {10, 34}, {10, 66}, {48, 66}, {48, 90}}, s.tone.light);
  s.turn(degrees);
}
void alert(Sketch& s) {
  s.round({50, 50}, 46, s.tone.base);
  s.shape({{41, 20}, {59, 20}, {55, 58}, {45, 58}}, rgb(0xFFFFFF));
  s.round({50, 73}, 7, rgb(0xFFFFFF));
}
void question(Sketch& s) {
  s.part(Path::line({{30, 32}, {36, 18}, {50, 12}, {66, 18}, {70, 34}, {60, 46}, {50, 54}, {50, 64}}, 14),
         s.tone.light);
  s.round({50, 86}, 9, s.tone.light);
}
void pause(Sketch& s) {
  s.box({20, 14, 22, 72}, 5, s.tone.light);
  s.box({58, 14, 22, 72}, 5, s.tone.light);
}
void play(Sketch& s) {
  s.shape({{24, 8}, {90, 50}, {24, 92}}, s.tone.light);
}
void fast(Sketch& s) {
  s.shape({{8, 16}, {50, 50}, {8, 84}}, s.tone.light);
  // Starts at 48, before the first triangle ends at 50, so the two join.
  s.shape({{48, 16}, {94, 50}, {48, 84}}, s.tone.light);
}
void back(Sketch& s) {
  s.part(Path::line({{44, 26}, {66, 26}, {80, 36}, {84, 54}, {78, 72}, {62, 80}, {26, 80}}, 13),
         s.tone.light);
  // The line starts at 44, inside the head that ends at 46, so no gap shows.
  s.shape({{10, 26}, {46, 4}, {46, 50}}, s.tone.light);
}
void refresh(Sketch& s) {
  Points arc;
  for (int step = 0; step <= 14; ++step) {
    // Angles count clockwise from the top, in radians: from 0.6 near (68, 24) to 5.2 near (22,
    // 35). Fifteen points make fourteen steps, and the gap left is about 1.7, or 96 degrees.
    const double angle = 0.6 + step * 4.6 / 14;
    arc.push_back({50 + 32 * std::sin(angle), 50 - 32 * std::cos(angle)});
  }
  s.rod(arc, 12, s.tone.light);
  // The head lies over the end of the arc, so a change of the last angle has to move these corners
  // too.
  s.shape({{38, 4}, {38, 42}, {4, 30}}, s.tone.light);
}
void automatic(Sketch& s) {
  refresh(s);
  s.shape({{42, 34}, {68, 50}, {42, 66}}, gold);
}
void sound(Sketch& s, bool on) {
  s.shape({{8, 36}, {28, 36}, {52, 14}, {52, 86}, {28, 64}, {8, 64}}, s.tone.light);
  if (on) {
    s.rod({{64, 34}, {70, 50}, {64, 66}}, 7, s.tone.light);
    s.rod({{78, 22}, {88, 50}, {78, 78}}, 7, s.tone.light);
  } else {
    s.rod({{66, 36}, {92, 64}}, 8, rgb(0xE8503A));
    s.rod({{92, 36}, {66, 64}}, 8, rgb(0xE8503A));
  }
}

const Drawings& signs() {
  // Built at the first call and kept, so the reference stays good. The functions must be plain
  // pointers, so those with a further argument, even one with a default, are wrapped in a lambda
  // that captures nothing. If a name stood here twice, the first would count.
  static const Drawings all{
      {"sword", [](Sketch& s) { sword(s); }},
      {"swords", swords},
      {"axe", axe},
      {"hammer", hammer},
      {"bow", bow},
      {"staff", staff},
      {"dagger", dagger},
      {"shield", shield},
      {"helmet", helmet},
      {"armor", armor},
      {"boots", boots},
      {"gloves", gloves},
      {"ring", ringSymbol},
      {"amulet", amulet},
      {"crown", crown},
      {"cloak", cloak},
      {"potion", potion},
      {"scroll", scroll},
      {"list", list},
      {"book", book},
      {"gem", gem},
      {"orb", orb},
      {"coins", coins},
      {"coin",
       [](Sketch& s) {
         coin(s, {50, 50}, 46);
       }},
      {"feather", feather},
      {"claw", claw},
      {"wing", wing},
      {"flame", flameSymbol},
      {"frost", frost},
      {"bolt", bolt},
      {"leaf", leaf},
      {"drop", drop},
      {"heart", heart},
      {"star", star},
      {"moon", moon},
      {"sun", sun},
      {"eye", eyeSymbol},
      {"fist", fist},
      {"skull", skull},
      {"soul", soul},
      {"wisp", wisp},
      {"note", note},
      {"keg", keg},
      {"eclipse", eclipse},
      {"hush", hush},
      {"fragment", fragment},
      {"bag", bag},
      {"chest", chestSymbol},
      {"gift", gift},
      {"pig", pig},
      {"mail", mail},
      {"mailopen", openMail},
      {"lens", lens},
      {"lock", lock},
      {"hourglass", hourglass},
      {"calendar", calendar},
      {"flag", flagSymbol},
      {"medal", medalSymbol},
      {"token", token},
      {"dice", dice},
      {"switchon", [](Sketch& s) { toggle(s, true); }},
      {"switchoff", [](Sketch& s) { toggle(s, false); }},
      {"scale", scale},
      {"ticket", ticket},
      {"card", cardSymbol},
      {"map", mapSymbol},
      {"talk", talk},
      {"person", person},
      {"hand", hand},
      {"pointer", pointer},
      {"spinner", spinner},
      {"bomb", bomb},
      {"stone", stone},
      {"net", net},
      {"plus", plus},
      {"minus", minus},
      {"cross", cross},
      {"check", check},
      {"right", [](Sketch& s) { arrow(s, 0); }},
      {"down", [](Sketch& s) { arrow(s, 90); }},
      {"left", [](Sketch& s) { arrow(s, 180); }},
      {"up", [](Sketch& s) { arrow(s, 270); }},
      {"alert", alert},
      {"question", question},
      {"pause", pause},
      {"play", play},
      {"fast", fast},
      {"back", back},
      {"refresh", refresh},
      {"auto", automatic},
      {"sound", [](Sketch& s) { sound(s, true); }},
      {"mute", [](Sketch& s) { sound(s, false); }},
  };
  return all;
}

}  // namespace

// Answers whether the name was found; if not, the canvas is untouched and the caller can draw
// something else. A name in both tables gets its sign, since the signs are searched first. The
// picture fills the largest square in the middle of the area: 200 by 100 gives a square of 100,
// starting 50 in.
bool drawSymbol(Canvas& canvas, std::string_view name, const Rect& area, const Tone& tone) {
  for (const Drawings* drawings : {&signs(), &wares()}) {
    const auto found = drawings->find(name);
    if (found == drawings->end()) continue;
    Sketch sketch(canvas, area, tone);
    found->second(sketch);
    // Until now the parts were only collected; this call paints them.
    sketch.finish();
    return true;
  }
  return false;
}

std::vector<std::string> symbolNames() {
  // Signs first, then wares, without looking for doubles: a name in both tables would be listed
  // twice.
  std::vector<std::string> names = host::keysOf(signs());
  for (const std::string& name : host::keysOf(wares())) names.push_back(name);
  return names;
}

const std::vector<std::string>& itemSymbols() {
  // Each name must also be a key of a drawing table. The compiler does not check this, so a symbol
  // renamed there has to be renamed here as well.
  static const std::vector<std::string> names{
      "sword", "axe",     "hammer", "bow",    "staff", "dagger", "shield", "helmet", "armor",
      "boots", "gloves",  "ring",   "amulet", "crown", "cloak",  "potion", "book",   "gem",
      "orb",   "feather", "claw",   "wing",   "leaf",  "heart",  "moon",   "eye",    "drop"};
  return names;
}

}  // namespace engine::art
