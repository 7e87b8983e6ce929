/*
 * Paints framed metal, grained surfaces, studded corners, rims and labels straight onto the canvas
 * it is given, and keeps nothing between calls. The functions share the colours of a tone and the
 * helpers for insetting and metal. Later paint covers earlier paint, so dark grounds go down
 * before the metal that lies on them.
 */
#include "engine/art/surface.h"

namespace engine::art {

// A side never falls below 0.5, but the corner still moves by the full amount: 6 wide, inset by 4,
// gives 0.5 wide, starting 4 in.
Rect inset(const Rect& rect, double by) {
  return {rect.x + by, rect.y + by, std::max(0.5, rect.width - 2 * by), std::max(0.5, rect.height - 2 * by)};
}

double shorter(const Rect& rect) {
  return std::min(rect.width, rect.height);
}

Ink metal(const Rect& rect, const Tone& tone) {
  return Ink::down(rect, {tone.light, tone.base, tone.dark, tone.base, lighter(tone.base, 0.25)});
}

Rect metalFrame(Canvas& canvas, const Rect& rect, double radius, double width, const Tone& tone) {
  // With a width of 10 the dark line is 1.2, the bright stroke runs 4.2 in, and the answered room
  // starts 11.2 in from the outer edge.
  const double line = std::min(1.2, width * 0.3);
  canvas.fill(Path::roundRect(rect, radius), rgb(0x1E100C));
  canvas.fill(Path::roundRect(inset(rect, line), radius - line), metal(rect, tone));
  const Rect shine = inset(rect, line + width * 0.3);
  canvas.stroke(Path::roundRect(shine, radius - line - width * 0.3), std::max(0.5, width * 0.14),
                faded(tone.light, 0.7));
  const Rect inner = inset(rect, width);
  canvas.fill(Path::roundRect(inner, radius - width), rgb(0x1E100C));
  return inset(inner, line);
}

void surface(Canvas& canvas, const Rect& rect, double radius, const Tone& tone, double grain) {
  const Path path = Path::roundRect(rect, radius);
  canvas.fill(path, Ink::down(rect, {tone.base, tone.dark}));
  canvas.grain(path, grain, 60, 2.2, 7);
  canvas.grain(path, grain * 0.7, 14, 10, 3);
  // The blur grows with the shorter side up to 10: a side of 50 gives 6, a side of 200 stays at
  // 10.
  canvas.innerShadow(path, rgb(0x000000, 130), std::min(10.0, shorter(rect) * 0.12), {0, 1});
}

void cornerStuds(Canvas& canvas, const Rect& rect, double size, const Tone& tone) {
  for (double x : {rect.x, rect.x + rect.width}) {
    for (double y : {rect.y, rect.y + rect.height}) {
      const Path stud = Path::star({x, y}, size, size * 0.62, 4);
      canvas.shadow(stud, rgb(0x000000, 150), size * 0.5, {0, 1});
      canvas.fill(stud, rgb(0x2A160C));
      canvas.fill(Path::star({x, y}, size * 0.78, size * 0.48, 4),
                  metal({x - size, y - size, 2 * size, 2 * size}, tone));
      canvas.fill(Path::circle({x, y}, size * 0.3),
                  Ink::radial({x - size * 0.1, y - size * 0.1}, size * 0.3,
                              {rgb(0xFFD0B0), rgb(0xC83A2C), rgb(0x6A1414)}));
    }
  }
}

Tone deepened(const Tone& tone) {
  return {tone.base, mix(tone.dark, tone.deep, 0.35), mix(tone.dark, tone.deep, 0.8), tone.deep};
}

void labelOf(Canvas& canvas, const Order& order, const Rect& area, double size) {
  const std::string subject = order.subject();
  if (subject.empty()) return;
  // An unknown name draws nothing and answers false, so the label is written instead.
  if (!drawSymbol(canvas, subject, inset(area, area.height * 0.14), toneOf("gold"))) {
    drawWord(canvas, order.label(), area, size, toneOf("white"));
  }
}

void drawRim(Canvas& canvas, const Path& path, double width, const Tone& tone) {
  // The wider stroke leaves 1 of dark on each side of the metal.
  canvas.stroke(path, width + 2, rgb(0x24120A));
  canvas.stroke(path, width, metal(path.bounds(), tone));
}

}  // namespace engine::art
