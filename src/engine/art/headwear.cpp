/*
 * Paints headgear, horns and raised hair as flat vector shapes at fixed places around the head,
 * with y growing downwards so that higher things have smaller y. Each painter takes a Brush and a
 * Person, keeps no state, and lays shapes one over another, so the order of its calls decides what
 * hides what. Some pieces come as two painters, one for the layer behind the head and one for the
 * layer in front. The table at the end ties a text key to those painters and to how much of the
 * person's own hair is shown, and is the one way to reach them from outside.
 */
#include <cmath>
#include <numbers>
#include <tuple>

#include "engine/art/bodies.h"

// What heroes and monsters wear on their heads, and hair that stands up like a hat. The middle of a head is
// the origin; its face reaches from -17 to 18 and up to -19.
namespace engine::art {
namespace {

// These colours are shared between painters. A change to sunYellow, for instance, shows in the
// star, the flower centres, the snakes' eyes, the flames and the lightning bolt alike.
constexpr Color4 fireRed = rgb(0xF26A24);
constexpr Color4 sunYellow = rgb(0xFFC93C);
constexpr Color4 hornWhite = rgb(0xE9DDC0);
constexpr Color4 strawYellow = rgb(0xEBC866);

// The outline goes over the skull, back along the brow at about y -5 and down to (-19, 12) at the
// left, which leaves the face on the right open. As with the other paths built from curves here,
// straightened() comes last in the chain, after the final segment.
void helmet(Brush& brush, const Person& person) {
  brush.solid(Path()
                  .moveTo({-20, 4})
                  .curveTo({-24, -26}, {22, -30}, {20, -3})
                  .lineTo({14, -5})
                  .lineTo({-10, -4})
                  .lineTo({-11, 9})
                  .lineTo({-19, 12})
                  .straightened(),
              figureSteel);
  // The strip runs past the brow edge down to y 7, so it doubles as a nose guard. It has to follow
  // the steel, or its upper part would vanish.
  brush.solid(Path::polygon({{5, -25}, {9, -25}, {10, 4}, {7, 7}, {5, 3}}), toneOf(person.trim).base, 1.8);
  // The plume starts and ends at (-2, -24). The first two points of each curveTo only pull the
  // line towards them, so the plume stays lower than the -36 written here.
  brush.solid(Path()
                  .moveTo({-2, -24})
                  .curveTo({-8, -36}, {-30, -34}, {-28, -12})
                  .curveTo({-22, -22}, {-12, -22}, {-2, -24})
                  .straightened(),
              clothes(person).base, 2.2);
}

// Closed, with a slit for the eyes.
void greatHelm(Brush& brush, const Person& person) {
  const Tone& trim = toneOf(person.trim);
  const Path bucket = Path::blob(
      {{-19, -12}, {-14, -25}, {2, -29}, {16, -25}, {21, -11}, {20, 12}, {6, 22}, {-12, 19}, {-20, 10}});
  // The bucket hides the whole face, eyes included, which is why the loop below paints eyes again.
  brush.solid(bucket, figureSteel);
  brush.solid(Path::polygon({{5, -28}, {10, -28}, {11, 21}, {6, 22}}), trim.base, 1.6);
  // The slit covers x -8 to 20 and y -5 to 4. The eyes reach from y -3.9 to 2.9, so they fit
  // inside it; make them taller only together with the slit.
  brush.solid(Path::roundRect({-8, -5, 28, 9}, 3), rgb(0x1A1016), 1.6);
  for (double x : {1.0, 14.0}) {
    brush.mark(Path::ellipse({x, -0.5}, 2.8, 3.4), white);
    // The iris sits 0.8 to the right of the white, so the eyes look the way the face is turned.
    brush.mark(Path::ellipse({x + 0.8, -0.3}, 1.5, 2.5), person.eyes);
  }
  // Breathing holes on both sides of the trim strip, which takes up x 5 to 11 at this height. That
  // is why no hole lies between -1 and 15.
  for (Point hole :
       {Point{-6, 10}, Point{-1, 11}, Point{-6, 14.5}, Point{-1, 15.5}, Point{15, 10}, Point{15, 14}})
    brush.mark(Path::circle(hole, 1.1), outlineColor);
  brush.solid(Path::blob({{3, -27}, {-6, -41}, {-22, -42}, {-30, -30}, {-29, -17}, {-20, -28}, {-8, -28}}),
              clothes(person).base, 2.2);
}

// Iron with a wide brim, pulled over the brows.
void kettleHat(Brush& brush, const Person&) {
  brush.solid(Path::blob({{-17, -9}, {-15, -24}, {1, -32}, {17, -25}, {19, -11}, {2, -8}}), figureSteel);
  // The brim comes after the dome and covers its lower edge, so the two need not meet exactly.
  brush.solid(
      Path::blob({{-33, -1}, {-18, -12}, {2, -14}, {22, -13}, {37, -4}, {20, -6}, {2, -5}, {-16, -3}}),
      darker(figureSteel, 0.12));
  // The ridge ends at y -14, where the brim begins.
  brush.mark(Path::line({{2, -31}, {2, -14}}, 1.4), darker(figureSteel, 0.4));
  // The rivets are spaced around the ridge at x 2: the inner two, at -4 and 8, are each 6 away
  // from it.
  for (double x : {-12.0, -4.0, 8.0, 15.0}) brush.mark(Path::circle({x, -15}, 1.2), darker(figureSteel, 0.5));
}

// The points run down the outer edge to (-4, 20) and then back up along the face from (-10, 6) to
// (20, -8). The second half is the opening, so moving those points inwards covers the face.
void hood(Brush& brush, const Person& person) {
  brush.solid(Path::blob({{2, -26},
                          {-16, -20},
                          {-24, 0},
                          {-20, 18},
                          {-4, 20},
                          {-10, 6},
                          {-8, -8},
                          {4, -14},
                          {16, -7},
                          {20, -8},
                          {14, -20}}),
              clothes(person).base);
}

// A pointed hood in which only two eyes can be seen.
void cowl(Brush& brush, const Person& person) {
  brush.solid(
      Path::blob(
          {{-8, -41}, {-14, -26}, {-24, -8}, {-25, 12}, {-16, 25}, {4, 25}, {20, 19}, {23, -4}, {15, -22}}),
      clothes(person).base);
  brush.solid(Path::blob({{5, -17}, {-7, -8}, {-8, 8}, {3, 18}, {15, 15}, {19, 0}, {14, -12}}), rgb(0x150C14),
              1.8);
  // Each eye is a glow made of three layers, from the widest and faintest to a small white core.
  // In any other order the larger ones would bury the smaller.
  for (double x : {2.0, 13.0}) {
    brush.mark(Path::ellipse({x, 0}, 4.4, 5), faded(person.eyes, 0.35));
    brush.mark(Path::ellipse({x, 0}, 2.5, 3), lighter(person.eyes, 0.35));
    brush.mark(Path::circle({x, -0.4}, 1.1), white);
  }
}

// Brim first, then the cone standing on it, and last the band over the place where they join. The
// cone's tip is at (-26, -44), so it flops towards the back of the head.
void witchHat(Brush& brush, const Person& person) {
  brush.solid(Path::ellipse({1, -12}, 29, 7).turned(-6, {0, -12}), clothes(person).dark);
  brush.solid(Path()
                  .moveTo({-16, -13})
                  .curveTo({-12, -30}, {-14, -38}, {-26, -44})
                  .curveTo({-4, -48}, {12, -32}, {18, -15})
                  .straightened(),
              clothes(person).base);
  brush.solid(Path::polygon({{-16, -18}, {17, -20}, {18, -15}, {-16, -12}}), toneOf(person.trim).base, 1.8);
}

// The crown goes down first and darker, because the turned-up brim has to stand in front of its
// lower half.
void tricorn(Brush& brush, const Person& person) {
  const Tone& trim = toneOf(person.trim);
  brush.solid(Path::blob({{-14, -16}, {-13, -32}, {3, -39}, {19, -34}, {20, -18}, {3, -12}}),
              clothes(person).dark);
  brush.solid(Path::blob({{-35, -26},
                          {-20, -24},
                          {-8, -30},
                          {5, -33},
                          {16, -30},
                          {26, -25},
                          {39, -28},
                          {28, -14},
                          {14, -9},
                          {5, -8},
                          {-6, -8},
                          {-24, -13}}),
              clothes(person).base);
  // The braid follows the upper edge of the brim two or three units further down: the brim has (5,
  // -33), the braid (5, -30). Change both together, or the braid leaves the cloth.
  brush.mark(
      Path::line({{-32, -24.5}, {-20, -21.5}, {-8, -27}, {5, -30}, {16, -27}, {26, -22.5}, {36, -25.5}}, 2.4),
      trim.base);
  brush.solid(Path::circle({6, -19}, 4.6), trim.base, 1.6);
  brush.mark(Path::star({6, -19}, 3.2, 1.3, 4), clothes(person).deep);
}

// Wide, turned up at one side, with a long feather.
void plumedHat(Brush& brush, const Person& person) {
  brush.solid(
      Path::blob(
          {{-35, -8}, {-22, -17}, {0, -19}, {20, -19}, {34, -27}, {31, -14}, {14, -8}, {-8, -7}, {-24, -4}}),
      clothes(person).dark);
  brush.solid(Path::blob({{-15, -14}, {-14, -29}, {0, -35}, {15, -31}, {18, -17}, {2, -13}}),
              clothes(person).base);
  brush.solid(Path::polygon({{-16, -19}, {17, -22}, {18, -17}, {-15, -14}}), toneOf(person.trim).base, 1.6);
  // The feather is painted after the crown and band because it is fixed at the front, at (14,
  // -20), and sweeps back across them.
  brush.solid(Path::blob({{14, -20},
                          {10, -34},
                          {-4, -45},
                          {-24, -46},
                          {-38, -34},
                          {-40, -18},
                          {-33, -25},
                          {-22, -32},
                          {-8, -32},
                          {4, -26}}),
              white, 2.2);
  // The shaft keeps between the two edges of the feather and stops at (-34, -29), short of the tip
  // at (-40, -18).
  brush.mark(bent({{12, -24}, {4, -33}, {-8, -39}, {-23, -39}, {-34, -29}}, 1.2), rgb(0xB9B4C4));
}

void strawHat(Brush& brush, const Person& person) {
  brush.solid(Path::ellipse({1, -12}, 34, 7.5).turned(-4, {0, -12}), darker(strawYellow, 0.12));
  brush.solid(Path::blob({{-16, -14}, {-14, -27}, {0, -32}, {15, -28}, {18, -16}, {2, -13}}), strawYellow);
  brush.solid(Path::polygon({{-17, -18}, {18, -21}, {18, -16}, {-16, -13}}), clothes(person).base, 1.6);
  // Each stroke leans towards the middle as it rises, since its upper end is at 0.8 of x: the one
  // at -24 ends at -19.2, the one at 10 ends at 8. Together they look like straw laid in rays.
  for (double x : {-24.0, -12.0, 10.0, 24.0})
    brush.mark(Path::line({{x, -9}, {x * 0.8, -12}}, 1), darker(strawYellow, 0.4));
}

// A soft pointed cap as hunters wear it.
void featherCap(Brush& brush, const Person& person) {
  // The feather comes before the cap, so that the cap hides its root. It is turned about a point
  // near that root, which stays under the cloth when the angle is changed.
  brush.solid(Path::blob({{-12, -24}, {-22, -34}, {-38, -38}, {-46, -32}, {-34, -28}, {-24, -22}, {-14, -18}})
                  .turned(18, {-12, -22}),
              rgb(0xD8442E), 2);
  brush.solid(Path()
                  .moveTo({-21, -5})
                  .curveTo({-22, -24}, {-6, -36}, {8, -31})
                  .curveTo({18, -27}, {28, -18}, {39, -15})
                  .curveTo({28, -9}, {14, -9}, {6, -11})
                  .curveTo({-4, -12}, {-14, -8}, {-21, -5})
                  .straightened(),
              clothes(person).base);
  // The turned-up edge lies over the lower rim of the cap and hides where its curves begin and
  // end.
  brush.solid(Path::blob({{-23, -4}, {-20, -12}, {-4, -18}, {12, -17}, {4, -10}, {-10, -7}}),
              clothes(person).dark, 1.8);
}

// The crown widens upwards, from 33 units at the foot to 38 at the top. Unlike on the witch's hat,
// the brim comes last here and covers the foot of the crown and the edge of the band.
void topHat(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-15, -14}, {-19, -47}, {19, -50}, {18, -17}}), clothes(person).base);
  // The lid is fitted to the polygon above: its half width of 19 matches the top edge from -19 to
  // 19, and the turn of -4 degrees roughly matches that edge's rise of 3 units.
  brush.solid(Path::ellipse({0, -48.5}, 19, 4).turned(-4, {0, -48}), clothes(person).light, 1.8);
  brush.solid(Path::polygon({{-16, -22}, {18, -25}, {18, -17}, {-15, -14}}), toneOf(person.trim).base, 1.6);
  brush.solid(Path::ellipse({1, -14}, 28, 5.5).turned(-5, {0, -14}), clothes(person).dark);
}

// A soldier's high hat with a plume.
void shako(Brush& brush, const Person& person) {
  const Tone& trim = toneOf(person.trim);
  // The foot of the plume reaches down to y -36, below the top edge of the hat, and is hidden once
  // the body is painted over it.
  brush.solid(Path::blob({{4, -36}, {-3, -44}, {2, -55}, {11, -52}, {11, -40}}), white, 2.2);
  brush.solid(Path::polygon({{-17, -9}, {-20, -38}, {21, -40}, {18, -13}}), clothes(person).base);
  // The band reuses the top corners of the body and follows its sides down, so both polygons must
  // change together.
  brush.solid(Path::polygon({{-20, -38}, {21, -40}, {20.5, -34}, {-19.5, -32}}), trim.base, 1.6);
  brush.solid(Path::star({5, -25}, 7.5, 4, 6), trim.base, 1.6);
  // The peak goes on last, as it stands out in front of the lower edge.
  brush.solid(Path::blob({{-19, -6}, {-4, -15}, {16, -17}, {29, -9}, {14, -9}, {-4, -7}}), rgb(0x2A2026), 2);
}

// Flat and peaked, as harbour masters wear it.
void sailorCap(Brush& brush, const Person& person) {
  const Tone& trim = toneOf(person.trim);
  brush.solid(Path::blob({{-27, -24}, {-20, -35}, {2, -40}, {24, -37}, {31, -27}, {20, -18}, {-16, -16}}),
              rgb(0xF4F0E6));
  brush.solid(Path::polygon({{-18, -20}, {20, -23}, {20, -13}, {-18, -10}}), clothes(person).dark, 2);
  brush.solid(Path::blob({{-4, -12}, {18, -17}, {31, -9}, {16, -7}, {0, -8}}), rgb(0x2A2026), 2);
  brush.solid(Path::circle({7, -25}, 6), trim.base, 1.6);
  // These two marks form a small anchor, a shaft and a pair of raised arms. They stay inside the
  // badge of radius 6 around (7, -25).
  brush.mark(Path::line({{7, -29}, {7, -21.5}}, 1.6), clothes(person).deep);
  brush.mark(Path::line({{3.5, -23.5}, {7, -21}, {10.5, -23.5}}, 1.6), clothes(person).deep);
}

// The colours of the felt are fixed, and only the tassel takes the person's trim. The lid's half
// width of 12 around x 2 matches the top edge from -10 to 14.
void fez(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-15, -12}, {-10, -41}, {14, -43}, {18, -15}}), rgb(0xB8302E));
  brush.solid(Path::ellipse({2, -42}, 12, 3).turned(-4, {2, -42}), rgb(0xDA5A48), 1.6);
  brush.mark(bent({{2, -43}, {-10, -42}, {-19, -35}, {-20, -24}}, 1.6), outlineColor);
  // The tassel starts at y -27, above the end of the cord at -24, so that it covers the loose end.
  brush.solid(Path::blob({{-20, -27}, {-24, -14}, {-20, -12}, {-16, -14}}), toneOf(person.trim).base, 1.6);
}

// A scholar's flat board with a tassel.
void mortarboard(Brush& brush, const Person& person) {
  brush.solid(Path::blob({{-18, -8}, {-18, -20}, {0, -27}, {17, -21}, {19, -10}, {2, -13}}),
              clothes(person).dark);
  // The board is painted over the skullcap and hides its top, so only the lower part of the cap
  // shows beneath it.
  brush.solid(Path::polygon({{-37, -26}, {2, -40}, {39, -29}, {3, -17}}), clothes(person).base);
  // The cord starts near the middle of the board, bends over its edge and ends at y -12. The
  // tassel begins at -14 and covers that end.
  brush.mark(Path::line({{2, -29}, {-24, -24}, {-27, -12}}, 1.6), toneOf(person.trim).base);
  brush.solid(Path::blob({{-27, -14}, {-31, -2}, {-27, 0}, {-23, -2}}), toneOf(person.trim).base, 1.6);
}

void cooksHat(Brush& brush, const Person&) {
  const Color4 linen = rgb(0xF8F4EA);
  // The puffed top comes first, so that the upright band cuts it off below in a firm line.
  brush.solid(puffs({1, -37}, 24, 15, 8), linen);
  brush.solid(Path::polygon({{-16, -12}, {-15, -31}, {17, -33}, {18, -15}}), linen, 2.2);
  // The pleats run from y -29 to -17 and stop short of both edges of the band, so they read as
  // folds and not as gaps.
  for (double x : {-8.0, 1.0, 10.0}) brush.mark(Path::line({{x, -17}, {x, -29}}, 1.2), rgb(0xC4BCB0));
}

// The cap and the tuft at the back of the head come before the fur rim, which hides both joins.
// The star is last, as it is pinned to the rim.
void furHat(Brush& brush, const Person& person) {
  const Color4 fur = rgb(0xF2EEE6);
  brush.solid(Path::blob({{-15, -20}, {-9, -37}, {8, -39}, {19, -22}}), clothes(person).base);
  brush.solid(puffs({-19, 3}, 8, 13, 5), fur, 2.2);
  brush.solid(puffs({1, -18}, 27, 11, 6), fur);
  brush.solid(Path::star({6, -19}, 5, 2, 4), toneOf(person.trim).base, 1.4);
}

// A flyer's leather cap with goggles pushed up.
void flyersCap(Brush& brush, const Person& person) {
  // Mixing in the clothes colour gives two flyers with different clothes different caps.
  const Color4 leather = mix(clothes(person).base, figureLeather, 0.6);
  brush.solid(Path::blob({{-20, 12},
                          {-22, -8},
                          {-13, -24},
                          {3, -27},
                          {17, -20},
                          {20, -8},
                          {6, -12},
                          {-8, -8},
                          {-11, 2},
                          {-12, 13}}),
              leather);
  // The strap goes under the goggles, which are painted on top of it.
  brush.mark(Path::line({{-21, -12}, {18, -16}}, 3.4), outlineColor);
  // The rings overlap, being 13 apart with a radius of 7.4. The second begins at x 6.6, just past
  // the first glass, which ends at 5.8; larger rings or a closer pair would cut into that glass.
  for (Point at : {Point{1, -17}, Point{14, -18}}) {
    brush.solid(Path::circle(at, 7.4), toneOf(person.trim).base, 2);
    brush.solid(Path::circle(at, 4.8), rgb(0x8ED2E8), 1.4);
    brush.mark(Path::ellipse({at.x - 1.6, at.y - 1.8}, 1.8, 1.2), white);
  }
}

// A round helmet for places without air.
void globeBehind(Brush& brush, const Person& person) {
  // The back half of the globe: shell, dark lining and a box at the side. The head is meant to
  // come between this and the glass below.
  brush.solid(Path::ellipse({0, -2}, 29, 28), rgb(0xEEF0F2));
  brush.solid(Path::circle({1, -1}, 24), clothes(person).dark, 1.8);
  brush.solid(Path::roundRect({-31, -5, 7, 14}, 3), toneOf("orange").base, 2);
}
// The glass and its glints are given low opacities, so the face stays visible through them. The
// pane has the lining's centre and is one unit smaller.
void globe(Brush& brush, const Person&) {
  brush.mark(Path::circle({1, -1}, 23), rgb(0xBFE8FF, 46));
  brush.mark(Path::blob({{-15, -7}, {-10, -17}, {0, -20}, {-6, -14}, {-11, -4}}), rgb(0xFFFFFF, 190));
  brush.mark(Path::ellipse({18, 9}, 1.8, 3.4).turned(30, {18, 9}), rgb(0xFFFFFF, 170));
  // Cutting the smaller circle out of the larger leaves a metal ring from radius 23 to 26. It
  // covers the edge of the lining at 24, so it needs the same centre.
  brush.mark(Path::circle({1, -1}, 26).cut(Path::circle({1, -1}, 23)), toneOf("silver").base);
}

void crown(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-14, -12}, {-17, -28}, {-8, -21}, {1, -32}, {9, -21}, {18, -28}, {16, -13}}),
              toneOf(person.trim).base);
  // The jewel sits under the middle point at x 1 and takes the clothes colour, so that it stands
  // out from the trim.
  brush.mark(Path::circle({1, -19}, 2.4), clothes(person).base);
}

void iceCrown(Brush& brush, const Person&) {
  const Color4 ice = rgb(0xA8E4FA);
  // Each entry holds a place along the brow, a height and a sideways lean. Only the first has to
  // name std::tuple, as the bare lists take their type from it. The order matters: the low outer
  // spikes come first and the tallest last, in front of its neighbours.
  for (const auto& [x, high, lean] : {std::tuple{-14.0, 20.0, -7.0},
                                      {17.0, 20.0, 8.0},
                                      {-7.0, 31.0, -4.0},
                                      {11.0, 30.0, 5.0},
                                      {2.0, 40.0, 0.0}}) {
    // For the middle spike, with x 2, height 40 and no lean, the foot runs from -3 to 7, the
    // shoulders are at y -38 and -34, and the tip is at -52.
    brush.solid(Path::polygon({{x - 5, -11},
                               {x + lean - 3, -10 - high * 0.7},
                               {x + lean, -12 - high},
                               {x + lean + 4, -10 - high * 0.6},
                               {x + 5, -11}}),
                ice, 2);
    // The bright facet fills the left half and ends 2 units below the tip, so some ice still shows
    // around it.
    brush.mark(
        Path::polygon({{x - 3, -13}, {x + lean - 1.5, -10 - high * 0.7}, {x + lean, -10 - high}, {x, -13}}),
        white);
  }
}

void starDiadem(Brush& brush, const Person& person) {
  // The same curve is drawn twice, dark at 3.6 and then coloured at 1.8, which leaves an outline
  // of 0.9 on each side. The points of both calls must stay equal. The crescent's band is made the
  // same way.
  brush.mark(bent({{-18, -9}, {-4, -17}, {12, -17}, {19, -10}}, 3.6), outlineColor);
  brush.mark(bent({{-18, -9}, {-4, -17}, {12, -17}, {19, -10}}, 1.8), toneOf(person.trim).base);
  brush.solid(Path::star({5, -25}, 15, 6.4, 5), sunYellow, 2.4);
  brush.mark(Path::star({4, -26}, 6, 2.6, 5), white);
}

void crescent(Brush& brush, const Person&) {
  // One path goes down along the outer edge and returns along a flatter inner one. Halfway across,
  // the edges lie at about y -22 and -32, so the moon is some 10 units thick there and runs out to
  // points at both ends.
  brush.solid(Path()
                  .moveTo({-20, -45})
                  .curveTo({-21, -13}, {25, -15}, {23, -47})
                  .curveTo({15, -28}, {-10, -27}, {-20, -45})
                  .straightened(),
              rgb(0xF6F0C8));
  brush.mark(bent({{-18, -10}, {-4, -18}, {12, -18}, {19, -11}}, 3.6), outlineColor);
  brush.mark(bent({{-18, -10}, {-4, -18}, {12, -18}, {19, -11}}, 1.8), rgb(0xF6F0C8));
}

// The sun behind a dark disc.
void eclipse(Brush& brush, const Person&) {
  // The rays reach 41 and the notches between them 31, while the disc has a radius of 30. A thin
  // golden line therefore remains all the way round; a disc larger than 31 would break it.
  brush.solid(Path::star({0, -9}, 41, 31, 16), rgb(0xFFD75A), 2.2);
  brush.solid(Path::circle({0, -9}, 30), rgb(0x2A1E34), 2);
}

// Bent and cracked, after a long fall.
void halo(Brush& brush, const Person&) {
  // The hole is cut before the turn, so both ellipses tilt as one. The band is 5.5 wide at the
  // sides but 3.5 in front and at the back, which makes the ring seem to lie nearly flat.
  const Path ring =
      Path::ellipse({-2, -33}, 20, 6.5).cut(Path::ellipse({-2, -33}, 14.5, 3)).turned(-17, {-2, -33});
  brush.solid(ring, rgb(0xF2D060), 2);
  brush.mark(Path::polygon({{4, -36}, {9, -41}, {8, -34}, {12, -30}, {6, -32}}), outlineColor);
}

void veilBehind(Brush& brush, const Person&) {
  brush.solid(Path::blob({{2, -29},
                          {-16, -22},
                          {-26, 0},
                          {-32, 28},
                          {-20, 32},
                          {-8, 26},
                          {8, 26},
                          {22, 30},
                          {24, 4},
                          {18, -20}}),
              rgb(0xD6E4EE));
}
// The front layer is see-through and is painted over the face, while the opaque cloth of the back
// layer belongs behind the head.
void veil(Brush& brush, const Person&) {
  brush.mark(Path::blob({{2, -28}, {-16, -19}, {-20, 2}, {-15, 19}, {2, 24}, {17, 18}, {21, 0}, {16, -20}}),
             rgb(0xE6F2FF, 105));
  // The folds start close together and spread out: the outer ones go from x -7.4 to -12 and from
  // 11.5 to 15, then hang straight down from y -4.
  for (double x : {-12.0, -3.0, 6.0, 15.0})
    brush.mark(Path::line({{x * 0.7 + 1, -24}, {x, -4}, {x, 18}}, 0.9), rgb(0xFFFFFF, 120));
  // The gathered band comes after the folds and hides their upper ends. The pearls are set on its
  // middle line at y -22.
  brush.solid(puffs({1, -22}, 19, 6, 3.6), rgb(0x4A4458), 2);
  for (double x : {-10.0, 1.0, 12.0}) brush.mark(Path::circle({x, -22}, 2), rgb(0xD6E4EE));
}

void horns(Brush& brush, const Person&) {
  for (double side : {-1.0, 1.0}) {
    // The tips mirror each other but the feet do not, because of the -2 that is the same for both
    // sides. The left foot runs from -11 to -3 and the right one from 3 to 7, so the left horn
    // looks thicker and nearer.
    brush.solid(Path()
                    .moveTo({side * 9 - 2, -15})
                    .curveTo({side * 20, -18}, {side * 27, -26}, {side * 24, -38})
                    .curveTo({side * 17, -28}, {side * 10, -26}, {side * 3, -19})
                    .straightened(),
                hornWhite, 2.2);
  }
}

// Curled beside the cheeks and thinner to the tip, as rams have them.
void ramHorn(Brush& brush, Point middle, double size, double side) {
  // The horn is a chain of overlapping discs along a spiral. The centres are kept so that the
  // grooves can be placed on them afterwards.
  std::vector<Point> curl;
  Path rim, inside;
  for (int step = 0; step <= 44; ++step) {
    // The spiral covers 5.94 radians, a little less than a full turn, while its radius shrinks
    // from size to about 0.38 of it. A side of -1 mirrors it to the left.
    const double angle = -2.2 + step * 0.135, radius = size * (1 - step * 0.014);
    const Point at{middle.x + side * radius * std::cos(angle), middle.y + radius * std::sin(angle)};
    // The half width falls from 0.5 to about 0.11 of size. It would reach zero near step 57, so a
    // longer curl needs a gentler taper.
    const double thick = size * (0.5 - step * 0.0088);
    // The dark discs are gathered apart from the light ones and painted first as a whole. Painted
    // disc by disc, each outline would cross the part of the horn before it.
    rim.add(Path::circle(at, thick + 1.7));
    inside.add(Path::circle(at, thick));
    curl.push_back(at);
  }
  // The extra disc fills the eye of the spiral with the outline colour, so nothing behind shows
  // through there.
  brush.mark(Path(rim).add(Path::circle(middle, size * 0.5)), outlineColor);
  brush.flat(inside, hornWhite);
  // Grooves fall on steps 6, 11, 16, 21, 26 and 31. The bound has to stay within the 45 points
  // gathered above. Each groove runs across the horn, from 1.24 to 0.8 of its point's distance
  // from the middle, and stays inside the rim.
  for (size_t ring = 6; ring < 36; ring += 5)
    brush.mark(
        Path::line({curl[ring] + (curl[ring] - middle) * 0.24, curl[ring] - (curl[ring] - middle) * 0.2},
                   1.2),
        darker(hornWhite, 0.35));
}
// The far horn is smaller, 9 against 13, and goes behind the head, while the near one lies over
// the cheek.
void ramHornBehind(Brush& brush, const Person&) {
  ramHorn(brush, {23, -7}, 9, 1);
}
void ramHornBefore(Brush& brush, const Person&) {
  ramHorn(brush, {-21, -3}, 13, -1);
}

void leaves(Brush& brush, const Person&) {
  for (int leaf = 0; leaf < 9; ++leaf) {
    // The nine leaves fan out evenly from -1.68 to 1.68 radians, with the middle one straight up
    // at (0, -24). Multiplying by 57 turns radians into degrees closely enough for each leaf to
    // point outwards.
    const double angle = (leaf - 4) * 0.42;
    const Point at{std::sin(angle) * 19, -7 - std::cos(angle) * 17};
    brush.solid(Path::ellipse(at, 6, 9).turned(angle * 57, at), leaf % 2 ? rgb(0x6DA83A) : rgb(0x4E8A30), 2);
  }
}

// Grass and a tree, as on a hill.
void hilltop(Brush& brush, const Person&) {
  brush.solid(Path::polygon({{-9, -20}, {-8, -32}, {-4, -32}, {-3, -20}}), figureWood, 2);
  brush.solid(puffs({-6, -37}, 12, 10, 5), rgb(0x5C9A38), 2.2);
  brush.solid(Path::polygon({{12, -42}, {4, -28}, {8, -28}, {3, -19}, {21, -19}, {16, -28}, {20, -28}}),
              rgb(0x3E7A3C), 2.2);
  // The grass is painted last because it covers the foot of the trunk and of the fir, which end at
  // y -20 and -19. Its lower edge goes up and down to look like tufts over the brow.
  brush.solid(Path::blob({{-19, -9},
                          {-18, -19},
                          {-6, -26},
                          {12, -25},
                          {21, -14},
                          {17, -7},
                          {11, -13},
                          {5, -8},
                          {-1, -14},
                          {-8, -7},
                          {-13, -12}}),
              rgb(0x7DB442));
}

void doesEars(Brush& brush, const Person& person) {
  for (double side : {-1.0, 1.0}) {
    const Point root{side * 13, -12};
    // The ear is drawn upright on its root and only then turned outwards, so its shape can be
    // edited without thinking about the angle.
    const Path ear = Path::blob({root, {root.x - 6, -22}, {root.x, -38}, {root.x + 6, -22}});
    brush.solid(ear.turned(side * 52, root), mix(person.hair, person.skin, 0.5), 2.2);
    // The inner ear is the same shape, shrunk about the ear's middle and then turned by the same
    // angle about the same root. Shrinking after the turn would squeeze it along the wrong axes.
    brush.mark(ear.scaled(0.5, 0.7, {root.x, -24}).turned(side * 52, root), rgb(0xF6D2BC));
  }
}
void wreath(Brush& brush, const Person&) {
  for (int flower = 0; flower < 6; ++flower) {
    const double x = -17 + flower * 7;
    // The flowers stand 7 apart from x -17 to 18, on an arch that is highest near x 1: the outer
    // ones are at about y -12, the middle ones near -19. In front of the head they hide the roots
    // of the ears.
    const Point at{x, -10 - 9 * std::cos((x - 1) / 13)};
    brush.solid(puffs(at, 5.2, 5.2, 2.4), flower % 2 ? rgb(0xFFF6E6) : rgb(0xF07898), 1.6);
    brush.mark(Path::circle(at, 1.6), sunYellow);
  }
}

// A mane that stands up between the ears.
void horsesMane(Brush& brush, const Person& person) {
  brush.solid(Path::blob({{-16, 14},
                          {-25, 16},
                          {-30, 2},
                          {-27, -13},
                          {-17, -27},
                          {-2, -35},
                          {10, -33},
                          {15, -20},
                          {12, -9},
                          {6, -15},
                          {-3, -14},
                          {-11, -8},
                          {-13, 2}}),
              person.hair);
  brush.mark(bent({{-23, 4}, {-20, -10}, {-9, -22}, {4, -27}}, 1.5), lighter(person.hair, 0.25));
  // The ears come after the mane, so the hair seems to grow from behind and between them. They
  // take the colour of the hide, not of the hair.
  for (double side : {-1.0, 1.0}) {
    const Point root{side * 11, -19};
    brush.solid(Path::blob({{root.x - 4, -16},
                            {root.x - 4, -27},
                            {root.x + side * 3, -37},
                            {root.x + 5, -27},
                            {root.x + 4, -16}}),
                hideOf(person), 2.2);
    brush.mark(Path::ellipse({root.x + side, -26}, 1.7, 5.5), rgb(0xF2CDB4));
  }
}

// Webbed like those of a fish.
void fins(Brush& brush, const Person& person) {
  const Color4 web = mix(person.hair, rgb(0xFFFFFF), 0.35);
  // One fin is described pointing left from its root, with offsets scaled by size, and is then
  // turned into place.
  const auto fin = [&](Point root, double degrees, double size) {
    const auto at = [&](double x, double y) { return Point{root.x + x * size, root.y + y * size}; };
    brush.solid(
        Path::polygon({at(0, -7), at(-18, -17), at(-15, -8), at(-24, -3), at(-16, 2), at(-19, 11), at(0, 7)})
            .turned(degrees, root),
        web, 2.2);
    // The rays use the same turn as the web and stop a little short of its spikes, at -16 instead
    // of -18 for the upper one. If the spikes move, these tips must follow.
    for (Point tip : {at(-16, -15), at(-21, -3), at(-17, 9)})
      brush.mark(Path::line({root, tip}, 1.4).turned(degrees, root), darker(web, 0.4));
  };
  // A turn of 14 degrees leaves the first fin on the left, 168 swings the next over to the right,
  // and 82 stands the last one up as a crest. The right one is smallest, being on the far side.
  fin({-14, 0}, 14, 1.05);
  fin({15, 0}, 168, 0.7);
  fin({1, -17}, 82, 1.15);
}

// Long jaws, and a ridge of scales as large as plates.
void crocodile(Brush& brush, const Person& person) {
  const Color4 skin = person.skin;
  const Color4 scale = mix(skin, rgb(0x2E5A5A), 0.6);
  // The scales turn step by step with the curve of the skull. They come first, so that the head
  // painted later covers their feet.
  for (const auto& [x, y, degrees] :
       {std::tuple{-19.0, 8.0, -112.0}, {-20.0, -4.0, -80.0}, {-15.0, -14.0, -48.0}, {-5.0, -20.0, -14.0}}) {
    brush.solid(Path::polygon({{x - 8, y + 4}, {x, y - 14}, {x + 8, y + 4}}).turned(degrees, {x, y}), scale,
                2.2);
  }
  // The lower jaw and its teeth go before the upper jaw, which then hides the tips of those teeth
  // so that the mouth looks shut.
  brush.solid(Path::blob({{-6, 5}, {14, 8}, {33, 7}, {35, 13}, {20, 20}, {2, 20}, {-12, 15}}),
              lighter(skin, 0.4));
  for (double x : {15.0, 22.0, 29.0})
    brush.solid(Path::polygon({{x - 3, 11}, {x, 4}, {x + 3, 11}}), white, 1.4);
  // The far eye's bump is painted before the skull and the near one's after it. The skull thus
  // covers part of the first and none of the second.
  brush.solid(Path::circle({14, -13}, 6.5), skin, 2.2);
  brush.solid(Path::blob({{-18, 2},
                          {-15, -13},
                          {-4, -20},
                          {8, -17},
                          {16, -8},
                          {27, -7},
                          {35, -6},
                          {38, 3},
                          {28, 9},
                          {12, 8},
                          {-4, 10},
                          {-15, 12}}),
              skin);
  brush.solid(Path::circle({4, -13}, 8), skin, 2.2);
  // Each pair is an eye's place and its scale, and the far eye is drawn at 0.7. The dark slanted
  // line comes last and serves as a heavy lid.
  for (const auto& [x, size] : {std::pair{5.0, 1.0}, {15.0, 0.7}}) {
    brush.mark(Path::ellipse({x, -13}, 4.6 * size, 5 * size), rgb(0xFFE27A));
    brush.mark(Path::ellipse({x + 1, -13}, 1.6 * size, 4.4 * size), outlineColor);
    brush.mark(Path::line({{x - 5 * size, -18}, {x + 5 * size, -15.4}}, 2.6), outlineColor);
  }
  brush.mark(Path::circle({32, -3}, 1.5), outlineColor);
  for (Point at : {Point{-9, -6}, Point{-3, -1}, Point{-10, 3}, Point{18, -1}, Point{24, 1}})
    brush.mark(Path::circle(at, 1.7), scale);
  // The upper teeth hang at 19 and 26, in the gaps between the lower ones at 15, 22 and 29. They
  // are painted last so that they overlap the lower jaw.
  for (double x : {19.0, 26.0}) brush.mark(Path::polygon({{x - 2.4, 7}, {x + 2.4, 7}, {x, 13}}), white);
}

void quills(Brush& brush, const Person&) {
  // The long dark row comes first and the shorter, lighter one lies over it.
  for (int row = 0; row < 2; ++row) {
    for (int quill = 0; quill < 9 - row; ++quill) {
      // The back row has nine quills from -148 to 36 degrees, and the front row eight from -136 to
      // 25. The shift of 12 is about half the step of 23, so the front quills fill the gaps.
      const double degrees = -148 + quill * 23 + row * 12;
      const double length = 43 - row * 9;
      // Each quill is drawn upright from y -12 and turned about the origin, the middle of the
      // head, so its foot ends up behind the head.
      const Path spine = Path::polygon({{-4.5, -12}, {0, -length}, {4.5, -12}}).turned(degrees, {0, 0});
      brush.solid(spine, row ? rgb(0x7A5236) : rgb(0x4E3426), 2);
      brush.mark(Path::polygon({{-1.8, -length + 12}, {0, -length + 1}, {1.8, -length + 12}})
                     .turned(degrees, {0, 0}),
                 rgb(0xF4E8CC));
    }
  }
}

// The front half of the quills entry, painted over the face. The nose comes after the muzzle,
// since it sits on its tip.
void snout(Brush& brush, const Person& person) {
  brush.solid(Path::blob({{0, 9}, {6, 3}, {16, 3}, {28, 7}, {31, 11}, {24, 15}, {8, 17}}),
              lighter(person.skin, 0.45), 2);
  brush.solid(Path::circle({30, 8.5}, 4), rgb(0x2A1C20), 1.4);
  brush.mark(Path::circle({29, 7}, 1.2), white);
  brush.mark(bent({{12, 14}, {18, 15.4}, {25, 13}}, 1.4), outlineColor);
}

void snakesBehind(Brush& brush, const Person& person) {
  for (int snake = 0; snake < 8; ++snake) {
    // Eight snakes spread from -128 to 82 degrees. Each is built upright and then turned about the
    // origin, so its outline, body, head and eyes must all use this same angle.
    const double degrees = -128 + snake * 30;
    std::vector<Point> body;
    // The snake's number shifts the wave, so no two bend alike. Even ones reach up to y -38 and
    // odd ones to -33.2, which keeps the heads from forming an even ring.
    for (int step = 0; step <= 8; ++step)
      body.push_back({std::sin(step * 0.9 + snake) * 3.2, -10.0 - step * (snake % 2 ? 2.9 : 3.5)});
    const Point head = body.back();
    const Color4 scales = snake % 2 ? person.hair : lighter(person.hair, 0.22);
    // The wide dark stroke under the coloured one leaves an outline of 1.7 on each side.
    brush.mark(bent(body, 9).turned(degrees, {0, 0}), outlineColor);
    brush.mark(bent(body, 5.6).turned(degrees, {0, 0}), scales);
    brush.solid(Path::ellipse(head, 4.6, 5.6).turned(degrees, {0, 0}), scales, 2);
    for (double x : {-1.8, 1.8})
      brush.mark(Path::circle({head.x + x, head.y - 1}, 1.2).turned(degrees, {0, 0}), sunYellow);
  }
}

void fireBehind(Brush& brush, const Person&) {
  const Path blaze = Path()
                         .moveTo({-15, 16})
                         .curveTo({-30, 10}, {-32, -6}, {-36, -16})
                         .curveTo({-28, -14}, {-26, -16}, {-27, -34})
                         .curveTo({-20, -28}, {-15, -30}, {-11, -47})
                         .curveTo({-4, -38}, {0, -38}, {7, -54})
                         .curveTo({9, -40}, {16, -36}, {24, -42})
                         .curveTo({20, -30}, {27, -22}, {23, -6})
                         .curveTo({20, 6}, {4, 14}, {-15, 16})
                         .straightened();
  brush.solid(blaze, fireRed);
  // The inner flame is the same outline shrunk towards (-2, 2), low in the fire. The highest tip
  // moves from y -54 to about -41 but the bottom only from 16 to about 13, so more red is left
  // above than below.
  brush.mark(blaze.scaled(0.74, 0.76, {-2, 2}), sunYellow);
}
// The locks over the brow share their red with the blaze behind the head, so the two layers read
// as one fire. The lower edge zigzags to leave the face free.
void fireFringe(Brush& brush, const Person&) {
  brush.solid(Path::blob({{-17, 5},
                          {-20, -10},
                          {-8, -22},
                          {8, -22},
                          {19, -10},
                          {17, -2},
                          {11, -10},
                          {7, -7},
                          {2, -12},
                          {-4, -6},
                          {-9, -9},
                          {-13, -1}}),
              fireRed, 2.2);
  brush.mark(Path::blob({{-12, -9}, {-6, -18}, {7, -18}, {14, -11}, {6, -14}, {-4, -13}}), sunYellow);
}

// Heaped up like a thundercloud.
void cloudBehind(Brush& brush, const Person& person) {
  brush.solid(puffs({-2, -8}, 31, 25, 9), darker(person.hair, 0.16));
}
// The front heap has the plain hair colour and the one behind is darker, which keeps the layers
// apart. The bolt is last, or the cloud would cover it.
void cloud(Brush& brush, const Person& person) {
  brush.solid(puffs({1, -24}, 26, 13, 8), person.hair);
  brush.solid(Path::polygon({{8, -33}, {-2, -22}, {4, -22}, {0, -12}, {12, -24}, {6, -24}, {12, -33}}),
              sunYellow, 1.8);
}

// On end, as if charged.
void spikesBehind(Brush& brush, const Person& person) {
  std::vector<Point> ends;
  for (int end = 0; end < 23; ++end) {
    // The ends run from -212 to 16.8 degrees, where -90 is straight up: from low on the left, over
    // the top, to just below level on the right.
    const double angle = (-212 + end * 10.4) * std::numbers::pi / 180;
    // Even ends are the notches at 25; odd ones are spikes that alternate between 38 and 43. The
    // count is odd, so the outline starts and ends on a notch, and the line that closes it passes
    // behind the head.
    const double reach = end % 2 ? 43 - 5 * (end % 4 == 1) : 25;
    ends.push_back({reach * std::cos(angle), -3 + reach * std::sin(angle)});
  }
  brush.solid(Path::polygon(ends), person.hair);
}
void spikesFringe(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-17, 2},
                             {-19, -11},
                             {-9, -21},
                             {8, -22},
                             {18, -12},
                             {17, -3},
                             {12, -12},
                             {8, -5},
                             {3, -13},
                             {-3, -5},
                             {-7, -12},
                             {-12, -3}}),
              person.hair, 2.2);
}

// The outline alternates between spikes and notches over the top. The last three points form the
// lower edge and stay at y -14 or higher, clear of the eyes.
void mohawk(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-20, 2},
                             {-35, -6},
                             {-24, -12},
                             {-33, -26},
                             {-19, -25},
                             {-20, -41},
                             {-8, -34},
                             {-3, -49},
                             {5, -35},
                             {15, -45},
                             {15, -30},
                             {24, -31},
                             {16, -14},
                             {4, -18},
                             {-9, -14}}),
              person.hair);
}

void topknot(Brush& brush, const Person& person) {
  brush.solid(Path::blob({{-4, -24}, {-16, -32}, {-14, -44}, {-2, -46}, {6, -38}, {4, -27}}), person.hair);
  brush.solid(
      Path::blob(
          {{-18, 3}, {-20, -10}, {-9, -23}, {8, -23}, {19, -11}, {17, -6}, {6, -15}, {-6, -12}, {-13, -4}}),
      person.hair, 2.2);
  // The tie goes on last, where the bun meets the hair on the skull, and hides the join.
  brush.solid(Path::roundRect({-8, -27, 13, 5}, 2).turned(-10, {-1, -24}), toneOf(person.trim).base, 1.6);
}

// Piled up high in rolls, with a pale streak.
void curlsBehind(Brush& brush, const Person& person) {
  for (double x : {-21.0, 20.0}) {
    // Counting down paints the lowest curl first, at y 15, and the top one last, at y -1. Each
    // then overlaps the one beneath it, and they get smaller towards the bottom.
    for (int curl = 2; curl >= 0; --curl)
      brush.solid(Path::circle({x, -1 + curl * 8.0}, 6.4 - curl * 0.5), person.hair, 2);
  }
}
void pileOfHair(Brush& brush, const Person& person) {
  const Color4 pale = rgb(0xF6E8F0);
  // The rolls are painted from the top down, so each lower and wider one covers the foot of the
  // one above. The half width goes from 10.8 at the top to 21 at the bottom, and y from -42.8 to
  // -17.
  for (int roll = 3; roll >= 0; --roll) {
    const double half = 21 - roll * 3.4, y = -17 - roll * 8.6;
    brush.solid(Path::blob({{-half, y + 3},
                            {-half + 3, y - 6},
                            {1, y - 9},
                            {half, y - 6},
                            {half + 2, y + 3},
                            {half - 4, y + 7},
                            {1, y + 3},
                            {4 - half, y + 7}}),
                person.hair, 2.2);
    // The streak is measured in parts of the roll's half width, so the pieces line up and narrow
    // together: from -10.5 to -2.1 on the lowest roll, from -5.4 to about -1.1 on the highest.
    brush.mark(
        Path::blob(
            {{-half * 0.5, y - 6.4}, {-half * 0.1, y - 7.6}, {-half * 0.1, y + 2}, {-half * 0.5, y + 3.4}}),
        pale);
  }
}

// A bare crown with wild tufts beside it.
void tuftsBehind(Brush& brush, const Person& person) {
  // Only a back layer exists for this one, so nothing is painted over the crown itself. The left
  // tuft is the larger, being on the near side.
  brush.solid(puffs({-21, -4}, 12, 16, 6), person.hair);
  brush.solid(puffs({20, -6}, 9, 13, 5), person.hair);
}

// A judge's rolls of white hair.
void wigBehind(Brush& brush, const Person&) {
  const Color4 rolls = rgb(0xF4F0E6);
  for (double x : {21.0, -21.0}) {
    // The rolls are 12 high but only 10 apart, so each overlaps the next by 2. Painting from the
    // bottom up leaves the upper one on top.
    for (int roll = 3; roll >= 0; --roll)
      brush.solid(Path::roundRect({x - 9, -14 + roll * 10.0, 18, 12}, 6), rolls, 2);
  }
}
void wig(Brush& brush, const Person&) {
  // This must stay the same white as in the back layer, or the wig falls into two parts.
  const Color4 rolls = rgb(0xF4F0E6);
  brush.solid(Path::blob({{-21, -4},
                          {-20, -20},
                          {-7, -29},
                          {2, -26},
                          {11, -29},
                          {23, -19},
                          {21, -6},
                          {12, -13},
                          {2, -15},
                          {-10, -12}}),
              rolls);
  brush.mark(Path::line({{2, -26}, {2, -15}}, 1.4), darker(rolls, 0.3));
  // Strands further out start a little lower, at y -22.4 for x -6 and -21.4 for x 16, to follow
  // the round top of the wig.
  for (double x : {-13.0, -6.0, 9.0, 16.0})
    brush.mark(Path::line({{x, -23 + std::fabs(x) * 0.1}, {x + 1, -14}}, 1.1), darker(rolls, 0.22));
}

// Swept up in the colours of fire, ice and lightning.
void threeColors(Brush& brush, const Person&) {
  // All three locks share one shape, which is scaled first and then turned about a point near the
  // middle of the head.
  const auto sweep = [&](double degrees, double size, Color4 color) {
    brush.solid(
        Path::blob({{-15, -6}, {-14, -22}, {2, -38}, {22, -44}, {16, -32}, {18, -20}, {10, -12}, {-4, -10}})
            .scaled(size, size, {0, -8})
            .turned(degrees, {0, -4}),
        color, 2.2);
  };
  // Blue leans furthest back and is painted first; yellow and then red overlap it, so each colour
  // shows as a band.
  sweep(-62, 0.95, rgb(0x59BDF0));
  sweep(-30, 1, rgb(0xFFD23C));
  sweep(4, 0.92, rgb(0xE8502A));
}

}  // namespace

// The map is built on the first call and lives until the program ends, so callers may keep
// references to its entries. It is const, so look things up with find or at; std::less<> lets find
// take a string view without making a std::string. Keys do not always match the painters' names:
// "hat" is witchHat and "tower" is pileOfHair with its curls.
const std::map<std::string, Headwear, std::less<>>& headwear() {
  using Hair = Headwear::Hair;
  // Each entry gives the painter behind the head, the one in front, and how much of the person's
  // own hair stays. A null painter means that layer is empty, so test it before calling.
  // Hair::None suits pieces that cover the head or bring their own hair. Entries that stop early
  // leave the rest to Headwear's defaults. If a key is repeated, only one of its entries is kept,
  // without an error.
  static const std::map<std::string, Headwear, std::less<>> all{
      {"hair", {nullptr, nullptr, Hair::All}},
      {"bald", {nullptr, nullptr, Hair::None}},
      {"helmet", {nullptr, helmet, Hair::Below, false, 34}},
      {"great-helm", {nullptr, greatHelm, Hair::None, false, 42}},
      {"kettle-hat", {nullptr, kettleHat, Hair::Below}},
      {"hood", {nullptr, hood, Hair::None, false}},
      {"cowl", {nullptr, cowl, Hair::None, false, 40}},
      {"hat", {nullptr, witchHat, Hair::Below, true, 46}},
      {"tricorn", {nullptr, tricorn, Hair::Below, true, 39}},
      {"plumed-hat", {nullptr, plumedHat, Hair::Below, true, 46}},
      {"straw-hat", {nullptr, strawHat, Hair::Below}},
      {"feather-cap", {nullptr, featherCap, Hair::Below, true, 40}},
      {"top-hat", {nullptr, topHat, Hair::Below, true, 52}},
      {"shako", {nullptr, shako, Hair::Below, true, 47}},
      {"sailor-cap", {nullptr, sailorCap, Hair::Below, true, 40}},
      {"fez", {nullptr, fez, Hair::Below, true, 44}},
      {"mortarboard", {nullptr, mortarboard, Hair::Below, true, 40}},
      {"cooks-hat", {nullptr, cooksHat, Hair::Below, true, 52}},
      {"fur-hat", {nullptr, furHat, Hair::Below, false, 39}},
      {"flyers-cap", {nullptr, flyersCap, Hair::None, false}},
      {"globe", {globeBehind, globe, Hair::All, false}},
      {"crown", {nullptr, crown, Hair::All}},
      {"ice-crown", {nullptr, iceCrown, Hair::All, true, 50}},
      {"star", {nullptr, starDiadem, Hair::All, true, 40}},
      {"crescent", {nullptr, crescent, Hair::All, true, 49}},
      {"eclipse", {eclipse, nullptr, Hair::All, true, 46}},
      {"halo", {nullptr, halo, Hair::All, true, 44}},
      {"veil", {veilBehind, veil, Hair::All, false}},
      {"horns", {nullptr, horns, Hair::All, true, 39}},
      {"ram-horns", {ramHornBehind, ramHornBefore, Hair::All, false}},
      {"leaves", {nullptr, leaves, Hair::None}},
      {"hilltop", {nullptr, hilltop, Hair::None, true, 44}},
      {"does-ears", {doesEars, wreath, Hair::All, false}},
      {"horses-ears", {nullptr, horsesMane, Hair::None, false, 38}},
      {"fins", {fins, nullptr, Hair::All, false, 44}},
      {"crocodile", {nullptr, crocodile, Hair::None, false}},
      {"quills", {quills, snout, Hair::None, false, 42}},
      {"snakes", {snakesBehind, nullptr, Hair::All, false, 44}},
      {"flames", {fireBehind, fireFringe, Hair::None, true, 50}},
      {"thundercloud", {cloudBehind, cloud, Hair::None, true, 37}},
      {"spikes", {spikesBehind, spikesFringe, Hair::None, true, 44}},
      {"mohawk", {nullptr, mohawk, Hair::None, true, 48}},
      {"topknot", {nullptr, topknot, Hair::None, true, 46}},
      {"tower", {curlsBehind, pileOfHair, Hair::None, true, 52}},
      {"tufts", {tuftsBehind, nullptr, Hair::None}},
      {"wig", {wigBehind, wig, Hair::None, false}},
      {"three-colors", {nullptr, threeColors, Hair::Below, true, 46}},
  };
  return all;
}

}  // namespace engine::art
