/*
 * Draws an upright figure's head about a point in its middle, with y growing downwards and the
 * face turned to the right. humanHead() is the way in and works from the back to the front:
 * headwear behind, ears, hair, face, features, beard, fringe, things worn, headwear before. Looks
 * nobody has set come from dice seeded with the person's name and a word for the feature, so a
 * person keeps the same face from one drawing to the next, and one feature's rolls don't disturb
 * another's.
 */
#include <cmath>

#include "engine/art/bodies.h"

// The faces, hair and beards of those who walk upright.
namespace engine::art {
namespace {

// Four shapes from the largest to the smallest: rim, iris, pupil and glint. The iris and pupil sit
// a little right of the middle, the way the face looks; the glint is up on the left.
void eye(Brush& brush, const Person& person, Point at, double size) {
  brush.mark(Path::ellipse(at, 3.3 * size, 4.9 * size), outlineColor);
  brush.mark(Path::ellipse({at.x + 0.2, at.y + 0.6}, 2.6 * size, 3.9 * size), person.eyes);
  brush.mark(Path::ellipse({at.x + 0.5, at.y + 0.2}, 1.5 * size, 2.3 * size), outlineColor);
  brush.mark(Path::circle({at.x - 0.6 * size, at.y - 1.8 * size}, 1.15 * size), white);
}

// Ways to wear the hair. The name decides where the list doesn't.
std::string cutOf(const Person& person) {
  // A cut that was set wins. "slick" and "tails" aren't in the lists below, so they come only from
  // here.
  if (!person.cut.empty()) return person.cut;
  static constexpr const char* womens[] = {"long", "tail", "braid", "bob"};
  static constexpr const char* mens[] = {"short", "mane", "crest", "aside"};
  // Both lists must hold four names, as one roll below 4 serves either. hairBehind() and
  // fringeOf() each call this for themselves and get the same answer, because the dice start from
  // the same words.
  const int cut = Dice("cut" + person.name).below(4);
  return (person.woman ? womens : mens)[cut];
}

void hairBehind(Brush& brush, const Person& person) {
  const std::string cut = cutOf(person);
  // Long cuts and the mane bring the whole back of the head with them and end here. Tails and
  // braids go on, since they still need the hair that lies on the skull.
  if (cut == "long" || cut == "slick") {
    brush.solid(
        Path::blob({{-2, -20}, {-17, -14}, {-23, 4}, {-26, 24}, {-17, 30}, {-8, 22}, {8, 10}, {15, -8}}),
        person.hair);
    return;
  }
  if (cut == "mane") {
    brush.solid(
        Path::blob({{0, -21}, {-16, -15}, {-24, 2}, {-25, 20}, {-14, 24}, {-4, 14}, {10, 0}, {14, -12}}),
        person.hair);
    return;
  }
  if (cut == "tail") {
    brush.solid(Path::blob({{-12, -15}, {-24, -19}, {-33, -8}, {-32, 12}, {-27, 23}, {-25, 8}, {-21, -3}}),
                person.hair);
  }
  if (cut == "tails") {
    brush.solid(Path::blob({{-13, -13}, {-25, -20}, {-36, -10}, {-36, 8}, {-31, 24}, {-26, 8}, {-20, -2}}),
                person.hair);
    brush.solid(Path::blob({{14, -12}, {25, -18}, {33, -9}, {33, 6}, {29, 20}, {25, 6}, {19, -1}}),
                person.hair);
  }
  if (cut == "braid") {
    // From the lowest knot up, so that each overlaps the one beneath it: half widths 4.8, 5.6 and
    // 6.4, with centres at 25, 18 and 11.
    for (int knot = 2; knot >= 0; --knot)
      brush.solid(Path::ellipse({-18 - knot * 1.4, 11 + knot * 7.0}, 6.4 - knot * 0.8, 5), person.hair, 2);
  }
  if (person.woman) {
    // For women the cut now changes only how far the hair falls at the back: to 16 for a bob, to 9
    // for the others that come this far.
    const double length = cut == "bob" ? 16 : 9;
    brush.solid(Path::blob({{-2, -21}, {-17, -15}, {-22, 0}, {-20, length}, {-8, 15}, {8, 10}, {15, -8}}),
                person.hair);
  } else {
    brush.solid(Path::blob({{0, -21}, {-15, -15}, {-21, 0}, {-18, 12}, {-6, 12}, {10, 0}, {14, -12}}),
                person.hair);
  }
}

Path fringeOf(const Person& person) {
  // A small difference between people with the same cut. It moves one point of a woman's fringe by
  // up to 1.2, and lifts one spike of the short cut by up to 3.
  const double tuft = Dice("fringe" + person.name).between(-3, 3);
  // Women share one fringe whatever their cut; the cut shows at the back alone.
  if (person.woman) {
    return Path::blob({{-17, 4},
                       {-19, -10},
                       {-8, -21},
                       {8, -21},
                       {18, -9},
                       {17, -1},
                       {10, -9 + tuft * 0.4},
                       {1, -8},
                       {-7, -5},
                       {-12, -1}});
  }
  const std::string cut = cutOf(person);
  // Spikes up to 36 above the middle need a bare head. With another head the crest takes the short
  // shape further down.
  if (cut == "crest" && person.head == "hair") {
    return Path::polygon({{-16, -8},
                          {-22, -24},
                          {-11, -25},
                          {-8, -35},
                          {1, -28},
                          {8, -36},
                          {12, -26},
                          {20, -26},
                          {14, -13},
                          {2, -16},
                          {-8, -13}});
  }
  if (cut == "slick") {  // back from the forehead, with a peak in its middle
    return Path::blob({{-17, 3},
                       {-20, -12},
                       {-8, -24},
                       {9, -24},
                       {20, -12},
                       {18, -5},
                       {13, -15},
                       {7, -8},
                       {1, -16},
                       {-9, -13},
                       {-13, -2}});
  }
  if (cut == "short" || cut == "crest") {
    return Path::polygon({{-17, -1},
                          {-19, -12},
                          {-10, -21},
                          {-2, -19 - std::fabs(tuft)},
                          {4, -24},
                          {12, -19},
                          {20, -13},
                          {16, -5},
                          {11, -10},
                          {6, -6},
                          {0, -11},
                          {-6, -5},
                          {-11, -9}});
  }
  // What is left, such as "mane" and "aside": a sweep to the right.
  return Path::blob(
      {{-17, 1}, {-20, -11}, {-9, -23}, {8, -24}, {21, -16}, {18, -5}, {9, -12}, {-3, -9}, {-12, -3}});
}

// Eyes and brows. The name gives everybody a look of his own.
void gaze(Brush& brush, const Person& person, bool beastly) {
  // Where the eyes sit along x. Lids, glowing eyes, lenses and masks elsewhere use these places or
  // ones close by, so moving an eye means moving them too.
  constexpr double places[] = {2, 13};
  // Four rolls in a fixed order: size, lids, thickness, slant. None hangs on a branch, so a man
  // and a woman spend the same number.
  Dice dice("eyes" + person.name);
  const double size = (person.woman ? 1.06 : 0.9) * dice.between(0.86, 1.12);
  eye(brush, person, {places[0], 1}, size);
  // The eye on the far side is a little smaller, for depth.
  eye(brush, person, {places[1], 1}, size * 0.94);
  const int lids = dice.below(4);
  // Half of the women have lashes, on rolls 0 and 1; a quarter of the men have heavy lids, on roll
  // 0, but not those with a beast's face.
  if (person.woman && lids < 2) {  // lashes
    brush.mark(Path::line({{-1, -1}, {-4.5, -3.5}}, 1.4), outlineColor);
    brush.mark(Path::line({{16, -1}, {19, -3.5}}, 1.4), outlineColor);
  } else if (!person.woman && !beastly && lids == 0) {  // half closed
    // A piece in darker skin over the upper part of the eye. At size 1 it peaks near -5.7, above
    // the eye's top at -3.9, so nothing of the rim looks out over it.
    for (double x : places) {
      brush.mark(Path()
                     .moveTo({x - 4, -1.7})
                     .curveTo({x - 4, -7 * size}, {x + 4, -7 * size}, {x + 4, -1.7})
                     .straightened(),
                 darker(person.skin, 0.12));
      brush.mark(Path::line({{x - 4, -1.8}, {x + 4, -1.8}}, 1.3), outlineColor);
    }
  }
  // Brows give the mood: stern for men, lifted for women.
  const double thickness = dice.between(1.5, person.woman ? 2 : 3.4);
  // Above 0 the brows drop towards the nose, below 0 they rise. Men get 0.2 to 2.4, so theirs
  // drop; women get -1.6 to 0.6. With 1.2 the left brow runs from -7.2 at its outer end to -5.3 at
  // the inner one.
  const double slant = (person.woman ? -0.6 : 1.2) + dice.between(-1, 1.2);
  brush.mark(Path::line({{-3, -6 - slant}, {5, -6 + slant * 0.6}}, thickness), darker(person.hair, 0.3));
  brush.mark(Path::line({{10.5, -6 + slant * 0.6}, {17, -6 - slant}}, thickness), darker(person.hair, 0.3));
}

void noseAndMouth(Brush& brush, const Person& person) {
  const Color4 lips = rgb(0x8A3A30);
  brush.mark(Path::line({{8.4, 3.4}, {10.6, 6}, {8.2, 6.8}}, person.woman ? 0.9 : 1.4),
             darker(person.skin, 0.32));
  // Four mouths, equally likely; the default is roll 3, a plain smile.
  switch (Dice("mouth" + person.name).below(4)) {
    case 0:  // a grin
      brush.mark(Path::blob({{4, 9.5}, {9, 10.2}, {13, 9.5}, {9, 14.6}}), rgb(0x6A2420));
      brush.mark(Path::line({{5.6, 10.4}, {11.6, 10.4}}, 1.3), white);
      break;
    case 1:  // at one side
      brush.mark(Path::line({{6, 11.5}, {9.5, 11.6}, {13, 9.2}}, 1.5), lips);
      break;
    case 2:  // firm
      brush.mark(Path::line({{6, 11.4}, {12, person.woman ? 10.4 : 11}}, 1.5), lips);
      break;
    default:
      brush.mark(Path::line({{5, 9.8}, {9, 12}, {13, 9.8}}, 1.4), lips);
  }
}

// What some have and most have not.
void peculiarity(Brush& brush, const Person& person, bool showsEars) {
  // Three of seven rolls give nothing. A fourth gives nothing either when the ears are hidden, for
  // that is the ring.
  switch (Dice("mark" + person.name).below(7)) {
    case 0:  // freckles
      for (Point at : {Point{-6, 5}, Point{-3, 7.5}, Point{-1, 5}, Point{14, 6.5}, Point{16, 5}})
        brush.mark(Path::circle(at, 0.8), darker(person.skin, 0.35));
      break;
    case 1:  // a scar
      brush.mark(Path::line({{15.5, -11}, {13.4, 5.5}}, 1.4), mix(person.skin, rgb(0xA03028), 0.6));
      break;
    case 2:  // paint
      for (double y : {4.5, 7.5}) brush.mark(Path::line({{-11, y}, {-2, y + 1}}, 1.7), clothes(person).base);
      break;
    case 3:
      // Drawn before the ear, whose lower end then covers the top of the ring, so that it seems to
      // hang from it.
      if (showsEars) brush.solid(Path::circle({-17, 8}, 2.3), toneOf("gold").base, 1.4);
      break;
    default:
      break;
  }
}

void beard(Brush& brush, const Person& person) {
  const Color4 hair = person.hair;
  // The upper lip's hair, added at the very end for the true beards. Tentacles and the moustache
  // return before that.
  const Path lip = Path::blob({{0, 12}, {4, 8}, {8.5, 9}, {13, 8}, {16, 12}, {8.5, 12.5}});
  if (person.beard == "beard") {
    brush.solid(
        Path::blob({{-14, 2}, {-11, 17}, {3, 31}, {14, 19}, {17, 5}, {14, 12}, {8, 14}, {1, 14}, {-9, 10}}),
        hair, 2);
  } else if (person.beard == "long-beard") {
    brush.solid(Path::blob({{-16, 0},
                            {-15, 18},
                            {-8, 34},
                            {4, 48},
                            {14, 34},
                            {18, 18},
                            {18, 4},
                            {14, 12},
                            {8, 14},
                            {1, 14},
                            {-9, 9}}),
                hair, 2.2);
    // Strands run together towards the tip: those at -4, 4 and 11 end at -1.8, 3.8 and 8.7.
    for (double x : {-4.0, 4.0, 11.0})
      brush.mark(Path::line({{x, 20}, {x * 0.7 + 1, 36}}, 1.2), darker(hair, 0.22));
  } else if (person.beard == "braided-beard") {
    for (double x : {-5.0, 13.0}) {
      // Braids go first, from the lowest knot up, and drift outwards as they fall; the beard then
      // covers where they begin.
      for (int knot = 2; knot >= 0; --knot)
        brush.solid(Path::ellipse({x + (x < 0 ? -1 : 0.6) * knot, 21 + knot * 6.6}, 6.4 - knot * 0.9, 4.8),
                    hair, 2);
    }
    brush.solid(Path::blob({{-15, 0},
                            {-13, 16},
                            {-4, 22},
                            {4, 20},
                            {13, 21},
                            {18, 14},
                            {18, 4},
                            {14, 12},
                            {8, 13},
                            {1, 13},
                            {-9, 9}}),
                hair, 2);
  } else if (person.beard == "goatee") {
    brush.solid(Path::blob({{4, 15}, {9, 14}, {14, 14.5}, {13, 23}, {9, 33}, {6, 24}}), hair, 2);
  } else if (person.beard == "tentacles") {
    // Arms take their colour from the skin and not from the hair.
    const Color4 arm = lighter(person.skin, 0.14);
    for (const std::vector<Point>& bend :
         std::vector<std::vector<Point>>{{{-2, 10}, {-13, 15}, {-24, 18}, {-27, 8}, {-20, 5}},
                                         {{14, 10}, {22, 15}, {31, 16}, {32, 7}, {26, 6}},
                                         {{0, 10}, {-6, 18}, {-4, 27}, {-12, 31}},
                                         {{14, 10}, {18, 18}, {15, 27}, {22, 31}},
                                         {{7, 9}, {5, 18}, {9, 27}, {4, 35}}}) {
      brush.limb(bend, 6.4, arm);
      // Suckers sit on the inner points of an arm and leave out its root and tip: three on a bend
      // of five points, two on one of four. Written as cup + 1 because size() has no sign.
      for (size_t cup = 1; cup + 1 < bend.size(); ++cup)
        brush.mark(Path::circle(bend[cup] + Point{0, -0.6}, 1.3), lighter(arm, 0.55));
    }
    return;
  } else {  // a moustache with turned ends
    // Any word not named above ends here, so a misspelt beard becomes a moustache.
    brush.solid(Path::blob({{8.5, 8.2},
                            {15, 8.6},
                            {22, 11},
                            {25, 5},
                            {26, 12},
                            {20, 16},
                            {12, 14},
                            {8.5, 12.6},
                            {3, 15},
                            {-6, 17},
                            {-13, 12},
                            {-11, 6},
                            {-7, 11},
                            {1, 9}}),
                hair, 2);
    return;
  }
  brush.solid(lip, lighter(hair, 0.1), 1.6);
}

// Round glass in a rim before an eye.
void lens(Brush& brush, Point at, double size, Color4 rim, Color4 glass) {
  // Discs laid on each other from large to small, each leaving a ring of the last: for size 6.6
  // the radii are 9.2, 8.2, 6.6 and 6.
  brush.mark(Path::circle(at, size + 2.6), outlineColor);
  brush.mark(Path::circle(at, size + 1.6), rim);
  brush.mark(Path::circle(at, size), outlineColor);
  brush.mark(Path::circle(at, size - 0.6), glass);
  brush.mark(Path::ellipse({at.x - size * 0.3, at.y - size * 0.4}, size * 0.36, size * 0.24), white);
}

// What is worn over the face.
void beforeTheFace(Brush& brush, const Person& person) {
  // These are separate questions and not a choice: a person may wear several, and what is asked
  // later lies over what was asked before.
  const Tone& trim = toneOf(person.trim);
  if (person.has("glasses")) {
    for (Point at : {Point{2, 1}, Point{14, 1}}) {
      brush.mark(Path::circle(at, 7.2), rgb(0xE6F6FF, 70));
      brush.mark(Path::circle(at, 7.8).cut(Path::circle(at, 6)), outlineColor);
    }
    brush.mark(Path::line({{-5.5, 0}, {-17, -2}}, 1.6), outlineColor);
  }
  if (person.has("goggles")) {
    // The strap first, so that the glasses sit on it. The right one is smaller, as it is on the
    // far side of the face.
    brush.mark(Path::line({{-18, -3}, {18, 0}}, 5), outlineColor);
    lens(brush, {1, 0}, 6.6, trim.base, rgb(0x86E0C0));
    lens(brush, {15, 0}, 5.6, trim.base, rgb(0x86E0C0));
  }
  if (person.has("blindfold")) {
    // The loose ends behind the head come before the band, which covers their roots; the bandage
    // below is built the same way.
    brush.solid(Path::polygon({{-17, -5}, {-34, -9}, {-30, 0}, {-35, 8}, {-17, 3}}), clothes(person).dark, 2);
    brush.solid(Path::blob({{-18, -5}, {0, -6}, {18, -5}, {18, 5}, {8, 6}, {-2, 5.4}, {-18, 4}}),
                clothes(person).dark, 2);
  }
  if (person.has("eyeglass")) {  // such as marksmen screw in
    brush.mark(Path::line({{-17, -6}, {10, -2}}, 2.4), outlineColor);
    brush.solid(Path::polygon({{9, -5}, {20, -7}, {20, 8}, {9, 6}}), trim.base, 2);
    brush.solid(Path::ellipse({20.5, 0.5}, 3.6, 8), trim.light, 1.6);
    brush.mark(Path::ellipse({21, 0.5}, 2.2, 6), rgb(0x8ED2E8));
  }
  if (person.has("bandage")) {
    const Color4 linen = rgb(0xF2EADA);
    // After the ends two strips cross over the brow, and the stain lies on top of both.
    brush.solid(Path::polygon({{-17, -9}, {-33, -8}, {-29, 0}, {-34, 7}, {-17, -3}}), linen, 2);
    brush.solid(Path::polygon({{-19, -10}, {18, -15}, {20, -7}, {-18, -2}}), linen, 2);
    brush.solid(Path::polygon({{-19, -4}, {10, -22}, {17, -17}, {-16, 2}}), linen, 2);
    const Color4 blood = rgb(0xB8262A);
    brush.mark(Path::blob({{-9, -9}, {-3, -13}, {2, -14}, {5, -11}, {1, -8}, {0, -3}, {-2, -7}, {-6, -5}}),
               blood);
  }
  if (person.has("scarf")) {
    brush.solid(Path::blob({{-20, 4}, {-6, 8}, {6, 5}, {19, 6}, {20, 18}, {8, 24}, {-10, 23}, {-21, 16}}),
                clothes(person).base);
    brush.mark(Path::line({{-16, 13}, {-2, 16}, {14, 13}}, 1.4), clothes(person).deep);
  }
  if (person.has("physicians-mask")) {
    const Color4 hide = rgb(0xD8C6A0);
    // The beak runs out to 43, well past the face, whose edge is at about 18. The two lenses come
    // after the hide, or it would cover them.
    brush.solid(
        Path::blob({{-8, -6}, {2, -10}, {18, -8}, {24, 2}, {36, 12}, {43, 24}, {28, 19}, {10, 17}, {-6, 13}}),
        hide);
    brush.mark(Path::line({{14, 9}, {28, 13}, {40, 22}}, 1.3), darker(hide, 0.45));
    lens(brush, {2, -0.5}, 5.4, trim.dark, rgb(0xC23A3A));
    lens(brush, {15, -1}, 4.6, trim.dark, rgb(0xC23A3A));
  }
  if (person.has("mask")) {  // of the theatre
    const Color4 plaster = rgb(0xF8F4EC);
    // Covers brows, nose and mouth as well as the eyes, so the mask brings its own of what it
    // needs.
    brush.solid(Path::blob({{3, -16}, {-9, -12}, {-10, 4}, {-3, 17}, {7, 21}, {16, 15}, {20, 2}, {17, -12}}),
                plaster, 2.2);
    for (double x : {1.0, 14.0}) {
      brush.mark(Path::blob({{x - 4.6, 1}, {x, -4.4}, {x + 4.6, 1}, {x, -0.6}}), outlineColor);
      brush.mark(Path::line({{x, 3}, {x, 8}}, 1.8), rgb(0xC8302A));
    }
    brush.mark(Path::blob({{-1, 9}, {7.5, 12.4}, {16, 8.4}, {13, 15.4}, {7.5, 17}, {2, 15.4}}), outlineColor);
    brush.mark(Path::circle({-5, 7}, 2.4), rgb(0xF0A090));
  }
  // Asked after the masks, so the nose sits on top of them when both are worn.
  if (person.has("red-nose")) brush.solid(Path::ellipse({10, 5}, 4.4, 3.6), rgb(0xE2574A), 1.6);
  if (person.has("tusks")) {
    for (double x : {2.0, 14.0})
      brush.solid(Path::polygon({{x - 2.8, 14}, {x - 1, 5.5}, {x + 2.8, 14}}), rgb(0xF6EEDC), 1.6);
  }
}

// With round ears and a muzzle.
void beastlyFace(Brush& brush, const Person& person, bool ape) {
  // An ape gets bare skin around both eyes, joined in one shape, and a broad muzzle with nostrils
  // and a mouth. Other beasts get only a small muzzle and a nose.
  if (ape) {
    const Color4 bare = lighter(person.skin, 0.42);
    brush.mark(Path::ellipse({2, 0}, 8, 8).add(Path::ellipse({13, 0}, 6, 8)), bare);
    brush.solid(Path::ellipse({8, 11}, 13, 8.5), bare, 1.6);
    for (double x : {8.0, 12.5}) brush.mark(Path::ellipse({x, 6.5}, 1.5, 1.1), outlineColor);
    brush.mark(Path::line({{1, 13.5}, {8, 15}, {16, 13}}, 1.5), outlineColor);
  } else {
    brush.solid(Path::ellipse({11, 8}, 9, 7), lighter(person.skin, 0.35), 1.6);
    brush.mark(Path::ellipse({14, 4}, 3.4, 2.4), outlineColor);
  }
}

void beastlyEars(Brush& brush, const Person& person, bool ape) {
  // Called before the face is drawn, which then hides the inner parts. For the ape the first oval
  // is the dome of the skull and a single ear follows; others have two ears, 14 to each side.
  if (ape) {
    brush.solid(Path::ellipse({-1, -16}, 12, 10), person.skin);
    brush.solid(Path::ellipse({-17, 0}, 5, 6), lighter(person.skin, 0.35), 2.2);
  } else {
    for (double side : {-1.0, 1.0}) brush.solid(Path::ellipse({side * 14, -16}, 7, 7), person.skin, 2.2);
  }
}

}  // namespace

void humanHead(Brush& brush, const Person& person) {
  // person.head must be a key of this table. The entry says how much hair shows, whether ears do,
  // and what to draw behind and before the head.
  const Headwear& worn = headwear().at(person.head);
  const bool skull = person.has("skull");
  const bool beastly = person.has("ears");
  const bool ape = beastly && person.has("ape");
  const bool pointed = person.has("pointed");
  // Pointed ears take the place of the common one, so that one and its ring are left out.
  const bool showsEars = worn.showsEars && !pointed;
  if (worn.behind) worn.behind(brush, person);
  if (beastly) beastlyEars(brush, person, ape);
  if (pointed) {
    brush.solid(Path::polygon({{-12, -8}, {-40, -17}, {-31, -4}, {-13, 8}}), person.skin, 2.2);
    brush.solid(Path::polygon({{14, -9}, {35, -18}, {29, -5}, {16, 5}}), person.skin, 2.2);
  }
  // Hair that shows in full needs headwear that allows it, and no stone skin. Under headwear that
  // lets only the lower hair show, women have some, but men only if a cut was set for them.
  const bool fringe = worn.hair == Headwear::Hair::All && !person.stone;
  const bool covered = worn.hair == Headwear::Hair::Below && (person.woman || !person.cut.empty());
  // Before the face, so that the face lies on the hair; the fringe has to wait until brows and
  // beard are done.
  if (fringe || covered) hairBehind(brush, person);
  // The face, seen half from the side.
  const Path face =
      person.stone
          ? Path::polygon(
                {{-17, -12}, {-6, -19}, {12, -17}, {19, -6}, {17, 11}, {5, 18}, {-11, 15}, {-19, 4}})
          : Path::blob({{0, -19}, {-15, -12}, {-17, 3}, {-9, 14}, {5, 18}, {15, 11}, {18, -2}, {13, -14}});
  brush.solid(face, person.skin);
  if (person.has("two-faces")) {
    const Path half =
        Path::blob({{6, -19}, {-2, -18}, {-15, -12}, {-17, 3}, {-9, 14}, {5, 18}, {10, 10}, {5, 2}, {9, -8}});
    // Drawn a little smaller than the face, about its middle, so that the outline of the skin
    // stays visible around it.
    brush.mark(half.scaled(0.96, 0.96, {0, 0}), rgb(0x8E2434));
  }
  // Skull before stone before flesh: the first that fits decides the features, so a skull made of
  // stone gets the skull's. Neither of the first two gets brows, a nose or marks.
  if (skull) {
    for (double x : {2.0, 13.0}) glowingEye(brush, {x, 0}, person.eyes);
    brush.mark(Path::polygon({{8, 5}, {11, 10}, {5, 10}}), outlineColor);
    for (double x : {1.0, 5.0, 9.0, 13.0}) brush.mark(Path::roundRect({x - 1, 12, 2, 4}, 0.5), outlineColor);
  } else if (person.stone) {
    for (double x : {2.0, 13.0}) glowingEye(brush, {x, -1}, person.eyes);
    brush.mark(Path::polygon({{-14, -2}, {-8, 2}, {-10, 8}, {-12, 3}}), darker(person.skin, 0.4));
    brush.mark(Path::line({{2, 10}, {7, 8}, {13, 10}}, 2), outlineColor);
  } else {
    // The muzzle and an ape's bare skin go under the eyes; the other way round they would paint
    // them over.
    if (beastly) beastlyFace(brush, person, ape);
    gaze(brush, person, beastly);
    if (!beastly) {
      brush.mark(Path::ellipse({-4, 7}, 3.2, 1.8), rgb(0xF08A78, 90));
      peculiarity(brush, person, showsEars);
      noseAndMouth(brush, person);
      // The ear at this side.
      if (showsEars) {
        brush.solid(Path::blob({{-14, -3}, {-20, -7}, {-19, 3}, {-14, 6}}), person.skin, 1.8);
      }
    }
  }
  // Again, now that the common features are there: the glowing eye covers the left one at the same
  // place, and the dark line hides the seam between the halves.
  if (person.has("two-faces")) {
    glowingEye(brush, {2, 1}, rgb(0xFFD23C));
    brush.mark(bent({{7, -18}, {9, -8}, {5, 2}, {10, 10}, {5, 18}}, 1.8), outlineColor);
  }
  if (!person.beard.empty()) beard(brush, person);
  // After the beard, because an open mouth has to lie over both it and the mouth already drawn.
  if (person.has("shouting")) {
    brush.solid(Path::blob({{2.5, 10}, {9, 8.4}, {15.5, 9.4}, {15, 16}, {9, 19.4}, {3.5, 16.5}}),
                rgb(0x5A1A1E), 1.6);
    brush.mark(Path::roundRect({5.2, 9.7, 8, 2.4}, 1), white);
    brush.mark(Path::ellipse({9.2, 16.4}, 3.2, 1.8), rgb(0xE0685C));
  }
  // Falls over the forehead and whatever of the brows lies under it. A skull goes without, though
  // the hair at its back was drawn.
  if (fringe && !skull) brush.solid(fringeOf(person), person.hair, 2.2);
  // Straps and bands run over the fringe, and the headwear comes last, so that a brim can lie over
  // them in turn.
  beforeTheFace(brush, person);
  if (worn.before) worn.before(brush, person);
}

}  // namespace engine::art
