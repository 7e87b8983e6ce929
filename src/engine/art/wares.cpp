/*
 * Holds the drawings of wares and the table that gives them out by name. Each function builds one
 * picture on a Sketch, within a field of about 100 by 100 whose middle is 50, 50, from back to
 * front. Where a picture lies aslant, it is built upright and turn is called last, once all its
 * parts are there. Many parts take the base colour of the sketch's tone, so one drawing can appear
 * in several colours, while wood, metal and food keep fixed ones. The functions are local to this
 * unit, so others reach them through wares.
 */
#include <array>
#include <cmath>

#include "engine/art/sketch.h"

namespace engine::art {
namespace {

constexpr Color4 roasted = rgb(0xB4652C);
constexpr Color4 lightWood = rgb(0xB98850);

void javelin(Sketch& s) {
  s.rod({{50, 26}, {50, 100}}, 6, lightWood);
  // The head overlaps the shaft, which starts at 26, by 6 units, so they stay joined after the
  // turn.
  s.shape({{50, -4}, {61, 20}, {50, 32}, {39, 20}}, steel);
  s.box({43, 32, 14, 9}, 2, s.tone.base);
  s.rod({{47, 44}, {42, 58}}, 4, s.tone.base);
  s.rod({{53, 44}, {58, 56}}, 4, s.tone.base);
  s.turn(42);
}

void stick(Sketch& s) {
  s.rod({{50, 6}, {50, 94}}, 12, s.tone.base);
  for (double y : {4.0, 86.0}) s.box({42, y, 16, 10}, 3, gold);
  s.box({43, 42, 14, 16}, 2, leather);
  s.turn(45);
}

void belt(Sketch& s) {
  // The lower edge repeats the upper one 26 units further down, which keeps the band equally high
  // all along.
  s.part(Path()
             .moveTo({2, 34})
             .curveTo({34, 46}, {66, 46}, {98, 34})
             .lineTo({98, 60})
             .curveTo({66, 72}, {34, 72}, {2, 60}),
         leather);
  for (double x : {14.0, 86.0}) s.round({x, 51}, 5, steel);
  // The window in the buckle is 20 wide and the stone in it 18, so a narrow strip of leather shows
  // on either side.
  s.part(Path::roundRect({30, 32, 40, 46}, 8).cut(Path::roundRect({40, 43, 20, 24}, 4)), gold);
  s.round({50, 55}, 9, s.tone.base);
}

void maskSymbol(Sketch& s) {
  s.part(Path()
             .moveTo({14, 12})
             .curveTo({38, 22}, {62, 22}, {86, 12})
             .curveTo({92, 56}, {74, 88}, {50, 96})
             .curveTo({26, 88}, {8, 56}, {14, 12}),
         lighter(s.tone.base, 0.3));
  for (double x : {33.0, 67.0}) s.part(Path::ellipse({x, 42}, 9, 6), ink);
  s.part(Path().moveTo({28, 62}).curveTo({40, 72}, {60, 72}, {72, 62}).curveTo({66, 88}, {34, 88}, {28, 62}),
         ink);
}

void throwingStar(Sketch& s) {
  // The same hole is cut from the star and from the disc on it. Cutting only one would leave the
  // other showing in the hole.
  s.part(Path::star({50, 50}, 48, 17, 4, 20).cut(Path::circle({50, 50}, 8)), steel);
  s.part(Path::circle({50, 50}, 15).cut(Path::circle({50, 50}, 8)), s.tone.base);
}

void drumSymbol(Sketch& s) {
  s.part(Path()
             .moveTo({16, 30})
             .lineTo({84, 30})
             .curveTo({78, 60}, {78, 70}, {84, 84})
             .curveTo({64, 96}, {36, 96}, {16, 84})
             .curveTo({22, 70}, {22, 60}, {16, 30}),
         s.tone.base);
  // Each lace is a V 28 wide and the second starts 28 after the first, so they join in one zigzag
  // from 22 to 78. The skin drawn next covers the upper edge of the body.
  for (double x : {22.0, 50.0}) s.rod({{x, 40}, {x + 14, 82}, {x + 28, 40}}, 3, paper);
  s.part(Path::ellipse({50, 28}, 36, 14), paper);
  s.rod({{60, 22}, {92, 2}}, 5, lightWood);
}

void cup(Sketch& s) {
  s.part(Path()
             .moveTo({20, 10})
             .lineTo({80, 10})
             .curveTo({80, 44}, {68, 56}, {50, 58})
             .curveTo({32, 56}, {20, 44}, {20, 10}),
         gold);
  // The stem runs 2 units into both the bowl and the foot, so no gap opens between them.
  s.box({45, 56, 10, 24}, 2, gold);
  s.part(Path::ellipse({50, 86}, 24, 8), gold);
  s.part(Path::ellipse({50, 12}, 25, 6), s.tone.base);
  s.round({50, 36}, 8, s.tone.base);
}

void cauldron(Sketch& s) {
  // The legs come first so that the belly hides their upper ends.
  for (double x : {26.0, 74.0}) s.rod({{x, 80}, {x, 96}}, 8, rgb(0x4A4650));
  // The control points at 104 and -4 lie outside the field, but the curve does not reach them: the
  // belly swells to about 92 on the right and 8 on the left.
  s.part(Path()
             .moveTo({14, 34})
             .lineTo({86, 34})
             .curveTo({104, 70}, {76, 90}, {50, 90})
             .curveTo({24, 90}, {-4, 70}, {14, 34}),
         rgb(0x5E5A66));
  s.part(Path::ellipse({50, 32}, 42, 11), s.tone.base);
  s.round({36, 18}, 8, s.tone.base);
  s.round({58, 10}, 6, s.tone.base);
}

void flute(Sketch& s) {
  s.rod({{50, 6}, {50, 94}}, 13, lightWood);
  for (double y : {8.0, 30.0, 92.0}) s.box({42, y - 3, 16, 7}, 2, gold);
  for (double y : {44.0, 56.0, 68.0, 80.0}) s.round({50, y}, 3, ink);
  s.turn(45);
}

void wheelSymbol(Sketch& s) {
  for (int spoke = 0; spoke < 4; ++spoke) {
    // An eighth of a turn in radians. Each rod runs through the middle to both sides, so four of
    // them make eight spokes.
    const double angle = spoke * 0.7854;
    // The rods reach 36 from the middle and the rim begins at 34, so their ends lie hidden under
    // it; the hub covers the crossing.
    const Point reach{36 * std::cos(angle), 36 * std::sin(angle)};
    s.rod({Point{50, 50} - reach, Point{50, 50} + reach}, 6, lightWood);
  }
  s.part(Path::circle({50, 50}, 46).cut(Path::circle({50, 50}, 34)), gold);
  s.round({50, 50}, 13, s.tone.base);
}

void gear(Sketch& s) {
  Path teeth = Path::circle({50, 50}, 34);
  // A tooth reaches from 46 down to 26 units from the middle, so it stands 12 out of the disc and
  // is rooted 8 deep in it. Eight teeth at 45 degrees close the circle; another number needs
  // another angle.
  for (int tooth = 0; tooth < 8; ++tooth) teeth.add(Path::rect({41, 4, 18, 20}).turned(tooth * 45, {50, 50}));
  s.part(teeth.cut(Path::circle({50, 50}, 14)), s.tone.base);
}

void cannon(Sketch& s) {
  s.shape({{2, 62}, {30, 56}, {34, 80}, {14, 96}}, leather);
  s.shape({{22, 34}, {84, 26}, {84, 62}, {22, 66}}, steel);
  s.box({80, 20, 14, 48}, 4, s.tone.base);
  s.box({36, 30, 9, 38}, 3, s.tone.base);
  s.turn(-18);
}

void laurel(Sketch& s) {
  for (double side : {-1.0, 1.0}) {
    for (int leaf = 0; leaf < 6; ++leaf) {
      // The leaves of a side sit at 28, 53, 78, 103, 128 and 153 degrees, which leaves gaps at the
      // top and, for the ribbon, at the bottom.
      const double turn = side * (28 + leaf * 25);
      // The leaf is first tilted around its own middle and then carried around the wreath. The
      // first turn relies on the leaf still being at 50, 12, so the two cannot be swapped.
      s.part(Path::ellipse({50, 12}, 7, 14).turned(side * 24, {50, 12}).turned(turn, {50, 50}), s.tone.base);
    }
  }
  s.rod({{38, 90}, {62, 98}}, 5, rgb(0xC83A2C));
  s.rod({{62, 90}, {38, 98}}, 5, rgb(0xC83A2C));
}

void branchSymbol(Sketch& s) {
  s.rod({{14, 92}, {46, 54}, {84, 12}}, 8, leather);
  s.rod({{46, 54}, {38, 22}}, 6, leather);
  // Each row gives the middle of a leaf and its angle. The first row sets the type for the others,
  // so all need three numbers.
  for (const auto& [x, y, turn] :
       {std::array{88.0, 20.0, 120.0}, {36.0, 14.0, 0.0}, {72.0, 50.0, 100.0}, {22.0, 58.0, -50.0}})
    s.part(Path::ellipse({x, y}, 9, 17).turned(turn, {x, y}), rgb(0x6CB83E));
}

void cheese(Sketch& s) {
  // The top and the side share the edge at 46, and the holes are placed so that they stay within
  // the side.
  s.shape({{4, 46}, {72, 12}, {96, 42}, {96, 46}}, rgb(0xFFE07C));
  s.shape({{4, 46}, {96, 46}, {96, 84}, {4, 84}}, rgb(0xF6BC38));
  for (const auto& [x, y, radius] : {std::array{24.0, 64.0, 7.0}, {52.0, 72.0, 5.0}, {74.0, 60.0, 9.0}})
    s.round({x, y}, radius, rgb(0xC98620));
}

void skewers(Sketch& s) {
  for (double x : {32.0, 68.0}) {
    s.rod({{x, 2}, {x, 98}}, 4, lightWood);
    // The pieces are 17 high and 20 apart, so the stick shows between them. Comparing with 32 is
    // exact here, as y takes the very values listed.
    for (double y : {12.0, 32.0, 52.0}) s.box({x - 13, y, 26, 17}, 6, y == 32 ? rgb(0xD8893C) : roasted);
  }
  s.turn(28);
}

void roast(Sketch& s) {
  s.rod({{50, 56}, {50, 88}}, 10, bone);
  for (double x : {44.0, 56.0}) s.round({x, 91}, 8, bone);
  s.part(Path()
             .moveTo({50, 4})
             .curveTo({92, 6}, {88, 56}, {56, 70})
             .lineTo({44, 70})
             .curveTo({12, 56}, {8, 6}, {50, 4}),
         roasted);
  s.turn(35);
}

void dumplings(Sketch& s) {
  s.rod({{72, 40}, {92, 4}}, 4, lightWood);
  // The middle one comes last and lies in front of the other two. The bowl, drawn after them,
  // hides their lower parts.
  for (Point at : {Point{30, 44}, {70, 44}, {50, 34}}) s.round(at, 20, rgb(0xC87830));
  s.rod({{20, 36}, {30, 30}, {42, 28}, {54, 20}}, 5, rgb(0x6A2C14));
  s.shape({{2, 52}, {98, 52}, {82, 88}, {18, 88}}, paper);
}

void feast(Sketch& s) {
  s.part(Path::ellipse({50, 78}, 48, 14), steel);
  // The outline is left open at the bottom, between the two points at 72 where it meets the dish.
  s.part(Path().moveTo({14, 72}).curveTo({14, 26}, {86, 26}, {86, 72}), roasted);
  s.rod({{78, 50}, {94, 34}}, 7, bone);
  s.round({96, 30}, 6, bone);
  s.round({24, 68}, 12, rgb(0xD8402C));
  s.round({46, 74}, 10, rgb(0x8CC040));
}

void cream(Sketch& s) {
  // The swirl ends at 46 and the jar begins at 44, so the jar covers its lower edge.
  s.part(Path().moveTo({18, 46}).curveTo({20, 20}, {44, 26}, {52, 4}).curveTo({60, 22}, {82, 24}, {82, 46}),
         rgb(0xFFF6E4));
  s.part(Path()
             .moveTo({14, 44})
             .lineTo({86, 44})
             .curveTo({94, 70}, {84, 92}, {70, 94})
             .lineTo({30, 94})
             .curveTo({16, 92}, {6, 70}, {14, 44}),
         rgb(0xD9EEF2));
  s.box({12, 58, 76, 22}, 4, s.tone.base);
}

}  // namespace

// The table is built on the first call and lives until the program ends, so callers may keep the
// reference. A new drawing has to be entered here to be found, and its key may differ from the
// name of its function.
const Drawings& wares() {
  static const Drawings all{{"javelin", javelin},
                            {"stick", stick},
                            {"belt", belt},
                            {"mask", maskSymbol},
                            {"throwingstar", throwingStar},
                            {"drum", drumSymbol},
                            {"cup", cup},
                            {"cauldron", cauldron},
                            {"flute", flute},
                            {"wheel", wheelSymbol},
                            {"gear", gear},
                            {"cannon", cannon},
                            {"laurel", laurel},
                            {"branch", branchSymbol},
                            {"cheese", cheese},
                            {"skewers", skewers},
                            {"roast", roast},
                            {"dumplings", dumplings},
                            {"feast", feast},
                            {"cream", cream}};
  return all;
}

}  // namespace engine::art
