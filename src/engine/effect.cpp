/*
 * Draws battle and interface effects from white stamps painted in code, choosing look, length and
 * sound from words in their names. An effect's resource name settles its own look once, and an
 * action's name may replace that look for a frame or a sound. Drawing then places stamps by the
 * time or share of the running action, so no state changes between frames. Stamps are kept by
 * shape for the whole program and take their colour when they are drawn.
 */
#include <cmath>
#include <map>
#include <numbers>
#include <optional>

#include "engine/art/painter.h"
#include "engine/moving.h"
#include "engine/stamp.h"

namespace engine {
namespace {

using std::numbers::pi;

// Paints one shape on a square of 100 by 100, with y pointing down. The shapes named here are all
// white at varying opacity, because a stamp is kept by shape alone and must serve every colour. A
// name that equals none of them is taken for a symbol.
void paintShape(Canvas& canvas, const std::string& shape) {
  const Color4 white = rgb(0xFFFFFF);
  const Color4 clear = rgb(0xFFFFFF, 0);
  const Point middle{50, 50};
  if (shape == "glow") {
    canvas.fill(Path::circle(middle, 50),
                Ink::radial(middle, 50, {rgb(0xFFFFFF, 230), rgb(0xFFFFFF, 110), rgb(0xFFFFFF, 30), clear}));
  } else if (shape == "ring") {
    // A band 12 wide between the radii 37 and 49. The clear stops come first because the gradient
    // starts at the middle, where the shape is cut out anyway.
    canvas.fill(
        Path::circle(middle, 49).cut(Path::circle(middle, 37)),
        Ink::radial(middle, 49,
                    {clear, clear, clear, clear, clear, clear, clear, rgb(0xFFFFFF, 60), white, clear}));
  } else if (shape == "spark") {
    canvas.fill(Path::star(middle, 48, 8, 4), Ink::radial(middle, 48, {white, white, rgb(0xFFFFFF, 120)}));
  } else if (shape == "slash") {
    // The second curve returns to the starting point by a flatter way, which leaves a crescent
    // between the two.
    Path arc =
        Path().moveTo({10, 84}).curveTo({18, 36}, {52, 10}, {92, 10}).curveTo({62, 24}, {36, 50}, {10, 84});
    canvas.shadow(arc, rgb(0xFFFFFF, 150), 5);
    canvas.fill(arc, Ink::linear({10, 84}, {92, 10}, {rgb(0xFFFFFF, 40), white, rgb(0xFFFFFF, 120)}));
  } else if (shape == "flame") {
    // The tip leans aside, with a smaller tongue at each side.
    Path tongue = Path()
                      .moveTo({62, 2})
                      .curveTo({58, 22}, {80, 34}, {78, 56})
                      .curveTo({84, 50}, {88, 42}, {86, 32})
                      .curveTo({102, 60}, {94, 96}, {50, 96})
                      .curveTo({4, 96}, {0, 60}, {16, 34})
                      .curveTo({16, 46}, {20, 52}, {27, 54})
                      .curveTo({26, 30}, {56, 26}, {62, 2});
    canvas.shadow(tongue, rgb(0xFFFFFF, 130), 6);
    canvas.fill(tongue, Ink::linear({50, 4}, {50, 94}, {rgb(0xFFFFFF, 120), white}));
  } else if (shape == "shard") {
    canvas.fill(Path::polygon({{50, 2}, {64, 58}, {50, 98}, {36, 58}}),
                Ink::linear({36, 0}, {64, 0}, {white, rgb(0xFFFFFF, 130)}));
  } else if (shape == "bolt") {
    const Path bolt = Path::line({{54, 0}, {38, 26}, {58, 42}, {40, 66}, {52, 100}}, 6);
    canvas.shadow(bolt, rgb(0xFFFFFF, 200), 7);
    canvas.fill(bolt, white);
  } else if (shape == "ray") {
    // The tip lies in the middle of the square and the wide end at its upper edge, so a turned
    // stamp points outwards from its place like a spoke.
    canvas.fill(Path::polygon({{50, 50}, {40, 0}, {60, 0}}),
                Ink::radial(middle, 50, {rgb(0xFFFFFF, 190), rgb(0xFFFFFF, 90), clear}));
  } else if (shape == "beam") {
    // Fills the square from side to side and fades only at the top and bottom, so it can be
    // stretched along x into a long thread without soft ends.
    canvas.fill(Path::rect({0, 0, 100, 100}), Ink::linear({50, 0}, {50, 100}, {clear, white, white, clear}));
  } else if (shape == "puff") {
    Path puff;
    // The circles overlap, so they are joined into one path and filled once; four separate
    // translucent fills would show their overlaps as brighter patches.
    for (Point at : {Point{36, 56}, Point{62, 58}, Point{50, 40}, Point{48, 62}})
      puff.add(Path::circle(at, 22));
    canvas.fill(puff, rgb(0xFFFFFF, 170));
  } else if (shape == "tentacle") {
    const Path arm = Path()
                         .moveTo({28, 100})
                         .curveTo({22, 70}, {54, 60}, {42, 36})
                         .curveTo({34, 16}, {54, 0}, {76, 10})
                         .curveTo({62, 12}, {56, 22}, {62, 36})
                         .curveTo({78, 62}, {60, 74}, {72, 100});
    canvas.shadow(arm, rgb(0xFFFFFF, 130), 4);
    canvas.fill(arm, Ink::linear({50, 0}, {50, 100}, {white, white, rgb(0xFFFFFF, 120)}));
  } else if (shape == "plus") {
    canvas.fill(Path::polygon({{38, 8},
                               {62, 8},
                               {62, 38},
                               {92, 38},
                               {92, 62},
                               {62, 62},
                               {62, 92},
                               {38, 92},
                               {38, 62},
                               {8, 62},
                               {8, 38},
                               {38, 38}}),
                white);
  } else {
    // A symbol may carry its tone after a colon: "wisp:green" gives the symbol "wisp" in "green",
    // while "star" has no colon and becomes gold. Without a colon find gives npos, which min turns
    // into the length, so that the whole name is the symbol.
    const size_t colon = std::min(shape.find(':'), shape.size());
    const std::string tone = colon < shape.size() ? shape.substr(colon + 1) : "gold";
    art::drawSymbol(canvas, shape.substr(0, colon), {4, 4, 92, 92}, art::toneOf(tone));
  }
}

// Effects by the words in their names: what they look like, and in which colour.
class EffectPicture : public MovingPicture {
 public:
  // Works out everything that depends on the resource name alone. These searches heed upper and
  // lower case, unlike lookFor.
  explicit EffectPicture(const std::string& resource)
      : interface(resource.find("eff_UI") != std::string::npos), seed(Dice(resource).roll()) {
    // Looks for names without any known word. The roll must stay below 1 to give a valid index:
    // 0.5 times 7 looks is 3.5, which picks number 3, the dark circle.
    static constexpr Look others[] = {{Kind::Burst, fire},  {Kind::Circle, cold}, {Kind::Burst, gold},
                                      {Kind::Circle, dark}, {Kind::Burst, blood}, {Kind::Circle, storm},
                                      {Kind::Circle, life}};
    own = lookFor(resource).value_or(others[size_t(seed * std::size(others))]);
    // Later lines overrule earlier ones, so their order matters: "eff_impact_fire" has the look of
    // a fire but ends with the length of an impact, while an impact with "heal" in its name keeps
    // what it had before.
    if (resource.find("point_burst") != std::string::npos) seconds = 0.5;
    if (own.kind == Kind::Thread) seconds = 0.3;
    if (own.kind == Kind::Spirits) seconds = 0.7;
    if (own.kind == Kind::Crater) seconds = 3;
    if (own.kind == Kind::Night || own.kind == Kind::Moon) seconds = 2.5;
    if (resource.find("eff_impact") != std::string::npos && resource.find("heal") == std::string::npos)
      seconds = impactSeconds;
  }

  // The length follows the effect's own look even when the action's name brings another one. For a
  // lasting action it is the length of one round.
  double secondsOf(std::string_view action) const override {
    return action.find("Loop") == std::string_view::npos ? seconds : 1;
  }

  // Chooses the look as draw does, so that what is heard fits what is seen. Lasting actions stay
  // silent, and so does the interface.
  ActionSound soundOf(std::string_view action) const override {
    if (interface || action.find("Loop") != std::string_view::npos) return {};
    switch (lookFor(action).value_or(own).kind) {
      case Kind::Fire:
        return {"fire"};
      case Kind::Ice:
        return {"ice"};
      case Kind::Storm:
        return {"lightning"};
      case Kind::Heal:
        return {"heal"};
      case Kind::Coins:
        return {"coins"};
      case Kind::Cloud:
        return {"wind"};
      default:
        return {};  // blows are heard from whoever strikes and is struck
    }
  }

  void draw(Renderer& renderer, const Transform& transform, Color4 tint, const std::string&,
            const Moment& moment) override {
    // One effect may play several elements, as "ice_drop" and "fire_drop".
    const Look look = lookFor(moment.action).value_or(own);
    // Multiplies the two colours channel by channel, so a white tint leaves the look's colour as
    // it is. The opacity comes from the tint alone.
    const Color4 color{uint8_t(look.color.r * tint.r / 255), uint8_t(look.color.g * tint.g / 255),
                       uint8_t(look.color.b * tint.b / 255), tint.a};
    // What is white in an effect takes on the tint, too, so that a tinted effect changes as a
    // whole.
    const Color4 white = tint;
    // Effects of the interface are built larger than those of a battle; both end up about as large as a hero.
    const double unit = gridSteps * (interface ? 0.24 : 0.72);
    // From here on lengths are in stamp units: a stamp of size 1 is 100 wide, its middle is at the
    // origin, and y points up.
    const Transform units = transform * stretch(unit, unit);
    const bool lasting = moment.action.find("Loop") != std::string_view::npos;
    const double share = moment.share;
    // A single effect appears quickly and fades; a lasting one breathes.
    const double strength = lasting ? 0.8 + 0.2 * std::sin(moment.time * 4)
                                    : std::min(1.0, share * 8) * std::min(1.0, (1 - share) * 2.2);
    // A single effect grows from 0.4 to 1.15, quickly at first because of the root. Its strength
    // is full from an eighth of its time and begins to fall at about 0.55 of it.
    const double spread = lasting ? 1 : 0.4 + 0.75 * std::sqrt(share);
    // Places one stamp: it is sized first, then turned about its middle, then moved, so x and y
    // depend on neither size nor angle. The last parameter is a share of the opacity and hides the
    // share of time outside; strength is applied here, so callers must not multiply it in again.
    const auto stamp = [&](const char* shape, double x, double y, double size, double degrees, Color4 ink,
                           double share) {
      effectStamp(shape).draw(renderer, units * shift(x, y) * turn(degrees) * stretch(size, size),
                              faded(ink, share * strength));
    };
    // Drives what repeats. A lasting effect takes it from the running time, not from the share, so
    // its motion does not jump when a round of the action starts anew.
    const double phase = lasting ? moment.time * 0.8 : share;
    switch (look.kind) {
      case Kind::Burst:
        stamp("glow", 0, 0, spread * 1.1, 0, color, 0.8);
        stamp("spark", 0, 0, spread * 1.2, share * 60, white, 1);
        // The seed turns all rays by the same angle, so that effects of different names need not
        // look alike.
        for (int ray = 0; ray < 6; ++ray) stamp("ray", 0, 0, spread * 1.4, ray * 60 + seed * 90, color, 0.9);
        stamp("ring", 0, 0, spread * 1.1, 0, color, 0.7);
        break;
      case Kind::Slash:
        stamp("slash", (share - 0.4) * 20, 0, 1.1, -20 + share * 50, white, 1);
        stamp("glow", 6, 0, 0.7 * spread, 0, color, 0.6);
        break;
      case Kind::Fire:
        stamp("glow", 0, 0, 1.1 * spread, 0, color, 0.7);
        for (int tongue = 0; tongue < 5; ++tongue) {
          // Each tongue climbs from -18 to 22 and starts over, 0.21 of the way ahead of its
          // neighbour. It shrinks and fades to a fifth as it climbs, which softens the jump back
          // down.
          const double rise = std::fmod(phase * 1.6 + tongue * 0.21, 1);
          stamp("flame", (tongue - 2) * 15, -18 + rise * 40, (0.55 - rise * 0.3) * (tongue % 2 ? 1 : 1.25),
                (tongue - 2) * 8, tongue % 2 ? Color4{255, 226, 130, tint.a} : color, 1 - rise * 0.8);
        }
        break;
      case Kind::Ice:
        stamp("glow", 0, 0, spread, 0, color, 0.7);
        for (int shard = 0; shard < 6; ++shard) {
          // Measured from straight up, hence sine for x and cosine for y. The same angle turns the
          // shard, which lies along its own y axis.
          const double angle = shard * 60 + seed * 30;
          const double reach = 26 * spread;
          stamp("shard", std::sin(angle * pi / 180) * reach, std::cos(angle * pi / 180) * reach, 0.5, angle,
                shard % 2 ? white : color, 1);
        }
        break;
      case Kind::Storm:
        for (int bolt = 0; bolt < 3; ++bolt) {
          // Time moves in 14 steps a second, and a bolt is dark in one step of three. At time 0
          // the values are 0, 1 and 3, so only the middle bolt is lit; the offset of 1.7 keeps
          // them from flashing together.
          const bool lit = int(moment.time * 14 + bolt * 1.7) % 3 != 0;
          if (lit) stamp("bolt", (bolt - 1) * 20, 20, 1, (bolt - 1) * 12, bolt == 1 ? white : color, 1);
        }
        stamp("glow", 0, -20, 0.9, 0, color, 0.9);
        break;
      case Kind::Heal:
        stamp("glow", 0, 0, 1, 0, color, 0.55);
        for (int sign = 0; sign < 5; ++sign) {
          // The sine in the opacity is zero at both ends of the way, so nobody sees a sign leap
          // from the top back to the bottom.
          const double rise = std::fmod(phase * 1.2 + sign * 0.2, 1);
          stamp("plus", (sign - 2) * 16, -34 + rise * 74, 0.17, 0, sign % 2 ? white : color,
                std::sin(rise * pi));
        }
        break;
      case Kind::Coins:
        for (int coin = 0; coin < 5; ++coin) {
          // The coins land after 1 / 1.3, about 0.77, of the time and then stay where they are. On
          // the way x grows evenly while y follows a parabola, highest at half the flight: 62 *
          // 0.25 * 2.6 - 12 is about 28.
          const double flight = std::min(1.0, share * 1.3);
          const double x = (coin - 2) * 17 * flight;
          stamp("coin", x, 62 * flight * (1 - flight) * 2.6 - 12 + coin % 2 * 6, 0.22,
                share * 200 * (coin - 2), white, 1);
        }
        break;
      case Kind::Cloud:
        for (int puff = 0; puff < 6; ++puff) {
          const double angle = puff * 60 + phase * 70;
          stamp("puff", std::sin(angle * pi / 180) * 24 * spread, std::cos(angle * pi / 180) * 15 * spread,
                0.6, angle, color, 0.5);
        }
        break;
      case Kind::Bubbles:
        // They rise past whoever stands there, and leave the middle free.
        for (int bubble = 0; bubble < 14; ++bubble) {
          // Odd bubbles rise on the right and even ones on the left. Their distance takes the
          // remainder after the multiplication: bubble 5 gives 35 % 30 = 5 and so stands at 39.
          // None comes nearer than 34.
          const double rise = std::fmod(phase + bubble * 0.37, 1), side = bubble % 2 ? 1 : -1;
          stamp("ring", side * (34 + bubble * 7 % 30), -70 + rise * 140, 0.1 + 0.02 * (bubble % 5), 0,
                bubble % 3 ? white : color, std::sin(rise * pi));
        }
        break;
      case Kind::Missile:
        // Counts down so that the large, bright head is drawn last, over its tail. The tail
        // reaches towards negative x, so the missile flies along positive x.
        for (int tail = 5; tail >= 0; --tail)
          stamp("glow", -tail * 8.0, 0, 0.46 - tail * 0.055, 0, color, 0.75 - tail * 0.1);
        stamp("spark", 0, 0, 0.5, moment.time * 400, white, 1);
        break;
      case Kind::Circle: {
        // Squashed to look like a circle lying on the ground. The rings are drawn without the
        // stamp helper, which knows one size for both directions, and so must apply strength
        // themselves.
        const Transform flat = units * stretch(1, 0.42);
        effectStamp("ring").draw(renderer, flat * stretch(1.3 * spread, 1.3 * spread),
                                 faded(color, strength));
        effectStamp("ring").draw(renderer, flat * stretch(0.8 * spread, 0.8 * spread),
                                 faded(white, strength * 0.8));
        for (int spark = 0; spark < 4; ++spark) {
          const double rise = std::fmod(phase * 1.3 + spark * 0.25, 1);
          stamp("spark", std::sin(spark * 1.9 + 0.5) * 38, rise * 46 - 4, 0.18, 0, white, 1 - rise);
        }
        break;
      }
      case Kind::Orbit:
        // Above the head: the effect itself stands half way up.
        for (int sign = 0; sign < 3; ++sign) {
          // The signs are a third of a turn apart. A cosine of 1 puts one at height 83 with size
          // 0.19, a cosine of -1 at 65 with size 0.29: the lower ones are larger and seem nearer.
          const double angle = moment.time * 3 + sign * 2 * pi / 3;
          stamp(look.sign, std::sin(angle) * 32, 74 + std::cos(angle) * 9, 0.24 + 0.05 * -std::cos(angle), 0,
                white, 1);
        }
        break;
      case Kind::Chain:
        // From one to the next along the x axis; who uses it cuts it to the length.
        for (int link = 0; link < 12; ++link) {
          // Neighbouring links lean opposite ways and swap 12 times a second, which makes the
          // chain flicker.
          const double sway = int(moment.time * 12 + link) % 2 ? 7 : -7;
          // A bolt is painted upright, so about 90 degrees lay it along the axis. Links are 98
          // apart but 100 long, so that they overlap a little and leave no gap.
          stamp("bolt", 50 + link * 98.0, sway * 0.3, 1, 90 + sway * 0.4, link % 3 ? color : white, 1);
        }
        break;
      case Kind::Thread:
        // Along the x axis, too, and soon over.
        effectStamp("beam").draw(renderer, units * shift(600, 0) * stretch(12, 0.14), faded(color, strength));
        for (int spark = 0; spark < 24; ++spark)
          stamp("glow", (spark + share * 6) * 50, std::sin(spark * 2.4) * 5, 0.25, 0, white, 0.9);
        break;
      case Kind::Spirits:
        for (int spirit = 0; spirit < 14; ++spirit) {
          // Over the whole action the row moves on by four of its gaps of 75, which is 300.
          const double x = (spirit + share * 4) * 75;
          stamp("glow", x, 0, 0.5, 0, color, 0.7);
          stamp(look.sign, x, std::sin(x * 0.05) * 4, 0.34, 0, white, 1);
        }
        break;
      case Kind::Crater: {
        // It lies on the ground, torn up at once, and glows until it cools down.
        const double open = std::min(1.0, share * 20), cold = std::min(1.0, share * 1.6);
        const Transform flat = units * stretch(open, 0.36 * open);
        const Color4 earth{uint8_t(58 * tint.r / 255), uint8_t(38 * tint.g / 255), uint8_t(34 * tint.b / 255),
                           tint.a};
        // Three layers on top of each other make the earth denser towards the middle.
        for (double size : {2.4, 2.0, 1.6})
          effectStamp("glow").draw(renderer, flat * stretch(size, size), faded(earth, strength));
        effectStamp("glow").draw(renderer, flat * stretch(1.3, 1.3), faded(color, strength * (1 - cold)));
        for (int clod = 0; clod < 11; ++clod) {
          // The clods lie on an ellipse along the rim. Their places grow with the opening, but
          // their size does not.
          const double angle = clod * 2 * pi / 11;
          effectStamp("puff").draw(renderer,
                                   units * shift(std::cos(angle) * 92 * open, std::sin(angle) * 32 * open) *
                                       turn(clod * 70) * stretch(0.26, 0.2),
                                   faded(earth, strength));
        }
        break;
      }
      case Kind::Wake:
        // Behind whatever sails along the x axis.
        for (int wave = 0; wave < 9; ++wave) {
          // The waves start a ninth of the way apart, drift back by up to 170 and part to both
          // sides. Foam comes second in the inner loop, so it lies over the darker wave.
          const double way = std::fmod(phase * 1.8 + wave / 9.0, 1);
          for (bool foam : {false, true})
            stamp("puff", -way * 170, (wave % 2 ? 1 : -1) * way * 18 + foam * 8,
                  (0.4 + 0.3 * way) * (foam ? 0.6 : 1), wave * 40, foam ? white : color, 1.2 - way);
        }
        break;
      case Kind::Night:
        for (int veil = 0; veil < 3; ++veil) stamp("glow", (veil - 1) * 25, 0, 1.2, 0, color, 1);
        break;
      case Kind::Moon:
        stamp("glow", 0, 0, 1.6, 0, color, 0.8);
        stamp("moon:silver", 0, 0, 0.7, 0, white, 1);
        break;
      case Kind::Border:
        // Lights run around the edge of a portrait.
        for (int light = 0; light < 16; ++light) {
          // The remainder keeps the share below 1, as onSquare needs. Lights come in fours: three
          // of growing size and then the large head, which runs in front because higher shares lie
          // further clockwise.
          const Point place = onSquare(std::fmod(phase * 0.7 + light / 16.0, 1), 37);
          const bool head = light % 4 == 3;
          stamp("glow", place.x, place.y, head ? 0.52 : 0.2 + 0.07 * (light % 4), 0, color, head ? 1 : 0.8);
          if (head) stamp("spark", place.x, place.y, 0.34, moment.time * 200, white, 1);
        }
        break;
      case Kind::Dust:
        // A blow on the ground lies there.
        effectStamp("ring").draw(renderer, units * stretch(1.5 * spread, 0.6 * spread),
                                 faded(color, strength * 0.8));
        for (int puff = 0; puff < 5; ++puff) {
          const double angle = (puff + 0.5) * 2 * pi / 5;
          stamp("puff", std::cos(angle) * 58 * spread, std::sin(angle) * 18 * spread + share * 12,
                0.3 + 0.2 * share, angle * 40, color, 0.8);
        }
        break;
      case Kind::BossRing: {
        // Leaves out spread, so this ring keeps its size for the whole action and changes in
        // strength alone.
        const Transform flat = units * stretch(1, 0.4);
        effectStamp("glow").draw(renderer, flat * stretch(2, 2), faded(color, 0.6 * strength));
        for (double size : {1.5, 1.9})
          effectStamp("ring").draw(renderer, flat * stretch(size, size), faded(color, strength));
        break;
      }
      case Kind::Aura:
        stamp("glow", 0, 0, 1.2, 0, color, 0.5);
        // The ring swells from 0.9 to 1.1 while its opacity falls from 1 to 0.2, then starts over;
        // in a lasting effect that takes 1.25 seconds.
        stamp("ring", 0, 0, 0.9 + 0.2 * std::fmod(phase, 1), 0, color, 1 - 0.8 * std::fmod(phase, 1));
        break;
      case Kind::Rays:
        for (int ray = 0; ray < 10; ++ray)
          stamp("ray", 0, 0, 1.9 * spread, ray * 36 + moment.time * 24, color, ray % 2 ? 0.5 : 0.9);
        stamp("glow", 0, 0, 1.1, 0, color, 0.9);
        for (int spark = 0; spark < 5; ++spark) {
          const double angle = spark * 72 + moment.time * 40;
          stamp("spark", std::sin(angle * pi / 180) * 42 * spread, std::cos(angle * pi / 180) * 42 * spread,
                0.2, angle, white, 1);
        }
        break;
    }
  }

 private:
  // Clockwise from the upper left corner, for a share of the way around.
  static Point onSquare(double share, double half) {
    // The place along the present side, from -half to half. A share of 0.125 is half of the first
    // side and gives the middle of the upper edge, {0, half}. The share must be at least 0 and
    // below 1, since the whole part of four times the share chooses the side.
    const double along = std::fmod(share * 4, 1) * 2 * half - half;
    switch (int(share * 4)) {
      case 0:
        return {along, half};
      case 1:
        return {half, -along};
      case 2:
        return {-along, -half};
      default:
        return {-half, along};
    }
  }

  enum class Kind {
    Burst,
    Slash,
    Fire,
    Ice,
    Storm,
    Heal,
    Coins,
    Cloud,
    Bubbles,
    Missile,
    Circle,
    Aura,
    Border,
    Rays,
    Orbit,
    Chain,
    Dust,
    BossRing,
    Thread,
    Spirits,
    Crater,
    Wake,
    Night,
    Moon
  };
  // The sign is read for Orbit and Spirits alone, so a clue that leads to one of these has to name
  // a symbol.
  struct Look {
    Kind kind;
    Color3 color;
    const char* sign = "";  // the symbol that circles above somebody
  };
  static constexpr Color3 fire{255, 150, 50}, cold{150, 220, 255}, life{140, 240, 110}, gold{255, 214, 100},
      dark{190, 110, 255}, blood{255, 90, 70}, storm{160, 190, 255}, sea{70, 150, 225}, stone{220, 190, 150},
      light{255, 240, 200}, midnight{24, 20, 66};

  // What the words of a name say, the more telling ones first.
  static std::optional<Look> lookFor(std::string_view text) {
    // The first word found wins, so a longer word must stand before one it contains: "chain_shot"
    // before "chain", "lightning" before "light", "_night" before "night". "eff_Lightning_Buff" is
    // therefore a storm and not an aura. Words must be in lower case, because the name is lowered
    // before the search.
    static const std::pair<const char*, Look> clues[] = {
        {"money", {Kind::Coins, gold}},
        {"chain_shot", {Kind::Thread, light}},
        {"chain_life", {Kind::Thread, blood}},
        {"chain_spirit", {Kind::Spirits, life, "wisp:green"}},
        {"chain_mending", {Kind::Spirits, dark, "wisp:purple"}},
        {"crater", {Kind::Crater, fire}},
        {"wake", {Kind::Wake, sea}},
        {"chain", {Kind::Chain, storm}},
        {"point_burst", {Kind::Dust, stone}},
        {"stun", {Kind::Orbit, gold, "star"}},
        {"charm", {Kind::Orbit, blood, "heart"}},
        {"disarm", {Kind::Orbit, light, "sword"}},
        {"silence", {Kind::Orbit, light, "mute"}},
        {"root", {Kind::Orbit, life, "leaf"}},
        {"slow", {Kind::Orbit, cold, "hourglass"}},
        {"banish", {Kind::Cloud, dark}},
        {"frozen", {Kind::Ice, cold}},
        {"magic", {Kind::Burst, dark}},
        {"heal", {Kind::Heal, life}},
        {"slash", {Kind::Slash, light}},
        {"lightning", {Kind::Storm, storm}},
        {"flame", {Kind::Fire, fire}},
        {"fire", {Kind::Fire, fire}},
        {"burn", {Kind::Fire, fire}},
        {"phoenix", {Kind::Fire, fire}},
        {"ice", {Kind::Ice, cold}},
        {"frost", {Kind::Ice, cold}},
        {"freeze", {Kind::Ice, cold}},
        {"snow", {Kind::Ice, cold}},
        {"poison", {Kind::Cloud, life}},
        {"_night", {Kind::Night, midnight}},
        {"night", {Kind::Cloud, dark}},
        {"dark", {Kind::Cloud, dark}},
        {"smoke", {Kind::Cloud, stone}},
        {"bubble", {Kind::Bubbles, cold}},
        {"burst", {Kind::Burst, light}},
        {"impact", {Kind::Burst, light}},
        {"boss", {Kind::BossRing, blood}},
        {"buff", {Kind::Aura, gold}},
        {"launch", {Kind::Burst, fire}},
        {"tile", {Kind::Missile, fire}},
        {"missile", {Kind::Missile, fire}},
        {"projectile", {Kind::Missile, fire}},
        {"arrow", {Kind::Missile, light}},
        {"moon", {Kind::Moon, storm}},
        {"shield", {Kind::Aura, cold}},
        {"light", {Kind::Rays, light}},
        {"levelup", {Kind::Rays, gold}},
        {"shine", {Kind::Rays, gold}},
        {"green", {Kind::Rays, life}},
        {"blue", {Kind::Rays, storm}},
        {"_red", {Kind::Rays, blood}},
        {"point", {Kind::Circle, dark}},
        {"craft", {Kind::Burst, gold}},
        {"success", {Kind::Rays, gold}},
        {"eatexp", {Kind::Heal, dark}},
        {"can_switch", {Kind::Border, cold}},
        {"will_ready", {Kind::Border, gold}},
        {"activate", {Kind::Border, fire}},
        {"cast", {Kind::Circle, gold}}};
    std::string name(text);
    // The cast to an unsigned byte matters: tolower is undefined for the negative values that
    // bytes beyond ASCII may have as char.
    for (char& letter : name) letter = char(std::tolower(uint8_t(letter)));
    for (const auto& [word, look] : clues) {
      if (name.find(word) != std::string::npos) return look;
    }
    // Tells callers that no word fits; they then fall back on the effect's own look, or the
    // constructor on one chosen by the seed.
    return std::nullopt;
  }

  bool interface;
  // Rolled once from the name, so the angles that use it stay the same from frame to frame.
  double seed;
  // The length of a single, not lasting, action, unless the constructor finds a reason for
  // another.
  double seconds = 1;
  Look own;
};

}  // namespace

// Gives the stamp for a shape, made at the first request and kept from then on. The reference
// stays valid, because a map does not move its entries when others are added.
const Stamp& effectStamp(const std::string& shape) {
  static std::map<std::string, Stamp> stamps;
  Stamp& stamp = stamps[shape];
  if (!stamp.texture) {
    // Puts the origin in the middle of the stamp, so that turning and stretching happen about its
    // centre.
    stamp.box = {-50, -50, 100, 100};
    // The painter is kept with the texture and takes the density as a parameter, so it must hold
    // its own copy of the shape's name; a reference could outlive the caller's string.
    stamp.texture = std::make_shared<Texture>("", Size{100, 100}, [shape](double density) {
      Canvas canvas({100, 100}, density);
      paintShape(canvas, shape);
      return canvas.take();
    });
  }
  return stamp;
}

std::shared_ptr<MovingPicture> effectPicture(const std::string& resource) {
  return std::make_shared<EffectPicture>(resource);
}

}  // namespace engine
