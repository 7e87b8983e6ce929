/*
 * Paints the small pictures that need no scene, from symbols and digits to items, medals and
 * ships. markPainters hands out the painters by name, and each takes a canvas to fill and an order
 * that supplies name, subject, words or colour. Painters that leave something to chance seed a
 * Dice from the name, so a name keeps its look as long as the rolls keep their order and the lists
 * their entries. Shapes are laid from back to front, and lettering goes through drawWord at the
 * end, which gives it one common style.
 */
#include <algorithm>
#include <cmath>

#include "engine/art/surface.h"
#include "engine/paint.h"

// Things that stand for themselves: signs, words, digits, items, skills, medals, chests.
namespace engine::art {
namespace {

void symbol(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  // The margin is 8 percent of the shorter side, so the symbol keeps its distance in long pictures
  // too.
  drawSymbol(canvas, order.subject(), inset(area, std::min(area.width, area.height) * 0.08),
             order.tone("gold"));
}

void word(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  // Letters take 70 percent of the height but stop at 44: a height of 60 gives 42, and one of 80
  // gives 44.
  drawWord(canvas, order.label(), inset(area, 2), std::min(area.height * 0.7, 44.0), order.tone("gold"));
}

// Works on its own copy, so the caller's text stays as it was.
std::string spaced(std::string text) {
  std::replace(text.begin(), text.end(), '_', ' ');
  return text;
}

// A word that the file's name says, between a known beginning and the colour at its end.
void said(Canvas& canvas, const Order& order) {
  // The steps build on each other: "battletext_great_hit_red" becomes "great_hit", then "great
  // hit", then "Great hit". The beginning has to go first, or "dailylogin_vip2" would not be seen
  // to start with vip and become "VIP2".
  std::string name = order.name();
  for (const char* beginning : {"battletext_", "dailylogin_"}) {
    if (name.starts_with(beginning)) name = name.substr(std::string(beginning).size());
  }
  for (const char* end : {"_red", "_blue"}) {
    if (name.ends_with(end)) name = name.substr(0, name.size() - std::string(end).size());
  }
  if (name.starts_with("vip")) name.replace(0, 3, "VIP");
  name = spaced(name);
  // The check covers a name that consisted of nothing but a beginning or an end.
  if (!name.empty()) name[0] = char(std::toupper(name[0]));
  // The lookup comes last, so pictureWords receives the finished phrase with its spaces and
  // capital.
  drawWord(canvas, pictureWords()(name), canvas.area(), canvas.size().height * 0.72, order.tone("gold"));
}

void digit(Canvas& canvas, const Order& order) {
  // Signs that are spelled out in the name become the character itself; a name that matches none
  // of them is drawn as it is.
  std::string name = order.name();
  if (name == "colon") name = ":";
  if (name == "comma") name = ",";
  if (name == "point") name = ".";
  if (name == "slash") name = "/";
  if (name == "plus") name = "+";
  if (name == "minus") name = "-";
  // What follows the last "Num0" is the text to draw: "redNum07" gives "7" and "Num012" gives
  // "12".
  if (const size_t number = name.rfind("Num0"); number != std::string::npos) name = name.substr(number + 4);
  const Rect area = canvas.area();
  // The box is raised by 4 percent of the height, which moves the character up a little.
  drawWord(canvas, name, {0, -area.height * 0.04, area.width, area.height}, area.height * 0.98,
           order.tone("white"));
}

// The ground that every item picture has, in one of a few quiet colours.
void itemGround(Canvas& canvas, Dice& dice, bool round) {
  // The roll is an index into this list, so adding, removing or moving a colour changes the ground
  // of names already in use.
  static const std::vector<std::string> tones{"blue",   "green", "purple", "red",
                                              "orange", "brown", "night",  "silver"};
  const Tone& tone = toneOf(tones[size_t(dice.below(int(tones.size())))]);
  const Rect area = canvas.area();
  // The light sits a little above the middle, and the swirls and the glow share this centre.
  const Point center{area.width / 2, area.height * 0.42};
  canvas.fill(Path::rect(area), Ink::radial(center, area.width * 0.75,
                                            {mix(tone.base, tone.dark, 0.35), tone.dark, tone.deep}));
  if (round) {
    // Three wavy rings of 7, 8 and 9 points at 0.2, 0.31 and 0.42 of the width. Each takes one
    // roll for its turn, so a round ground uses three rolls more than a plain one before the
    // symbol is chosen.
    for (int swirl = 0; swirl < 3; ++swirl) {
      const double radius = area.width * (0.2 + 0.11 * swirl);
      const double turn = dice.between(0, 360);
      canvas.stroke(Path::star(center, radius, radius * 0.82, 7 + swirl, turn), 1.6, faded(tone.light, 0.22));
    }
  }
  canvas.fill(Path::circle(center, area.width * 0.42),
              Ink::radial(center, area.width * 0.42, {faded(tone.light, 0.5), faded(tone.light, 0)}));
}

const Tone& brightTone(Dice& dice) {
  static const std::vector<std::string> tones{"gold", "red", "blue", "green", "purple", "orange"};
  return toneOf(tones[size_t(dice.below(int(tones.size())))]);
}

// What the order names, else one of these by lot, and its colour.
std::pair<std::string, const Tone*> choose(const Order& order, const std::vector<std::string>& symbols,
                                           Dice& dice) {
  // Rolled even if the order names a symbol, so naming one does not shift the roll for the colour.
  // The list must not be empty, as the roll is used as an index at once.
  std::string shown = symbols[size_t(dice.below(int(symbols.size())))];
  if (const std::string known = order.subject(); !known.empty()) shown = known;
  const Tone& any = brightTone(dice);
  // The order's colour counts if one of its words is a tone; otherwise the one drawn by lot is
  // used.
  const bool isNamed = std::any_of(order.words.begin(), order.words.end(), isTone);
  return {shown, isNamed ? &order.tone() : &any};
}

void item(Canvas& canvas, const Order& order) {
  // An item and its scroll share the ground; "12+" is the scroll of "12", and so is what is called a recipe.
  std::string name = order.name();
  const bool named = name.ends_with('+');
  if (named) name.pop_back();
  const bool scroll = named || order.has("recipe");
  Dice dice("item" + name);
  // The ground has to roll before choose does; swapping the two would give existing items other
  // colours and symbols.
  itemGround(canvas, dice, false);
  const Rect area = canvas.area();
  const auto [shown, toneShown] = choose(order, itemSymbols(), dice);
  const Tone& tone = *toneShown;
  if (scroll) {
    drawSymbol(canvas, "scroll", inset(area, area.width * 0.12), tone);
    // The item sits small in the lower right corner of its scroll: in a picture of 100 by 100 it
    // is 42 wide and runs from 54 to 96, which leaves 4 to the edges.
    const double small = area.width * 0.42;
    drawSymbol(canvas, shown, {area.width - small - 4, area.height - small - 4, small, small}, tone);
  } else {
    drawSymbol(canvas, shown, inset(area, area.width * 0.14), tone);
  }
  // Painted last, so that the dark edge lies over the symbol as well as over the ground.
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 150), 6);
}

void skill(Canvas& canvas, const Order& order) {
  static const std::vector<std::string> powers{"flame", "frost", "bolt",  "fist",   "swords", "skull",
                                               "eye",   "wing",  "heart", "moon",   "sun",    "leaf",
                                               "drop",  "claw",  "star",  "shield", "soul",   "axe"};
  // The word in front of the name keeps a skill and an item of the same name from rolling the same
  // numbers.
  Dice dice("skill" + order.name());
  itemGround(canvas, dice, true);
  const Rect area = canvas.area();
  const auto [shown, tone] = choose(order, powers, dice);
  drawSymbol(canvas, shown, inset(area, area.width * 0.17), *tone);
  canvas.innerShadow(Path::rect(area), rgb(0x000000, 170), 8);
}

void medal(Canvas& canvas, const Order& order) {
  const std::string place = order.subject();
  // A place other than 1, 2 or 3, even an empty one, gets purple.
  const Tone& tone = toneOf(place == "1"   ? "gold"
                            : place == "2" ? "silver"
                            : place == "3" ? "bronze"
                                           : "purple");
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  const double radius = std::min(area.width, area.height) * 0.36;
  for (double sign : {-1.0, 1.0}) {
    // A leaf starts straight above the centre and is turned about it by 40 to 150 degrees in steps
    // of 22, once to each side. This leaves the wreath open at the top and at the bottom.
    for (int leaf = 0; leaf < 6; ++leaf) {
      const Path shape = Path::ellipse({center.x, center.y - radius * 1.16}, radius * 0.13, radius * 0.28)
                             .turned(sign * (40 + leaf * 22), center);
      canvas.stroke(shape, 1.2, rgb(0x24120A));
      canvas.fill(shape, tone.base);
    }
  }
  // The disc comes after the leaves and covers their inner tips, which reach in to 0.88 of its
  // radius.
  canvas.fill(Path::circle(center, radius), rgb(0x24120A));
  canvas.fill(Path::circle(center, radius * 0.95), Ink::down(area, {tone.light, tone.base, tone.dark}));
  // The inner disc runs from dark to lighter, against the direction of the ring around it, so it
  // looks pressed in.
  canvas.fill(Path::circle(center, radius * 0.76), Ink::down(area, {tone.dark, tone.base}));
  drawWord(canvas, place, {center.x - radius, center.y - radius, 2 * radius, 2 * radius}, radius * 1.3,
           toneOf("white"));
}

void chest(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const std::string kind = order.subject();
  const Tone& metal = kind == "1" ? toneOf("bronze") : kind == "2" ? toneOf("silver") : order.tone("gold");
  const bool open = order.has("open");
  const double unit = std::min(area.width / 100, area.height / 100);
  // From here on the chest is drawn on a grid of 100 by 100, scaled to the shorter side and
  // centred. A picture of 200 by 100 keeps the scale of 1 and shifts the grid by 50 to the right.
  canvas.setTransform({unit, 0, 0, unit, (area.width - 100 * unit) / 2, (area.height - 100 * unit) / 2});
  const Tone& wood = toneOf(order.has("purple") ? "purple" : "brown");
  // The outline is stroked before the fill, which covers its inner half; about 2 of the 4 remain
  // visible around the shape.
  const auto part = [&](const Path& path, const Tone& tone) {
    canvas.stroke(path, 4, rgb(0x24120A));
    canvas.fill(path, Ink::down(path.bounds(), {tone.light, tone.base, tone.dark}));
  };
  canvas.shadow(Path::ellipse({50, 88}, 42, 7), rgb(0x000000, 150), 5);
  if (open) {
    // The raised lid shows its inside, so it gets a tone put together from the two darkest shades
    // of the wood.
    part(Path::polygon({{12, 36}, {20, 6}, {80, 6}, {88, 36}}), {wood.dark, wood.deep, wood.deep, wood.deep});
    canvas.fill(Path::ellipse({50, 42}, 46, 30),
                Ink::radial({50, 42}, 46, {rgb(0xFFF6C0), rgb(0xFFE27A, 190), rgb(0xFFD050, 0)}));
    for (double x : {26.0, 40.0, 54.0, 68.0})
      part(Path::ellipse({x + 3, 40 + std::fabs(50 - x) * 0.12}, 9, 6), toneOf("gold"));
  } else {
    part(Path()
             .moveTo({10, 46})
             .curveTo({10, 10}, {24, 10}, {32, 10})
             .lineTo({68, 10})
             .curveTo({76, 10}, {90, 10}, {90, 46}),
         wood);
    for (double x : {18.0, 72.0}) part(Path::roundRect({x, 11, 10, 35}, 2), metal);
  }
  part(Path::roundRect({8, 46, 84, 40}, 5), wood);
  // These bands stand at the same x as those on the closed lid, so they read as one strap; move
  // both together.
  for (double x : {18.0, 72.0}) part(Path::rect({x, 46, 10, 40}), metal);
  // The rim goes over body and bands, and the lock over the rim, so the order of these lines
  // matters.
  part(Path::roundRect({5, 42, 90, 9}, 3), metal);
  part(Path::roundRect({40, 40, 20, 24}, 4), metal);
  canvas.fill(Path::circle({50, 50}, 4), rgb(0x24120A));
  canvas.fill(Path::polygon({{48, 50}, {52, 50}, {53, 59}, {47, 59}}), rgb(0x24120A));
}

void dot(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("silver");
  const Point center{area.width / 2, area.height / 2};
  const double radius = std::min(area.width, area.height) * 0.42;
  canvas.shadow(Path::circle(center, radius), rgb(0x000000, 140), 1.5, {0, 1});
  // A dark disc under a smaller bright one leaves an outline of 16 percent of the radius.
  canvas.fill(Path::circle(center, radius), rgb(0x24120A));
  canvas.fill(Path::circle(center, radius * 0.84), Ink::down(area, {tone.light, tone.base, tone.dark}));
}

void flag(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("green");
  // The cloth starts at 16, where the pole of width 6 around 13 ends. The point at width - 16 cuts
  // the notch into the free end.
  const Path cloth = Path()
                         .moveTo({16, 6})
                         .curveTo({area.width * 0.4, 0}, {area.width * 0.6, 16}, {area.width - 4, 8})
                         .lineTo({area.width - 16, area.height * 0.4})
                         .lineTo({area.width - 4, area.height * 0.72})
                         .curveTo({area.width * 0.6, area.height * 0.84},
                                  {area.width * 0.4, area.height * 0.6}, {16, area.height * 0.72});
  canvas.shadow(cloth, rgb(0x000000, 130), 2, {0, 2});
  // Light and dark alternate across the cloth and make the folds.
  canvas.fill(cloth, Ink::linear({0, 0}, {area.width, 0}, {tone.base, tone.dark, tone.base, tone.dark}));
  canvas.stroke(cloth, 1.6, rgb(0x24120A));
  canvas.fill(Path::line({{13, 4}, {13, area.height - 3}}, 6), rgb(0x24120A));
  canvas.fill(Path::line({{13, 4}, {13, area.height - 3}}, 3.6), toneOf("bronze").base);
}

// One number of a turning wheel.
void wheel(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  // Both ends are darker than the middle, as on a drum that curves away above and below.
  canvas.fill(Path::rect(area),
              Ink::down(area, {rgb(0xB89A6A), rgb(0xFFF6DC), rgb(0xFFF6DC), rgb(0xB89A6A)}));
  drawWord(canvas, order.subject(), area, area.height * 0.72, toneOf("red"));
}

void language(Canvas& canvas, const Order& order) {
  const Rect area = inset(canvas.area(), 2);
  // The first two letters are shown, but the dice take the whole name: "pt_br" and "pt_pt" both
  // read "PT" and can still differ in colour.
  const std::string code = order.name().substr(0, 2);
  Dice dice(order.name());
  // Two separate statements fix which roll is the upper colour. The two may turn out the same.
  const Tone& upper = brightTone(dice);
  const Tone& lower = brightTone(dice);
  const Path path = Path::roundRect(area, 5);
  canvas.fill(path, Ink::down(area, {upper.base, upper.dark, lower.dark, lower.base}));
  drawRim(canvas, path, 1.6, toneOf("gold"));
  std::string text = code;
  for (char& letter : text) letter = char(std::toupper(letter));
  drawWord(canvas, text, area, area.height * 0.6, toneOf("white"));
}

// A stage on the map: a medallion with a landmark.
void stage(Canvas& canvas, const Order& order) {
  static const std::vector<std::string> landmarks{"skull", "swords", "flame", "crown", "shield", "moon",
                                                  "axe",   "claw",   "leaf",  "gem",   "eye",    "flag",
                                                  "frost", "bolt",   "staff", "helmet"};
  std::string name = order.name();
  const bool locked = order.has("locked");
  for (const char* end : {"-locked", "_locked"}) {
    // Both endings have seven characters, and the 7 relies on that; an ending of another length
    // needs its own count.
    if (name.ends_with(end)) name = name.substr(0, name.size() - 7);
  }
  Dice dice(name);
  const Rect area = canvas.area();
  const Point center{area.width / 2, area.height / 2};
  const double radius = std::min(area.width, area.height) * 0.45;
  const Tone& tone = locked ? toneOf("silver") : brightTone(dice);
  const Path coin = Path::circle(center, radius);
  canvas.shadow(coin, rgb(0x000000, 170), 3, {0, 3});
  canvas.fill(coin, Ink::radial({center.x, center.y * 0.7}, radius * 1.3, {tone.base, tone.dark, tone.deep}));
  const std::string& landmark = landmarks[size_t(dice.below(int(landmarks.size())))];
  const Rect room{center.x - radius * 0.62, center.y - radius * 0.62, radius * 1.24, radius * 1.24};
  // A passed stage shows the check mark in place of its landmark. This is asked before the lock,
  // so a stage that is both passed and locked shows the check, within a silver rim.
  if (order.has("passed")) {
    drawSymbol(canvas, "check", room, toneOf("green"));
  } else {
    drawSymbol(canvas, locked ? "lock" : landmark, room, locked ? toneOf("silver") : toneOf("gold"));
  }
  drawRim(canvas, Path::circle(center, radius * 0.94), 4, toneOf(locked ? "silver" : "gold"));
}

// Ranks 1 to 12 climb through the colours; steps within a colour are shown as jewels.
struct RankLook {
  // The name of a tone, looked up with toneOf by the frame and the plate.
  const char* tone;
  int jewels;
};
RankLook rankLook(const std::string& name) {
  static constexpr RankLook looks[12] = {{"silver", 0}, {"green", 0},  {"green", 1},  {"blue", 0},
                                         {"blue", 1},   {"blue", 2},   {"purple", 0}, {"purple", 1},
                                         {"purple", 2}, {"purple", 3}, {"gold", 0},   {"gold", 1}};
  // Finds where the digits at the end begin. A name made of digits alone works too: nothing else
  // is found, and the largest size_t plus 1 wraps to 0, so the whole name is the number.
  const size_t place = name.find_last_not_of("0123456789") + 1;
  // "rank7" gives 7 and thus purple without jewels. A name without digits at its end counts as
  // rank 1.
  const int rank = place < name.size() ? std::atoi(name.substr(place).c_str()) : 1;
  // Ranks outside the table take its nearest end: 0 looks like 1, and 15 looks like 12.
  return looks[std::clamp(rank, 1, 12) - 1];
}

void rankFrame(Canvas& canvas, const Order& order) {
  const RankLook look = rankLook(order.name());
  const Tone& tone = toneOf(look.tone);
  const Rect all = inset(canvas.area(), 1);
  const double width = all.width * 0.075;
  const double radius = all.width * 0.1;
  Path border = Path::roundRect(all, radius);
  // Cutting out the inside turns the plate into a ring, so the middle of the picture stays
  // unpainted and can show what lies behind.
  border.cut(Path::roundRect(inset(all, width), radius * 0.5));
  canvas.fill(border, rgb(0x1A0E0A));
  // The metal ring is about 1 narrower on both edges, and the dark one below it shows there as an
  // outline.
  Path metal = Path::roundRect(inset(all, 1.1), radius - 1);
  metal.cut(Path::roundRect(inset(all, width - 1), radius * 0.5));
  canvas.fill(metal, Ink::linear({0, 0}, {all.width, all.height},
                                 {tone.light, tone.base, tone.dark, tone.base, tone.light}));
  for (int jewel = 0; jewel < look.jewels; ++jewel) {
    // Centres the row whatever its length: three jewels stand at -2, 0 and 2 widths from the
    // middle, two at -1 and 1. Dividing by 2.0 keeps the half that whole numbers would lose.
    const Point at{all.x + all.width / 2 + (jewel - (look.jewels - 1) / 2.0) * width * 2,
                   all.y + all.height - width * 0.7};
    canvas.fill(Path::star(at, width * 1.15, width * 0.7, 4), rgb(0x1A0E0A));
    canvas.fill(Path::star(at, width * 0.85, width * 0.5, 4), tone.light);
  }
}

void rankPlate(Canvas& canvas, const Order& order) {
  const RankLook look = rankLook(order.name());
  const Tone& tone = toneOf(look.tone);
  const Rect area = inset(canvas.area(), 1);
  const double radius = area.height * 0.3;
  canvas.fill(Path::roundRect(area, radius), rgb(0x1A0E0A));
  // Each layer takes its inset off the radius as well, so the rounded corners stay parallel.
  canvas.fill(Path::roundRect(inset(area, 1), radius - 1),
              Ink::down(area, {tone.light, tone.base, tone.dark}));
  const Rect inner = inset(area, 3);
  canvas.fill(Path::roundRect(inner, radius - 3),
              Ink::down(inner, {mix(tone.dark, tone.deep, 0.3), mix(tone.dark, tone.deep, 0.8)}));
  for (int jewel = 0; jewel < look.jewels; ++jewel) {
    // The jewels start 12 from the right and go left in steps of 11, which leaves the left part of
    // the plate free the longest.
    canvas.fill(Path::star({area.width - 12 - jewel * 11.0, area.y + area.height / 2}, 5, 2.6, 4),
                tone.light);
  }
}

// Something that flies to the right.
void missile(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("orange");
  const double middle = area.height / 2;
  if (order.has("bolt")) {
    const double radius = area.height * 0.36;
    // The head is half a height from the right edge and its glow has just that radius, so the glow
    // touches the edge without being cut.
    const Point head{area.width - area.height * 0.5, middle};
    const Path tail = Path()
                          .moveTo({1, middle})
                          .curveTo({area.width * 0.4, middle - radius * 0.7},
                                   {head.x - radius, middle - radius}, {head.x, middle - radius})
                          .lineTo({head.x, middle + radius})
                          .curveTo({head.x - radius, middle + radius},
                                   {area.width * 0.4, middle + radius * 0.7}, {1, middle});
    // The tail fades to nothing at its far left end. The head is painted over its blunt right end
    // and hides it.
    canvas.fill(tail, Ink::linear({0, 0}, {head.x, 0},
                                  {faded(tone.base, 0), faded(tone.base, 0.6), faded(tone.base, 0.7)}));
    canvas.fill(Path::circle(head, area.height * 0.5),
                Ink::radial(head, area.height * 0.5,
                            {rgb(0xFFFFFF), tone.light, faded(tone.base, 0.7), faded(tone.base, 0)}));
    return;
  }
  const bool spear = order.has("spear");
  const double point = spear ? 20 : 12;
  // An arrow's shaft starts at 9 to leave room for the feathers; a spear has none and starts at 4.
  const Path shaft =
      Path::line({{spear ? 4.0 : 9.0, middle}, {area.width - point, middle}}, spear ? 3.4 : 2.4);
  // The tip begins 2 before the shaft ends, so no gap opens between them.
  const Path tip = Path::polygon(
      {{area.width - point - 2, middle - 4}, {area.width - 2, middle}, {area.width - point - 2, middle + 4}});
  canvas.stroke(shaft, 2, outlineColor);
  canvas.fill(shaft, rgb(0x9A6236));
  canvas.stroke(tip, 2, outlineColor);
  canvas.fill(tip, rgb(0xD4DCE6));
  if (spear) return;
  for (double side : {-1.0, 1.0}) {
    const Path feather =
        Path::polygon({{3, middle + side * 5}, {12, middle + side * 5}, {16, middle}, {8, middle}});
    canvas.stroke(feather, 1.6, outlineColor);
    canvas.fill(feather, tone.base);
  }
}

// A ship of spirits that sails over the field.
void ship(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("blue");
  // The scale follows the width alone, on a grid 110 wide. The mist reaches down to 99, so a
  // picture has to be about nine tenths as high as it is wide to hold the whole ship.
  const double unit = area.width / 110;
  canvas.setTransform({unit, 0, 0, unit, 0, 0});
  const auto part = [&](const Path& path, Color4 color) {
    canvas.stroke(path, 3, rgb(0x1A2430));
    canvas.fill(path, Ink::down(path.bounds(), {lighter(color, 0.4), color}));
  };
  // The hull comes before the masts, whose feet at 62 reach down into it.
  part(Path::polygon({{6, 62}, {104, 58}, {88, 92}, {22, 92}}), tone.dark);
  for (double mast : {34.0, 70.0}) {
    part(Path::rect({mast - 1.5, 8, 3, 54}), tone.deep);
    part(Path()
             .moveTo({mast + 2, 12})
             .curveTo({mast + 28, 20}, {mast + 28, 44}, {mast + 2, 52})
             .straightened(),
         tone.light);
  }
  // The mist is painted last and veils the keel, so the ship seems to float.
  canvas.fill(Path::ellipse({55, 92}, 50, 7),
              Ink::radial({55, 92}, 50, {rgb(0xFFFFFF, 150), rgb(0xFFFFFF, 0)}));
}

// The game's coat of arms.
void crest(Canvas& canvas, const Order& order) {
  const Rect area = canvas.area();
  const Tone& tone = order.tone("gold");
  const double high = area.height;
  const Point center{area.width / 2, high / 2};
  canvas.fill(Path::ellipse(center, high * 0.9, high * 0.5),
              Ink::radial(center, high * 0.7, {faded(tone.light, 0.45), faded(tone.base, 0)}));
  for (double sign : {-1.0, 1.0}) {
    // Counts down so that the shortest feather, 0.47 of the height, comes first and the longest,
    // 0.95, lies on top. The turn changes by 13 degrees from one to the next, from -27 to 25,
    // mirrored for the other wing.
    for (int feather = 4; feather >= 0; --feather) {
      const double length = high * (0.95 - feather * 0.12);
      // Sizes are taken from the height and not from the width, so the picture has to be about
      // twice as wide as high to hold both wings.
      const Point root{center.x + sign * high * 0.16, high * 0.64};
      const Path quill = Path()
                             .moveTo(root)
                             .curveTo(root + Point{sign * length * 0.4, -high * 0.22},
                                      root + Point{sign * length * 0.8, -high * 0.2},
                                      root + Point{sign * length, -high * 0.16})
                             .curveTo(root + Point{sign * length * 0.7, high * 0.06},
                                      root + Point{sign * length * 0.3, high * 0.12}, root);
      const Path placed = quill.turned(-sign * (25 - feather * 13), root).straightened();
      canvas.stroke(placed, 2.4, rgb(0x4A2A10));
      canvas.fill(placed,
                  Ink::linear(root, root + Point{sign * length, 0}, {tone.dark, tone.base, tone.light}));
    }
  }
  // Swords, shield and crown cover one another in this order, and the three hide the roots of the
  // wings.
  drawSymbol(canvas, "swords", {center.x - high * 0.42, high * 0.04, high * 0.84, high * 0.84}, tone);
  drawSymbol(canvas, "shield", {center.x - high * 0.3, high * 0.2, high * 0.6, high * 0.7},
             toneOf(order.has("red") ? "blue" : "red"));
  drawSymbol(canvas, "crown", {center.x - high * 0.14, high * 0.03, high * 0.28, high * 0.24}, toneOf("red"));
}

}  // namespace

void drawWord(Canvas& canvas, std::string_view text, const Rect& area, double size, const Tone& tone) {
  // The outline grows with the letters within limits: size 20 gives 1.5, size 10 is raised to 0.9,
  // and size 44 is held at 3.
  const double outline = std::clamp(size * 0.075, 0.9, 3.0);
  // The colours run over a band as high as the letters, in the middle of the area: size 40 in a
  // height of 100 takes 30 to 70. Over the whole area, small letters would show a narrow slice of
  // the gradient.
  const Rect letters{area.x, area.y + (area.height - size) / 2, area.width, size};
  canvas.text(
      text, area, size,
      Ink::down(letters, {lighter(tone.light, 0.3), tone.light, tone.base, mix(tone.base, tone.dark, 0.4)}),
      mix(tone.deep, rgb(0x1E0E0A), 0.4), outline);
}

// The list is built at the first call and kept, so the reference stays good. A new painter can be
// reached from outside once it has an entry here.
const std::vector<NamedPainter>& markPainters() {
  static const std::vector<NamedPainter> painters{
      {"symbol", symbol}, {"word", word},           {"said", said},
      {"digit", digit},   {"item", item},           {"skill", skill},
      {"medal", medal},   {"chest", chest},         {"dot", dot},
      {"flag", flag},     {"wheel", wheel},         {"language", language},
      {"stage", stage},   {"rankframe", rankFrame}, {"rankplate", rankPlate},
      {"crest", crest},   {"missile", missile},     {"ship", ship}};
  return painters;
}

}  // namespace engine::art
