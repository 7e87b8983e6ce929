/*
 * Paints the things to press: wide buttons, round ones, square emblems and tabs. Each is built
 * from the outside inwards, as smaller and smaller shapes laid over each other: a dark edge, a
 * metal rim, then a coloured body with its sign or label. The words of the order choose the tone
 * and the state, such as pressed or off. Where gold would lie on gold, the rim or the sign changes
 * to another tone so that it stays visible.
 */
#include "engine/art/surface.h"

// What is pressed.
namespace engine::art {
namespace {

// The glossy body that all buttons share.
void gloss(Canvas& canvas, const Rect& rect, double radius, const Tone& tone, bool pressed) {
  // The two states are lit in opposite ways. Pressed, the body is darkest at the top, with a
  // shadow falling in from above, and gets no shine, so it looks sunken; otherwise it is lightest
  // at the top and shaded from below.
  const Path body = Path::roundRect(rect, radius);
  if (pressed) {
    canvas.fill(body, Ink::down(rect, {tone.deep, tone.dark, mix(tone.dark, tone.base, 0.5)}));
    canvas.innerShadow(body, rgb(0x000000, 170), rect.height * 0.16, {0, rect.height * 0.05});
    return;
  }
  // It shines above the words, which are light.
  canvas.fill(body, Ink::down(rect, {lighter(tone.base, 0.2), mix(tone.base, tone.dark, 0.3),
                                     mix(tone.base, tone.dark, 0.6), tone.dark}));
  canvas.innerShadow(body, faded(tone.deep, 0.8), rect.height * 0.12, {0, -rect.height * 0.06});
  const Rect shine{rect.x + radius * 0.3, rect.y + rect.height * 0.05, rect.width - radius * 0.6,
                   rect.height * 0.26};
  // The radius is held to half the height of the strip. With a body 32 high and a radius of 8, the
  // strip is 8.3 high, so 4.2 is taken instead of 6.4.
  canvas.fill(Path::roundRect(shine, std::min(radius * 0.8, shine.height * 0.5)),
              Ink::down(shine, {rgb(0xFFFFFF, 120), rgb(0xFFFFFF, 18)}));
}

// Bright gold would swallow the light texts of buttons.
const Tone& bodyTone(const Order& order) {
  static const Tone amber{rgb(0xF2BE5C), rgb(0xC67F1E), rgb(0x874A12), rgb(0x4A2408)};
  const Tone& tone = order.tone("gold");
  // Gold is recognised by address, not by colour: this relies on the order handing out the same
  // object as toneOf. The amber is static because a reference to it is returned.
  return &tone == &toneOf("gold") ? amber : tone;
}

void button(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Tone& tone = bodyTone(order);
  const bool pressed = order.has("pressed");
  // Corners grow with the button up to a shorter side of 50, where 13 is reached.
  const double radius = std::min(shorter(all) * 0.26, 13.0);
  Rect body = inset(all, 1.5);
  // Leaves room below for the shadow, which is shifted down by the same 1.5.
  body.height -= 1.5;
  canvas.shadow(Path::roundRect(body, radius), rgb(0x000000, 170), 2, {0, 1.5});
  canvas.fill(Path::roundRect(body, radius), rgb(0x24120A));
  const Tone& rim = order.has("gold") ? toneOf("bronze") : toneOf("gold");
  // Each layer reduces the radius along with the inset, so that the rims keep an even width around
  // the corners.
  canvas.fill(Path::roundRect(inset(body, 1.1), radius - 1.1), metal(body, rim));
  const Rect inner = inset(body, 3.2);
  canvas.fill(Path::roundRect(inner, radius - 3), darker(tone.deep, 0.3));
  gloss(canvas, inset(inner, 0.7), radius - 3.6, tone, pressed);
  const std::string subject = order.subject();
  // The subject is optional: without one the body stays empty.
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
  // Off wins over pressed for the body. An order with both still gets the shifted sign and the
  // dark veil below, on grey.
  if (order.has("off")) {
    canvas.fill(body, Ink::down(box, {rgb(0x8A8680), rgb(0x55524E)}));
  } else if (pressed) {
    canvas.fill(body, Ink::down(box, {tone.deep, tone.dark}));
    canvas.innerShadow(body, rgb(0x000000, 170), radius * 0.25, {0, radius * 0.08});
  } else {
    canvas.fill(body, Ink::radial({center.x, center.y - inner * 0.4}, inner * 1.5,
                                  {lighter(tone.base, 0.3), tone.base, tone.dark}));
    // The shine is an ellipse in the upper half; its light fades out towards the middle of the
    // button, whatever the horizontal values of the box.
    canvas.fill(Path::ellipse({center.x, center.y - inner * 0.48}, inner * 0.72, inner * 0.42),
                Ink::down({0, center.y - inner, 1, inner}, {rgb(0xFFFFFF, 130), rgb(0xFFFFFF, 10)}));
  }
  const std::string subject = order.subject();
  const double room = radius * 1.02;
  if (!subject.empty()) {
    drawSymbol(canvas, subject, {center.x - room / 2, center.y - room / 2 + (pressed ? 0.8 : 0), room, room},
               toneOf(order.has("off") ? "silver" : "white"));
  }
  // Comes last so that the sign darkens too; the metal rim lies outside this circle and keeps its
  // brightness.
  if (pressed) canvas.fill(body, rgb(0x000000, 60));
}

// A square emblem with a sign on a glossy ground: the hub's menus.
void badge(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  // The largest square that leaves 1.5 on the tighter sides, centred on the canvas; the sizes
  // below are shares of it.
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
  // Unlike the round button, this darkens the frame as well.
  if (order.has("pressed")) canvas.fill(Path::roundRect(body, side * 0.22), rgb(0x180808, 110));
}

void tab(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone();
  // Gold means the chosen tab here, not its colour: it gets a gold rim and a red filling, and the
  // order's own tone is used only for the others.
  const bool chosen = order.has("gold");
  const Rect body = inset(area, 1);
  canvas.fill(Path::roundRect(body, 9), rgb(0x24120A));
  canvas.fill(Path::roundRect(inset(body, 1.1), 8), metal(body, toneOf(chosen ? "gold" : "bronze")));
  const Rect inner = inset(body, 3);
  const Tone& fill = chosen ? toneOf("red") : tone;
  canvas.fill(Path::roundRect(inner, 6), Ink::down(inner, {fill.base, fill.dark, fill.deep}));
  labelOf(canvas, order, inner, inner.height * 0.5);
}

}  // namespace

// The names are those by which these painters are found. The list is built on the first call and
// lives on, so the reference stays valid.
const std::vector<NamedPainter>& buttonPainters() {
  static const std::vector<NamedPainter> painters{
      {"button", button}, {"round", roundButton}, {"badge", badge}, {"tab", tab}};
  return painters;
}

}  // namespace engine::art
