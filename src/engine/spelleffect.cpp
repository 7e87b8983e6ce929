/*
 * Paints what skills look like out of a few stamps that are moved, turned, stretched and faded
 * anew for each moment. readSigns turns art/effects.txt into a map of signs, and spellPicture
 * finds the sign for a resource name and wraps it in a picture. The picture's draw picks one
 * routine by its way, and that routine works out places and sizes from the sign and the share of
 * the time gone by. The routines keep nothing between two moments, so a picture can be drawn at
 * whatever share is asked for.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <sstream>

#include "engine/art/painter.h"
#include "engine/moving.h"
#include "engine/stamp.h"
#include "host/fromfiles.h"
#include "host/listfile.h"
#include "host/spelling.h"

namespace engine {
namespace {

constexpr double turnAround = 2 * std::numbers::pi;
constexpr double heroHeight = 100;  // units of the painted figures
constexpr double flatness = 0.4;    // of circles on the ground

// The sign of one skill, from the list art/effects.txt.
struct Sign {
  // Above 0 and at most 10, since readSigns turns other widths away. Routines divide by the radius
  // that comes from it, so it must not be 0.
  double width = 1;  // in heroes' heights
  std::string way;
  // One of the shapes below, or a symbol with its tone behind a colon, as in "drop:blue".
  std::string thing;
  Color4 color;
  Color4 thingColor;  // symbols are painted in their colour, the other shapes get it when they are drawn
  std::string sound;
  bool heavy = false;
  bool everyday = false;  // smaller and sooner over than an ultimate
};

// What a skill sounds like, by what it shows or else by its colour.
std::string soundOfSign(const std::string& thing, const std::string& color) {
  static const std::map<std::string, std::string> sounds{
      {"flame", "fire"},      {"shard", "ice"},     {"bolt", "lightning"}, {"plus", "heal"},
      {"slash", "sword"},     {"puff", "wind"},     {"frost", "ice"},      {"drop", "water"},
      {"leaf", "wind"},       {"red", "fire"},      {"orange", "fire"},    {"blue", "water"},
      {"white", "ice"},       {"green", "heal"},    {"brown", "earth"},    {"bronze", "earth"},
      {"purple", "darkness"}, {"night", "darkness"}};
  // The thing goes before the colour: a red puff sounds of wind, but a red glow, which has no
  // entry of its own, of fire.
  for (const std::string& word : {thing, color}) {
    if (const auto found = sounds.find(word); found != sounds.end()) return found->second;
  }
  return "magic";
}

const std::vector<std::string> shapes{"glow", "ring", "spark", "slash", "flame",   "shard",
                                      "bolt", "ray",  "puff",  "plus",  "tentacle"};

bool isSymbol(const std::string& thing) {
  return std::find(shapes.begin(), shapes.end(), thing) == shapes.end();
}

// A number from 0 up to 1 for each of many things, evenly spread however many there are.
double spread(int index, double seed = 0) {
  // Each step adds the golden ratio and keeps the fraction, so a new value falls into a wide gap
  // between the earlier ones: 0, 0.618, 0.236, 0.854. The same index gives the same value at each
  // moment, which keeps a thing in its place while it moves.
  return std::fmod(index * 0.618034 + seed, 1);
}

// How far something has come that begins late in the action and takes a part of it.
double progress(double share, double begin, double length) {
  // Stays 0 before the beginning and 1 after the end: progress(0.5, 0.2, 0.6) is 0.5. The
  // beginning may be negative, for what is under way at share 0, but the length must not be 0.
  return std::clamp((share - begin) / length, 0.0, 1.0);
}

// What a skill with a sign of its own looks like.
class SpellPicture : public MovingPicture {
 public:
  // The way given here is the place's word or, at the point, the sign's own. The methods branch on
  // it, while sign.way remains what the list says.
  SpellPicture(const Sign& sign, std::string way) : sign(sign), way(std::move(way)) {}

  // The caster calls while the skill gathers. Everyday blows are heard from whoever strikes and is struck.
  ActionSound soundOf(std::string_view) const override {
    return {way == "launch" || way == "blow" || way == "buff" ? "" : sign.sound};
  }

  // This and coversField hold only for the picture at the point, the one that gets the sign's own
  // way. The words launch, impact, buff and blow are not among the ways, so they never match.
  bool isHeavy() const override { return sign.heavy && way == sign.way; }
  bool coversField() const override { return way == sign.way && way != "line" && sign.width >= 7; }

  double secondsOf(std::string_view) const override {
    if (way == "impact" || way == "blow") return impactSeconds;
    if (way == "line" && sign.thing == "shard") return 2.2;  // ice stays
    return sign.everyday && way != "launch" ? 0.7 : 1;
  }

  void draw(Renderer& renderer, const Transform& transform, Color4 tint, const std::string&,
            const Moment& moment) override {
    Sheet sheet{renderer, transform * stretch(gridSteps, gridSteps), tint, sign};
    const double share = moment.share;
    // Half the width, in units of the figures: a sign two heroes wide has a radius of 100.
    const double radius = sign.width * heroHeight / 2;
    if (way == "launch") {
      gather(sheet, share);
    } else if (way == "impact") {
      impact(sheet, share);
    } else if (way == "blow") {
      blow(sheet, share);
    } else if (way == "buff") {
      last(sheet, share);
    } else {
      // at() would throw for an unknown word, but readSigns has checked each way against the names
      // of this same table.
      ways().at(way)(sheet, share, radius);
    }
  }

  // The words for how a sign shows where the skill strikes.
  static std::vector<std::string> wayNames() { return host::keysOf(ways()); }

 private:
  // Where the parts of one moment are drawn: units of the figures, y up from the ground.
  struct Sheet {
    Renderer& renderer;
    Transform place;
    Color4 tint;
    const Sign& sign;

    void shape(const std::string& name, double x, double y, double width, double height, double degrees,
               Color4 color, double opacity) {
      // The tint darkens each channel, so 200 under a tint of 128 becomes 100. The alpha is the
      // tint's alone, and the opacity comes on top of it through faded.
      const Color4 tinted{uint8_t(color.r * tint.r / 255), uint8_t(color.g * tint.g / 255),
                          uint8_t(color.b * tint.b / 255), tint.a};
      const double stampSize = 100;
      // Read from the right: the stamp is stretched about its middle, then turned, then moved. In
      // another order a flat shape would be skewed by its turn, or swing around the origin.
      effectStamp(name).draw(
          renderer, place * shift(x, y) * turn(degrees) * stretch(width / stampSize, height / stampSize),
          faded(tinted, opacity));
    }
    // The thing that the sign is about.
    void thing(double x, double y, double size, double degrees, double opacity) {
      // Shrinks the glow as well, which is measured from the size: 30 becomes 21, with a glow of
      // 35.7. The glow is drawn first so that it lies behind the thing.
      if (sign.everyday) size *= 0.7;
      shape("glow", x, y, size * 1.7, size * 1.7, 0, sign.color, opacity * 0.7);
      shape(sign.thing, x, y, size, size, degrees, sign.thingColor, opacity);
      // Fire burns brightest inside.
      if (sign.thing == "flame")
        shape("flame", x, y - size * 0.15, size * 0.55, size * 0.55, degrees, rgb(0xFFF2A8), opacity);
    }
    void groundRing(double x, double y, double size, double opacity) {
      // A circle on the ground seen aslant: 200 wide is 80 high.
      shape("ring", x, y, size, size * flatness, 0, sign.color, opacity);
    }
  };

  using Ways = std::map<std::string, void (*)(Sheet& sheet, double share, double radius)>;
  // Serves both draw and, through wayNames, the check of the list, so a way added here is at once
  // allowed in art/effects.txt. Two entries need a wrapper: line measures its whole length, not
  // half of it, and slash has a fourth parameter whose default does not go along with a function
  // pointer.
  static const Ways& ways() {
    static const Ways all{{"rain", rain},
                          {"rise", rise},
                          {"wave", wave},
                          {"line", [](Sheet& sheet, double share, double radius) { line(sheet, share, radius * 2); }},
                          {"drop", drop},
                          {"stand", stand},
                          {"swirl", swirl},
                          {"slash", [](Sheet& sheet, double share, double radius) { slash(sheet, share, radius); }},
                          {"burst", burst}};
    return all;
  }

  // Share of the time at which the dropped thing lands. Its fall ends and the ring on the ground
  // begins here, so both are measured from this one number.
  static constexpr double dropLands = 0.08;

  // Full until two thirds of the time are over, then evenly down to nothing at the end: 0.3 at a
  // share of 0.9.
  static double fade(double share) { return std::min(1.0, (1 - share) * 3); }

  // Things circle in on the caster and are there, with a flash, when he strikes.
  static void gather(Sheet& sheet, double share) {
    constexpr int count = 6;
    // The origin is the middle of the caster, so the ground lies half a height below. The ring
    // tightens from 180 to 105.
    sheet.groundRing(0, -heroHeight / 2, 150 * (1.2 - share * 0.5), 1);
    sheet.shape("glow", 0, 0, 170, 190, 0, sheet.sign.color, 0.5 + 0.4 * share);
    // Nothing until 0.85, then up to 1 at the very end. The white flash grows by it while the
    // circling things fade by it, so they vanish into the flash.
    const double strike = progress(share, 0.85, 0.15);
    sheet.shape("glow", 0, 20, 260 * strike, 260 * strike, 0, rgb(0xFFFFFF), strike);
    for (int i = 0; i < count; ++i) {
      const double angle = (double(i) / count + share * 0.8) * turnAround;
      // The circle narrows from 85 to 25.5 while each thing goes eight tenths of a turn and rises
      // by 25.
      const double way = 85 * (1 - share * 0.7);
      sheet.thing(std::cos(angle) * way, std::sin(angle) * way * 0.75 + share * 25, 30, 0, 1 - strike);
    }
  }

  // Around the middle of whoever the skill protects or strengthens, for as long as it does. It begins anew
  // each second, so everything comes round to where the next thing was.
  static void last(Sheet& sheet, double share) {
    // One full swing in the time of the picture, so it is 0 at both ends and the repetition shows
    // no jump.
    const double breath = std::sin(share * turnAround);
    if (sheet.sign.way == "stand" || sheet.sign.way == "wave") {
      // Many have it, so it is small, and above their health.
      sheet.thing(0, 106 + 3 * breath, 32, 0, 1);
      return;
    }
    sheet.groundRing(0, -heroHeight / 2, 120, 0.9);
    if (sheet.sign.thing == "shard") {
      constexpr int quills = 14;
      for (int i = 0; i < quills; ++i) {
        const double angle = double(i) / quills * turnAround;
        // Neighbours breathe against each other, between 47 and 53 from the middle. The number of
        // quills must be even, or two that move alike would meet where the circle closes.
        const double way = 50 + (i % 2 ? 3 : -3) * breath;
        sheet.shape("shard", std::cos(angle) * way, std::sin(angle) * way, 50, 50,
                    90 - angle / turnAround * 360, darker(sheet.sign.thingColor, 0.3), 1);
      }
      return;
    }
    constexpr int count = 5;
    for (int i = 0; i < count; ++i) {
      const double angle = (i + share) / count * turnAround;
      // The upper half of the flat orbit counts as the far side, and what is there is shown
      // faintly, as if the body stood before it.
      const bool behind = std::sin(angle) > 0;
      sheet.thing(std::cos(angle) * 62, std::sin(angle) * 20, 30, 0, behind ? 0.4 : 1);
    }
  }

  // On the middle of whoever is struck, in the way of the sign.
  static void impact(Sheet& sheet, double share) {
    // The way of the sign, not that of the picture, which is "impact" whenever this is called.
    const std::string& way = sheet.sign.way;
    if (way == "slash") {
      // Here the origin is the middle of the body, so the strokes are centred on 0 and not on half
      // a hero's height above the ground.
      slash(sheet, share, 45, 0);
    } else if (way == "rain" || way == "drop") {
      constexpr double landing = 0.22, high = 170;
      const double fall = progress(share, 0, landing);
      sheet.shape("ray", 0, 0, 90, 2 * high, 0, sheet.sign.color, 1 - progress(share, landing, 0.4));
      // A bolt does not fall. It stands there from the first moment, and its sparks fly at once.
      if (sheet.sign.thing == "bolt") {
        sheet.shape("bolt", 0, high / 2, 90, high * 1.3, 0, rgb(0xFFFFFF), 1 - progress(share, 0.3, 0.3));
        scatter(sheet, share);
      } else if (fall < 1) {
        sheet.thing(0, (1 - fall) * high, 50, 0, 1);
      } else {
        // The scattering starts from its own 0 at the landing: at a share of 0.61 it is halfway
        // through. With the plain share its things would appear already far out.
        scatter(sheet, progress(share, landing, 1 - landing));
      }
    } else {
      scatter(sheet, share);
    }
  }

  static void blow(Sheet& sheet, double share) {
    sheet.shape("glow", 0, 0, 80, 80, 0, sheet.sign.color, 0.8 * fade(share));
    for (int i = 0; i < 4; ++i) {
      const double angle = (i / 4.0 + 0.1) * turnAround;
      // The root makes them burst away and then slow down: at a quarter of the time they have gone
      // half their way, from 15 to 30 of 45.
      const double way = 15 + 30 * std::sqrt(share);
      const double x = std::cos(angle) * way, y = std::sin(angle) * way;
      // Symbols give way to sparks in the sign's colour. A symbol's name carries its tone by now,
      // as in "drop:blue", and still is none of the shapes.
      if (isSymbol(sheet.sign.thing)) {
        sheet.shape("spark", x, y, 26, 26, 0, sheet.sign.color, fade(share));
      } else {
        sheet.thing(x, y, 22, 0, fade(share));
      }
    }
    flash(sheet, share, 50);
  }

  static void flash(Sheet& sheet, double share, double size) {
    sheet.shape("glow", 0, 0, size, size, 0, rgb(0xFFFFFF), 1 - progress(share, 0, 0.4));
  }

  // A few things fly off a body without hiding it: large ones off a single victim, small ones at each hit of
  // a volley.
  static void scatter(Sheet& sheet, double share) {
    constexpr int count = 5;
    const double width = sheet.sign.width;
    // Widths above 2 get 1, those above 1.2 up to and including 2 get 1.4, and narrower ones 0.8.
    // The middle group thus flies out to 105, the narrow one only to 60.
    const double strength = width > 2 ? 1 : width > 1.2 ? 1.4 : 0.8;
    const double way = (25 + 50 * std::sqrt(share)) * strength;
    const double seen = 1 - progress(share, 0.5, 0.5);
    sheet.shape("glow", 0, 0, 120 * strength, 120 * strength, 0, sheet.sign.color, 0.7 * (1 - share));
    flash(sheet, share, 70 * strength);
    for (int i = 0; i < count; ++i) {
      const double angle = (i + 0.25) / count * turnAround;
      sheet.thing(std::cos(angle) * way, std::sin(angle) * way, 26 * strength, share * 90 * (i % 2 ? 1 : -1),
                  seen);
    }
  }

  static void rain(Sheet& sheet, double share, double radius) {
    // Grows with the area to fill: a radius of 100 gives 9 things, one of 300 gives 16.
    const int count = 6 + int(radius / 30);
    if (sheet.sign.thing == "bolt") {
      sheet.shape("glow", 0, 200, 1800, 500, 0, rgb(0xFFFFFF), 0.9 * (1 - progress(share, 0, 0.2)));
    }
    for (int i = 0; i < count; ++i) {
      const double x = (spread(i) * 2 - 1) * radius;
      // Place, depth and beginning take different multiples of the index, so that they do not run
      // along together in a visible pattern. The depth stops at 110 to either side, however wide
      // the sign.
      const double ground = (spread(i * 3, 0.4) * 2 - 1) * std::min(radius * flatness, 110.0);
      // The first have come down when the skill strikes.
      const double begin = std::max(-0.3, spread(i * 2, 0.1) * 0.8 - 0.55);
      // Begins lie between -0.3 and 0.25. A thing that begins at -0.3 is down at share 0, and the
      // latest lands by 0.55 and has splashed out by 0.8, so nothing is cut off at the end.
      const double fall = progress(share, begin, 0.3);
      const double splash = progress(share, begin + 0.3, 0.25);
      if (fall > 0 && fall < 1)
        sheet.thing(x, ground + (1 - fall) * 260 + 20, 46, 0, std::min(1.0, fall * 4));
      if (splash > 0 && splash < 1) {
        sheet.groundRing(x, ground, 30 + 60 * splash, 1 - splash);
        sheet.thing(x, ground + 18, 46 * (1 - splash), 0, 1 - splash);
      }
    }
  }

  static void rise(Sheet& sheet, double share, double radius) {
    const int count = 6 + int(radius / 35);
    sheet.groundRing(0, 0, radius * 2 * std::sqrt(share), fade(share));
    for (int i = 0; i < count; ++i) {
      const double angle = spread(i) * turnAround;
      // The root spreads the things evenly over the area of the circle. Without it they would
      // crowd in the middle.
      const double way = std::sqrt(spread(i * 2, 0.3)) * radius * 0.9;
      // Up and down again in half a wave. Things further out begin later, at most 0.27 late, and
      // with 0.7 for the movement the last is down before the end. One at half the radius starts
      // at 0.15 and is highest at 0.5.
      const double up = std::sin(progress(share, way / radius * 0.3, 0.7) * turnAround / 2);
      if (up <= 0) continue;
      sheet.shape("puff", std::cos(angle) * way, std::sin(angle) * way * flatness, 50, 24, 0,
                  darker(sheet.sign.color, 0.3), 0.7 * up);
      if (sheet.sign.thing == "tentacle") {
        // Stamps have their origin in the middle, so half the height is added below to keep the
        // foot on the ground while the tentacle grows.
        const double high = 130 * up;
        sheet.shape("tentacle", std::cos(angle) * way, std::sin(angle) * way * flatness + high / 2, 80, high,
                    std::sin(share * 12 + i) * 8, sheet.sign.thingColor, std::min(1.0, up * 3));
        continue;
      }
      sheet.thing(std::cos(angle) * way, std::sin(angle) * way * flatness + up * 55 - 15, 30 + 30 * up, 0,
                  up);
    }
  }

  static void wave(Sheet& sheet, double share, double radius) {
    constexpr int count = 10;
    for (double late : {0.0, 0.15, 0.3}) {
      // The rings set out one after another and take 0.7 each, so the third arrives exactly at the
      // end. A ring that has arrived is faded out fully.
      const double part = progress(share, late, 0.7);
      sheet.groundRing(0, 0, radius * 2 * part, fade(part) * (1 - late));
    }
    const double way = radius * 0.9 * progress(share, 0, 0.8);
    for (int i = 0; i < count; ++i) {
      const double angle = (i + 0.5) / count * turnAround;
      const double hop = std::abs(std::sin(share * 9 + i)) * 16;
      sheet.thing(std::cos(angle) * way, std::sin(angle) * way * flatness + 18 + hop, 42, 0, fade(share));
    }
  }

  static void line(Sheet& sheet, double share, double length) {
    const int count = 4 + int(length / 80);
    // The tip reaches the far end after about a third of the time and waits there. What spans the
    // way is centred on half of it, so that its near end stays at the origin.
    const double head = length * progress(share, 0, 0.35);
    if (sheet.sign.thing == "ray") {
      sheet.shape("beam", head / 2, 45, head, 70, 0, sheet.sign.color, fade(share));
      sheet.shape("beam", head / 2, 45, head, 26, 0, rgb(0xFFFFFF), fade(share));
      sheet.shape("glow", head, 45, 120, 120, 0, sheet.sign.color, fade(share));
      return;
    }
    if (sheet.sign.thing == "shard") {
      for (int i = 1; i <= 2 * count; ++i) {
        const double way = i / (2.0 * count);
        // The shards come up in turn from near to far: the last begins at 0.2 and is grown at
        // 0.28.
        const double up = progress(share, way * 0.2, 0.08);
        const double size = (50 + 30 * spread(i)) * up;
        // Half the size sets a shard on its foot. The foot lies up to 20 above or below the line,
        // so that they do not stand in one row.
        if (up > 0) sheet.thing(length * way, size / 2 + spread(i, 0.3) * 40 - 20, size, 0, fade(share));
      }
      return;
    }
    if (sheet.sign.thing == "ring") {
      for (int i = 1; i <= count; ++i)
        sheet.shape("ring", head * i / count, 50, 20 + 50.0 * i / count, 50 + 110.0 * i / count, 0,
                    sheet.sign.color, fade(share));
      return;
    }
    sheet.shape("glow", head / 2, 35, head * 1.2, 130, 0, sheet.sign.color, fade(share));
    sheet.shape("glow", head / 2, 35, head * 1.1, 50, 0, rgb(0xFFFFFF), 0.8 * fade(share));
    for (int i = 0; i < count; ++i) {
      // Counted from 1, so that the last thing rides on the tip and none stays at the origin.
      // Sizes grow towards the tip, up to 60.
      const double x = head * (i + 1) / count;
      const double size = 34 + 26.0 * (i + 1) / count;
      sheet.thing(x, 35 + std::sin(i * 2.1 + share * 8) * 22, size, 0, fade(share));
    }
  }

  static void drop(Sheet& sheet, double share, double radius) {
    const double fall = progress(share, 0, dropLands);
    const double after = progress(share, dropLands, 1 - dropLands);
    // Until the landing the ring has neither size nor opacity.
    sheet.groundRing(0, 0, radius * 2.4 * std::sqrt(after), after > 0 ? 1 - after : 0);
    sheet.shape("ray", 0, 60, radius * 1.5, 320, 0, sheet.sign.color, 0.8 * fade(share));
    // The square makes the fall gather speed: halfway through its time the thing is still 165 of
    // 220 above its resting place. It straightens from a tilt of 50 degrees as it lands, and is
    // gone at 0.6.
    sheet.thing(0, radius * 0.6 + (1 - fall * fall) * 220, radius * 1.3, (1 - fall) * -50,
                1 - progress(share, 0.35, 0.25));
  }

  static void stand(Sheet& sheet, double share, double radius) {
    // Above the heads, so that faces stay in sight.
    constexpr int rays = 12;
    constexpr double height = 170;
    const double grown = std::sqrt(progress(share, 0, 0.4));
    // Held to 90 so that wide signs do not fill the picture: a radius of 100 gives 80, and from
    // 112.5 on it no longer grows.
    const double size = std::min(radius * 0.8, 90.0);
    for (int i = 0; i < rays; ++i) {
      sheet.shape("ray", 0, height, size * 3 * grown, size * 3 * grown, i * 360.0 / rays + share * 40,
                  sheet.sign.color, (i % 2 ? 0.5 : 0.9) * fade(share));
    }
    sheet.groundRing(0, 0, radius * 2 * grown, fade(share));
    sheet.thing(0, height, size * grown, 0, fade(share));
  }

  static void swirl(Sheet& sheet, double share, double radius) {
    const int count = radius < heroHeight ? 5 : 9;  // few enough to see who stands inside
    sheet.groundRing(0, 0, radius * 2, fade(share));
    for (int i = 0; i < count; ++i) {
      // Runs from 0 to 1 and starts again at the ground. The opacity below is 0 at both ends,
      // which hides the jump back down.
      const double up = std::fmod(double(i) / count + share * 0.8, 1);
      const double angle = up * 2 * turnAround + i;
      sheet.thing(std::cos(angle) * radius * (0.5 + up * 0.5), up * 120 + std::sin(angle) * radius * 0.2, 34,
                  0, std::sin(up * turnAround / 2) * fade(share));
    }
  }

  static void slash(Sheet& sheet, double share, double radius, double middle = heroHeight * 0.5) {
    constexpr int blows = 3;
    for (int i = 0; i < blows; ++i) {
      // The strokes begin at 0, 0.2 and 0.4 and last 0.5 each, so they overlap and the last is
      // over at 0.9. One that has not begun or is over is skipped, as a part of 0 would show it in
      // full.
      const double part = progress(share, i * 0.2, 0.5);
      if (part <= 0 || part >= 1) continue;
      const double degrees = i * 110 - 30 + part * 60;
      sheet.shape("slash", 0, middle, radius * 2, radius * 2, degrees, sheet.sign.color, 1 - part);
      const double angle = (part * 0.5 + i / double(blows)) * turnAround;
      sheet.thing(std::cos(angle) * radius * 0.7, middle + std::sin(angle) * radius * 0.4, 50, degrees,
                  1 - part);
    }
  }

  static void burst(Sheet& sheet, double share, double radius) {
    constexpr int count = 8;
    const double way = std::sqrt(share) * radius;
    // Glow and flash stop growing with the radius, at 200 and at 90 before the swelling, while the
    // flying things still go out to the full radius.
    const double glow = std::min(radius * 2.2, 200.0);
    sheet.shape("glow", 0, 25, glow, glow, 0, sheet.sign.color, 1 - progress(share, 0, 0.4));
    const double flash = std::min(radius, 90.0) * (0.8 + share);
    sheet.shape("glow", 0, 25, flash, flash, 0, rgb(0xFFFFFF), 1 - progress(share, 0, 0.3));
    for (int i = 0; i < count; ++i) {
      const double angle = (i + 0.3) / count * turnAround;
      sheet.thing(std::cos(angle) * way, 25 + std::sin(angle) * way * 0.7, 26 + radius * 0.12,
                  share * 120 * (i % 2 ? 1 : -1), fade(share));
    }
  }

  // Only a reference: the sign belongs to the map that spellPicture reads, and that must outlive
  // the picture.
  const Sign& sign;
  std::string way;
};

std::map<std::string, Sign, std::less<>> readSigns() {
  constexpr double widest = 10;
  const std::vector<std::string> ways = SpellPicture::wayNames(), tones = art::toneNames();
  std::vector<std::string> things = art::symbolNames();
  things.insert(things.end(), shapes.begin(), shapes.end());
  std::map<std::string, Sign, std::less<>> signs;
  for (host::ListFile list("art/effects.txt"); list.next();) {
    const std::string name = list.word(), width = list.word();
    // The third word holds the look: "rain:ring,blue!" is the way rain, the thing ring, the colour
    // blue and, by its mark, heavy. The mark must come off before the colour is looked up.
    std::istringstream look(list.word());
    Sign sign;
    std::string color;
    std::getline(look, sign.way, ':');
    std::getline(look, sign.thing, ',');
    look >> color;
    // What is no number becomes 0, which the check of the range below turns away.
    sign.width = host::numberIn(width).value_or(0);
    sign.heavy = color.ends_with('!');
    if (sign.heavy) color.pop_back();
    std::string mistake = host::notKnown(sign.way, "way", ways);
    if (mistake.empty()) mistake = host::notKnown(sign.thing, "thing to show", things);
    if (mistake.empty()) mistake = host::notKnown(color, "colour", tones);
    if (sign.width <= 0 || sign.width > widest) mistake = "\"" + width + "\" is no width from 0 to 10";
    if (!mistake.empty()) {
      list.complain(mistake);
      continue;
    }
    // Only a complaint: the later line replaces the earlier one. A faulty line, in contrast, is
    // left out and the rest of the list still counts.
    if (signs.contains(name)) list.complain(name + " has a line already");
    if (const std::string more = list.word(); !more.empty())
      list.complain("nothing follows the colour, but \"" + more + "\" does");
    sign.everyday = name.find("_atk") != std::string::npos;
    // Must come before the tone is added to a symbol's name, for the sounds are listed under the
    // bare word.
    sign.sound = soundOfSign(sign.thing, color);
    const art::Tone& tone = art::toneOf(color);
    sign.color = mix(tone.light, tone.base, 0.4);
    // What has a body must stand out from the glow around it.
    const bool solid =
        sign.thing == "flame" || sign.thing == "shard" || sign.thing == "puff" || sign.thing == "tentacle";
    sign.thingColor = solid ? tone.base : tone.light;
    // Symbols have their colours painted in, so the tone goes into the name and the tint becomes
    // white, which changes nothing.
    if (isSymbol(sign.thing)) {
      sign.thing += ":" + color;
      sign.thingColor = rgb(0xFFFFFF);
    }
    signs[name] = sign;
  }
  return signs;
}

}  // namespace

std::shared_ptr<MovingPicture> spellPicture(std::string_view resource) {
  static host::FromFiles read(readSigns);
  const auto& signs = read.get();
  for (std::string_view place : {"launch", "impact", "point", "buff"}) {
    const std::string beginning = "eff_" + std::string(place) + "_";
    if (!resource.starts_with(beginning)) continue;
    const std::string name(resource.substr(beginning.size()));
    // A line for this place alone, such as one beginning with "impact_", goes before the line for
    // the skill as a whole.
    const auto own = signs.find(std::string(place) + "_" + name);
    const auto found = own != signs.end() ? own : signs.find(name);
    if (found == signs.end()) {
      // His everyday magic looks like the first of his signs.
      const auto first = signs.lower_bound(name + "_");
      // Signs are sorted by name, so the first at or after "name_" is the first of his, if he has
      // one; otherwise it belongs to someone else, hence the look at its beginning. Only an impact
      // falls back like this, other places stay without a picture.
      if (place != "impact" || first == signs.end() || !first->first.starts_with(name + "_")) return nullptr;
      return std::make_shared<SpellPicture>(first->second, "blow");
    }
    return std::make_shared<SpellPicture>(found->second,
                                          place == "point" ? found->second.way : std::string(place));
  }
  return nullptr;
}

}  // namespace engine
