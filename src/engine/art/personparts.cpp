#include <cmath>

#include "engine/art/bodies.h"

// The parts of those who walk upright, and the choice between them and all others.
namespace engine::art {
namespace {

const Tone& clothes(const Person& person) {
  return toneOf(person.tone);
}

void eye(Brush& brush, const Person& person, Point at, double size) {
  brush.mark(Path::ellipse(at, 3.3 * size, 4.9 * size), outlineColor);
  brush.mark(Path::ellipse({at.x + 0.2, at.y + 0.6}, 2.6 * size, 3.9 * size), person.eyes);
  brush.mark(Path::ellipse({at.x + 0.5, at.y + 0.2}, 1.5 * size, 2.3 * size), outlineColor);
  brush.mark(Path::circle({at.x - 0.6 * size, at.y - 1.8 * size}, 1.15 * size), white);
}

// Ways to wear the hair, of women and of men. The name decides.
enum class Cut { Long, Tail, Braid, Bob };
enum class MansCut { Short, Mane, Crest, Aside };

int cutOf(const Person& person) {
  return Dice("cut" + person.name).below(4);
}

void womansHairBehind(Brush& brush, const Person& person) {
  const Cut cut = Cut(cutOf(person));
  if (cut == Cut::Long) {
    brush.solid(
        Path::blob({{-2, -20}, {-17, -14}, {-23, 4}, {-26, 24}, {-17, 30}, {-8, 22}, {8, 10}, {15, -8}}),
        person.hair);
    return;
  }
  if (cut == Cut::Tail) {
    brush.solid(Path::blob({{-12, -15}, {-24, -19}, {-33, -8}, {-32, 12}, {-27, 23}, {-25, 8}, {-21, -3}}),
                person.hair);
  }
  if (cut == Cut::Braid) {
    for (int knot = 2; knot >= 0; --knot)
      brush.solid(Path::ellipse({-18 - knot * 1.4, 11 + knot * 7.0}, 6.4 - knot * 0.8, 5), person.hair, 2);
  }
  const double length = cut == Cut::Bob ? 16 : 9;
  brush.solid(Path::blob({{-2, -21}, {-17, -15}, {-22, 0}, {-20, length}, {-8, 15}, {8, 10}, {15, -8}}),
              person.hair);
}

bool showsHair(const Person& person) {
  return person.head == "hair" || person.head == "crown" || person.head == "horns";
}

void hairBehind(Brush& brush, const Person& person) {
  if (person.woman) {
    if (person.head != "hood") womansHairBehind(brush, person);
  } else if (showsHair(person) && MansCut(cutOf(person)) == MansCut::Mane) {
    brush.solid(
        Path::blob({{0, -21}, {-16, -15}, {-24, 2}, {-25, 20}, {-14, 24}, {-4, 14}, {10, 0}, {14, -12}}),
        person.hair);
  } else if (showsHair(person)) {
    brush.solid(Path::blob({{0, -21}, {-15, -15}, {-21, 0}, {-18, 12}, {-6, 12}, {10, 0}, {14, -12}}),
                person.hair);
  }
}

Path fringeOf(const Person& person) {
  const double tuft = Dice("fringe" + person.name).between(-3, 3);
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
  const MansCut cut = MansCut(cutOf(person));
  if (cut == MansCut::Crest && person.head == "hair") {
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
  if (cut == MansCut::Mane || cut == MansCut::Aside) {
    return Path::blob(
        {{-17, 1}, {-20, -11}, {-9, -23}, {8, -24}, {21, -16}, {18, -5}, {9, -12}, {-3, -9}, {-12, -3}});
  }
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

// White with black ears and eyes.
bool isPanda(const Person& person) {
  return person.head == "ears" && person.skin == rgb(0xF4F0E8);
}

// Dark with a bare face.
bool isApe(const Person& person) {
  return person.head == "ears" && person.skin == rgb(0x5A5058);
}

void headgear(Brush& brush, const Person& person) {
  const Tone& cloth = clothes(person);
  const Tone& trim = toneOf(person.trim);
  if (person.head == "helmet") {
    brush.solid(Path()
                    .moveTo({-20, 4})
                    .curveTo({-24, -26}, {22, -30}, {20, -3})
                    .lineTo({14, -5})
                    .lineTo({-10, -4})
                    .lineTo({-11, 9})
                    .lineTo({-19, 12})
                    .straightened(),
                figureSteel);
    brush.solid(Path::polygon({{5, -25}, {9, -25}, {10, 4}, {7, 7}, {5, 3}}), trim.base, 1.8);
    brush.solid(Path()
                    .moveTo({-2, -24})
                    .curveTo({-8, -36}, {-30, -34}, {-28, -12})
                    .curveTo({-22, -22}, {-12, -22}, {-2, -24})
                    .straightened(),
                cloth.base, 2.2);
  } else if (person.head == "hood") {
    Path hood = Path::blob({{2, -26},
                            {-16, -20},
                            {-24, 0},
                            {-20, 18},
                            {-4, 20},
                            {-10, 6},
                            {-8, -8},
                            {4, -14},
                            {16, -7},
                            {20, -8},
                            {14, -20}});
    brush.solid(hood, cloth.base);
  } else if (person.head == "hat") {
    brush.solid(Path::ellipse({1, -12}, 29, 7).turned(-6, {0, -12}), cloth.dark);
    brush.solid(Path()
                    .moveTo({-16, -13})
                    .curveTo({-12, -30}, {-14, -38}, {-26, -44})
                    .curveTo({-4, -48}, {12, -32}, {18, -15})
                    .straightened(),
                cloth.base);
    brush.solid(Path::polygon({{-16, -18}, {17, -20}, {18, -15}, {-16, -12}}), trim.base, 1.8);
  } else if (person.head == "crown") {
    brush.solid(Path::polygon({{-14, -12}, {-17, -28}, {-8, -21}, {1, -32}, {9, -21}, {18, -28}, {16, -13}}),
                trim.base);
    brush.mark(Path::circle({1, -19}, 2.4), cloth.base);
  } else if (person.head == "horns") {
    for (double side : {-1.0, 1.0}) {
      brush.solid(Path()
                      .moveTo({side * 9 - 2, -15})
                      .curveTo({side * 20, -18}, {side * 27, -26}, {side * 24, -38})
                      .curveTo({side * 17, -28}, {side * 10, -26}, {side * 3, -19})
                      .straightened(),
                  rgb(0xE9DDC0), 2.2);
    }
  } else if (person.head == "leaves") {
    for (int leaf = 0; leaf < 9; ++leaf) {
      const double angle = (leaf - 4) * 0.42;
      const Point at{std::sin(angle) * 19, -7 - std::cos(angle) * 17};
      brush.solid(Path::ellipse(at, 6, 9).turned(angle * 57, at), leaf % 2 ? rgb(0x6DA83A) : rgb(0x4E8A30),
                  2);
    }
  } else if (person.head == "pointed") {
    brush.solid(Path::polygon({{-12, -8}, {-40, -17}, {-31, -4}, {-13, 8}}), person.skin, 2.2);
    brush.solid(Path::polygon({{14, -9}, {35, -18}, {29, -5}, {16, 5}}), person.skin, 2.2);
  } else if (isApe(person)) {
    brush.solid(Path::ellipse({-1, -16}, 12, 10), person.skin);
    brush.solid(Path::ellipse({-17, 0}, 5, 6), lighter(person.skin, 0.35), 2.2);
  } else if (person.head == "ears") {
    for (double side : {-1.0, 1.0}) {
      brush.solid(Path::ellipse({side * 14, -16}, 7, 7), isPanda(person) ? rgb(0x2E2830) : person.skin, 2.2);
    }
  }
}

bool showsEars(const Person& person) {
  return person.head != "helmet" && person.head != "hood";
}

// Eyes and brows. The name gives everybody a look of the own.
void gaze(Brush& brush, const Person& person, bool beastly) {
  constexpr double places[] = {2, 13};
  Dice dice("eyes" + person.name);
  const double size = (person.woman ? 1.06 : 0.9) * dice.between(0.86, 1.12);
  eye(brush, person, {places[0], 1}, size);
  eye(brush, person, {places[1], 1}, size * 0.94);
  const int lids = dice.below(4);
  if (person.woman && lids < 2) {  // lashes
    brush.mark(Path::line({{-1, -1}, {-4.5, -3.5}}, 1.4), outlineColor);
    brush.mark(Path::line({{16, -1}, {19, -3.5}}, 1.4), outlineColor);
  } else if (!person.woman && !beastly && lids == 0) {  // half closed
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
  const double slant = (person.woman ? -0.6 : 1.2) + dice.between(-1, 1.2);
  brush.mark(Path::line({{-3, -6 - slant}, {5, -6 + slant * 0.6}}, thickness), darker(person.hair, 0.3));
  brush.mark(Path::line({{10.5, -6 + slant * 0.6}, {17, -6 - slant}}, thickness), darker(person.hair, 0.3));
}

void noseAndMouth(Brush& brush, const Person& person) {
  const Color4 lips = rgb(0x8A3A30);
  brush.mark(Path::line({{8.4, 3.4}, {10.6, 6}, {8.2, 6.8}}, person.woman ? 0.9 : 1.4),
             darker(person.skin, 0.32));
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
void peculiarity(Brush& brush, const Person& person) {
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
      if (showsEars(person)) brush.solid(Path::circle({-17, 8}, 2.3), toneOf("gold").base, 1.4);
      break;
    default:
      break;
  }
}

void humanHead(Brush& brush, const Person& person) {
  const bool skull = person.head == "skull";
  const bool beastly = person.head == "ears";
  if (person.head == "ears" || person.head == "pointed") headgear(brush, person);
  if (!person.stone && !skull && !beastly && person.head != "bald" && person.head != "pointed")
    hairBehind(brush, person);
  // The face, seen half from the side.
  const Path face =
      person.stone
          ? Path::polygon(
                {{-17, -12}, {-6, -19}, {12, -17}, {19, -6}, {17, 11}, {5, 18}, {-11, 15}, {-19, 4}})
          : Path::blob({{0, -19}, {-15, -12}, {-17, 3}, {-9, 14}, {5, 18}, {15, 11}, {18, -2}, {13, -14}});
  brush.solid(face, person.skin);
  if (skull) {
    for (double x : {2.0, 13.0}) glowingEye(brush, {x, 0}, person.eyes);
    brush.mark(Path::polygon({{8, 5}, {11, 10}, {5, 10}}), outlineColor);
    for (double x : {1.0, 5.0, 9.0, 13.0}) brush.mark(Path::roundRect({x - 1, 12, 2, 4}, 0.5), outlineColor);
    return;
  }
  if (beastly) {
    if (isPanda(person)) {
      for (double x : {2.0, 14.0}) brush.mark(Path::ellipse({x, 0}, 5.4, 6.4), rgb(0x2E2830));
    }
    if (isApe(person)) {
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
  if (person.stone) {
    for (double x : {2.0, 13.0}) glowingEye(brush, {x, -1}, person.eyes);
    brush.mark(Path::polygon({{-14, -2}, {-8, 2}, {-10, 8}, {-12, 3}}), darker(person.skin, 0.4));
    brush.mark(Path::line({{2, 10}, {7, 8}, {13, 10}}, 2), outlineColor);
  } else {
    gaze(brush, person, beastly);
    if (!beastly) {
      brush.mark(Path::ellipse({-4, 7}, 3.2, 1.8), rgb(0xF08A78, 90));
      peculiarity(brush, person);
      noseAndMouth(brush, person);
      // The ear at this side.
      if (showsEars(person)) {
        brush.solid(Path::blob({{-14, -3}, {-20, -7}, {-19, 3}, {-14, 6}}), person.skin, 1.8);
      }
    }
  }
  if (person.beard) {
    brush.solid(
        Path::blob({{-14, 2}, {-11, 17}, {3, 31}, {14, 19}, {17, 5}, {14, 12}, {8, 14}, {1, 14}, {-9, 10}}),
        person.hair, 2);
    brush.solid(Path::blob({{0, 12}, {4, 8}, {8.5, 9}, {13, 8}, {16, 12}, {8.5, 12.5}}),
                lighter(person.hair, 0.1), 1.6);
  }
  if (showsHair(person) && !person.stone) brush.solid(fringeOf(person), person.hair, 2.2);
  if (person.head != "ears" && person.head != "pointed") headgear(brush, person);
}

void humanBody(Brush& brush, const Person& person) {
  const Tone& cloth = clothes(person);
  const Tone& trim = toneOf(person.trim);
  const double w = person.width;
  if (person.outfit == "robe") {
    brush.solid(Path()
                    .moveTo({-10 * w, -30})
                    .curveTo({-13 * w, -10}, {-17 * w, 8}, {-19 * w, 23})
                    .curveTo({-8, 27}, {8, 27}, {19 * w, 23})
                    .curveTo({17 * w, 6}, {12 * w, -12}, {10 * w, -30})
                    .straightened(),
                cloth.base);
    brush.flat(Path::polygon({{-1 * w, -30}, {6 * w, -30}, {9 * w, 25}, {0, 25}}), trim.base);
    brush.solid(Path::roundRect({-12 * w, -7, 24 * w, 5}, 2), figureLeather, 1.8);
    brush.solid(Path::blob({{-12 * w, -30}, {0, -34}, {12 * w, -30}, {6, -24}, {-6, -24}}), trim.base, 1.8);
    return;
  }
  const Path trunk = Path::blob({{-13 * w, -29},
                                 {0, -33},
                                 {13 * w, -29},
                                 {12 * w, -14},
                                 {10 * w, 2},
                                 {0, 4},
                                 {-10 * w, 2},
                                 {-12 * w, -14}});
  if (person.stone) {
    brush.solid(
        Path::polygon(
            {{-15 * w, -30}, {0, -35}, {15 * w, -30}, {14 * w, -8}, {9 * w, 4}, {-9 * w, 4}, {-14 * w, -8}}),
        person.skin);
    brush.mark(Path::polygon({{-6, -24}, {2, -20}, {-1, -11}, {-8, -14}}), darker(person.skin, 0.35));
    brush.mark(Path::polygon({{5, -14}, {9, -10}, {6, -4}, {3, -7}}), lighter(person.skin, 0.3));
    return;
  }
  brush.solid(trunk, person.outfit == "armor" ? cloth.base : mix(cloth.base, figureLeather, 0.35));
  if (person.outfit == "armor") {
    brush.solid(Path::polygon({{-8 * w, -27}, {9 * w, -27}, {8 * w, -13}, {0, -8}, {-7 * w, -13}}),
                figureSteel, 1.8);
    brush.mark(Path::star({1, -19}, 4.5, 2, 4), trim.base);
    brush.solid(
        Path::polygon(
            {{-11 * w, 0}, {11 * w, 0}, {13 * w, 11}, {5 * w, 8}, {0, 13}, {-5 * w, 8}, {-13 * w, 11}}),
        cloth.dark, 1.8);
  } else {
    brush.mark(Path::line({{-8 * w, -28}, {8 * w, -6}}, 3), figureLeather);
    brush.solid(Path::polygon({{-10 * w, 0}, {10 * w, 0}, {11 * w, 9}, {0, 7}, {-11 * w, 9}}), cloth.dark,
                1.8);
  }
  brush.solid(Path::roundRect({-11 * w, -4, 22 * w, 5}, 2), figureLeather, 1.8);
  brush.solid(Path::circle({2, -1.5}, 3), trim.base, 1.4);
}

void arm(Brush& brush, const Person& person, bool front) {
  const Tone& cloth = clothes(person);
  const double w = 0.7 + person.width * 0.3 + (person.stone ? 0.35 : 0);
  const Color4 sleeve = person.stone ? person.skin : front ? cloth.base : cloth.dark;
  brush.solid(Path::roundRect({-4.4 * w, -3, 8.8 * w, 18}, 4), sleeve);
  if (person.outfit == "robe")
    brush.solid(Path::polygon({{-4 * w, 4}, {4 * w, 4}, {7 * w, 17}, {-7 * w, 17}}), sleeve, 2);
  brush.solid(Path::circle({0, 18}, person.stone ? 7.5 : 4.8 * w),
              person.outfit == "armor" && !person.stone ? figureSteel : person.skin, 2.2);
  if (person.outfit == "armor" && !person.stone)
    brush.solid(Path::ellipse({0, -1}, 7.4 * w, 6.2), figureSteel, 2);
}

void leg(Brush& brush, const Person& person, bool front) {
  const double w = 0.75 + person.width * 0.25;
  const Color4 cloth = person.stone ? person.skin : front ? clothes(person).dark : clothes(person).deep;
  brush.solid(Path::roundRect({-4.6 * w, -3, 9.2 * w, 20}, 3.5), cloth);
  const Color4 boot = person.stone               ? darker(person.skin, 0.15)
                      : person.outfit == "armor" ? figureSteel
                                                 : figureLeather;
  brush.solid(Path()
                  .moveTo({-5 * w, 11})
                  .lineTo({5 * w, 11})
                  .lineTo({5.5 * w, 17})
                  .curveTo({12 * w, 18}, {12 * w, 24}, {11 * w, 25})
                  .lineTo({-5.5 * w, 25})
                  .straightened(),
              front ? boot : darker(boot, 0.25), 2.2);
}

void weapon(Brush& brush, const Person& person) {
  const Tone& trim = toneOf(person.trim);
  const Tone& cloth = clothes(person);
  const std::string& kind = person.weapon;
  if (kind == "sword") {
    brush.solid(Path::polygon({{-3.4, -6}, {-3, -42}, {0, -49}, {3, -42}, {3.4, -6}}), figureSteel);
    brush.mark(Path::polygon({{0, -47}, {2.4, -41}, {2.6, -8}, {0, -8}}), rgb(0x9DAABC));
    brush.solid(Path::roundRect({-9, -8, 18, 4}, 2), trim.base, 2);
    brush.solid(Path::roundRect({-1.9, -4, 3.8, 11}, 1.8), figureLeather, 1.8);
  } else if (kind == "axe") {
    brush.solid(Path::roundRect({-2, -42, 4, 58}, 2), figureWood, 2);
    brush.solid(Path()
                    .moveTo({1, -40})
                    .curveTo({8, -42}, {14, -45}, {17, -49})
                    .curveTo({22, -38}, {21, -26}, {16, -18})
                    .curveTo({12, -23}, {7, -25}, {1, -25})
                    .straightened(),
                figureSteel);
    brush.solid(Path::polygon({{-2, -38}, {-9, -35}, {-9, -29}, {-2, -27}}), trim.base, 1.8);
  } else if (kind == "hammer") {
    brush.solid(Path::roundRect({-2.2, -38, 4.4, 54}, 2), figureWood, 2);
    brush.solid(Path::roundRect({-14, -48, 28, 17}, 3), person.stone ? person.skin : figureSteel);
    brush.mark(Path::roundRect({-9, -48, 3, 17}, 0.5), trim.base);
    brush.mark(Path::roundRect({6, -48, 3, 17}, 0.5), trim.base);
  } else if (kind == "staff" || kind == "orb") {
    brush.solid(Path::roundRect({-1.9, -44, 3.8, 68}, 1.9), figureWood, 2);
    brush.solid(Path::polygon({{-7, -40}, {-9, -52}, {-3, -46}, {3, -46}, {9, -52}, {7, -40}, {0, -36}}),
                trim.base, 2);
    brush.solid(Path::circle({0, -51}, 6.2), cloth.light, 2);
    brush.mark(Path::circle({-1.8, -53}, 2), white);
  } else if (kind == "spear") {
    brush.solid(Path::roundRect({-1.7, -46, 3.4, 76}, 1.7), figureWood, 2);
    brush.solid(Path::polygon({{0, -64}, {5, -50}, {0, -44}, {-5, -50}}), figureSteel, 2);
    brush.mark(Path::roundRect({-3, -44, 6, 3}, 1), cloth.base);
  } else if (kind == "bow") {
    brush.mark(Path::line({{-3, -30}, {-3, 30}}, 1), rgb(0xF4EEDF));
    brush.solid(Path()
                    .moveTo({-4, -31})
                    .curveTo({14, -20}, {14, 20}, {-4, 31})
                    .lineTo({-1, 32})
                    .curveTo({20, 21}, {20, -21}, {-1, -32})
                    .straightened(),
                figureWood, 2);
    brush.solid(Path::roundRect({9, -5, 5, 10}, 2), trim.base, 1.6);
  } else if (kind == "dagger") {
    brush.solid(Path::polygon({{-3, -5}, {-2, -22}, {3, -28}, {3.4, -5}}), figureSteel, 2.2);
    brush.solid(Path::roundRect({-6, -7, 12, 3.4}, 1.6), trim.base, 1.8);
  } else if (kind == "gun") {
    brush.solid(Path::polygon({{-4, 8}, {-3, -4}, {3, -4}, {4, 8}}), figureWood, 2);
    brush.solid(Path::roundRect({-2.6, -44, 5.2, 42}, 1.5), rgb(0x6A7480), 2);
    brush.solid(Path::roundRect({-4, -46, 8, 6}, 1.5), trim.base, 1.8);
  } else {  // claws
    for (double x : {-4.0, 0.0, 4.0})
      brush.solid(Path::polygon({{x - 1.6, -4}, {x + 0.5, -19}, {x + 1.8, -4}}), figureSteel, 1.6);
  }
}

void shieldPart(Brush& brush, const Person& person) {
  brush.solid(Path()
                  .moveTo({-13, -16})
                  .curveTo({-5, -19}, {5, -19}, {13, -16})
                  .curveTo({14, 4}, {8, 14}, {0, 20})
                  .curveTo({-8, 14}, {-14, 4}, {-13, -16})
                  .straightened(),
              toneOf(person.trim).base);
  brush.flat(Path()
                 .moveTo({-9, -12})
                 .curveTo({-4, -14}, {4, -14}, {9, -12})
                 .curveTo({10, 2}, {6, 9}, {0, 14})
                 .curveTo({-6, 9}, {-10, 2}, {-9, -12})
                 .straightened(),
             clothes(person).base);
  brush.mark(Path::star({0, -1}, 6, 2.6, 4), toneOf(person.trim).light);
}

void capePart(Brush& brush, const Person& person) {
  const double w = person.width;
  const Tone& cloth = toneOf(person.tone == "red" ? "blue" : "red");
  brush.solid(Path()
                  .moveTo({9 * w, 0})
                  .lineTo({-9 * w, 0})
                  .curveTo({-18 * w, 16}, {-24 * w, 36}, {-28 * w, 50})
                  .curveTo({-18 * w, 47}, {-14 * w, 54}, {-6, 50})
                  .curveTo({0, 54}, {6, 50}, {9 * w, 48})
                  .straightened(),
              cloth.dark);
}

void wingPart(Brush& brush, const Person& person) {
  if (person.body == Person::Body::Dragon && !person.beak) {
    brush.solid(Path()
                    .moveTo({0, 0})
                    .lineTo({-20, -44})
                    .curveTo({-42, -50}, {-58, -36}, {-64, -18})
                    .curveTo({-54, -22}, {-46, -18}, {-42, -8})
                    .curveTo({-34, -16}, {-26, -12}, {-22, 0})
                    .curveTo({-16, -8}, {-6, -4}, {0, 0})
                    .straightened(),
                darker(person.skin, 0.25));
    for (Point tip : {Point{-63, -18}, Point{-42, -8}, Point{-22, 0}})
      brush.mark(Path::line({{-20, -43}, tip}, 2.2), darker(person.skin, 0.5));
    brush.solid(Path::line({{0, 0}, {-20, -44}}, 4), person.skin, 2);
    return;
  }
  for (int feather = 3; feather >= 0; --feather) {
    const double length = 50 - feather * 8;
    brush.solid(Path::blob({{0, 0}, {-length * 0.5, -9}, {-length, -4}, {-length * 0.6, 5}})
                    .turned(46 - feather * 24, {0, 0}),
                person.beak   ? mix(person.skin, rgb(0xFFD75A), feather / 3.0)
                : feather % 2 ? rgb(0xF4EEDF)
                              : rgb(0xFFFFFF),
                2);
  }
}

}  // namespace

Rect partBox(const Person& person, Part part) {
  switch (part) {
    case Part::Cape:
      return {-46, -4, 64, 62};
    case Part::Wing:
      return {-70, -58, 78, 84};
    case Part::Weapon:
      return {-24, -68, 50, 104};
    case Part::Shield:
      return {-17, -23, 34, 46};
    case Part::Tail:
      return {-44, -38, 54, 52};
    case Part::Head:
      if (person.body == Person::Body::Head) return {-48, -48, 96, 102};
      return {-36, -52, 72, 86};
    case Part::Body:
      if (person.onFours()) return {-48, -52, 104, 96};
      return {-26 * person.width - 4, -40, 52 * person.width + 8, 72};
    default:
      if (person.body == Person::Body::Spider) return {-30, -22, 70, 54};
      return {-19, -14, 38, 44};
  }
}

void paintPart(Canvas& canvas, const Person& person, Part part) {
  Brush brush(canvas);
  const bool fours = person.onFours();
  switch (part) {
    case Part::Cape:
      capePart(brush, person);
      break;
    case Part::Wing:
      wingPart(brush, person);
      break;
    case Part::Shield:
      shieldPart(brush, person);
      break;
    case Part::Tail:
      tailPart(brush, person);
      break;
    case Part::Weapon:
      weapon(brush, person);
      break;
    case Part::FrontArm:
      arm(brush, person, true);
      break;
    case Part::BackArm:
      arm(brush, person, false);
      break;
    case Part::FrontLeg:
      fours ? beastLeg(brush, person, true) : leg(brush, person, true);
      break;
    case Part::BackLeg:
      fours ? beastLeg(brush, person, false) : leg(brush, person, false);
      break;
    case Part::Body:
      fours ? beastBody(brush, person) : humanBody(brush, person);
      break;
    case Part::Head:
      fours ? beastHead(brush, person) : humanHead(brush, person);
      break;
    case Part::Count:
      break;
  }
}

}  // namespace engine::art
