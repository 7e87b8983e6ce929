/*
 * Paints the flat backgrounds that text and pictures are laid on. panelPainters() hands out a
 * table from look to function, and a caller runs the chosen one with a canvas and an order, whose
 * words pick the colours and states. Each painter works in layers, so the order of its calls
 * decides what stays visible: usually a dark outline, a metal edge set a little further in, then
 * the coloured field, with shade and words on top. Some build on others: a shelf is a row with a
 * foot, a stall is a panel with an awning, and letters and pages share one sheet. Nothing is kept
 * between calls except the table itself.
 */
#include "engine/art/surface.h"

// Surfaces that carry other things: windows, rows, plates and strips. Most are stretched from their middle,
// so corners hold the ornaments and everything between them is even along the edge.
namespace engine::art {
namespace {

// The base for windows and also for stall(), which paints its awning over it. Rim and corners grow
// with the shorter side but within limits: a side of 100 gives a rim of 4.5 and corners of 7,
// while from about 229 on they stay at 8 and 16.
void panel(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const double side = shorter(area);
  const double width = std::clamp(side * 0.045, 3.0, 8.0);
  const double radius = std::clamp(side * 0.07, 5.0, 16.0);
  const Tone& metalTone = toneOf("gold");
  const Rect room = metalFrame(canvas, inset(area, 1), radius, width, metalTone);
  surface(canvas, room, radius - width, deepened(order.tone()), 0.012);
  // Small panels go without the inner line and the studs, which would crowd them.
  if (side >= 100) {
    // The lower limit keeps the corner from turning negative: at a side of 100 it would be 7 - 4.5
    // - 4 = -1.5, so 2 is used.
    canvas.stroke(Path::roundRect(inset(room, 5), std::max(2.0, radius - width - 4)), 1,
                  faded(metalTone.base, 0.35));
    // The studs move inwards with the rim and the rounding, so that they sit within the corner:
    // for the largest panels 4 + 2.5 + 2.88 = 9.38 from the edge.
    const double at = width * 0.5 + 2.5 + radius * 0.18;
    cornerStuds(canvas, inset(area, at), width * 1.15, metalTone);
  }
}

// A frame to look through: only the border is painted.
void window(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  // The edges are gold already, so an order for gold gets brown wood, against which they can be
  // seen.
  const Tone& wood = order.has("gold") ? toneOf("brown") : order.tone();
  // Wider at the sides than above, as maps are.
  const double side = 44;
  // These borders are fixed, not scaled, so the canvas must be wider than 88 and higher than 70.
  // One of 400 by 300 gets an opening of 312 by 230.
  const double upper = 35;

  canvas.fill(Path::roundRect(inset(area, 1), 18), rgb(0x1E100C));
  surface(canvas, inset(area, 3), 16, deepened(wood), 0.06);
  canvas.stroke(Path::roundRect(inset(area, 4), 15), 3, metal(area, toneOf("gold")));
  const Rect opening{side, upper, area.width - 2 * side, area.height - 2 * upper};
  // Both strokes run 2 outside the opening. The dark one, 6 wide, reaches 1 into it, and the
  // erasing below trims that off, so the frame has to be complete before the hole is cut.
  canvas.stroke(Path::roundRect(inset(opening, -2), 10), 6, rgb(0x1E100C));
  canvas.stroke(Path::roundRect(inset(opening, -2), 10), 4, metal(area, toneOf("gold")));
  cornerStuds(canvas, inset(area, 14), 12, toneOf("gold"));
  canvas.erase(Path::roundRect(opening, 8));
  // The shadow comes from a shape that is larger than the canvas and has a hole where the opening
  // is. The clip lets it fall only into the opening and keeps it off the painted frame. The pop
  // must follow, or later drawing would be clipped too.
  canvas.pushClip(Path::roundRect(opening, 8));
  Path edge = Path::rect(inset(area, -20));
  canvas.shadow(edge.cut(Path::roundRect(inset(opening, 1), 8)), rgb(0x000000, 150), 8);
  canvas.popClip();
}

// A square place for a symbol, or an empty one if the words name no subject. All its measures
// follow the shorter side within limits, so that edges stay visible on small tiles and don't grow
// heavy on large ones.
void tile(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const double side = shorter(area);
  const double radius = std::clamp(side * 0.14, 3.0, 10.0);
  const Tone& tone = order.tone("parchment");
  canvas.fill(Path::roundRect(inset(area, 0.5), radius), rgb(0x2A1810));
  const Rect room = inset(area, std::clamp(side * 0.03, 1.2, 2.5));
  // Under the word night the edge is brown instead of gold; the field still takes its colour from
  // the order.
  canvas.fill(Path::roundRect(room, radius - 1.5),
              metal(area, order.has("night") ? toneOf("brown") : toneOf("gold")));
  const Rect inner = inset(room, std::clamp(side * 0.035, 1.2, 3.0));
  const Path field = Path::roundRect(inner, radius - 3.5);
  canvas.fill(field, Ink::down(inner, {tone.light, tone.base, mix(tone.base, tone.dark, 0.5)}));
  canvas.grain(field, 0.03, 12, 9, 5);
  canvas.innerShadow(field, rgb(0x000000, 110), side * 0.07, {0, 1});
  // The symbol keeps a fifth of the shorter side free all around: on a tile of 100 by 100 it gets
  // 60 by 60. Symbols are gold except the gem, which is blue.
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
  // Parchment asked for by name gets the quieter bronze edge. Without any colour the field is
  // parchment as well, but the edge is gold.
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
  // The row goes first, as it fills the whole place and would cover the foot.
  row(canvas, order);
  const Rect area = canvas.area();
  // The foot starts at 76 percent of the height and ends 5 above the lower edge, so the row's
  // border stays visible: at a height of 200 it reaches from 152 to 195.
  const Rect foot{5, area.height * 0.76, area.width - 10, area.height * 0.24 - 5};
  canvas.fill(Path::roundRect(foot, 5), Ink::down(foot, {rgb(0x5A3820, 225), rgb(0x3A2214, 235)}));
  canvas.stroke(Path::roundRect(foot, 5), 0.8, faded(toneOf("gold").base, 0.5));
}

// The paper that letter() and pages() share. The edge points stray up to 1.5 beyond the area and
// the shadow spreads further, so callers leave a margin around it; both leave 6.
void sheet(Canvas& canvas, const Rect& area) {
  const Tone& tone = toneOf("parchment");
  std::vector<Point> edge;
  Dice dice("letter");
  // An uneven edge, as of old paper.
  const auto along = [&](Point from, Point to) {
    // The end point is left out because the next side starts with it, so no corner comes twice and
    // four sides give 56 points. On a side 280 long they lie 20 apart before they are shifted.
    for (int step = 0; step < 14; ++step) {
      const Point point = from + (to - from) * (step / 14.0);
      // Both rolls come from the one dice that all sides share, so adding a roll or changing the
      // order of the sides changes the whole outline.
      edge.push_back(point + Point{dice.between(-1.5, 1.5), dice.between(-1.5, 1.5)});
    }
  };
  // The sides go round in one direction, each starting where the last one ended; otherwise the
  // outline would cross itself.
  along({area.x, area.y}, {area.x + area.width, area.y});
  along({area.x + area.width, area.y}, {area.x + area.width, area.y + area.height});
  along({area.x + area.width, area.y + area.height}, {area.x, area.y + area.height});
  along({area.x, area.y + area.height}, {area.x, area.y});
  const Path paper = Path::blob(edge);
  canvas.shadow(paper, rgb(0x000000, 170), 6, {0, 2});
  // Of one colour from top to bottom, so that words can fade into it anywhere.
  canvas.fill(paper, tone.light);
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
  // The shade starts 2 below the sheet's top and ends 2 above its foot, more than the 1.5 by which
  // the edge may stray, so it doesn't spill past the paper.
  const double bend = 34, middle = area.x + half.width, top = area.y + 2, high = half.height - 4;
  for (int step = 0; step < 12; ++step) {
    // Twelve faint strips lie over each other, each narrower than the one before: they reach 34 to
    // either side of the fold at first and about 2.8 at last. Far out only one darkens the paper,
    // at the fold all twelve do, which makes a soft bend.
    const double width = bend * (12 - step) / 12;
    canvas.fill(Path::rect({middle - width, top, 2 * width, high}), mix(clear, dark, 0.11));
  }
}

// A name plate with pointed ends.
Path pointed(const Rect& rect, double point) {
  // The tips lie at half height on the rectangle's left and right edges, and the point is how far
  // the slanted ends reach inwards. It must not exceed half the width, or the slants would cross.
  // With a width of 100 and a point of 10 the straight edges run from 10 to 90.
  return Path::polygon({{rect.x + point, rect.y},
                        {rect.x + rect.width - point, rect.y},
                        {rect.x + rect.width, rect.y + rect.height / 2},
                        {rect.x + rect.width - point, rect.y + rect.height},
                        {rect.x + point, rect.y + rect.height},
                        {rect.x, rect.y + rect.height / 2}});
}

// A label's plate, also used as a button, hence the pressed state. The ends get longer with the
// height up to 12, which is reached at an inner height of 37.5.
void plate(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 1);
  const Tone& tone = order.tone();
  const double point = std::min(area.height * 0.32, 12.0);
  canvas.fill(pointed(area, point), rgb(0x24130C));
  canvas.fill(pointed(inset(area, 1), point), metal(area, toneOf("gold")));
  const Rect inner = inset(area, std::clamp(area.height * 0.09, 1.8, 3.5));
  canvas.fill(pointed(inner, point), rgb(0x24130C));
  if (order.has("parchment")) {  // bright, since the words upon it are dark
    canvas.fill(pointed(inset(inner, 0.8), point),
                Ink::down(inner, {tone.light, mix(tone.light, tone.base, 0.6)}));
  } else {
    canvas.fill(pointed(inset(inner, 0.8), point),
                Ink::down(inner, {tone.base, tone.dark, mix(tone.dark, tone.deep, 0.5)}));
    // A shine over the upper 40 percent that fades downwards. Parchment does without it, being
    // bright enough.
    const Rect gloss{inner.x + 2, inner.y + 1.5, inner.width - 4, inner.height * 0.4};
    canvas.fill(pointed(gloss, point * 0.5),
                Ink::down(gloss, {faded(tone.light, 0.3), faded(tone.light, 0)}));
  }
  labelOf(canvas, order, area, area.height * 0.6);
  // Comes last, so that the shade dims the edge and the label together with the field.
  if (order.has("pressed")) canvas.fill(pointed(area, point), rgb(0x000000, 90));
}

// The heading of a window: a cloth banner with folded ends over a gilded bar.
void title(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("red");
  // The limit by width keeps the folds from eating up a short banner: the cloth always has at
  // least 83 percent of the width. At 400 by 50 the fold is 45, and the cloth runs from 31.5 to
  // 368.5.
  const double fold = std::min(area.height * 0.9, area.width * 0.12);
  const double high = area.height * 0.8;
  for (double sign : {0.0, 1.0}) {
    // One set of points serves both ends: for the second, x is counted from the right edge.
    const auto at = [&](double x, double y) { return Point{sign > 0 ? area.width - x : x, y}; };
    const Path tail = Path::polygon({at(1, area.height * 0.26), at(fold * 1.2, area.height * 0.26),
                                     at(fold * 1.2, area.height - 1), at(1, area.height - 1),
                                     at(fold * 0.36, area.height * 0.62)});
    canvas.fill(tail, Ink::down(area, {tone.dark, tone.deep}));
    canvas.stroke(tail, 1, faded(toneOf("gold").base, 0.8));
  }
  // The tails reach inwards to 1.2 folds while the cloth starts at 0.7, so it covers their inner
  // ends and must be painted after them.
  const Rect cloth{fold * 0.7, area.height * 0.08, area.width - fold * 1.4, high};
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
  const bool low = area.height < 20;
  std::vector<Color4> line = {clear, tone.base, tone.light, tone.base, clear};
  if (low) {
    // Letters reach over its edges, so its lines end before them, however wide it is drawn.
    line.assign(11, clear);
    // Of eleven evenly spread colours only the second and the tenth are visible, so the gold glows
    // around 10 and 90 percent of the width and is gone by 20 and 80.
    line[1] = line[9] = tone.base;
  }
  for (double y : {0.6, area.height - 0.6}) {
    canvas.fill(Path::rect({0, y - 0.6, area.width, 1.2}), Ink::linear({0, 0}, {area.width, 0}, line));
  }
  // Jewels need a height from 12 to just under 20. They stand at 12 and 88 percent of the width,
  // near the brightest spots of the short lines.
  if (area.height >= 12 && low) {
    for (double x : {area.width * 0.12, area.width * 0.88})
      canvas.fill(Path::star({x, middle}, area.height * 0.34, area.height * 0.15, 4), tone.base);
  }
}

// A dark or coloured strip that fades out at both ends.
void band(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("night");
  const bool night = order.has("night");
  const Color4 color = faded(mix(tone.dark, tone.deep, night ? 0.7 : 0.2), night ? 0.96 : 0.86);
  // On a dark one words reach nearly to the ends.
  std::vector<Color4> colors(night ? size_t(area.width / 10) : 5, color);
  // Only the first and last colours are clear, so their number sets how long the fade is. With
  // five it takes a quarter of the width at each end; a night band 300 wide has 30 and fades
  // within about 10.
  colors.front() = colors.back() = faded(color, 0);
  canvas.fill(Path::rect(area), Ink::linear({0, 0}, {area.width, 0}, colors));
  const Tone& edge = night ? toneOf("gold") : tone;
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
  // Up to an inner height of 28 the ends are half circles; taller boxes keep corners of 14.
  const double radius = std::min(area.height / 2, 14.0);
  canvas.fill(Path::roundRect(area, radius), rgb(0x140A08, 230));
  canvas.fill(Path::roundRect(inset(area, 1), radius - 1), metal(area, toneOf("bronze")));
  const Rect inner = inset(area, 2.5);
  const Tone& tone = order.tone("night");
  // Darker above than below, and with a shadow from the upper edge, so that the box looks sunken.
  canvas.fill(Path::roundRect(inner, radius - 2.5), Ink::down(inner, {tone.deep, tone.dark}));
  canvas.innerShadow(Path::roundRect(inner, radius - 2.5), rgb(0x000000, 200), 4, {0, 2});
}

// A band across the upper left corner.
void corner(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("red");
  // The tip of the corner itself stays unpainted. On a canvas of 100 by 100 the band lies between
  // the slant from (3, 52) to (52, 3) and the one from (3, 97) to (97, 3).
  const Path cloth = Path::polygon(
      {{3, area.height * 0.52}, {area.width * 0.52, 3}, {area.width - 3, 3}, {3, area.height - 3}});
  canvas.fill(cloth, Ink::down(area, {tone.base, tone.dark}));
  canvas.stroke(cloth, 2.4, rgb(0x2A160C));
  // Thinner than the dark stroke on the same line, so 0.6 of dark is left on either side of the
  // gold.
  canvas.stroke(cloth, 1.2, toneOf("gold").base);
}
// A curved ribbon with notched ends, which carries no words of its own. The upper control points
// lie above the canvas, but the curve stays inside: at a height of 40 its top is at about 2.2,
// since a curve only reaches part of the way to them.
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

// The order's colour goes to the metal edge only; the field is dark red whatever is asked for. The
// body keeps 4 away from the canvas's edge to leave room for the shadow.
void bannerPanel(Canvas& canvas, const Order& order) {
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

// Whoever speaks stands to the left of it, or an arrow of its own tells where it belongs.
void bubble(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const double tail = order.has("left") ? 7 : 0;
  // With a tail the body moves 7 to the right and gets narrower by as much, so its left edge is at
  // 10. The tail's base at 13 lies inside it and the two join without a gap.
  const Rect body{3 + tail, 3, area.width - 6 - tail, area.height - 6};
  Path shape = Path::roundRect(body, 12);
  if (tail > 0) shape.add(Path::polygon({{13, 16}, {13, 28}, {2, 12}}));
  canvas.shadow(shape, rgb(0x000000, 140), 3, {0, 2});
  // The outline has to come before the fill, which then covers its inner half and the lines where
  // tail and body overlap. Only the outer 1.5 is left, as one line around both.
  canvas.stroke(shape, 3, rgb(0x5A3820));
  const Tone& tone = order.tone("parchment");
  canvas.fill(shape, Ink::down(body, {tone.light, tone.base}));
}

void tray(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 1);
  const Tone tone = deepened(order.tone());
  const Rect room = metalFrame(canvas, area, 12, 3.6, toneOf("gold"));
  // The colours run sideways, from dark ends to a lighter middle.
  canvas.fill(Path::roundRect(room, 9),
              Ink::linear({0, 0}, {area.width, 0}, {tone.dark, tone.base, tone.dark}));
}

// A small starburst with a word, as for a special offer. Everything follows the shorter side: at
// 40 the spikes reach 19, the notches 16, and the letters are 12.4 high. As in bubble(), the fill
// hides the inner half of the outline.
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

// A market stall for one kind of chest: awning above, dark wood below.
void stall(Canvas& canvas, const Order& order) {
  panel(canvas, order);
  const Rect area = canvas.area();
  // The panel beneath is brown when brown is asked for, so the awning turns red to stand out from
  // it.
  const Tone& tone = order.has("brown") ? toneOf("red") : order.tone("red");
  const int stripes = 8;
  const double wide = (area.width - 16) / stripes;
  // Coloured and parchment stripes take turns, starting with the coloured one. On a width of 216
  // each is 25 wide. Their rounded ends hang down to 56, a quarter of the way back from the
  // control points at 60 towards 44.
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
  // The awning's shadow on the wood starts at 56, where the stripes' lowest points are, and fades
  // out by 70.
  canvas.fill(Path::rect({8, 56, area.width - 16, 14}),
              Ink::down({0, 54, 1, 16}, {rgb(0x000000, 110), rgb(0x000000, 0)}));
}

}  // namespace

const std::vector<NamedPainter>& panelPainters() {
  // Built on the first call and kept, so callers may hold on to the reference. The painters can't
  // be reached from other files except through this table, so a new one needs its entry here;
  // sheet() and pointed() are only helpers and have none.
  static const std::vector<NamedPainter> painters{
      {"panel", panel},   {"window", window},      {"tile", tile},     {"row", row},
      {"shelf", shelf},   {"letter", letter},      {"pages", pages},   {"plate", plate},
      {"title", title},   {"heading", heading},    {"band", band},     {"pill", pill},
      {"ribbon", ribbon}, {"banner", bannerPanel}, {"bubble", bubble}, {"tray", tray},
      {"tag", tag},       {"stall", stall},        {"corner", corner}};
  return painters;
}

}  // namespace engine::art
