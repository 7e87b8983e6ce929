/*
 * Paints frames and grounds: discs, rings, item frames, shield-shaped openings, bowls and cards.
 * Openings come about in two ways: most shapes have a smaller one cut out of their path before
 * they are filled, while the open card erases a window from what is already painted. Sizes are
 * mostly shares of the canvas, with a few fixed measures for certain uses. The words of the order
 * choose the tone and the extras, and the shield takes its look from the number in its name.
 */
#include "engine/art/surface.h"

// What is open in the middle, or goes around something else.
namespace engine::art {
namespace {

void disc(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Point center{all.width / 2, all.height / 2};
  const double radius = shorter(all) / 2 - 0.5;
  const Tone& tone = order.tone("silver");
  canvas.fill(Path::circle(center, radius), rgb(0x24120A));
  canvas.fill(Path::circle(center, radius * 0.94), metal(all, tone));
  // The middle of the light lies above that of the disc, at 35 on a canvas 100 high, which makes
  // the ground look hollow.
  canvas.fill(Path::circle(center, radius * 0.78),
              Ink::radial({center.x, center.y * 0.7}, radius, {mix(tone.dark, tone.deep, 0.3), tone.deep}));
}

void ring(Canvas& canvas, const Order& order) {
  const Rect all = canvas.area();
  const Point center{all.width / 2, all.height / 2};
  // One that grows leaves room around itself.
  const double radius = (shorter(all) / 2 - 1) * (order.has("growing") ? 0.84 : 1);
  // A band of 15 percent of the radius. At a width and height of 90 the radius is 44 and the band
  // 6.6, so the opening has a radius of 37.4.
  const double width = radius * 0.15;
  const Path band = Path::circle(center, radius).cut(Path::circle(center, radius - width));
  canvas.shadow(band, rgb(0x000000, 150), 2, {0, 1});
  // Heads are cut out roughly: an inner rim covers their edge.
  if (all.width == 90) {
    const Path rim = Path::circle(center, radius - 2).cut(Path::circle(center, 30.4));
    canvas.fill(rim, mix(order.tone("gold").dark, order.tone("gold").deep, 0.4));
    canvas.stroke(Path::circle(center, 30.4), 1.4, rgb(0x24120A));
  }
  canvas.fill(band, rgb(0x24120A));
  // Narrower than the dark band by 0.9 on both sides, which leaves a fine dark line inside and
  // out.
  canvas.fill(Path::circle(center, radius - 0.9).cut(Path::circle(center, radius - width + 0.9)),
              metal(all, order.tone("gold")));
  if (all.width < 60) return;
  // The studs sit in the middle of the band. Only the first point of each polygon counts: it
  // starts at the top, is turned around the centre and then read back from the outline; the other
  // two merely complete the shape.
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
  // The opening is cut from the path, so the picture beneath is never touched. The metal laid on
  // top is 1 narrower at both edges, hence the -1, which widens its opening.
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
    // The sign goes into the upper right corner, over the stud there, so it has to come after the
    // studs.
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
  // Takes the digits after the last character that isn't one: a name ending in 11 gives 11.
  // Without digits at the end the text is empty and the number 0, which means gold and the
  // straight cut.
  const int number = std::atoi(name.substr(name.find_last_not_of("0123456789") + 1).c_str());
  const Tone& tone = toneOf(metals[size_t(number) % metals.size()]);
  const Rect area = canvas.area(), room = inset(area, shorter(area) * 0.1);
  const double left = room.x, right = room.x + room.width, top = room.y, bottom = room.y + room.height;
  const double middle = area.width / 2, shoulder = top + room.height * 0.5, dip = room.height * 0.07;
  Path shield;
  // The metal changes with each number, the cut after every eight: 11 is blue (11 % 8 = 3) and
  // round (11 / 8 = 1). After 24 numbers the looks repeat, and a change to the list of metals
  // shifts the cuts too.
  switch (number / int(metals.size()) % 3) {
    case 0:  // straight, with a point
      shield.moveTo({left, top}).lineTo({right, top}).lineTo({right, shoulder});
      shield.curveTo({right, bottom - dip * 3}, {middle + dip * 2, bottom - dip}, {middle, bottom});
      shield.curveTo({middle - dip * 2, bottom - dip}, {left, bottom - dip * 3}, {left, shoulder});
      break;
    case 1:  // round below
      shield.moveTo({left, top}).lineTo({right, top}).lineTo({right, shoulder});
      // The control points lie below the room, but the curve covers only three quarters of the way
      // to them and ends at about 0.93 of the height, so it stays inside.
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
  // What remains is the tile without the shield. The rim is drawn last, along the same path, and
  // hides the cut edge.
  around.cut(shield);
  canvas.fill(around, Ink::down(area, {rgb(0x4A3020), rgb(0x2A1810)}));
  canvas.stroke(Path::roundRect(inset(area, 1), shorter(area) * 0.13), 1.4, toneOf("brown").base);
  drawRim(canvas, shield, shorter(area) * 0.06, tone);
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
  // The rays are as long as the card is high and would run across the frame without this clip.
  // Sixteen of them at 22.5 degrees make a full turn. The clip must be popped before the studs,
  // which lie on the frame.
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
  if (order.has("star"))
    drawSymbol(canvas, "star",
               {area.width * 0.2, area.height * 0.5 - area.width * 0.3, area.width * 0.6, area.width * 0.6},
               tone);
  if (order.has("open")) {
    // A window for a picture, with a dark plate for names below it.
    Rect window = room;
    // Keeps 88 at the bottom for the plate, whatever the size of the card, so the room has to be
    // higher than that. With a room 400 high the window takes 312, and the fade covers its lowest
    // 40.
    window.height -= 88;
    // Removes all that was painted there, rays and star included; therefore the fade and the
    // bright line come only afterwards.
    canvas.erase(Path::roundRect(window, 9));
    canvas.fill(Path::rect({room.x, window.y + window.height - 40, room.width, 40}),
                Ink::down({0, window.y + window.height - 40, 1, 40}, {rgb(0x140A08, 0), rgb(0x140A08, 210)}));
    canvas.fill(Path::rect({room.x, window.y + window.height, room.width, 1.5}), tone.light);
  }
  cornerStuds(canvas, inset(area, width + 3), width * 1.2, tone);
}

}  // namespace

const std::vector<NamedPainter>& framePainters() {
  static const std::vector<NamedPainter> painters{{"disc", disc},     {"ring", ring},
                                                  {"frame", frame},   {"escutcheon", escutcheon},
                                                  {"bucket", bucket}, {"card", card}};
  return painters;
}

}  // namespace engine::art
