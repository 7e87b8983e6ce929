#include <cmath>

#include "engine/art/brush.h"

// Surfaces that carry other things: windows, rows, plates, buttons, bars and frames. Most are stretched from
// their middle, so corners hold the ornaments and everything between them is even along the edge.
namespace engine::art {
namespace {

Rect inset(const Rect& rect, double by) {
  return {rect.x + by, rect.y + by, std::max(0.5, rect.width - 2 * by), std::max(0.5, rect.height - 2 * by)};
}

double shorter(const Rect& rect) {
  return std::min(rect.width, rect.height);
}

Ink metal(const Rect& rect, const Tone& tone) {
  return Ink::down(rect, {tone.light, tone.base, tone.dark, tone.base, lighter(tone.base, 0.25)});
}

// A rounded frame of metal with dark lines on both sides; answers the room inside.
Rect metalFrame(Canvas& canvas, const Rect& rect, double radius, double width, const Tone& tone) {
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

// Wood, leather or paper in a colour, lit from above.
void surface(Canvas& canvas, const Rect& rect, double radius, const Tone& tone, double grain = 0.035) {
  const Path path = Path::roundRect(rect, radius);
  canvas.fill(path, Ink::down(rect, {tone.base, tone.dark}));
  canvas.grain(path, grain, 60, 2.2, 7);
  canvas.grain(path, grain * 0.7, 14, 10, 3);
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

// Darker wood for big windows than for small things of the same colour.
Tone deepened(const Tone& tone) {
  return {tone.base, mix(tone.dark, tone.deep, 0.35), mix(tone.dark, tone.deep, 0.8), tone.deep};
}

void panel(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const double side = shorter(area);
  const double width = std::clamp(side * 0.045, 3.0, 8.0);
  const double radius = std::clamp(side * 0.07, 5.0, 16.0);
  const Tone& metalTone = toneOf("gold");
  const Rect room = metalFrame(canvas, inset(area, 1), radius, width, metalTone);
  surface(canvas, room, radius - width, deepened(order.tone()));
  if (side >= 100) {
    canvas.stroke(Path::roundRect(inset(room, 5), std::max(2.0, radius - width - 4)), 1,
                  faded(metalTone.base, 0.35));
    const double at = width * 0.5 + 2.5 + radius * 0.18;
    cornerStuds(canvas, inset(area, at), width * 1.15, metalTone);
  }
}

// A frame to look through: only the border is painted.
void window(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& wood = order.has("gold") ? toneOf("brown") : order.tone();
  // Wider at the sides than above, as maps are.
  const double side = 44;
  const double upper = 35;

  canvas.fill(Path::roundRect(inset(area, 1), 18), rgb(0x1E100C));
  surface(canvas, inset(area, 3), 16, deepened(wood), 0.06);
  canvas.stroke(Path::roundRect(inset(area, 4), 15), 3, metal(area, toneOf("gold")));
  const Rect opening{side, upper, area.width - 2 * side, area.height - 2 * upper};
  canvas.stroke(Path::roundRect(inset(opening, -2), 10), 6, rgb(0x1E100C));
  canvas.stroke(Path::roundRect(inset(opening, -2), 10), 4, metal(area, toneOf("gold")));
  cornerStuds(canvas, inset(area, 14), 12, toneOf("gold"));
  canvas.erase(Path::roundRect(opening, 8));
  canvas.pushClip(Path::roundRect(opening, 8));
  Path edge = Path::rect(inset(area, -20));
  canvas.shadow(edge.cut(Path::roundRect(inset(opening, 1), 8)), rgb(0x000000, 150), 8);
  canvas.popClip();
}

void tile(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const double side = shorter(area);
  const double radius = std::clamp(side * 0.14, 3.0, 10.0);
  const Tone& tone = order.tone("parchment");
  canvas.fill(Path::roundRect(inset(area, 0.5), radius), rgb(0x2A1810));
  const Rect room = inset(area, std::clamp(side * 0.03, 1.2, 2.5));
  canvas.fill(Path::roundRect(room, radius - 1.5),
              metal(area, order.has("night") ? toneOf("brown") : toneOf("gold")));
  const Rect inner = inset(room, std::clamp(side * 0.035, 1.2, 3.0));
  const Path field = Path::roundRect(inner, radius - 3.5);
  canvas.fill(field, Ink::down(inner, {tone.light, tone.base, mix(tone.base, tone.dark, 0.5)}));
  canvas.grain(field, 0.03, 12, 9, 5);
  canvas.innerShadow(field, rgb(0x000000, 110), side * 0.07, {0, 1});
  const std::string subject = order.subject();
  if (!subject.empty())
    drawSymbol(canvas, subject, inset(area, side * 0.2), toneOf(subject == "gem" ? "blue" : "gold"));
}

// A strip of parchment in a list.
void row(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 1);
  const Tone& tone = order.tone("parchment");
  const double radius = std::clamp(area.height * 0.12, 4.0, 10.0);
  canvas.fill(Path::roundRect(area, radius), rgb(0x3A2214));
  canvas.fill(Path::roundRect(inset(area, 1), radius - 1),
              metal(area, toneOf(order.has("parchment") ? "bronze" : "gold")));
  const Rect inner = inset(area, 3);
  const Path field = Path::roundRect(inner, radius - 2.5);
  // Nearly even, since rows are stretched both ways.
  // Bright, whatever the colour: the texts upon them are dark.
  canvas.fill(field,
              mix(mix(tone.light, tone.base, 0.5), toneOf("parchment").base, order.has("brown") ? 0.1 : 0.3));
  canvas.grain(field, 0.012, 5, 4, 11);
  canvas.innerShadow(field, faded(tone.deep, 0.6), 7);
}

// A product's place in a shop: parchment with a darker foot for the price.
void shelf(Canvas& canvas, const Order& order) {
  row(canvas, order);
  const Rect area = canvas.area();
  const Rect foot{5, area.height * 0.76, area.width - 10, area.height * 0.24 - 5};
  canvas.fill(Path::roundRect(foot, 5), Ink::down(foot, {rgb(0x5A3820, 225), rgb(0x3A2214, 235)}));
  canvas.stroke(Path::roundRect(foot, 5), 0.8, faded(toneOf("gold").base, 0.5));
}

void sheet(Canvas& canvas, const Rect& area) {
  const Tone& tone = toneOf("parchment");
  std::vector<Point> edge;
  Dice dice("letter");
  // An uneven edge, as of old paper.
  const auto along = [&](Point from, Point to) {
    for (int step = 0; step < 14; ++step) {
      const Point point = from + (to - from) * (step / 14.0);
      edge.push_back(point + Point{dice.between(-1.5, 1.5), dice.between(-1.5, 1.5)});
    }
  };
  along({area.x, area.y}, {area.x + area.width, area.y});
  along({area.x + area.width, area.y}, {area.x + area.width, area.y + area.height});
  along({area.x + area.width, area.y + area.height}, {area.x, area.y + area.height});
  along({area.x, area.y + area.height}, {area.x, area.y});
  const Path paper = Path::blob(edge);
  canvas.shadow(paper, rgb(0x000000, 170), 6, {0, 2});
  canvas.fill(paper, Ink::down(area, {tone.light, tone.base}));
  canvas.grain(paper, 0.05, 30, 24, 4);
  canvas.grain(paper, 0.02, 3, 3, 9);
  canvas.innerShadow(paper, faded(tone.deep, 0.55), 16);
}

void letter(Canvas& canvas, const Order&) {
  sheet(canvas, inset(canvas.area(), 6));
}

// An open book: two sheets that bend down to the fold between them.
void pages(Canvas& canvas, const Order&) {
  const Rect area = inset(canvas.area(), 6);
  const Size half{area.width / 2, area.height};
  sheet(canvas, {area.x, area.y, half.width, half.height});
  sheet(canvas, {area.x + half.width, area.y, half.width, half.height});
  const Color4 dark = rgb(0x3A2214, 150), clear = rgb(0x3A2214, 0);
  const double bend = 34, middle = area.x + half.width, top = area.y + 2, high = half.height - 4;
  for (int step = 0; step < 12; ++step) {
    const double width = bend * (12 - step) / 12;
    canvas.fill(Path::rect({middle - width, top, 2 * width, high}), mix(clear, dark, 0.11));
  }
}

// A name plate with pointed ends.
Path pointed(const Rect& rect, double point) {
  return Path::polygon({{rect.x + point, rect.y},
                        {rect.x + rect.width - point, rect.y},
                        {rect.x + rect.width, rect.y + rect.height / 2},
                        {rect.x + rect.width - point, rect.y + rect.height},
                        {rect.x + point, rect.y + rect.height},
                        {rect.x, rect.y + rect.height / 2}});
}

void labelOf(Canvas& canvas, const Order& order, const Rect& area, double size) {
  const std::string subject = order.subject();
  if (subject.empty()) return;
  const Rect room{area.x, area.y, area.width, area.height};
  if (!drawSymbol(canvas, subject, inset(room, area.height * 0.14), toneOf("gold"))) {
    drawWord(canvas, order.label(), room, size, toneOf("white"));
  }
}

void plate(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 1);
  const Tone& tone = order.tone();
  const double point = std::min(area.height * 0.32, 12.0);
  canvas.fill(pointed(area, point), rgb(0x24130C));
  canvas.fill(pointed(inset(area, 1), point), metal(area, toneOf("gold")));
  const Rect inner = inset(area, std::clamp(area.height * 0.09, 1.8, 3.5));
  canvas.fill(pointed(inner, point), rgb(0x24130C));
  canvas.fill(pointed(inset(inner, 0.8), point),
              Ink::down(inner, {tone.base, tone.dark, mix(tone.dark, tone.deep, 0.5)}));
  canvas.fill(pointed({inner.x + 2, inner.y + 1.5, inner.width - 4, inner.height * 0.4}, point * 0.5),
              faded(tone.light, 0.25));
  labelOf(canvas, order, area, area.height * 0.6);
  if (order.has("pressed")) canvas.fill(pointed(area, point), rgb(0x000000, 90));
}

// The heading of a window: a cloth banner with folded ends over a gilded bar.
void title(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("red");
  const double fold = std::min(area.height * 0.9, area.width * 0.12);
  const double high = area.height * 0.78;
  for (double sign : {0.0, 1.0}) {
    const auto at = [&](double x, double y) { return Point{sign > 0 ? area.width - x : x, y}; };
    const Path tail = Path::polygon({at(1, area.height * 0.26), at(fold * 1.2, area.height * 0.26),
                                     at(fold * 1.2, area.height - 1), at(1, area.height - 1),
                                     at(fold * 0.36, area.height * 0.62)});
    canvas.fill(tail, Ink::down(area, {tone.dark, tone.deep}));
    canvas.stroke(tail, 1, faded(toneOf("gold").base, 0.8));
  }
  const Rect cloth{fold * 0.7, 1, area.width - fold * 1.4, high};
  const Path path = Path::roundRect(cloth, 3);
  canvas.shadow(path, rgb(0x000000, 150), 3, {0, 2});
  canvas.fill(path, rgb(0x24130C));
  canvas.fill(Path::roundRect(inset(cloth, 1), 2), metal(cloth, toneOf("gold")));
  const Rect inner = inset(cloth, std::clamp(high * 0.08, 2.0, 3.2));
  canvas.fill(Path::roundRect(inner, 2), Ink::down(inner, {mix(tone.base, tone.dark, 0.25), tone.dark,
                                                           mix(tone.dark, tone.deep, 0.55)}));
  canvas.grain(Path::roundRect(inner, 2), 0.03, 3, 20, 2);
  labelOf(canvas, order, inner, inner.height * 0.66);
}

// A thin ornament line with a jewel, left and right of a heading's text.
void heading(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  const double middle = area.height / 2;
  const Color4 clear = faded(tone.base, 0);
  const Rect strip{0, 0, area.width, area.height};
  canvas.fill(Path::rect(strip),
              Ink::linear({0, 0}, {area.width, 0},
                          {rgb(0x000000, 0), rgb(0x1A0C08, 150), rgb(0x1A0C08, 150), rgb(0x000000, 0)}));
  // The letters on a low strip reach over its edges, so its lines leave out the middle.
  const bool low = area.height < 20;
  const std::vector<Color4> line = low ? std::vector{clear, tone.base, clear, clear, clear, tone.base, clear}
                                       : std::vector{clear, tone.base, tone.light, tone.base, clear};
  for (double y : {0.6, area.height - 0.6}) {
    canvas.fill(Path::rect({0, y - 0.6, area.width, 1.2}), Ink::linear({0, 0}, {area.width, 0}, line));
  }
  if (area.height >= 12 && low) {
    for (double x : {area.width * 0.12, area.width * 0.88})
      canvas.fill(Path::star({x, middle}, area.height * 0.34, area.height * 0.15, 4), tone.base);
  }
}

// A dark or coloured strip that fades out at both ends.
void band(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("night");
  const Color4 color = faded(mix(tone.dark, tone.deep, order.has("night") ? 0.7 : 0.2), 0.86);
  // On a dark one words reach nearly to the ends.
  std::vector<Color4> colors(order.has("night") ? size_t(area.width / 20) : 5, color);
  colors.front() = colors.back() = faded(color, 0);
  canvas.fill(Path::rect(area), Ink::linear({0, 0}, {area.width, 0}, colors));
  const Tone& edge = order.has("night") ? toneOf("gold") : tone;
  for (double y : {0.75, area.height - 0.75}) {
    canvas.fill(Path::rect({0, y - 0.75, area.width, 1.5}),
                Ink::linear({0, 0}, {area.width, 0},
                            {faded(edge.base, 0), edge.light, edge.base, edge.light, faded(edge.base, 0)}));
  }
  labelOf(canvas, order, area, area.height * 0.5);
}

// A rounded dark box for a number.
void pill(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 1);
  const double radius = std::min(area.height / 2, 14.0);
  canvas.fill(Path::roundRect(area, radius), rgb(0x140A08, 230));
  canvas.fill(Path::roundRect(inset(area, 1), radius - 1), metal(area, toneOf("bronze")));
  const Rect inner = inset(area, 2.5);
  const Tone& tone = order.tone("night");
  canvas.fill(Path::roundRect(inner, radius - 2.5), Ink::down(inner, {tone.deep, tone.dark}));
  canvas.innerShadow(Path::roundRect(inner, radius - 2.5), rgb(0x000000, 200), 4, {0, 2});
}

// A band across the upper left corner.
void corner(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("red");
  const Path cloth = Path::polygon(
      {{3, area.height * 0.52}, {area.width * 0.52, 3}, {area.width - 3, 3}, {3, area.height - 3}});
  canvas.fill(cloth, Ink::down(area, {tone.base, tone.dark}));
  canvas.stroke(cloth, 2.4, rgb(0x2A160C));
  canvas.stroke(cloth, 1.2, toneOf("gold").base);
}
void ribbon(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("red");
  const double high = area.height * 0.74;
  const Path cloth =
      Path()
          .moveTo({2, area.height * 0.28})
          .curveTo({area.width * 0.3, -area.height * 0.02}, {area.width * 0.7, -area.height * 0.02},
                   {area.width - 2, area.height * 0.28})
          .lineTo({area.width - area.height * 0.3, area.height * 0.28 + high * 0.5})
          .lineTo({area.width - 2, area.height * 0.28 + high * 0.92})
          .curveTo({area.width * 0.7, high * 0.95}, {area.width * 0.3, high * 0.95},
                   {2, area.height * 0.28 + high * 0.92})
          .lineTo({area.height * 0.3, area.height * 0.28 + high * 0.5});
  canvas.shadow(cloth, rgb(0x000000, 130), 2.5, {0, 1.5});
  canvas.fill(cloth, Ink::down(area, {tone.base, tone.dark, tone.deep}));
  canvas.stroke(cloth, 2.4, rgb(0x2A160C));
  canvas.stroke(cloth, 1.4, toneOf("gold").base);
  if (order.has("pressed")) canvas.fill(cloth, rgb(0x000000, 90));
}

void banner(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  canvas.shadow(Path::roundRect(inset(area, 6), 8), rgb(0x000000, 150), 5, {0, 2});
  const Rect body = inset(area, 4);
  canvas.fill(Path::roundRect(body, 10), rgb(0x2A160C));
  canvas.fill(Path::roundRect(inset(body, 1.2), 9), metal(body, tone));
  const Rect inner = inset(body, 5);
  canvas.fill(Path::roundRect(inner, 6), Ink::down(inner, {rgb(0x8A2A1C), rgb(0x5A1612), rgb(0x3E0E10)}));
  canvas.innerShadow(Path::roundRect(inner, 6), rgb(0x000000, 160), 8);
}

// The glossy body that all buttons share.
void gloss(Canvas& canvas, const Rect& rect, double radius, const Tone& tone, bool pressed) {
  const Path body = Path::roundRect(rect, radius);
  if (pressed) {
    canvas.fill(body, Ink::down(rect, {tone.deep, tone.dark, mix(tone.dark, tone.base, 0.5)}));
    canvas.innerShadow(body, rgb(0x000000, 170), rect.height * 0.16, {0, rect.height * 0.05});
    return;
  }
  canvas.fill(body, Ink::down(rect, {lighter(tone.base, 0.25), tone.base, mix(tone.base, tone.dark, 0.55),
                                     tone.dark}));
  canvas.innerShadow(body, faded(tone.deep, 0.8), rect.height * 0.12, {0, -rect.height * 0.06});
  const Rect shine{rect.x + radius * 0.3, rect.y + rect.height * 0.05, rect.width - radius * 0.6,
                   rect.height * 0.42};
  canvas.fill(Path::roundRect(shine, std::min(radius * 0.8, shine.height * 0.5)),
              Ink::down(shine, {rgb(0xFFFFFF, 120), rgb(0xFFFFFF, 18)}));
}

// Bright gold would swallow the light texts of buttons.
const Tone& bodyTone(const Order& order) {
  static const Tone amber{rgb(0xF2BE5C), rgb(0xC67F1E), rgb(0x874A12), rgb(0x4A2408)};
  const Tone& tone = order.tone("gold");
  return &tone == &toneOf("gold") ? amber : tone;
}

void button(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Tone& tone = bodyTone(order);
  const bool pressed = order.has("pressed");
  const double radius = std::min(shorter(all) * 0.26, 13.0);
  Rect body = inset(all, 1.5);
  body.height -= 1.5;
  canvas.shadow(Path::roundRect(body, radius), rgb(0x000000, 170), 2, {0, 1.5});
  canvas.fill(Path::roundRect(body, radius), rgb(0x24120A));
  const Tone& rim = order.has("gold") ? toneOf("bronze") : toneOf("gold");
  canvas.fill(Path::roundRect(inset(body, 1.1), radius - 1.1), metal(body, rim));
  const Rect inner = inset(body, 3.2);
  canvas.fill(Path::roundRect(inner, radius - 3), darker(tone.deep, 0.3));
  gloss(canvas, inset(inner, 0.7), radius - 3.6, tone, pressed);
  const std::string subject = order.subject();
  if (!subject.empty()) drawSymbol(canvas, subject, inset(body, body.height * 0.18), toneOf("white"));
}

// A round button with a sign.
void roundButton(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Point center{all.width / 2, all.height / 2};
  const double radius = shorter(all) / 2 - 1.5;
  const Tone& tone = order.tone("gold");
  const bool pressed = order.has("pressed");
  canvas.shadow(Path::circle(center, radius * 0.98), rgb(0x000000, 170), 2.5, {0, 1.5});
  canvas.fill(Path::circle(center, radius), rgb(0x24120A));
  const Rect box{center.x - radius, center.y - radius, radius * 2, radius * 2};
  canvas.fill(Path::circle(center, radius * 0.95),
              metal(box, order.has("gold") ? toneOf("bronze") : toneOf("gold")));
  canvas.fill(Path::circle(center, radius * 0.81), darker(tone.deep, 0.3));
  const double inner = radius * 0.77;
  const Path body = Path::circle(center, inner);
  if (order.has("off")) {
    canvas.fill(body, Ink::down(box, {rgb(0x8A8680), rgb(0x55524E)}));
  } else if (pressed) {
    canvas.fill(body, Ink::down(box, {tone.deep, tone.dark}));
    canvas.innerShadow(body, rgb(0x000000, 170), radius * 0.25, {0, radius * 0.08});
  } else {
    canvas.fill(body, Ink::radial({center.x, center.y - inner * 0.4}, inner * 1.5,
                                  {lighter(tone.base, 0.3), tone.base, tone.dark}));
    canvas.fill(Path::ellipse({center.x, center.y - inner * 0.48}, inner * 0.72, inner * 0.42),
                Ink::down({0, center.y - inner, 1, inner}, {rgb(0xFFFFFF, 130), rgb(0xFFFFFF, 10)}));
  }
  const std::string subject = order.subject();
  const double room = radius * 1.02;
  if (!subject.empty()) {
    drawSymbol(canvas, subject, {center.x - room / 2, center.y - room / 2 + (pressed ? 0.8 : 0), room, room},
               toneOf(order.has("off") ? "silver" : "white"));
  }
  if (pressed) canvas.fill(body, rgb(0x000000, 60));
}

// A square emblem with a sign on a glossy ground: the hub's menus.
void badge(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const double side = shorter(all) - 3;
  const Rect body{(all.width - side) / 2, (all.height - side) / 2, side, side};
  const Tone& tone = order.tone();
  canvas.shadow(Path::roundRect(body, side * 0.22), rgb(0x000000, 170), 2.5, {0, 1.5});
  const Rect room = metalFrame(canvas, body, side * 0.22, side * 0.075, toneOf("gold"));
  const Path field = Path::roundRect(room, side * 0.15);
  canvas.fill(field, Ink::radial({room.x + room.width / 2, room.y + room.height * 0.3}, side * 0.75,
                                 {lighter(tone.base, 0.25), tone.base, tone.dark}));
  canvas.innerShadow(field, rgb(0x000000, 130), side * 0.08);
  drawSymbol(canvas, order.subject(), inset(room, side * 0.08), toneOf(order.has("gold") ? "red" : "gold"));
  if (order.has("pressed")) canvas.fill(Path::roundRect(body, side * 0.22), rgb(0x180808, 110));
}

void disc(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Point center{all.width / 2, all.height / 2};
  const double radius = shorter(all) / 2 - 0.5;
  const Tone& tone = order.tone("silver");
  canvas.fill(Path::circle(center, radius), rgb(0x24120A));
  canvas.fill(Path::circle(center, radius * 0.94), metal(all, tone));
  canvas.fill(Path::circle(center, radius * 0.78),
              Ink::radial({center.x, center.y * 0.7}, radius, {mix(tone.dark, tone.deep, 0.3), tone.deep}));
}

void ring(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Point center{all.width / 2, all.height / 2};
  const double radius = shorter(all) / 2 - 1;
  const double width = radius * 0.15;
  const Path band = Path::circle(center, radius).cut(Path::circle(center, radius - width));
  canvas.shadow(band, rgb(0x000000, 150), 2, {0, 1});
  canvas.fill(band, rgb(0x24120A));
  canvas.fill(Path::circle(center, radius - 0.9).cut(Path::circle(center, radius - width + 0.9)),
              metal(all, order.tone("gold")));
  if (all.width < 60) return;
  for (double angle : {0.0, 90.0, 180.0, 270.0}) {
    const Point stud =
        Path::polygon({{center.x, center.y - radius + width / 2}, {center.x, center.y}, {center.x, center.y}})
            .turned(angle, center)
            .outlines[0][0];
    canvas.fill(Path::circle(stud, width * 0.62), rgb(0x24120A));
    canvas.fill(Path::circle(stud, width * 0.44), order.tone("gold").light);
  }
}

// The frame of an item in the colour of its quality, open in the middle.
void frame(Canvas& canvas, const Order& order) {
  const Rect all = inset(canvas.area(), 1);
  const Tone& tone = order.has("white") ? toneOf("silver") : order.tone("silver");
  const double width = shorter(all) * 0.085;
  const double radius = shorter(all) * 0.13;
  const Rect opening = inset(all, width);
  Path border = Path::roundRect(all, radius);
  border.cut(Path::roundRect(opening, radius * 0.55));
  canvas.fill(border, rgb(0x1A0E0A));
  Path inner = Path::roundRect(inset(all, 1), radius - 1);
  inner.cut(Path::roundRect(inset(opening, -1), radius * 0.55 + 1));
  canvas.fill(inner, metal(all, tone));
  canvas.stroke(Path::roundRect(inset(all, width * 0.42), radius * 0.8), 0.7, faded(tone.light, 0.8));
  for (double x : {all.x + width * 0.7, all.x + all.width - width * 0.7}) {
    for (double y : {all.y + width * 0.7, all.y + all.height - width * 0.7}) {
      canvas.fill(Path::star({x, y}, width * 0.95, width * 0.5, 4), rgb(0x1A0E0A));
      canvas.fill(Path::star({x, y}, width * 0.7, width * 0.36, 4), tone.light);
    }
  }
  if (order.has("fragment")) {
    const double size = all.width * 0.3;
    drawSymbol(canvas, "fragment", {all.x + all.width - size, all.y, size, size}, toneOf("purple"));
  }
}

// A tile with an opening in the shape of a shield. The number at the end of its name chooses the metal and
// the cut, so that two shields around like pictures can be told apart.
void escutcheon(Canvas& canvas, const Order& order) {
  static const std::vector<std::string> metals{"gold",   "silver", "red",    "blue",
                                               "bronze", "green",  "purple", "white"};
  const std::string name = order.name();
  const int number = std::atoi(name.substr(name.find_last_not_of("0123456789") + 1).c_str());
  const Tone& tone = toneOf(metals[size_t(number) % metals.size()]);
  const Rect area = canvas.area(), room = inset(area, shorter(area) * 0.1);
  const double left = room.x, right = room.x + room.width, top = room.y, bottom = room.y + room.height;
  const double middle = area.width / 2, shoulder = top + room.height * 0.5, dip = room.height * 0.07;
  Path shield;
  switch (number / int(metals.size()) % 3) {
    case 0:  // straight, with a point
      shield.moveTo({left, top}).lineTo({right, top}).lineTo({right, shoulder});
      shield.curveTo({right, bottom - dip * 3}, {middle + dip * 2, bottom - dip}, {middle, bottom});
      shield.curveTo({middle - dip * 2, bottom - dip}, {left, bottom - dip * 3}, {left, shoulder});
      break;
    case 1:  // round below
      shield.moveTo({left, top}).lineTo({right, top}).lineTo({right, shoulder});
      shield.curveTo({right, bottom + dip}, {left, bottom + dip}, {left, shoulder});
      break;
    default:  // with horns
      shield.moveTo({left, top})
          .curveTo({left + dip * 2, top + dip}, {middle - dip, top + dip}, {middle, top});
      shield.curveTo({middle + dip, top + dip}, {right - dip * 2, top + dip}, {right, top});
      shield.curveTo({right - dip, shoulder}, {right, bottom - dip * 3}, {middle, bottom});
      shield.curveTo({left, bottom - dip * 3}, {left + dip, shoulder}, {left, top});
  }
  Path around = Path::roundRect(area, shorter(area) * 0.14);
  around.cut(shield);
  canvas.fill(around, Ink::down(area, {rgb(0x4A3020), rgb(0x2A1810)}));
  canvas.stroke(Path::roundRect(inset(area, 1), shorter(area) * 0.13), 1.4, toneOf("brown").base);
  drawRim(canvas, shield, shorter(area) * 0.06, tone);
}

void bar(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("green");
  const double radius = std::min(area.height * 0.45, 6.0);
  canvas.fill(Path::roundRect(area, radius),
              Ink::down(area, {tone.light, tone.base, mix(tone.base, tone.dark, 0.4), tone.dark}));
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
  canvas.fill(Path::roundRect(inset(grip, 0.8), wide / 2 - 0.8),
              Ink::linear({grip.x, 0}, {grip.x + wide, 0}, {tone.light, tone.base, tone.dark}));
}

void line(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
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
  const int parts = std::clamp(name.empty() ? 1 : name.back() - '0', 1, 4);
  const double middle = area.width / 2, fork = area.height * 0.45, gap = 58;
  const double left = middle - gap * (parts - 1) / 2;
  canvas.fill(Path::line({{middle, 2}, {middle, fork}}, 3), ink);
  if (parts > 1) canvas.fill(Path::line({{left, fork}, {left + gap * (parts - 1), fork}}, 3), ink);
  for (int part = 0; part < parts; ++part) {
    canvas.fill(Path::line({{left + gap * part, fork}, {left + gap * part, area.height - 3}}, 3), ink);
  }
}

void bubble(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Rect body{3, 3, area.width - 6, area.height * 0.84 - 3};
  Path shape = Path::roundRect(body, 12);
  shape.add(Path::polygon({{area.width * 0.2, body.height - 3},
                           {area.width * 0.36, body.height - 3},
                           {area.width * 0.16, area.height - 3}}));
  canvas.shadow(shape, rgb(0x000000, 140), 3, {0, 2});
  canvas.stroke(shape, 3, rgb(0x5A3820));
  const Tone& tone = order.tone("parchment");
  canvas.fill(shape, Ink::down(body, {tone.light, tone.base}));
}

void tab(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone();
  const bool chosen = order.has("gold");
  const Rect body = inset(area, 1);
  canvas.fill(Path::roundRect(body, 9), rgb(0x24120A));
  canvas.fill(Path::roundRect(inset(body, 1.1), 8), metal(body, toneOf(chosen ? "gold" : "bronze")));
  const Rect inner = inset(body, 3);
  const Tone& fill = chosen ? toneOf("red") : tone;
  canvas.fill(Path::roundRect(inner, 6), Ink::down(inner, {fill.base, fill.dark, fill.deep}));
  labelOf(canvas, order, inner, inner.height * 0.5);
}

void tray(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 1);
  const Tone tone = deepened(order.tone());
  const Rect room = metalFrame(canvas, area, 12, 3.6, toneOf("gold"));
  canvas.fill(Path::roundRect(room, 9),
              Ink::linear({0, 0}, {area.width, 0}, {tone.dark, tone.base, tone.dark}));
}

void tag(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  const double radius = shorter(area) / 2;
  const Tone& tone = order.tone("red");
  const Path burst = Path::star(center, radius - 1, radius * 0.8, 12);
  canvas.shadow(burst, rgb(0x000000, 140), 2, {0, 1});
  canvas.stroke(burst, 1.6, rgb(0xFFF3D0));
  canvas.fill(burst, Ink::down(area, {tone.base, tone.dark}));
  drawWord(canvas, order.label(), inset(area, 4), radius * 0.62, toneOf("white"));
}

// The bowl under a hero's portrait in battle.
void bucket(Canvas& canvas, const Order&) {
  const Rect area = inset(canvas.area(), 1);
  const Rect room = metalFrame(canvas, area, 13, 5, toneOf("gold"));
  surface(canvas, room, 9, deepened(toneOf("brown")));
}

void card(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.has("white") ? toneOf("silver") : order.tone("gold");
  const double width = area.width * 0.035;
  const Rect room = metalFrame(canvas, inset(area, 1), 14, width, tone);
  const Path field = Path::roundRect(room, 9);
  canvas.fill(field, Ink::radial({area.width / 2, area.height * 0.42}, area.height * 0.62,
                                 {mix(tone.base, tone.dark, 0.3), tone.dark, tone.deep}));
  canvas.pushClip(field);
  for (int ray = 0; ray < 16; ++ray) {
    const Point center{area.width / 2, area.height * 0.42};
    canvas.fill(Path::polygon({center, center + Point{-area.height * 0.05, area.height},
                               center + Point{area.height * 0.05, area.height}})
                    .turned(ray * 22.5, center),
                faded(tone.light, 0.08));
  }
  canvas.popClip();
  canvas.innerShadow(field, rgb(0x000000, 150), 14);
  if (order.has("open")) {
    // A window for a picture, with a dark plate for names below it.
    Rect window = room;
    window.height -= 88;
    canvas.erase(Path::roundRect(window, 9));
    canvas.fill(Path::rect({room.x, window.y + window.height - 40, room.width, 40}),
                Ink::down({0, window.y + window.height - 40, 1, 40}, {rgb(0x140A08, 0), rgb(0x140A08, 210)}));
    canvas.fill(Path::rect({room.x, window.y + window.height, room.width, 1.5}), tone.light);
  }
  cornerStuds(canvas, inset(area, width + 3), width * 1.2, tone);
}

// A market stall for one kind of chest: awning above, dark wood below.
void stall(Canvas& canvas, const Order& order) {
  panel(canvas, order);
  const Rect area = canvas.area();
  const Tone& tone = order.has("brown") ? toneOf("red") : order.tone("red");
  const int stripes = 8;
  const double wide = (area.width - 16) / stripes;
  for (int index = 0; index < stripes; ++index) {
    const double x = 8 + index * wide;
    const Tone& cloth = index % 2 ? toneOf("parchment") : tone;
    const Path stripe = Path()
                            .moveTo({x, 8})
                            .lineTo({x + wide, 8})
                            .lineTo({x + wide, 44})
                            .curveTo({x + wide, 60}, {x, 60}, {x, 44});
    canvas.fill(stripe, Ink::down({0, 8, 1, 48}, {cloth.base, mix(cloth.base, cloth.dark, 0.7)}));
  }
  canvas.fill(Path::rect({8, 56, area.width - 16, 14}),
              Ink::down({0, 54, 1, 16}, {rgb(0x000000, 110), rgb(0x000000, 0)}));
}

// Fades from dark to clear: the side that the word names is dark. On paper it fades to the paper.
void shade(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  Color4 dark = rgb(0x140A08, 200);
  if (order.has("parchment")) dark = toneOf("parchment").base;
  Color4 clear = dark;
  clear.a = 0;
  const Ink ink = order.has("up")      ? Ink::down(area, {dark, clear})
                  : order.has("down")  ? Ink::down(area, {clear, dark})
                  : order.has("right") ? Ink::linear({0, 0}, {area.width, 0}, {clear, dark})
                                       : Ink::linear({0, 0}, {area.width, 0}, {dark, clear});
  canvas.fill(Path::rect(area), ink);
}

void veil(Canvas& canvas, const Order& order) {
  const Color4 color = order.has("red") ? rgb(0xD83020, 110) : rgb(0x0C0608, order.has("deep") ? 185 : 140);
  canvas.fill(Path::roundRect(canvas.area(), std::min(8.0, shorter(canvas.area()) * 0.2)), color);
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

void glow(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  const double radius = shorter(area) / 2;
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
    const double half = radius * (ray % 2 ? 0.07 : 0.13);
    canvas.fill(Path::polygon({center, center + Point{-half, -radius}, center + Point{half, -radius}})
                    .turned(ray * 30, center),
                ink(0.75));
  }
  canvas.fill(Path::circle(center, radius * 0.6),
              Ink::radial(center, radius * 0.6, {faded(tone.light, 0.8), faded(tone.light, 0)}));
}

void clear(Canvas&, const Order&) {}

void magic(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  const double radius = shorter(area) / 2 - 4;
  const Tone& tone = order.tone("purple");
  for (double share : {1.0, 0.93, 0.62, 0.3})
    canvas.stroke(Path::circle(center, radius * share), 2.5, faded(tone.light, 0.85));
  for (double turn : {0.0, 60.0})
    canvas.stroke(Path::star(center, radius * 0.93, radius * 0.465, 3, turn), 2, faded(tone.light, 0.7));
  for (int rune = 0; rune < 12; ++rune) {
    canvas.fill(Path::star({center.x, center.y - radius * 0.77}, 9, 3, 4).turned(rune * 30, center),
                faded(tone.light, 0.9));
  }
}

void flash(Canvas& canvas, const Order& order) {
  // The files of a flash are numbered; it grows and fades with the number.
  const std::string name = order.name();
  const size_t digits = name.find_last_not_of("0123456789") + 1;
  const int number = digits < name.size() ? std::atoi(name.substr(digits).c_str()) : 1;
  const double share = std::clamp(number / (order.has("red") ? 8.0 : 25.0), 0.05, 1.0);
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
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
      canvas.stroke(placed, 2, rgb(0x4A2A10));
      canvas.fill(placed,
                  Ink::linear(root, root + Point{sign * length, 0}, {tone.dark, tone.base, tone.light}));
    }
  }
  const Rect shield{area.width * 0.36, area.height * 0.26, area.width * 0.28, area.height * 0.62};
  drawSymbol(canvas, "shield", shield, toneOf("red"));
}

}  // namespace

void drawRim(Canvas& canvas, const Path& path, double width, const Tone& tone) {
  canvas.stroke(path, width + 2, rgb(0x24120A));
  canvas.stroke(path, width, metal(path.bounds(), tone));
}

const std::vector<NamedPainter>& panelPainters() {
  static const std::vector<NamedPainter> painters{
      {"panel", panel},   {"window", window},   {"tile", tile},     {"row", row},
      {"shelf", shelf},   {"letter", letter},   {"pages", pages},   {"plate", plate},
      {"title", title},   {"heading", heading}, {"band", band},     {"pill", pill},
      {"ribbon", ribbon}, {"banner", banner},   {"button", button}, {"round", roundButton},
      {"badge", badge},   {"disc", disc},       {"ring", ring},     {"frame", frame},
      {"bar", bar},       {"groove", groove},   {"track", track},   {"thumb", thumb},
      {"line", line},     {"bubble", bubble},   {"branch", branch}, {"tab", tab},
      {"tray", tray},     {"tag", tag},         {"bucket", bucket}, {"card", card},
      {"stall", stall},   {"shade", shade},     {"veil", veil},     {"mask", mask},
      {"glow", glow},     {"rays", rays},       {"clear", clear},   {"magic", magic},
      {"flash", flash},   {"wings", wings},     {"corner", corner}, {"escutcheon", escutcheon}};
  return painters;
}

}  // namespace engine::art
