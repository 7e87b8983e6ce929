#include <algorithm>

#include "engine/art/bodies.h"

// Pictures of heroes and monsters: portraits, cards and speakers.
namespace engine::art {
namespace {

const std::vector<std::string>& grounds() {
  static const std::vector<std::string> tones{"blue", "red", "green", "purple", "orange", "brown"};
  return tones;
}

// The colour behind somebody, never that of his clothes.
const Tone& groundFor(const Person& person) {
  Dice dice("ground" + person.name);
  size_t choice = size_t(dice.below(int(grounds().size())));
  if (grounds()[choice] == person.tone) choice = (choice + 1) % grounds().size();
  return toneOf(grounds()[choice]);
}

// What somebody covers who stands on (0, 0), in units and with y up. A small drawing tells.
Rect reachOf(const Person& person, bool armed) {
  constexpr int width = 320, height = 240, foot = 200;
  Canvas sketch({width, height}, 1);
  drawPerson(sketch, person, {1, 0, 0, -1, width / 2, foot}, armed);
  const Image image = sketch.take();
  int left = width, right = 0, top = height, bottom = 0;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      if (image.row(y)[x] >> 24 == 0) continue;
      left = std::min(left, x);
      right = std::max(right, x + 1);
      top = std::min(top, y);
      bottom = std::max(bottom, y + 1);
    }
  }
  return {double(left - width / 2), double(foot - bottom), double(right - left), double(bottom - top)};
}

void portrait(Canvas& canvas, const Order& order) {
  const Person& person = personOf(order.path);
  const Rect area = canvas.area();
  const Tone& ground = groundFor(person);
  canvas.fill(Path::rect(area), Ink::radial({area.width * 0.5, area.height * 0.4}, area.height * 0.75,
                                            {mix(ground.light, ground.base, 0.6),
                                             mix(ground.base, ground.dark, 0.5), ground.deep}));
  const bool human = person.body == Person::Body::Human;
  const bool large = person.body == Person::Body::Head;
  // The head fills most of the picture, whatever stands below it. High hats push it down and make it smaller.
  const double hat = human ? headwear().at(person.head).top : 0;
  const double middle = 0.54 + std::clamp((hat - 32) / 60, 0.0, 0.1);
  const double shown = large ? 110 : human ? std::max(60.0, (hat - 1) / middle) : 76;
  const double unit = area.height / shown;
  const std::vector<PlacedPart> parts = pose(person, "Idle", 0, 0.4);
  Point head;
  for (const PlacedPart& placed : parts) {
    if (placed.part == Part::Head) head = placed.place.apply({0, 0});
  }
  // Who has two heads shows both.
  for (const PlacedPart& placed : parts) {
    if (placed.part == Part::OtherHead) head = head + (placed.place.apply({0, 0}) - head) * 0.4;
  }
  if (person.body == Person::Body::Machine) head = {0, 44};
  const double size = 1 / (person.height * (human ? std::max(person.headSize, 0.85) : 1));
  const Transform place{unit * size,
                        0,
                        0,
                        -unit * size,
                        area.width * 0.49 - head.x * unit * size,
                        area.height * middle + head.y * unit * size};
  // The weapon would cross the face.
  drawPerson(canvas, person, place, !human);
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 130), area.width * 0.07);
}

// Somebody at full height: on a card with a ground, or cut at the foot for a talk.
void figure(Canvas& canvas, const Order& order) {
  const Person& person = personOf(order.path);
  const Rect area = canvas.area();
  const Tone& ground = groundFor(person);
  const bool speaks = order.has("cut");
  const Point center{area.width / 2, area.height * 0.46};
  if (!speaks) {
    canvas.fill(Path::rect(area),
                Ink::radial(center, area.height * 0.66,
                            {mix(ground.light, ground.base, 0.5), mix(ground.base, ground.dark, 0.45),
                             ground.deep, darker(ground.deep, 0.4)}));
    for (int ray = 0; ray < 18; ++ray) {
      canvas.fill(Path::polygon({center, center + Point{-area.height * 0.045, area.height},
                                 center + Point{area.height * 0.045, area.height}})
                      .turned(ray * 20 + 10, center),
                  faded(ground.light, 0.1));
    }
    canvas.stroke(Path::circle(center, area.width * 0.41), 2, faded(ground.light, 0.35));
    canvas.stroke(Path::circle(center, area.width * 0.37), 1, faded(ground.light, 0.3));
    canvas.fill(Path::ellipse({center.x, area.height * 0.84}, area.width * 0.4, area.height * 0.035),
                rgb(0x000000, 110));
  }
  const bool human = person.body == Person::Body::Human;
  const double unit = speaks ? area.height / (human ? 92 : 112) : area.width / (human ? 100 : 118);
  const double foot = speaks ? area.height * (human ? 1.14 : 1) : area.height * 0.84;
  // Hats and weapons stay whole; only the lower edge, which stands on a board, may cut who speaks.
  const double margin = speaks ? 2 : 14;  // frames cover the edges of cards
  const Rect reach = reachOf(person, true);
  const double size =
      std::min({unit / (0.4 + person.height * 0.6), (foot - margin) / (reach.y + reach.height),
                (area.width - 2 * margin) / reach.width});
  // Where it fills the width, both limits are the same but for their last digit.
  const double middle = std::min(std::max(center.x - size * (human ? 6 : 4), margin - size * reach.x),
                                 area.width - margin - size * (reach.x + reach.width));
  drawPerson(canvas, person, {size, 0, 0, -size, middle, foot});
  if (!speaks) {
    canvas.fill(
        Path::rect({0, area.height * 0.78, area.width, area.height * 0.22}),
        Ink::down({0, area.height * 0.78, 1, area.height * 0.22}, {rgb(0x0C0608, 0), rgb(0x0C0608, 190)}));
    canvas.innerShadow(Path::rect(area), rgb(0x000000, 140), 16);
  }
}

// Head and shoulders in a round frame, over which hats and horns reach.
void merchant(Canvas& canvas, const Order& order) {
  constexpr double margin = 2, rim = 4;
  const Person& person = personOf(order.path);
  const Rect area = canvas.area();
  const Tone& ground = groundFor(person);
  const double radius = area.height * 0.38;
  const Point middle{area.width / 2, area.height - radius - rim};
  const Path disc = Path::circle(middle, radius);
  const Path upper = Path::rect({0, 0, area.width, middle.y});
  const Path lower = Path::rect({0, middle.y, area.width, area.height - middle.y});
  canvas.fill(disc,
              Ink::radial(middle, radius, {mix(ground.light, ground.base, 0.6), ground.base, ground.dark}));
  drawRim(canvas, disc, rim, toneOf("gold"));

  // The shoulders begin 34 units above the feet.
  const Rect reach = reachOf(person, false);
  const double shoulders = 34 * person.height;
  const double unit =
      std::min(area.height / 68, (area.height - rim - margin) / (reach.y + reach.height - shoulders));
  canvas.pushClip(Path(disc).add(upper));
  drawPerson(canvas, person, {unit, 0, 0, -unit, middle.x, area.height - rim + shoulders * unit}, false);
  canvas.popClip();
  canvas.pushClip(lower);
  drawRim(canvas, disc, rim, toneOf("gold"));
  canvas.popClip();
}

}  // namespace

const std::vector<NamedPainter>& peoplePainters() {
  static const std::vector<NamedPainter> painters{
      {"portrait", portrait}, {"figure", figure}, {"merchant", merchant}};
  return painters;
}

}  // namespace engine::art
