/*
 * Turns an action and a moment in it into a list of body parts, each with its place. pose asks
 * stanceOf for the angles and offsets, hands them to poseHuman or poseBeast, which hang the parts
 * on joints, and scales the result. The list is in painting order, so a part pushed later covers
 * earlier ones. Positions have their origin at the feet and y upwards; drawPerson flips y for the
 * painting of each part.
 */
#include <cmath>
#include <numbers>

#include "engine/art/person.h"

// How heroes and monsters hold and move their parts.
namespace engine::art {
namespace {

using std::numbers::pi;

// What the limbs do; angles in degrees, forwards is positive.
struct Stance {
  double lean = 0;     // of the whole, about the feet
  double lift = 0;     // off the ground
  double forward = 0;  // a step ahead
  double crouch = 0;   // how far the body sinks
  // An arm hangs straight down at 0, is level at 90 and points above the head beyond that.
  double frontArm = 20;
  double backArm = -10;
  double weapon = 34;  // from upright
  double frontLeg = 0;
  double backLeg = 0;
  double head = 0;
  double cape = 0;
  double wing = 0;
};

double wave(double share) {
  return std::sin(2 * pi * share);
}

// Up to 1 between two shares and down again after it.
double pulse(double share, double from, double peak, double to) {
  // The ends return 0 before any division, and the last line smooths the ramp so that motion
  // starts and stops gently. For 0, 0.28, 0.5 a share of 0.14 gives part 0.5 and result 0.5; at
  // 0.28 it is 1.
  if (share <= from || share >= to) return 0;
  const double part = share < peak ? (share - from) / (peak - from) : (to - share) / (to - peak);
  return part * part * (3 - 2 * part);
}

bool contains(std::string_view text, std::string_view word) {
  return text.find(word) != std::string_view::npos;
}

// The weapon must have an entry in weapons() even for a figure that only stands, because stanceOf
// asks this on every call.
bool shoots(const Person& person) {
  return weapons().at(person.weapon).use == Weapon::Use::Shoots;
}
bool casts(const Person& person) {
  return weapons().at(person.weapon).use == Weapon::Use::Casts;
}

Stance stanceOf(const Person& person, std::string_view action, double share, double time) {
  Stance s;
  // One breath takes 1.6 of time. The length of the name shifts the phase, so figures whose names
  // differ in length don't breathe in step.
  const double breath = wave(time / 1.6 + double(person.name.size()) * 0.13);
  s.crouch = 0.6 + breath * 0.7;
  s.frontArm = 24 + breath * 3;
  s.backArm = -12 - breath * 3;
  s.cape = breath * 3;
  s.wing = wave(time / (person.body == Person::Body::Dragon ? 0.9 : 1.2)) * 16;
  if (shoots(person)) {
    s.frontArm = 62 + breath * 2;
    s.weapon = person.weapon == "bow" ? 12 : 68;
  }
  // Actions are matched by parts of their name, upper and lower case being distinct, and the first
  // match wins. An empty name or one with Idle keeps the stance set so far; an unknown name ends
  // up as an attack.
  if (contains(action, "Move") || contains(action, "walk") || contains(action, "run")) {
    // Two strides per action, so the end joins the start. The lift runs a quarter wave ahead: it
    // is 3 when the legs pass each other and 0 when they are spread.
    const double step = wave(share * 2);
    s.frontLeg = step * 34;
    s.backLeg = -step * 34;
    s.lift = std::fabs(wave(share * 2 + 0.25)) * 3;
    s.lean = 5;
    s.frontArm += -step * 18;
    s.backArm += step * 24;
    s.cape = 16 + step * 5;
  } else if (contains(action, "Death")) {
    // The fall is over at a share of 1 / 1.7 = 0.59, after which the body lies still. Squaring it
    // makes the lean speed up: halfway it is only -22 of -88 degrees.
    const double fall = std::min(1.0, share * 1.7);
    s.lean = -88 * fall * fall;
    s.lift = pulse(share, 0, 0.2, 0.5) * 10;
    s.frontArm = 24 - 70 * fall;
    s.weapon = 34 + 60 * fall;
    s.backLeg = 20 * fall;
    s.head = -12 * fall;
  } else if (contains(action, "Damaged") || contains(action, "hurt")) {
    const double hit = pulse(share, 0, 0.25, 1);
    s.lean = -16 * hit;
    s.forward = -5 * hit;
    s.head = -14 * hit;
    s.frontArm -= 26 * hit;
    s.backArm += 30 * hit;
  } else if (contains(action, "Cheer") || contains(action, "Birth")) {
    // The absolute value turns one and a half waves into three hops that start and end on the
    // ground.
    const double hop = std::fabs(wave(share * 1.5));
    s.lift = hop * 11;
    s.frontArm = 150 + hop * 14;
    s.weapon = 14;
    s.backArm = -140 - hop * 14;
    s.frontLeg = hop * 12;
    s.backLeg = -hop * 12;
  } else if (!contains(action, "Idle") && !action.empty()) {
    // Everything else is an attack; the great ones leap or rise.
    const bool great = contains(action, "ult");
    // Drawing back and striking overlap between 0.3 and 0.5, so one flows into the other. In close
    // combat the arm is at 24 + 136 = 160 degrees and the weapon at 34 - 84 = -50 when draw peaks;
    // the strike then brings both down to about 98.
    const double draw = pulse(share, 0, 0.28, 0.5);
    const double strike = pulse(share, 0.3, 0.46, 1);
    if (shoots(person)) {
      s.frontArm = 90;
      s.weapon = person.weapon == "bow" ? 0 : 90;
      // The back arm drops from 88 to 58 as it draws, and the strike pushes the body back by 4.
      s.backArm = 88 - draw * 30;
      s.lean = -5 * draw + 3 * strike;
      s.forward = -4 * strike;
    } else if (casts(person)) {
      s.frontArm = 24 + 120 * draw + 74 * strike;
      s.weapon = 20 - 30 * draw + 34 * strike;
      s.backArm = 70 * strike + 40 * draw;
      s.lift = (great ? 14 : 4) * std::max(draw, strike);
      s.lean = 7 * strike - 6 * draw;
    } else {
      s.frontArm = 24 + 136 * draw + 62 * strike;
      s.weapon = 34 - 84 * draw + 72 * strike;
      s.lean = -12 * draw + 13 * strike;
      s.forward = -4 * draw + 5 * strike;  // no further: the foe stands close
      s.frontLeg = 26 * strike;
      s.backLeg = -24 * strike;
      s.lift = great ? 26 * pulse(share, 0.1, 0.32, 0.5) : 0;
      s.cape = -20 * strike;
    }
  }
  return s;
}

void poseHuman(const Person& person, const Stance& s, std::vector<PlacedPart>& parts) {
  const double w = person.width;
  const bool rides = person.has("rider");
  const bool hooves = person.has("hooves") || rides;
  // The rightmost transform acts first: a part turns about its joint, moves to its place in the
  // body, then leans with the whole about the feet.
  const Transform whole = shift(s.forward + (hooves && !rides ? 9 : 0), s.lift) * turn(s.lean);
  const double hip = (rides ? 43 : hooves ? 38 : 25) - s.crouch;
  const double neck = hip + 30;
  const double shoulder = neck - 5;
  const auto put = [&](Part part, double x, double y, double degrees) {
    parts.push_back({part, whole * shift(x, y) * turn(degrees)});
  };
  if (person.cape && !person.stone) put(Part::Cape, -2, neck - 1, s.cape);
  if (person.wings) put(Part::Wing, -5, shoulder - 2, s.wing);
  if (hooves) {
    const double back = 28 - s.crouch;
    const double chest = rides ? 11 : 6;
    // Legs diagonally opposite share an angle, as in a trot. The far pair comes before Part::Tail
    // and the near pair after it, so that it lies between them.
    put(Part::BackLeg, chest + 7, 25, -s.frontLeg * 0.8);
    put(Part::BackLeg, chest - 25, 25, -s.backLeg * 0.8);
    put(Part::Tail, chest - 13, back, 0);
    put(Part::FrontLeg, chest, 25, -s.backLeg * 0.8);
    put(Part::FrontLeg, chest - 33, 25, -s.frontLeg * 0.8);
  } else if (person.outfit != "robe" || person.stone) {
    // Limbs hang down from their joint, so the turn that tips the body forwards would swing them
    // back; hence the minus.
    put(Part::BackLeg, 5 * w, hip, -s.backLeg);
    put(Part::FrontLeg, -5 * w, hip, -s.frontLeg);
  } else {
    put(Part::BackLeg, 5, hip, -s.backLeg * 0.5);
    put(Part::FrontLeg, -4, hip, -s.frontLeg * 0.5);
  }
  put(Part::Body, 0, hip, 0);
  // The offset grows with the head, 15 at size 1 and 18 at 1.2, so that a larger head still rests
  // on the neck.
  const Transform head = whole * shift(1, neck + 15 * person.headSize) * turn(s.head) *
                         Transform{person.headSize, 0, 0, person.headSize, 0, 0};
  if (person.has("two-heads"))
    parts.push_back({Part::OtherHead, head * shift(-24, 2) * turn(-s.head * 2 + 9)});
  parts.push_back({Part::Head, head});
  // A hand goes forwards when its arm turns against the clock. The weapon is carried ahead, clear of the
  // face.
  if (person.has("two")) {
    const Point other = (shift(-10 * w, shoulder) * turn(-s.backArm)).apply({0, -18});
    parts.push_back({Part::Weapon, whole * shift(other.x, other.y) * turn(-s.weapon)});
  }
  put(Part::BackArm, -10 * w, shoulder, -s.backArm);
  if (person.shield) {
    // The last turn undoes that of the arm, so the shield moves with the hand but stays upright.
    const Transform arm = whole * shift(-10 * w, shoulder) * turn(-s.backArm) * shift(0, -17);
    parts.push_back({Part::Shield, arm * turn(s.backArm)});
  }
  const Transform arm = whole * shift(11 * w, shoulder) * turn(-s.frontArm);
  // Only the position of the hand is taken, not its turn, so the weapon's angle counts from
  // upright whatever the arm does. With the arm at 90 the hand is 18 ahead of the shoulder.
  const Point hand = (shift(11 * w, shoulder) * turn(-s.frontArm)).apply({0, -18});
  parts.push_back({Part::Weapon, whole * shift(hand.x, hand.y) * turn(s.weapon)});
  // The arm follows the weapon so that the hand covers the grip.
  parts.push_back({Part::FrontArm, arm});
}

void poseBeast(const Person& person, const Stance& s, std::vector<PlacedPart>& parts) {
  using Body = Person::Body;
  const bool floats = person.body == Body::Spirit || person.wings || person.body == Body::Head;
  const Transform whole = shift(s.forward, s.lift + (floats ? 10 + s.crouch * 3 : 0)) *
                          turn(s.lean * (person.body == Body::Machine ? 0.2 : 0.7));
  const auto put = [&](Part part, double x, double y, double degrees) {
    parts.push_back({part, whole * shift(x, y) * turn(degrees)});
  };
  const double back = 27 - s.crouch * 0.7;
  const bool rolls = person.body == Body::Machine;
  if (person.wings) put(Part::Wing, 4, back + 16, s.wing * 1.6);
  put(Part::Tail, -26, back + 4, s.wing * 0.5);
  const double reach = person.beak ? 6 : person.body == Body::Spider ? 4 : 22;
  // A leg angle of 34 becomes 102 degrees on a machine and about 24 on other bodies.
  const double step = rolls ? 3 : 0.7;
  put(Part::BackLeg, reach + 4, 25, -s.frontLeg * step);
  if (!person.beak) put(Part::BackLeg, -reach + 6, 25, -s.backLeg * step);
  // Spirit and Head leave early, with the tail and far legs already in the list but no front legs.
  if (person.body == Body::Spirit) {
    put(Part::Body, 0, 40, s.cape);
    put(Part::Head, 2, 76, s.head);
    return;
  }
  if (person.body == Body::Head) {
    put(Part::Body, 0, 6, 0);
    put(Part::Head, 0, 50, s.head + s.lean);
    return;
  }
  put(Part::Body, 0, back + 2, 0);
  if (!person.beak) put(Part::FrontLeg, reach, 25, -s.backLeg * step);
  put(Part::FrontLeg, -reach, 25, -s.frontLeg * step);
  const double neck = person.body == Body::Dragon   ? 25
                      : person.body == Body::Turtle ? 6
                      : person.body == Body::Spider ? 2
                                                    : 17;
  // Beasts have no arms, so an arm raised above 40 pushes the head forwards instead: 160 gives 120
  // * 0.08 = 9.6.
  const double reached = (person.body == Body::Spider ? 20 : 36) + std::max(0.0, s.frontArm - 40) * 0.08;
  if (person.has("two-heads")) put(Part::OtherHead, reached - 16, back + neck + 25, -s.head + 12);
  put(Part::Head, reached, back + neck, s.head + s.lean * 0.5);
}

}  // namespace

std::vector<PlacedPart> pose(const Person& person, std::string_view action, double share, double time) {
  std::vector<PlacedPart> parts;
  parts.reserve(12);
  const Stance stance = stanceOf(person, action, share, time);
  if (person.onFours()) {
    poseBeast(person, stance, parts);
  } else {
    poseHuman(person, stance, parts);
  }
  // Scaling from the left acts last and about the feet, so the joints above can be written for one
  // size.
  for (PlacedPart& placed : parts)
    placed.place = Transform{person.height, 0, 0, person.height, 0, 0} * placed.place;
  return parts;
}

void drawPerson(Canvas& canvas, const Person& person, const Transform& place, bool armed) {
  for (const PlacedPart& placed : pose(person, "Idle", 0.2, 0.4)) {
    // On a figure that isn't on fours this part counts as the mount and goes with the weapon; a
    // beast keeps its tail.
    const bool mount = placed.part == Part::Tail && !person.onFours();
    if (!armed && (placed.part == Part::Weapon || mount)) continue;
    // Parts are drawn with y down.
    canvas.setTransform(place * placed.place * Transform{1, 0, 0, -1, 0, 0});
    paintPart(canvas, person, placed.part);
  }
  // Sets the canvas back to no transform rather than to the one it had before, so a caller with
  // its own must set it again.
  canvas.setTransform({});
}

}  // namespace engine::art
