/*
 * Paints single parts of a figure, each around its joint at the origin with y growing downwards,
 * and tells how much room they take. paintPart() is the way in: it chooses a painter by the part
 * and, for tail, legs, body and head, by whether the person goes on fours. Painters read the
 * Person without changing it and work from back to front, since later shapes cover earlier ones.
 * partBox() has to keep pace with them: whoever enlarges a shape here must check its box there.
 */
#include <cmath>
#include <numbers>

#include "engine/art/bodies.h"

// The parts of those who walk upright, and the choice between them and all others.
namespace engine::art {
namespace {

// What stands up around the neck.
void collar(Brush& brush, const Person& person) {
  const double w = person.width;
  if (person.has("high-collar")) {
    // Just the two lowest corners follow the width of the body; the flare keeps its size, which
    // lets partBox give it a fixed box. At width 1.5 the foot runs from -22.5 to 24, still within
    // the wings at -31 and 33.
    const Path flare = Path::polygon({{-15 * w, -22},
                                      {-30, -37},
                                      {-31, -58},
                                      {-14, -47},
                                      {2, -43},
                                      {18, -47},
                                      {33, -57},
                                      {32, -37},
                                      {16 * w, -22}});
    brush.solid(flare, clothes(person).dark);
    // The lining is the same outline, shrunk around a point low in the collar. It turns gold on
    // red clothes, where red wouldn't show.
    brush.mark(flare.scaled(0.84, 0.84, {1, -28}), toneOf(person.tone == "red" ? "gold" : "red").dark);
  }
  if (person.has("fur-collar")) brush.solid(puffs({0, -28}, 13 * w + 9, 9, 5), rgb(0xF2EEE6));
}

// The origin is at the belt, with the shoulders near y = -30. Widths scale with the person,
// heights don't. Robe and stone each return early with shapes of their own; the robe is tested
// first, so a stone person in a robe shows cloth here.
void humanBody(Brush& brush, const Person& person) {
  const Tone& cloth = clothes(person);
  const Tone& trim = toneOf(person.trim);
  const double w = person.width;
  // Painted before the clothes, so that they cover its upper end. The legs that leg() paints for a
  // rider are the horse's.
  if (person.has("rider")) {  // the leg in the stirrup
    brush.solid(Path::line({{-2, 0}, {6, 7}, {4, 20}}, 9), cloth.dark);
    brush.solid(Path::blob({{-1, 15}, {9, 15}, {17, 22}, {16, 26}, {-1, 26}}), figureLeather, 2.2);
  }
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
  // The belt comes last, over the line where the skirt begins on the trunk.
  brush.solid(Path::roundRect({-11 * w, -4, 22 * w, 5}, 2), figureLeather, 1.8);
  brush.solid(Path::circle({2, -1.5}, 3), trim.base, 1.4);
}

void arm(Brush& brush, const Person& person, bool front) {
  const Tone& cloth = clothes(person);
  // Arms follow the body by three tenths of its width: 1.5 gives 0.7 + 0.45 = 1.15, and 0.88 gives
  // 0.964. Stone adds 0.35 on top.
  const double w = 0.7 + person.width * 0.3 + (person.stone ? 0.35 : 0);
  const Color4 sleeve = person.stone ? person.skin : front ? cloth.base : cloth.dark;
  brush.solid(Path::roundRect({-4.4 * w, -3, 8.8 * w, 18}, 4), sleeve);
  if (person.outfit == "robe")
    brush.solid(Path::polygon({{-4 * w, 4}, {4 * w, 4}, {7 * w, 17}, {-7 * w, 17}}), sleeve, 2);
  // Stone goes before armor: such a hand is bigger, keeps the skin's colour and gets no steel, and
  // the shoulder plate below is left out too. The plate is painted last to cover the top of the
  // sleeve.
  brush.solid(Path::circle({0, 18}, person.stone ? 7.5 : 4.8 * w),
              person.outfit == "armor" && !person.stone ? figureSteel : person.skin, 2.2);
  if (person.outfit == "armor" && !person.stone)
    brush.solid(Path::ellipse({0, -1}, 7.4 * w, 6.2), figureSteel, 2);
}

// The back, the flanks and the tail of a horse, and its head where it carries somebody.
void horse(Brush& brush, const Person& person) {
  // The horse is coloured from the person's hair: directly for tail and mane, and through hideOf()
  // for the rest.
  const Color4 hide = hideOf(person);
  brush.solid(Path::blob({{-30, -11}, {-42, -15}, {-51, -4}, {-50, 14}, {-44, 25}, {-42, 10}, {-36, 2}}),
              person.hair);
  brush.solid(
      Path::blob(
          {{-34, -2}, {-29, -14}, {-10, -13}, {8, -16}, {21, -12}, {24, 2}, {16, 11}, {-6, 9}, {-25, 11}}),
      hide);
  // With "hooves" alone the person's own trunk rises where the neck would be, so the horse ends
  // here.
  if (!person.has("rider")) return;
  // The mane goes before the neck, which then covers its root.
  brush.solid(Path::blob({{10, -12}, {17, -28}, {27, -41}, {34, -39}, {28, -26}, {20, -10}}), person.hair,
              2.2);
  for (double x : {31.0, 36.0}) brush.solid(Path::polygon({{x - 3, -36}, {x, -48}, {x + 4, -36}}), hide, 2);
  brush.solid(Path::blob({{10, -4},
                          {20, -20},
                          {29, -35},
                          {38, -39},
                          {45, -32},
                          {55, -22},
                          {53, -15},
                          {45, -15},
                          {37, -19},
                          {32, -8},
                          {24, 3},
                          {14, 5}}),
              hide);
  brush.mark(Path::ellipse({40, -30}, 2, 2.7), outlineColor);
  brush.mark(Path::circle({51.5, -20}, 1.2), outlineColor);
  brush.mark(Path::line({{45, -33}, {43, -15}}, 2), toneOf(person.tone).base);
  brush.mark(Path::line({{43, -19}, {24, -10}, {4, -18}}, 1.8), toneOf(person.tone).dark);
  brush.solid(Path::polygon({{-16, -15}, {8, -17}, {10, 4}, {-4, 9}, {-17, 4}}), toneOf(person.tone).base, 2);
}

void leg(Brush& brush, const Person& person, bool front) {
  // These are legs of a horse for both words, so clothes, stone and width play no part. The back
  // one is darkened to set it off from the front one.
  if (person.has("hooves") || person.has("rider")) {
    const Color4 hide = front ? hideOf(person) : darker(hideOf(person), 0.3);
    brush.solid(Path::blob({{-7, -6}, {7, -6}, {4.6, 8}, {4.6, 20}, {-4.6, 20}, {-4, 8}}), hide);
    brush.solid(Path::polygon({{-5, 17}, {5, 17}, {7, 25}, {-6, 25}}), rgb(0x3A2A26), 2);
    return;
  }
  // Legs widen less than arms, by a quarter of the body's width: 1.5 gives 0.75 + 0.375 = 1.125.
  const double w = 0.75 + person.width * 0.25;
  const Color4 cloth = person.stone ? person.skin : front ? clothes(person).dark : clothes(person).deep;
  brush.solid(Path::roundRect({-4.6 * w, -3, 9.2 * w, 20}, 3.5), cloth);
  const Color4 boot = person.stone               ? darker(person.skin, 0.15)
                      : person.outfit == "armor" ? figureSteel
                                                 : figureLeather;
  // The toe reaches 12 * w to the right but the heel 5.5 * w to the left, as figures face right.
  // The sole at y = 25 is the lowest point.
  brush.solid(Path()
                  .moveTo({-5 * w, 11})
                  .lineTo({5 * w, 11})
                  .lineTo({5.5 * w, 17})
                  .curveTo({12 * w, 18}, {12 * w, 24}, {11 * w, 25})
                  .lineTo({-5.5 * w, 25})
                  .straightened(),
              front ? boot : darker(boot, 0.25), 2.2);
}

// The joint is near the middle. The size is the same for all widths, and so is its box.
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
  if (person.has("eight-arms")) {  // two are those of everybody
    const Color4 skin = darker(person.skin, 0.12);
    for (double side : {-1.0, 1.0}) {
      for (int arm = 0; arm < 3; ++arm) {
        // With y down, rise is 22, -3 and -28 for the three arms of a side, which puts their tips
        // at y = -32, -7 and 18: one raised, one about level, one hanging.
        const double rise = 22 - arm * 25.0;
        const std::vector<Point> bend{{0, 8},
                                      {side * 18, 12 - rise * 0.2},
                                      {side * (30 + arm), 8 - rise * 0.7},
                                      {side * 38, -rise - 2},
                                      {side * (34 - arm), -rise - 12},
                                      {side * 26, -rise - 10}};
        brush.limb(bend, 7.4, skin);
        // Cups sit on the four inner points of the bend; the root and the tip go without.
        for (size_t cup = 1; cup < 5; ++cup)
          brush.mark(Path::circle(bend[cup] + Point{0, 1.4}, 1.5), lighter(skin, 0.5));
      }
    }
    return;
  }
  // The cape is red, or blue behind red clothes, so that the two don't merge.
  const Tone& cloth = toneOf(person.tone == "red" ? "blue" : "red");
  // The hem reaches back by 28 * w. At width 1.5 that is 42, close to the 46 that partBox allows
  // on this side, so a wider person or a longer sweep needs a larger box.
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
  // A bird has the body of a Dragon too, so the beak must be ruled out here for it to reach its
  // own wings below.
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
    // The struts end at the corners of the outline above. Whoever moves a corner has to move its
    // tip here as well.
    for (Point tip : {Point{-63, -18}, Point{-42, -8}, Point{-22, 0}})
      brush.mark(Path::line({{-20, -43}, tip}, 2.2), darker(person.skin, 0.5));
    brush.solid(Path::line({{0, 0}, {-20, -44}}, 4), person.skin, 2);
    return;
  }
  if (person.beak) {
    const Path blaze = Path()
                           .moveTo({12, 4})
                           .curveTo({6, -22}, {-8, -32}, {-12, -54})
                           .curveTo({-20, -42}, {-27, -40}, {-34, -52})
                           .curveTo({-36, -37}, {-43, -32}, {-54, -38})
                           .curveTo({-50, -25}, {-53, -19}, {-64, -17})
                           .curveTo({-48, -2}, {-20, 14}, {12, 4})
                           .straightened();
    brush.solid(blaze, person.skin);
    // Smaller and brighter layers of the same shape, painted from large to small so that each
    // stays visible. They shrink towards a point near the joint, which keeps them together at the
    // root.
    brush.mark(blaze.scaled(0.76, 0.72, {4, 2}), rgb(0xFFA63C));
    brush.mark(blaze.scaled(0.5, 0.44, {4, 2}), rgb(0xFFE27A));
    return;
  }
  const bool dark = person.has("dark-wings");
  // Counts down so that the longest feather is painted last and lies on top. Lengths are 26, 34,
  // 42 and 50, turned by -26, -2, 22 and 46, and odd feathers take the second shade.
  for (int feather = 3; feather >= 0; --feather) {
    const double length = 50 - feather * 8;
    brush.solid(Path::blob({{0, 0}, {-length * 0.5, -9}, {-length, -4}, {-length * 0.6, 5}})
                    .turned(46 - feather * 24, {0, 0}),
                dark          ? (feather % 2 ? rgb(0x3E3648) : rgb(0x5A5068))
                : feather % 2 ? rgb(0xF4EEDF)
                              : rgb(0xFFFFFF),
                2);
  }
}

// Who shares the body, with a face of his own.
Person otherOf(const Person& person) {
  Person other = person;
  // For a human the new name is the sole difference from the first half; others change their skin
  // as well.
  other.name += "'s other half";
  if (person.onFours()) other.skin = rgb(0xE8662A);
  return other;
}

}  // namespace

// Rounds the corners of a line by cutting them three times. A round puts points at a quarter and
// three quarters of each stretch and keeps both ends, so (0, 0), (8, 0), (8, 8) becomes (0, 0),
// (2, 0), (6, 0), (8, 2), (8, 6), (8, 8). The number of points doubles each time, here from 3 to
// 24. At least one point is needed, because front() is taken at once.
Path bent(std::vector<Point> points, double width) {
  for (int round = 0; round < 3; ++round) {
    std::vector<Point> cut{points.front()};
    for (size_t next = 1; next < points.size(); ++next) {
      const Point way = points[next] - points[next - 1];
      cut.push_back(points[next - 1] + way * 0.25);
      cut.push_back(points[next - 1] + way * 0.75);
    }
    cut.push_back(points.back());
    points = std::move(cut);
  }
  return Path::line(points, width);
}

// A cloud: an ellipse with a ring of circles on its edge. Width and height are measured from the
// middle to the outermost edge, circles included. The bulge must be above 0, since the count
// divides by it.
Path puffs(Point middle, double width, double height, double bulge) {
  const double across = width - bulge, down = height - bulge;
  // Reaches past the centres of the circles, so no gaps show between them and the middle.
  Path all = Path::ellipse(middle, width - bulge * 0.6, height - bulge * 0.6);
  // An estimate of the ring's length, divided by 1.45 bulges. That is less than a circle's
  // diameter, so neighbours overlap. The fur collar at width 1 has across 17 and down 4, a ring of
  // about 77.6, and 77.6 / 7.25 rounds up to 11 circles.
  const int count =
      int(std::ceil(2 * std::numbers::pi * std::hypot(across, down) / std::numbers::sqrt2 / (bulge * 1.45)));
  for (int one = 0; one < count; ++one) {
    const double angle = 2 * std::numbers::pi * one / count;
    all.add(Path::circle({middle.x + across * std::cos(angle), middle.y + down * std::sin(angle)}, bulge));
  }
  return all;
}

const Tone& clothes(const Person& person) {
  return toneOf(person.tone);
}

// Made from the hair, so a word such as "black-hair" changes the hide too.
Color4 hideOf(const Person& person) {
  if (person.has("rider")) return mix(person.hair, white, 0.88);
  return mix(person.hair, rgb(0xC88A50), 0.6);
}

Rect partBox(const Person& person, Part part) {
  // Looked up for every part, even a leg or a beast's body, so person.head must be a key of
  // headwear() in all cases; at() throws otherwise.
  const double hat = headwear().at(person.head).top;
  switch (part) {
    case Part::Cape:
      // Arms spread to both sides, while a cape hangs mostly to the left, hence the two boxes.
      if (person.has("eight-arms")) return {-48, -44, 96, 92};
      return {-46, -4, 64, 62};
    case Part::Wing:
      return {-70, -58, 86, 84};
    case Part::Weapon:
      return {-28, -68, 62, 104};
    case Part::Shield:
      return {-17, -23, 34, 46};
    case Part::Tail:
      return {-54, -54, 114, 82};
    case Part::Head:
    case Part::OtherHead:
      if (person.body == Person::Body::Head) return {-48, -48, 96, 102};
      if (person.onFours()) return {-36, -52, 76, 86};
      // A taller hat moves the top up and adds as much to the height, so the lower edge stays at
      // 52: with a top of 20 the box runs from -31 to 52.
      return {-46, -11 - hat, 92, 63 + hat};
    case Part::Body:
      if (person.onFours()) return {-61, -52, 117, 96};
      if (person.has("high-collar")) return {-36, -62, 74, 94};
      // Grows with the body: width 1 gives -30 to 30, width 1.5 gives -43 to 43. The 4 on each
      // side don't scale.
      return {-26 * person.width - 4, -40, 52 * person.width + 8, 72};
    // What is left are arms and legs, front and back.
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
      // For a human this part is the horse. horse() paints without asking for "hooves" or "rider",
      // so the caller decides whether the part belongs to the figure.
      fours ? tailPart(brush, person) : horse(brush, person);
      break;
    case Part::Weapon:
      // at() throws for an unknown weapon. Both the dice and the list fill this field with words
      // meant to be keys of weapons().
      weapons().at(person.weapon).paint(brush, person);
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
      // After the body, so that the collar lies over the shoulders.
      if (!fours) collar(brush, person);
      break;
    case Part::Head:
      fours ? beastHead(brush, person) : humanHead(brush, person);
      break;
    case Part::OtherHead:
      // Goes one level deep, since the inner call asks for Head. It passes the copy, so the second
      // head follows the same choice between beast and human.
      paintPart(canvas, otherOf(person), Part::Head);
      break;
    case Part::Count:
      break;
  }
}

}  // namespace engine::art
