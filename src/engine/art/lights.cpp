/*
 * Paints fades, veils, masks, glows and ornaments, each by a function that lightPainters lists
 * under a name. The painters take their sizes mostly from the canvas, and the words of the order
 * choose a side, a shape or a strength. Where a tone is asked of the order, gold or purple is
 * passed along as the default. They keep nothing between calls, so even the steps of a flash are
 * worked out from the name alone.
 */
#include <cmath>

#include "engine/art/surface.h"

// Lights and shadows that lie over other pictures.
namespace engine::art {
namespace {

// Fades from dark to clear: the side that the word names is dark. On paper it fades to the paper.
void shade(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  Color4 dark = rgb(0x140A08, 200);
  if (order.has("parchment")) dark = toneOf("parchment").light;
  Color4 clear = dark;
  // Keeps the hue and drops only the alpha, so that parchment fades out without turning grey on
  // the way.
  clear.a = 0;
  const Ink ink = order.has("up")      ? Ink::down(area, {dark, clear})
                  : order.has("down")  ? Ink::down(area, {clear, dark})
                  : order.has("right") ? Ink::linear({0, 0}, {area.width, 0}, {clear, dark})
                                       : Ink::linear({0, 0}, {area.width, 0}, {dark, clear});
  // Lists draw these 6 % longer than their side.
  constexpr double rim = 0.03 / 1.06;
  const Rect shown = order.has("up")     ? Rect{area.width * rim, 0, area.width * (1 - 2 * rim), area.height}
                     : order.has("left") ? Rect{0, area.height * rim, area.width, area.height * (1 - 2 * rim)}
                                         : area;
  canvas.fill(Path::rect(shown), ink);
}

// Red outranks deep, and deep outranks edge, in choosing the colour. The border is tested apart,
// so a red veil with an edge keeps its own strength and still gets the line.
void veil(Canvas& canvas, const Order& order) {
  const Color4 color = order.has("red") ? rgb(0xD83020, 110)
                                        : rgb(0x0C0608, order.has("deep")   ? 222
                                                        : order.has("edge") ? 170
                                                                            : 140);
  // Small veils get smaller corners: a shorter side of 30 gives 6, and from 40 on it stays at 8.
  canvas.fill(Path::roundRect(canvas.area(), std::min(8.0, shorter(canvas.area()) * 0.2)), color);
  if (order.has("edge")) {
    const Rect area = canvas.area();
    // Set in by 1, so the line, 0.7 to either side of its path, stays within the canvas.
    canvas.stroke(Path::roundRect({area.x + 1, area.y + 1, area.width - 2, area.height - 2}, 7), 1.4,
                  rgb(0xC89A52, 170));
  }
}

void mask(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Color4 white = rgb(0xFFFFFF);
  if (order.has("round")) {
    canvas.fill(Path::circle({area.width / 2, area.height / 2}, shorter(area) / 2 - 0.5), white);
  } else if (order.has("bar")) {
    canvas.fill(Path::roundRect(area, std::min(area.height * 0.45, 6.0)), white);
  } else {
    canvas.fill(Path::roundRect(area, shorter(area) * 0.09), white);
  }
}

void roundGlow(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  const double radius = shorter(area) / 2;
  // Stretches a circle to the shape of the canvas: at 200 by 100 the radius is 50 and x is
  // doubled, which gives an ellipse that fills it. The transform is not reset here, so anything
  // drawn after it would be stretched too.
  canvas.setTransform({area.width / 2 / radius, 0, 0, area.height / 2 / radius, 0, 0});
  canvas.fill(Path::circle({radius, radius}, radius),
              Ink::radial({radius, radius}, radius,
                          {faded(lighter(tone.light, 0.6), 0.95), faded(tone.light, 0.6),
                           faded(tone.base, 0.25), faded(tone.base, 0)}));
}

void rays(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  const double radius = shorter(area) / 2;
  const Tone& tone = order.tone("gold");
  const auto ink = [&](double strength) {
    return Ink::radial(center, radius,
                       {faded(tone.light, strength), faded(tone.light, strength * 0.5), faded(tone.base, 0)});
  };
  for (int ray = 0; ray < 12; ++ray) {
    // Broad and narrow rays take turns, 30 degrees apart, with gaps between them. The ink is
    // centred where they turn, so it suits all twelve.
    const double half = radius * (ray % 2 ? 0.07 : 0.13);
    canvas.fill(Path::polygon({center, center + Point{-half, -radius}, center + Point{half, -radius}})
                    .turned(ray * 30, center),
                ink(0.75));
  }
  canvas.fill(Path::circle(center, radius * 0.6),
              Ink::radial(center, radius * 0.6, {faded(tone.light, 0.8), faded(tone.light, 0)}));
}

// Leaves the canvas as it is, yet has a name in the list like the others.
void clear(Canvas&, const Order&) {}

void magic(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  // The 4 left free keep the outer ring's stroke inside the canvas.
  const double radius = shorter(area) / 2 - 4;
  const Tone& tone = order.tone("purple");
  for (double share : {1.0, 0.93, 0.62, 0.3})
    canvas.stroke(Path::circle(center, radius * share), 2.5, faded(tone.light, 0.85));
  // An inner radius of half the outer makes the sides of a three-pointed star straight, so these
  // are two triangles that form a six-pointed star.
  for (double turn : {0.0, 60.0})
    canvas.stroke(Path::star(center, radius * 0.93, radius * 0.465, 3, turn), 2, faded(tone.light, 0.7));
  // The marks sit between the rings at 0.62 and 0.93. Their size is fixed: at a radius of 100 they
  // reach from 68 to 86.
  for (int rune = 0; rune < 12; ++rune) {
    canvas.fill(Path::star({center.x, center.y - radius * 0.77}, 9, 3, 4).turned(rune * 30, center),
                faded(tone.light, 0.9));
  }
}

void flash(Canvas& canvas, const Order& order) {
  // The files of a flash are numbered; it grows and fades with the number.
  const std::string name = order.name();
  // Finds where the closing digits begin: 5 in "flash12", which gives 12. If the name is all
  // digits, npos + 1 wraps to 0 and the whole name is read; without closing digits the number is
  // 1.
  const size_t digits = name.find_last_not_of("0123456789") + 1;
  const int number = digits < name.size() ? std::atoi(name.substr(digits).c_str()) : 1;
  // Red runs over 8 steps and the others over 25, so 12 gives 0.48. Numbers outside the range are
  // held at its ends.
  const double share = std::clamp(number / (order.has("red") ? 8.0 : 25.0), 0.05, 1.0);
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  // The root makes the area, not the radius, grow evenly: a quarter of the way through, the radius
  // is already half.
  const double radius = shorter(area) / 2 * std::sqrt(share);
  const Tone& tone = order.tone("gold");
  const double strength = 1 - share * 0.9;
  canvas.fill(Path::star(center, radius, radius * 0.45, 9, share * 40),
              Ink::radial(center, radius,
                          {faded(rgb(0xFFFFFF), strength), faded(tone.light, strength),
                           faded(tone.base, strength * 0.3)}));
  canvas.stroke(Path::circle(center, radius * 0.9), std::max(0.6, 4 * strength), faded(tone.light, strength));
}

void wings(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  for (double sign : {-1.0, 1.0}) {
    // Goes from the shortest feather to the longest, so that the long ones lie on top. The turn
    // runs from 42 degrees one way to 28 the other, and sign mirrors it for the second wing.
    for (int feather = 5; feather >= 0; --feather) {
      const double length = area.width * (0.46 - feather * 0.045);
      const Point root{area.width / 2 + sign * area.width * 0.08, area.height * 0.62};
      const Path quill = Path()
                             .moveTo(root)
                             .curveTo(root + Point{sign * length * 0.4, -area.height * 0.3},
                                      root + Point{sign * length * 0.8, -area.height * 0.22},
                                      root + Point{sign * length, -area.height * 0.1})
                             .curveTo(root + Point{sign * length * 0.7, area.height * 0.08},
                                      root + Point{sign * length * 0.3, area.height * 0.1}, root);
      const Path placed = quill.turned(-sign * (28 - feather * 14), root);
      // Stroked before the fill, which covers the inner half of the line and leaves a thin
      // outline.
      canvas.stroke(placed, 2, rgb(0x4A2A10));
      canvas.fill(placed,
                  Ink::linear(root, root + Point{sign * length, 0}, {tone.dark, tone.base, tone.light}));
    }
  }
  // Drawn last, to cover the roots of both wings at 0.42 and 0.58 of the width.
  const Rect shield{area.width * 0.36, area.height * 0.26, area.width * 0.28, area.height * 0.62};
  drawSymbol(canvas, "shield", shield, toneOf("red"));
}

}  // namespace

// The painters are local to this file, so a new one can be reached from outside only through an
// entry here.
const std::vector<NamedPainter>& lightPainters() {
  static const std::vector<NamedPainter> painters{{"shade", shade},    {"veil", veil},   {"mask", mask},
                                                  {"glow", roundGlow}, {"rays", rays},   {"clear", clear},
                                                  {"magic", magic},    {"flash", flash}, {"wings", wings}};
  return painters;
}

}  // namespace engine::art
