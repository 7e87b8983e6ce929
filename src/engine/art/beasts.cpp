/*
 * Paints creatures in separate parts: body, head, leg and tail. Every part has its own origin,
 * with x growing towards the muzzle and y downwards, so placing the parts is left to the caller.
 * The kind of body, the beak and the "serpent" trait choose the shapes, and the first test that
 * fits wins. Within a part, later shapes cover earlier ones, so the order of the calls decides
 * what lies in front.
 */
#include "engine/art/bodies.h"

namespace engine::art {

// Three layers from dark to white, at a fixed size; the spot up and to the left reads as a
// reflection.
void glowingEye(Brush& brush, Point at, Color4 color) {
  brush.mark(Path::ellipse(at, 4, 4.6), rgb(0x1A0E14));
  brush.mark(Path::ellipse(at, 2.5, 2.9), color);
  brush.mark(Path::circle({at.x - 0.4, at.y - 0.6}, 1.1), white);
}

// The first four kinds are asked before "serpent", so a serpent of such a kind gets that body
// instead of coils, though still no legs or tail.
void beastBody(Brush& brush, const Person& person) {
  using Body = Person::Body;
  const Color4 skin = person.skin;
  if (person.body == Body::Turtle) {
    // The pale underside comes first, so that the shell overlaps its upper half.
    brush.solid(Path::ellipse({0, 4}, 36, 13), lighter(skin, 0.25));
    brush.solid(Path()
                    .moveTo({-37, 4})
                    .curveTo({-36, -40}, {32, -42}, {35, 2})
                    .curveTo({12, 9}, {-14, 9}, {-37, 4})
                    .straightened(),
                toneOf(person.tone).base);
    // The middle plate sits at y -18 and the outer two at -13, following the arch of the shell.
    for (double x : {-19.0, 0.0, 18.0})
      brush.solid(Path::star({x, -13.0 - (x == 0 ? 5 : 0)}, 9, 7.6, 3, x), toneOf(person.tone).dark, 1.6);
  } else if (person.body == Body::Spider) {
    brush.solid(Path::ellipse({-20, -6}, 25, 20), skin);
    brush.mark(Path::star({-22, -10}, 9, 4, 4), toneOf(person.tone).base);
    brush.solid(Path::ellipse({8, -1}, 14, 11), darker(skin, 0.1));
  } else if (person.body == Body::Machine) {
    brush.solid(Path::roundRect({-36, -20, 70, 24}, 5), figureWood);
    brush.solid(Path::roundRect({-38, -8, 74, 6}, 2), figureSteel, 2);
    brush.solid(Path::polygon({{-26, -20}, {-20, -42}, {10, -42}, {16, -20}}), toneOf(person.tone).base);
    // The barrel starts inside the tower and rises 12 over a length of 40; the ring closes its
    // upper end.
    brush.solid(Path::line({{4, -30}, {44, -42}}, 11), rgb(0x6A7480));
    brush.solid(Path::circle({45, -42}, 6.5), toneOf(person.trim).base, 2);
  } else if (person.body == Body::Spirit) {
    // Tapers to a point at y 38, since this kind gets neither legs nor a tail. A paler flame
    // inside makes it glow.
    brush.solid(Path()
                    .moveTo({-18, -30})
                    .curveTo({-24, -4}, {-12, 10}, {-24, 26})
                    .curveTo({-8, 20}, {0, 34}, {4, 38})
                    .curveTo({8, 24}, {22, 14}, {18, -30})
                    .curveTo({8, -38}, {-8, -38}, {-18, -30})
                    .straightened(),
                skin);
    brush.flat(Path()
                   .moveTo({-9, -24})
                   .curveTo({-12, -4}, {-4, 8}, {2, 24})
                   .curveTo({8, 8}, {12, -6}, {9, -24})
                   .straightened(),
               lighter(skin, 0.55));
  } else if (person.has("serpent")) {
    // One list of points serves twice, for the thick body and for the narrow pale stripe along its
    // middle. It runs from the tail on the ground up to the neck at {36, -28}.
    const std::vector<Point> coils{{-50, 6}, {-40, 17}, {-24, 12}, {-18, -2}, {-4, -5}, {2, 10},
                                   {18, 15}, {26, 2},   {16, -12}, {24, -26}, {36, -28}};
    brush.limb(coils, 15, skin);
    brush.mark(bent(coils, 6), lighter(skin, 0.42));
  } else if (person.body == Body::Head) {
    // Only a low slab, because the oversized head makes up nearly the whole figure.
    brush.solid(Path::polygon({{-40, 6}, {-30, -8}, {30, -8}, {42, 6}}), darker(skin, 0.3));
  } else if (person.beak) {
    brush.solid(
        Path::blob(
            {{-30, 2}, {-22, -10}, {2, -15}, {20, -30}, {36, -30}, {40, -12}, {26, 6}, {2, 12}, {-20, 10}}),
        skin);
    brush.flat(Path::blob({{37, -22}, {37, -10}, {24, 4}, {4, 9}, {14, -4}, {28, -14}}), rgb(0xFFC24A));
  } else {
    const bool dragon = person.body == Body::Dragon;
    // Beasts and dragons share this trunk; a dragon adds the spikes along its back.
    brush.solid(
        Path::blob({{-34, -4}, {-26, -20}, {0, -22}, {24, -24}, {34, -12}, {28, 6}, {0, 10}, {-26, 8}}),
        skin);
    brush.flat(Path::blob({{-22, 2}, {0, 0}, {26, -2}, {22, 6}, {0, 9}, {-20, 7}}), lighter(skin, 0.45));
    if (dragon) {
      // Each spike is 10 wide and they stand 11 apart, from x -26 for the first to 28 at the end
      // of the fifth.
      for (int spike = 0; spike < 5; ++spike)
        brush.solid(
            Path::polygon({{-26 + spike * 11.0, -18}, {-20 + spike * 11.0, -31}, {-16 + spike * 11.0, -19}}),
            toneOf(person.tone).base, 1.8);
    }
  }
}

void beastHead(Brush& brush, const Person& person) {
  using Body = Person::Body;
  const Color4 skin = person.skin;
  // A machine has no head; its tower and barrel belong to the body.
  if (person.body == Body::Machine) return;
  if (person.body == Body::Spider) {
    brush.solid(Path::circle({0, 0}, 13), skin);
    for (Point at : {Point{-2, -4}, Point{7, -4}, Point{1, 2}, Point{8, 2}})
      glowingEye(brush, at, person.eyes);
    // The fangs begin inside the round head and reach y 18, past its edge at 13.
    for (double x : {3.0, 9.0})
      brush.solid(Path::polygon({{x - 2, 9}, {x + 2, 9}, {x + 1, 18}}), rgb(0xF1EBDD), 1.6);
    return;
  }
  if (person.body == Body::Spirit) {
    brush.solid(Path()
                    .moveTo({-16, 8})
                    .curveTo({-24, -10}, {-14, -20}, {-16, -32})
                    .curveTo({-4, -26}, {0, -34}, {2, -42})
                    .curveTo({8, -30}, {22, -24}, {18, 2})
                    .curveTo({14, 18}, {-8, 20}, {-16, 8})
                    .straightened(),
                skin);
    // These eyes have a fixed colour; `person.eyes` has no effect on a spirit.
    for (double x : {1.0, 12.0}) glowingEye(brush, {x, -2}, rgb(0xFFF3A0));
    return;
  }
  if (person.body == Body::Head) {
    brush.solid(Path::polygon(
                    {{-38, 40}, {-42, -10}, {-26, -38}, {20, -42}, {40, -18}, {42, 18}, {26, 44}, {-14, 48}}),
                skin, 3);
    // Painted by hand, as glowingEye is less than half this size and cannot be scaled.
    for (double x : {4.0, 28.0}) {
      brush.mark(Path::ellipse({x, -4}, 9, 8), rgb(0x1A0E14));
      brush.mark(Path::ellipse({x, -4}, 5.5, 5), person.eyes);
    }
    brush.mark(Path::polygon({{-4, 20}, {34, 17}, {28, 32}, {2, 34}}), rgb(0x2A1216));
    for (double x : {4.0, 12.0, 20.0, 28.0})
      brush.mark(Path::polygon({{x - 3, 19}, {x + 3, 18}, {x, 26}}), rgb(0xF1EBDD));
    brush.mark(Path::polygon({{-30, -14}, {-22, -6}, {-26, 8}, {-32, 0}}), darker(skin, 0.35));
    return;
  }
  if (person.beak) {
    // Turns of -10, 14 and 38 spread the crest, with the middle feather in yellow. Crest and beak
    // come before the skull, which then hides their roots.
    for (int feather = 0; feather < 3; ++feather)
      brush.solid(Path::blob({{-4, -6}, {-16, -18}, {-22, -32}, {-6, -20}}).turned(feather * 24 - 10, {0, 0}),
                  feather % 2 ? rgb(0xFFD75A) : lighter(skin, 0.2), 2);
    brush.solid(Path::blob({{8, -9}, {20, -10}, {30, -2}, {30, 10}, {23, 5}, {8, 8}}), rgb(0xF2B632));
    brush.solid(Path::circle({0, 0}, 15), skin);
    glowingEye(brush, {5, -4}, person.eyes);
    return;
  }
  // A muzzle with teeth.
  const bool dragon = person.body == Body::Dragon;
  const bool serpent = person.has("serpent");
  if (serpent) {  // a hood that it spreads, and a forked tongue
    // Hood and tongue have to precede the skull, so that the head lies in front of the hood.
    brush.solid(Path::blob({{6, -16}, {-8, -33}, {-25, -30}, {-31, -8}, {-26, 16}, {-12, 30}, {2, 14}}),
                darker(skin, 0.14));
    for (Point at : {Point{-17, -14}, Point{-17, 10}}) {
      brush.mark(Path::ellipse(at, 5.4, 7), toneOf(person.tone).base);
      brush.mark(Path::ellipse(at, 2.4, 3.6), outlineColor);
    }
    brush.mark(bent({{26, 8}, {33, 9}, {37, 5}}, 1.8), rgb(0xD83A4A));
    brush.mark(bent({{26, 8}, {33, 9}, {38, 12}}, 1.8), rgb(0xD83A4A));
  }
  // Horns for a dragon, ears for other beasts, both set before the skull so that it covers their
  // lower ends. A serpent leaves at the first pass and has neither.
  for (double x : {-9.0, -1.0}) {
    if (serpent) break;
    brush.solid(dragon ? Path::polygon({{x - 3, -10}, {x - 14, -30}, {x + 5, -14}})
                       : Path::polygon({{x - 6, -9}, {x - 3, -25}, {x + 5, -13}}),
                dragon ? rgb(0xE9DDC0) : darker(skin, 0.15), 2);
  }
  // This skull serves beasts, dragons and serpents alike; the mouth, teeth, nostril and eye are
  // laid over it.
  brush.solid(Path::blob({{-15, -8}, {0, -17}, {13, -10}, {29, -3}, {31, 6}, {16, 10}, {-4, 14}, {-16, 6}}),
              skin);
  brush.mark(Path::line({{12, 7}, {24, 6}, {30, 3}}, 1.8), outlineColor);
  for (double x : {17.0, 24.0}) brush.mark(Path::polygon({{x - 2, 6}, {x + 2, 6}, {x, 11}}), white);
  brush.mark(Path::circle({28, -1}, 1.6), outlineColor);
  glowingEye(brush, {6, -5}, person.eyes);
}

// The leg that is not in front is darkened, which sets it back behind the other. Feet end at about
// y 25 for every kind, so figures with different legs stand on the same ground.
void beastLeg(Brush& brush, const Person& person, bool front) {
  using Body = Person::Body;
  const Color4 skin = front ? person.skin : darker(person.skin, 0.3);
  if (person.body == Body::Spirit || person.body == Body::Head || person.has("serpent")) return;
  if (person.beak) {
    brush.solid(Path::line({{0, -4}, {0, 22}, {9, 25}}, 4), front ? rgb(0xF2B632) : rgb(0xB07A20), 2);
  } else if (person.body == Body::Machine) {
    // The centre at 12 and the radius of 13 put the rim at y 25, level with the feet of the
    // others.
    brush.solid(Path::circle({0, 12}, 13), front ? figureWood : darker(figureWood, 0.3));
    brush.solid(Path::circle({0, 12}, 4), figureSteel, 2);
    // Each line crosses the whole wheel, so three turns of 60 make six spokes.
    for (int spoke = 0; spoke < 3; ++spoke)
      brush.mark(Path::line({{0, 1}, {0, 23}}, 1.8).turned(spoke * 60, {0, 12}), outlineColor);
  } else if (person.body == Body::Spider) {
    // One call paints three legs. For a lean of 1 the knee is at {25, -14} and the foot at {34,
    // 25}; for -1 they are at {-13, -14} and {-16, 25}.
    for (double lean : {-1.0, 0.0, 1.0}) {
      brush.solid(Path::line({{lean * 3, 0}, {lean * 19 + 6, -14}, {lean * 25 + 9, 25}}, 4), skin, 1.8);
    }
  } else {
    brush.solid(Path::blob({{-8, -8}, {8, -8}, {7, 8}, {6, 20}, {11, 25}, {-6, 25}, {-5, 10}}), skin);
    for (double x : {1.0, 5.0, 9.0})
      brush.mark(Path::polygon({{x - 1.5, 22}, {x + 2, 22}, {x + 1.5, 26}}), rgb(0xF1EBDD));
  }
}

// The tail grows from its root near x 4 towards negative x. A serpent already has its tail in the
// coils, and a beak brings a fan of three feathers turned by 0, 22 and 44.
void tailPart(Brush& brush, const Person& person) {
  if (person.has("serpent")) return;
  if (person.beak) {
    for (int feather = 0; feather < 3; ++feather)
      brush.solid(Path::blob({{4, -5}, {-18, -9}, {-38, -2}, {-18, 6}, {4, 5}}).turned(feather * 22, {0, 0}),
                  feather % 2 ? rgb(0xFFD75A) : person.skin, 2);
    return;
  }
  // Without a beak, spiders, machines, spirits and heads pass this test by and get no tail.
  if (person.body == Person::Body::Dragon || person.body == Person::Body::Beast ||
      person.body == Person::Body::Turtle) {
    brush.solid(Path()
                    .moveTo({4, -8})
                    .curveTo({-20, -8}, {-30, -16}, {-38, -32})
                    .curveTo({-36, -6}, {-20, 10}, {4, 8})
                    .straightened(),
                person.skin);
  }
}

}  // namespace engine::art
