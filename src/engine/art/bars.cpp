/*
 * Painters for long, thin pieces and for the connecting lines of a recipe. Most measures are
 * shares of the canvas area, some with an upper limit so that large pieces keep slim edges. The
 * table at the end hands the painters out by name and is built once, on the first call.
 */
#include "engine/art/surface.h"

// Bars, lines and what moves along them.
namespace engine::art {
namespace {

void bar(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("green");
  // A height of 10 gives 4.5; from about 13.3 upwards the radius stays at 6.
  const double radius = std::min(area.height * 0.45, 6.0);
  canvas.fill(Path::roundRect(area, radius),
              Ink::down(area, {tone.light, tone.base, mix(tone.base, tone.dark, 0.4), tone.dark}));
  // Starts half a radius in and is a whole radius shorter, which keeps the gloss clear of the
  // round ends.
  const Rect shine{radius * 0.5, area.height * 0.12, area.width - radius, area.height * 0.26};
  canvas.fill(Path::roundRect(shine, shine.height / 2), rgb(0xFFFFFF, 110));
}

void groove(Canvas& canvas, const Order&) {
  const Rect area = canvas.area();
  const double radius = std::min(area.height * 0.45, 7.0);
  canvas.fill(Path::roundRect(area, radius), Ink::down(area, {rgb(0x120A08), rgb(0x5A4030)}));
  const Rect inner = inset(area, std::min(1.2, area.height * 0.1));
  canvas.fill(Path::roundRect(inner, radius - 1), Ink::down(inner, {rgb(0x1C100E), rgb(0x3A2822)}));
}

void track(Canvas& canvas, const Order&) {
  const Rect area = canvas.area();
  const double wide = std::min(area.width * 0.4, 8.0);
  const Rect lane{(area.width - wide) / 2, 1, wide, area.height - 2};
  canvas.fill(Path::roundRect(lane, wide / 2), rgb(0x120A08, 150));
}

void thumb(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const double wide = std::min(area.width * 0.34, 7.0);
  const Rect grip{(area.width - wide) / 2, 1, wide, area.height - 2};
  canvas.fill(Path::roundRect(grip, wide / 2), rgb(0x24120A));
  const Tone& tone = order.tone("gold");
  // The radius shrinks by the same 0.8 as the inset, so the dark rim keeps an even width round the
  // ends.
  canvas.fill(Path::roundRect(inset(grip, 0.8), wide / 2 - 0.8),
              Ink::linear({grip.x, 0}, {grip.x + wide, 0}, {tone.light, tone.base, tone.dark}));
}

void line(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  // The shape of the canvas decides the direction; a square one counts as lying.
  if (area.height > area.width) {
    canvas.fill(Path::rect({area.width / 2 - 1, 0, 2, area.height}),
                Ink::down(area, {faded(tone.base, 0), tone.base, faded(tone.base, 0)}));
    return;
  }
  canvas.fill(Path::rect(area), Ink::linear({0, 0}, {area.width, 0},
                                            {faded(tone.dark, 0), faded(tone.base, 0.9), tone.light,
                                             faded(tone.base, 0.9), faded(tone.dark, 0)}));
}

// The way from a product down to the parts of its recipe. The file's name ends in their number.
void branch(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Color4 ink = order.tone("gold").base;
  const std::string name = order.name();
  // A name ending in 3 gives three parts. An empty name counts as 1, and the clamp brings 0 up to
  // 1 and anything above 4, letters included, down to 4.
  const int parts = std::clamp(name.empty() ? 1 : name.back() - '0', 1, 4);
  const double middle = area.width / 2, fork = area.height * 0.45, gap = 58;
  // Centres the drops: three parts on a width of 200 give 42, 100 and 158. The gap is fixed, so
  // four parts span 174 however narrow the canvas is.
  const double left = middle - gap * (parts - 1) / 2;
  canvas.fill(Path::line({{middle, 2}, {middle, fork}}, 3), ink);
  // A single part lies straight under the stem and needs no crossbar.
  if (parts > 1) canvas.fill(Path::line({{left, fork}, {left + gap * (parts - 1), fork}}, 3), ink);
  for (int part = 0; part < parts; ++part) {
    canvas.fill(Path::line({{left + gap * part, fork}, {left + gap * part, area.height - 3}}, 3), ink);
  }
}

}  // namespace

const std::vector<NamedPainter>& barPainters() {
  static const std::vector<NamedPainter> painters{{"bar", bar},     {"groove", groove}, {"track", track},
                                                  {"thumb", thumb}, {"line", line},     {"branch", branch}};
  return painters;
}

}  // namespace engine::art
