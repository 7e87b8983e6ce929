/*
 * Draws each weapon as a stack of shapes around the hand at (0, 0), with negative y towards the
 * tip, and lists the drawing functions by name. A function takes its colours partly from fixed
 * values and partly from the person, such as the trim, the clothes or the skin. Later shapes lie
 * over earlier ones, so the order of the calls decides what hides a seam and what is hidden. The
 * functions keep no state and are reached through weapons(), which pairs each with its use and a
 * further string.
 */
#include "engine/art/bodies.h"

// What heroes and monsters hold: the hand is the origin, and up is where the weapon points.
namespace engine::art {
namespace {

// Centred on x = 0, and a radius of half the width makes both ends round. The top must be the
// smaller y, since bottom - top is the height: -42 and 16 give a rod 58 long, with 42 of it above
// the hand.
void shaft(Brush& brush, double top, double bottom, double width = 3.8) {
  brush.solid(Path::roundRect({-width / 2, top, width, bottom - top}, width / 2), figureWood, 2);
}

// The guard follows the blade to cover its lower end: the blade stops at y = -6, within the
// guard's -8 to -4. The grip then runs from -4 to 7, around the hand.
void sword(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-3.4, -6}, {-3, -42}, {0, -49}, {3, -42}, {3.4, -6}}), figureSteel);
  // Only the right half, from the middle line to a little inside the edge, so the blade seems to
  // have a ridge.
  brush.mark(Path::polygon({{0, -47}, {2.4, -41}, {2.6, -8}, {0, -8}}), rgb(0x9DAABC));
  brush.solid(Path::roundRect({-9, -8, 18, 4}, 2), toneOf(person.trim).base, 2);
  brush.solid(Path::roundRect({-1.9, -4, 3.8, 11}, 1.8), figureLeather, 1.8);
}

void axe(Brush& brush, const Person& person) {
  shaft(brush, -42, 16, 4);
  // The head begins at x = 1, inside the shaft's half width of 2, so no gap opens between them. An
  // outline built by hand keeps the turn it was given; straightened() brings it to the one that
  // polygon() gives its own.
  brush.solid(Path()
                  .moveTo({1, -40})
                  .curveTo({8, -42}, {14, -45}, {17, -49})
                  .curveTo({22, -38}, {21, -26}, {16, -18})
                  .curveTo({12, -23}, {7, -25}, {1, -25})
                  .straightened(),
              figureSteel);
  // The back piece ends at x = -2, exactly the left edge of the shaft.
  brush.solid(Path::polygon({{-2, -38}, {-9, -35}, {-9, -29}, {-2, -27}}), toneOf(person.trim).base, 1.8);
}

// With a blade on either side.
void greatAxe(Brush& brush, const Person& person) {
  shaft(brush, -52, 20, 4.4);
  // Each x is multiplied by the side, so one set of numbers gives both blades: 18 on the right is
  // -18 on the left. Mirroring also reverses the turn of the outline, which straightened() evens
  // out.
  for (double side : {-1.0, 1.0}) {
    brush.solid(Path()
                    .moveTo({side * 1.5, -46})
                    .curveTo({side * 9, -48}, {side * 15, -52}, {side * 18, -58})
                    .curveTo({side * 26, -44}, {side * 25, -30}, {side * 17, -18})
                    .curveTo({side * 13, -26}, {side * 8, -29}, {side * 1.5, -29})
                    .straightened(),
                figureSteel);
  }
  // Comes last to hide the joint. The blades begin at 1.5 on either side between y = -46 and -29,
  // and this block covers -5 to 5 over just those rows.
  brush.solid(Path::roundRect({-5, -46, 10, 17}, 3), toneOf(person.trim).base, 1.8);
}

void hammer(Brush& brush, const Person& person) {
  shaft(brush, -38, 16, 4.4);
  brush.solid(Path::roundRect({-14, -48, 28, 17}, 3), person.stone ? person.skin : figureSteel);
  // Both bands have the head's top and height, and lie evenly about the middle: -9 to -6 here, 6
  // to 9 below. If the head changes, they must change with it.
  brush.mark(Path::roundRect({-9, -48, 3, 17}, 0.5), toneOf(person.trim).base);
  brush.mark(Path::roundRect({6, -48, 3, 17}, 0.5), toneOf(person.trim).base);
}

// A judge's, small and of wood.
void gavel(Brush& brush, const Person& person) {
  shaft(brush, -26, 10, 4.4);
  brush.solid(Path::roundRect({-14, -37, 28, 15}, 4), figureWood);
  // Here x is a left edge, so -11 and 7 are even about the middle: the bands span -11 to -7 and 7
  // to 11. They stand out by 1 above and below the head, -38 to -21 against -37 to -22.
  for (double x : {-11.0, 7.0})
    brush.solid(Path::roundRect({x, -38, 4, 17}, 1), toneOf(person.trim).base, 1.4);
}

void wrench(Brush& brush, const Person&) {
  // One outline, from the lower left up around both jaws and down again. The corners at y = -38
  // are the floor of the gap, which is 8 wide and 11 deep.
  brush.solid(Path::polygon({{-3.4, 12},
                             {-3, -28},
                             {-10, -34},
                             {-11, -46},
                             {-4, -49},
                             {-4, -38},
                             {4, -38},
                             {4, -49},
                             {11, -46},
                             {10, -34},
                             {3, -28},
                             {3.4, 12}}),
              figureSteel);
  brush.mark(Path::roundRect({-1, -26, 2, 30}, 1), darker(figureSteel, 0.3));
}

// The handle goes first, since its top at y = -20 reaches 2 under the rim of the pan, whose lowest
// point is -34 + 16 = -18.
void pan(Brush& brush, const Person&) {
  shaft(brush, -20, 12, 4.4);
  brush.solid(Path::circle({0, -34}, 16), rgb(0x4A4A54));
  // The same centre with a radius of 11.5 instead of 16 leaves a rim 4.5 wide.
  brush.solid(Path::circle({0, -34}, 11.5), rgb(0x2E2C36), 1.4);
  brush.mark(Path::blob({{-7, -34}, {-3, -41}, {5, -39}, {7, -32}, {0, -28}}), rgb(0xFAF6EC));
  brush.mark(Path::circle({0, -35}, 3.2), rgb(0xFFC02E));
}

void anchor(Brush& brush, const Person& person) {
  const Color4 iron = rgb(0x8A97A6);
  // cut() makes a real hole, so what lies behind shows through the ring.
  brush.solid(Path::circle({0, 12}, 6).cut(Path::circle({0, 12}, 2.8)), iron, 2);
  // Ends at y = -48 + 56 = 8. That is within the metal of the ring, which begins at 6, but short
  // of its hole, which begins at 9.2.
  brush.solid(Path::roundRect({-2.8, -48, 5.6, 56}, 2), iron, 2.2);
  brush.solid(Path::roundRect({-11, -2, 22, 4.6}, 2), toneOf(person.trim).base, 2);
  // The arms are at the far end from the hand. Their inner edge crosses the middle at y = -47, so
  // the shank, which reaches -48, runs into them without a gap.
  brush.solid(Path()
                  .moveTo({-23, -30})
                  .curveTo({-20, -50}, {-8, -57}, {0, -58})
                  .curveTo({8, -57}, {20, -50}, {23, -30})
                  .lineTo({13, -36})
                  .curveTo({9, -44}, {5, -47}, {0, -47})
                  .curveTo({-5, -47}, {-9, -44}, {-13, -36})
                  .straightened(),
              iron);
}

// Carved with a face.
void totem(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-8, 20}, {-11, -54}, {11, -54}, {8, 20}}), figureWood);
  brush.solid(Path::polygon({{-11, -48}, {-23, -58}, {-20, -42}, {-10, -38}}), toneOf(person.trim).base, 2);
  brush.solid(Path::polygon({{11, -48}, {23, -58}, {20, -42}, {10, -38}}), toneOf(person.trim).base, 2);
  for (double y : {-42.0, -14.0}) {
    for (double x : {-4.5, 4.5}) brush.mark(Path::circle({x, y}, 2.8), rgb(0xFFF0C0));
    // Must follow the larger light discs, which have the same centres and would hide these.
    for (double x : {-4.5, 4.5}) brush.mark(Path::circle({x, y}, 1.3), outlineColor);
    brush.mark(Path::polygon({{-7, y + 7}, {7, y + 7}, {4, y + 13}, {-4, y + 13}}), rgb(0xC8402E));
    brush.mark(Path::line({{-9, y + 17}, {9, y + 17}}, 1.8), outlineColor);
  }
}

void tree(Brush& brush, const Person&) {
  // The last three corners before the outline closes, at y = 26, 22 and 27, are the roots. The
  // trunk comes before the leaves, so its flat top at -26 can lie beneath them.
  brush.solid(Path::polygon({{-5, 16}, {-4, -26}, {4, -26}, {5, 16}, {11, 26}, {0, 22}, {-10, 27}}),
              figureWood, 2.2);
  brush.solid(puffs({0, -42}, 22, 21, 8), rgb(0x4F8E34));
  brush.mark(puffs({-5, -48}, 10, 8, 4), rgb(0x74B24A));
}

void staff(Brush& brush, const Person& person) {
  shaft(brush, -44, 24);
  brush.solid(Path::polygon({{-7, -40}, {-9, -52}, {-3, -46}, {3, -46}, {9, -52}, {7, -40}, {0, -36}}),
              toneOf(person.trim).base, 2);
  // Set in front of the notch between the prongs: the ball spans y = -57.2 to -44.8, and the floor
  // of the notch is at -46.
  brush.solid(Path::circle({0, -51}, 6.2), clothes(person).light, 2);
  brush.mark(Path::circle({-1.8, -53}, 2), white);
}

// Light that floats over the open hand.
void globeOfLight(Brush& brush, const Person& person) {
  const Tone& light = clothes(person);
  // The discs go from wide and faint to small and white, and the centres drift up and left to give
  // the ball a lit side. Its lower edge, -17 + 9.6 = -7.4, stays clear of the hand.
  brush.mark(Path::circle({0, -17}, 16), faded(light.light, 0.3));
  brush.solid(Path::circle({0, -17}, 9.6), light.base, 2.2);
  brush.mark(Path::circle({-1, -18}, 6.2), light.light);
  brush.mark(Path::circle({-3, -20.5}, 2.6), white);
}

void lantern(Brush& brush, const Person&) {
  shaft(brush, -58, 26);
  // The arm leads from the pole to (14, -52), beneath the roof drawn later. All parts of the
  // lantern are centred on x = 14, so they have to be moved together.
  brush.mark(Path::line({{0, -56}, {11, -60}, {14, -52}}, 3.4), outlineColor);
  brush.mark(Path::circle({14, -38}, 19), rgb(0xFFE89A, 90));
  brush.solid(Path::polygon({{4, -48}, {14, -55}, {24, -48}}), toneOf("gold").base, 2);
  brush.solid(Path::roundRect({5, -48, 18, 20}, 4), rgb(0xFFE27A), 2.2);
  brush.mark(Path::blob({{14, -46}, {9, -36}, {14, -31}, {19, -36}}), white);
  brush.solid(Path::roundRect({4, -30, 20, 4.6}, 2), toneOf("gold").base, 2);
}

// Glass with a soul in it.
void jar(Brush& brush, const Person&) {
  const Color4 soul = rgb(0x7CF0D8);
  brush.mark(Path::circle({0, -15}, 19), faded(soul, 0.28));
  brush.solid(Path::roundRect({-10, -28, 20, 27}, 7), rgb(0x3A6A72), 2.2);
  // Nothing clips this shape to the glass, so its points keep inside by their numbers: -7 to 7
  // within -10 to 10, and -26 to -4 within -28 to -1.
  brush.mark(Path::blob({{-1, -26}, {-7, -14}, {-4, -5}, {0, -8}, {4, -4}, {7, -13}, {5, -20}}), soul);
  for (double x : {-2.6, 3.0}) brush.mark(Path::ellipse({x, -15}, 1.3, 1.9), outlineColor);
  // The lid reaches down to y = -27, 1 below the top of the glass, and covers that edge.
  brush.solid(Path::roundRect({-8, -33, 16, 6}, 2), figureWood, 2);
  brush.mark(Path::line({{-6, -22}, {-6, -10}}, 1.8), rgb(0xFFFFFF, 150));
}

void book(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-10, -16}, {8, -12}, {26, -18}, {27, 3}, {8, 8}, {-9, 4}}),
              clothes(person).dark);
  // The pages lie over the cover and leave some of it showing as a border, above all at the lower
  // edge.
  brush.solid(Path::polygon({{-7, -17}, {2, -18}, {8, -14}, {15, -19}, {24, -19}, {24, 0}, {8, 4}, {-7, 1}}),
              rgb(0xF8F0DA), 1.8);
  brush.mark(Path::line({{8, -14}, {8, 4}}, 1.5), outlineColor);
  // Each turn writes one line across both pages, bent like the paper: for y = -13 the left part
  // sinks to -10.6 at the spine, and the right part rises from there to -14.
  for (double y : {-13.0, -8.5, -4.0}) {
    brush.mark(Path::line({{-4, y}, {5, y + 2.4}}, 1.2), rgb(0xB09A78));
    brush.mark(Path::line({{11, y + 2.4}, {21, y - 1}}, 1.2), rgb(0xB09A78));
  }
}

// The hand that points.
void finger(Brush& brush, const Person& person) {
  // The glow is centred on the fingertip, as is the bright spot at the end. It goes beneath the
  // finger, the spot on top.
  brush.mark(Path::circle({0, -31}, 9), rgb(0xF05050, 80));
  brush.solid(Path::blob({{-2.6, -2}, {-2.6, -20}, {-1.6, -31}, {1.8, -31}, {2.6, -20}, {3, -2}}),
              person.skin, 2);
  brush.mark(Path::line({{-1.6, -15}, {1.8, -15}}, 1.1), darker(person.skin, 0.35));
  brush.mark(Path::circle({0, -31}, 2.4), rgb(0xFFC0B0));
}

void spear(Brush& brush, const Person& person) {
  shaft(brush, -46, 30, 3.4);
  // The lower corner of the point, at y = -44, overlaps the shaft's end at -46.
  brush.solid(Path::polygon({{0, -64}, {5, -50}, {0, -44}, {-5, -50}}), figureSteel, 2);
  brush.mark(Path::roundRect({-3, -44, 6, 3}, 1), clothes(person).base);
}

// The flame is in two parts with spear() between them: the large one behind, the small bright one
// over the foot of the point. Both are placed to fit the numbers in spear(), so a change there
// must be followed here.
void burningSpear(Brush& brush, const Person& person) {
  brush.solid(
      Path::blob({{0, -67}, {-7, -54}, {-13, -52}, {-11, -40}, {0, -33}, {11, -40}, {12, -54}, {6, -53}}),
      rgb(0xF26A24), 2);
  spear(brush, person);
  brush.mark(Path::blob({{0, -46}, {-6, -42}, {0, -36}, {6, -42}}), rgb(0xFFC93C));
}

void lance(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-6.5, -4}, {-1.4, -66}, {1.4, -66}, {6.5, -4}}), rgb(0xF2EEE6));
  // As y is negative, y * 0.07 narrows the stripes towards the tip: the left corner is at -5.02
  // for y = -14 and at -3.06 for y = -42. The lance is about 5.7 and 3.4 wide there on each side,
  // so they stay inside it.
  for (double y : {-14.0, -28.0, -42.0})
    brush.mark(
        Path::polygon(
            {{-6 - y * 0.07, y}, {5.4 + y * 0.07, y - 7}, {5 + y * 0.07, y - 12}, {-5.6 - y * 0.07, y - 5}}),
        clothes(person).base);
  brush.solid(Path::polygon({{-11, -5}, {11, -5}, {5, 3}, {-5, 3}}), toneOf(person.trim).base, 2);
  brush.solid(Path::roundRect({-2.6, 2, 5.2, 22}, 2), figureWood, 2);
}

void scythe(Brush& brush, const Person&) {
  shaft(brush, -56, 30);
  // Starts at x = -4, left of the shaft, and so lies across its top end.
  brush.solid(Path()
                  .moveTo({-4, -58})
                  .curveTo({10, -64}, {24, -52}, {25, -26})
                  .curveTo({18, -40}, {8, -47}, {-4, -46})
                  .straightened(),
              figureSteel);
}

// A ring with an edge.
void glaive(Brush& brush, const Person&) {
  const Color4 moon = rgb(0xF2D88A);
  // The hole is centred 2 lower than the disc, which leaves 9 of metal at the top and 5 at the
  // bottom, where the hand holds it.
  brush.solid(Path::circle({0, -16}, 19).cut(Path::circle({0, -14}, 12)), moon, 2.2);
  // One barb, turned about the centre of the disc by thirds of a circle. Its foot lies within the
  // radius of 19, so it grows out of the ring.
  for (double degrees : {0.0, 120.0, 240.0})
    brush.solid(Path::polygon({{-5, -34}, {7, -42}, {5, -32}}).turned(degrees, {0, -16}), moon, 2);
  brush.solid(Path::roundRect({-3, -4, 6, 7}, 2), figureLeather, 1.8);
}

void bow(Brush& brush, const Person& person) {
  brush.mark(Path::line({{-3, -30}, {-3, 30}}, 1), rgb(0xF4EEDF));
  // Two curves with the wood between them. At y = 0 the inner one is at x = (-4 + 42 + 42 - 4) / 8
  // = 9.5 and the outer one at 14.75, which is where the grip goes.
  brush.solid(Path()
                  .moveTo({-4, -31})
                  .curveTo({14, -20}, {14, 20}, {-4, 31})
                  .lineTo({-1, 32})
                  .curveTo({20, 21}, {20, -21}, {-1, -32})
                  .straightened(),
              figureWood, 2);
  brush.solid(Path::roundRect({9, -5, 5, 10}, 2), toneOf(person.trim).base, 1.6);
}

void dagger(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-3, -5}, {-2, -22}, {3, -28}, {3.4, -5}}), figureSteel, 2.2);
  brush.solid(Path::roundRect({-6, -7, 12, 3.4}, 1.6), toneOf(person.trim).base, 1.8);
}

void gun(Brush& brush, const Person& person) {
  brush.solid(Path::polygon({{-4, 8}, {-3, -4}, {3, -4}, {4, 8}}), figureWood, 2);
  // The barrel reaches down to y = -2, over the top of the stock at -4.
  brush.solid(Path::roundRect({-2.6, -44, 5.2, 42}, 1.5), rgb(0x6A7480), 2);
  brush.solid(Path::roundRect({-4, -46, 8, 6}, 1.5), toneOf(person.trim).base, 1.8);
}

void cannon(Brush& brush, const Person& person) {
  brush.solid(Path::roundRect({-9, -22, 18, 32}, 5), rgb(0x6A7480));
  brush.solid(Path::roundRect({-6, -48, 12, 28}, 2), darker(figureSteel, 0.1), 2.2);
  for (double y : {-42.0, -34.0}) brush.mark(Path::roundRect({-6, y, 12, 3}, 1), rgb(0x5AD8F0));
  brush.solid(Path::roundRect({-8.5, -53, 17, 7}, 2), toneOf(person.trim).base, 2);
}

void claws(Brush& brush, const Person&) {
  // Each blade is 3.4 wide at its foot, so 4 from one to the next leaves gaps of 0.6.
  for (double x : {-4.0, 0.0, 4.0})
    brush.solid(Path::polygon({{x - 1.6, -4}, {x + 0.5, -19}, {x + 1.8, -4}}), figureSteel, 1.6);
}

void fist(Brush& brush, const Person& person) {
  const Color4 skin = person.skin;
  brush.solid(Path::blob({{-10, -10}, {0, -13}, {10, -10}, {12, 2}, {8, 11}, {-8, 11}, {-12, 2}}), skin);
  for (double x : {-4.5, 1.0, 6.5}) brush.mark(Path::line({{x, -10}, {x, -2}}, 1.5), darker(skin, 0.45));
}

void mug(Brush& brush, const Person& person) {
  // A full ring, whose left part disappears behind the mug drawn next, so that a handle remains.
  brush.solid(Path::circle({13, -14}, 8).cut(Path::circle({13, -14}, 4)), figureWood, 2);
  brush.solid(Path::polygon({{-12, -28}, {12, -28}, {10, 1}, {-10, 1}}), figureWood);
  for (double y : {-22.0, -6.0})
    brush.solid(Path::roundRect({-12, y, 24, 4}, 1), toneOf(person.trim).base, 1.4);
  brush.solid(puffs({0, -30}, 15, 7, 4.4), rgb(0xFFF6DE), 2);
}

void lightning(Brush& brush, const Person&) {
  const Path bolt = Path::polygon({{-3, 8}, {3, -16}, {-7, -14}, {2, -50}, {12, -50}, {5, -28}, {14, -30}});
  // Stroking the edge with a width of 9 reaches 4.5 beyond the bolt. The inner half is hidden when
  // the bolt itself is drawn over it.
  brush.mark(bolt.outline(9), rgb(0x9AE8FF, 90));
  brush.solid(bolt, rgb(0xFFE04A), 2.2);
}

}  // namespace

// Built at the first call and shared from then on, so the reference stays valid while the program
// runs. std::less<> lets find() take a literal or a string_view without making a string. The map
// is const and has no operator[], so callers must handle a name that is not in it.
const std::map<std::string, Weapon, std::less<>>& weapons() {
  using Use = Weapon::Use;
  // The keys are what callers look up and need not match the functions: "orb" draws globeOfLight.
  // Several weapons may share the last string, as the pan and the tree do with "hammer". Of two
  // entries with the same key only one would be kept, without a warning.
  static const std::map<std::string, Weapon, std::less<>> all{
      {"sword", {sword, Use::Strikes, "sword"}},
      {"axe", {axe, Use::Strikes, "axe"}},
      {"great-axe", {greatAxe, Use::Strikes, "axe"}},
      {"hammer", {hammer, Use::Strikes, "hammer"}},
      {"wrench", {wrench, Use::Strikes, "hammer"}},
      {"pan", {pan, Use::Strikes, "hammer"}},
      {"anchor", {anchor, Use::Strikes, "hammer"}},
      {"totem", {totem, Use::Strikes, "hammer"}},
      {"tree", {tree, Use::Strikes, "hammer"}},
      {"mug", {mug, Use::Strikes, "hammer"}},
      {"fists", {fist, Use::Strikes, "hammer"}},
      {"claws", {claws, Use::Strikes, "claws"}},
      {"dagger", {dagger, Use::Strikes, "claws"}},
      {"spear", {spear, Use::Strikes, "sword"}},
      {"burning-spear", {burningSpear, Use::Strikes, "sword"}},
      {"lance", {lance, Use::Strikes, "sword"}},
      {"scythe", {scythe, Use::Strikes, "sword"}},
      {"glaive", {glaive, Use::Strikes, "sword"}},
      {"lightning", {lightning, Use::Strikes, "magic"}},
      {"bow", {bow, Use::Shoots, "arrow"}},
      {"gun", {gun, Use::Shoots, "gun"}},
      {"cannon", {cannon, Use::Shoots, "gun"}},
      {"staff", {staff, Use::Casts, "magic"}},
      {"orb", {globeOfLight, Use::Casts, "magic"}},
      {"lantern", {lantern, Use::Casts, "magic"}},
      {"jar", {jar, Use::Casts, "magic"}},
      {"book", {book, Use::Casts, "magic"}},
      {"gavel", {gavel, Use::Casts, "magic"}},
      {"finger", {finger, Use::Casts, "magic"}},
  };
  return all;
}

}  // namespace engine::art
