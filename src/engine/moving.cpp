#include "engine/moving.h"

#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <vector>

#include "engine/art/person.h"
#include "engine/canvas.h"
#include "engine/director.h"
#include "engine/paint.h"
#include "engine/shader.h"

namespace engine {
namespace {

constexpr double pi = 3.14159265358979323846;
// Grid steps in a unit of the painted figures.
constexpr double gridSteps = 10;

Transform shift(double x, double y) {
  return {1, 0, 0, 1, x, y};
}
Transform stretch(double x, double y) {
  return {x, 0, 0, y, 0, 0};
}
// Clockwise.
Transform turn(double degrees) {
  const double angle = -degrees * pi / 180;
  return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
}

// A picture of its own with a place for its origin.
struct Stamp {
  TexturePtr texture;
  Rect box;  // in the space where it is drawn, y up

  // Draws it, its origin and size given by the transform.
  void draw(Renderer& renderer, const Transform& transform, Color4 color,
            const std::string& shader = "") const {
    if (color.a == 0) return;
    const Size size = texture->contentSize() * director().contentScale();
    const Quad quad{{0, 0, size.width, size.height}, box};
    renderer.drawTexture(*texture, {&quad, 1}, transform, color, shader);
  }
};

// Heroes and monsters: their parts are painted once and then moved.
class FigurePicture : public MovingPicture {
 public:
  explicit FigurePicture(const std::string& resource) : person(art::personOf(resource)) {}

  void draw(Renderer& renderer, const Transform& transform, Color4 color, const std::string& shader,
            const Moment& moment) override {
    const Transform units = transform * stretch(gridSteps, gridSteps);
    static const Stamp shadow = shadowStamp();
    const double fallen = moment.action.find("Death") != std::string_view::npos ? moment.share : 0;
    shadow.draw(renderer, units * stretch(person.height * (1 + fallen * 0.5), person.height),
                faded(color, 0.45));
    // The parts lie over each other, so a faint figure fades as a whole.
    const double opacity = color.a * shaderOpacity(shader);
    const bool faint = opacity < 255;
    if (faint) renderer.beginGroup();
    for (const art::PlacedPart& placed : art::pose(person, moment.action, moment.share, moment.time)) {
      stampOf(placed.part).draw(renderer, units * placed.place, {color.r, color.g, color.b, 255}, shader);
    }
    if (faint) renderer.endGroup(opacity);
  }

 private:
  static Stamp shadowStamp() {
    auto texture = std::make_shared<Texture>("", Size{64, 16}, [](double density) {
      Canvas canvas({64, 16}, density);
      canvas.setTransform({1, 0, 0, 0.25, 0, 0});
      canvas.fill(Path::circle({32, 32}, 32),
                  Ink::radial({32, 32}, 32, {rgb(0x000000), rgb(0x000000, 200), rgb(0x000000, 0)}));
      return canvas.take();
    });
    return {texture, {-32, -8, 64, 16}};
  }

  const Stamp& stampOf(art::Part part) {
    Stamp& stamp = stamps[size_t(part)];
    if (!stamp.texture) {
      const Rect box = art::partBox(person, part);
      // Drawn with y down from the upper left corner of the box.
      stamp.box = {box.x, -box.y - box.height, box.width, box.height};
      stamp.texture = std::make_shared<Texture>("", box.size(), [who = &person, part, box](double density) {
        // Figures are often shown larger than their units are.
        Canvas canvas(box.size(), density * 1.25);
        canvas.setTransform({1, 0, 0, 1, -box.x, -box.y});
        art::paintPart(canvas, *who, part);
        return canvas.take();
      });
    }
    return stamp;
  }

  const art::Person& person;
  std::array<Stamp, size_t(art::Part::Count)> stamps;
};

// The light, sparks and shapes that all effects are made of, painted once in white and tinted when drawn.
class EffectStamps {
 public:
  // 100 units across, with the origin in the middle.
  static const Stamp& get(const char* name) {
    static std::map<std::string, Stamp> stamps;
    Stamp& stamp = stamps[name];
    if (!stamp.texture) {
      stamp.box = {-50, -50, 100, 100};
      stamp.texture =
          std::make_shared<Texture>("", Size{100, 100}, [shape = std::string(name)](double density) {
            Canvas canvas({100, 100}, density);
            paint(canvas, shape);
            return canvas.take();
          });
    }
    return stamp;
  }

 private:
  static void paint(Canvas& canvas, const std::string& shape) {
    const Color4 white = rgb(0xFFFFFF);
    const Color4 clear = rgb(0xFFFFFF, 0);
    const Point middle{50, 50};
    if (shape == "glow") {
      canvas.fill(
          Path::circle(middle, 50),
          Ink::radial(middle, 50, {rgb(0xFFFFFF, 230), rgb(0xFFFFFF, 110), rgb(0xFFFFFF, 30), clear}));
    } else if (shape == "ring") {
      canvas.fill(
          Path::circle(middle, 49).cut(Path::circle(middle, 37)),
          Ink::radial(middle, 49,
                      {clear, clear, clear, clear, clear, clear, clear, rgb(0xFFFFFF, 60), white, clear}));
    } else if (shape == "spark") {
      canvas.fill(Path::star(middle, 48, 8, 4), Ink::radial(middle, 48, {white, white, rgb(0xFFFFFF, 120)}));
    } else if (shape == "slash") {
      Path arc =
          Path().moveTo({10, 84}).curveTo({18, 36}, {52, 10}, {92, 10}).curveTo({62, 24}, {36, 50}, {10, 84});
      canvas.shadow(arc, rgb(0xFFFFFF, 150), 5);
      canvas.fill(arc, Ink::linear({10, 84}, {92, 10}, {rgb(0xFFFFFF, 40), white, rgb(0xFFFFFF, 120)}));
    } else if (shape == "flame") {
      Path tongue = Path()
                        .moveTo({50, 4})
                        .curveTo({60, 34}, {84, 46}, {76, 74})
                        .curveTo({70, 94}, {30, 94}, {24, 74})
                        .curveTo({18, 52}, {42, 40}, {50, 4});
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
      canvas.fill(Path::polygon({{50, 50}, {40, 0}, {60, 0}}),
                  Ink::radial(middle, 50, {rgb(0xFFFFFF, 190), rgb(0xFFFFFF, 90), clear}));
    } else if (shape == "puff") {
      Path puff;
      for (Point at : {Point{36, 56}, Point{62, 58}, Point{50, 40}, Point{48, 62}})
        puff.add(Path::circle(at, 22));
      canvas.fill(puff, rgb(0xFFFFFF, 170));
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
      art::drawSymbol(canvas, shape, {4, 4, 92, 92}, art::toneOf("gold"));
    }
  }
};

// Effects by the words in their names: what they look like, and in which colour.
class EffectPicture : public MovingPicture {
 public:
  explicit EffectPicture(const std::string& resource)
      : interface(resource.find("eff_UI") != std::string::npos), seed(Dice(resource).roll()) {
    static constexpr Look others[] = {{Kind::Burst, fire}, {Kind::Circle, cold}, {Kind::Burst, gold},  {Kind::Circle, dark},
                                      {Kind::Burst, blood}, {Kind::Circle, storm}, {Kind::Circle, life}};
    own = lookFor(resource).value_or(others[size_t(seed * std::size(others))]);
  }

  void draw(Renderer& renderer, const Transform& transform, Color4 tint, const std::string&,
            const Moment& moment) override {
    // One effect may play several elements, as "ice_drop" and "fire_drop".
    const Look look = lookFor(moment.action).value_or(own);
    const Color4 color{uint8_t(look.color.r * tint.r / 255), uint8_t(look.color.g * tint.g / 255), uint8_t(look.color.b * tint.b / 255), tint.a};
    const Color4 white{255, 255, 255, tint.a};
    // Effects of the interface are built larger than those of a battle; both end up about as large as a hero.
    const double unit = gridSteps * (interface ? 0.24 : 0.72);
    const Transform units = transform * stretch(unit, unit);
    const bool lasting = moment.action.find("Loop") != std::string_view::npos;
    const double share = moment.share;
    // A single effect appears quickly and fades; a lasting one breathes.
    const double strength = lasting ? 0.8 + 0.2 * std::sin(moment.time * 4)
                                    : std::min(1.0, share * 8) * std::min(1.0, (1 - share) * 2.2);
    const double spread = lasting ? 1 : 0.4 + 0.75 * std::sqrt(share);
    const auto stamp = [&](const char* shape, double x, double y, double size, double degrees, Color4 ink,
                           double share) {
      EffectStamps::get(shape).draw(renderer, units * shift(x, y) * turn(degrees) * stretch(size, size),
                                    faded(ink, share * strength));
    };
    const double phase = lasting ? moment.time * 0.8 : share;
    switch (look.kind) {
      case Kind::Burst:
        stamp("glow", 0, 0, spread * 1.1, 0, color, 0.8);
        stamp("spark", 0, 0, spread * 1.2, share * 60, white, 1);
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
          const double rise = std::fmod(phase * 1.6 + tongue * 0.21, 1);
          stamp("flame", (tongue - 2) * 15, -18 + rise * 40, (0.55 - rise * 0.3) * (tongue % 2 ? 1 : 1.25),
                (tongue - 2) * 8, tongue % 2 ? Color4{255, 226, 130, tint.a} : color, 1 - rise * 0.8);
        }
        break;
      case Kind::Ice:
        stamp("glow", 0, 0, spread, 0, color, 0.7);
        for (int shard = 0; shard < 6; ++shard) {
          const double angle = shard * 60 + seed * 30;
          const double reach = 26 * spread;
          stamp("shard", std::sin(angle * pi / 180) * reach, std::cos(angle * pi / 180) * reach, 0.5, angle,
                shard % 2 ? white : color, 1);
        }
        break;
      case Kind::Storm:
        for (int bolt = 0; bolt < 3; ++bolt) {
          const bool lit = int(moment.time * 14 + bolt * 1.7) % 3 != 0;
          if (lit) stamp("bolt", (bolt - 1) * 20, 20, 1, (bolt - 1) * 12, bolt == 1 ? white : color, 1);
        }
        stamp("glow", 0, -20, 0.9, 0, color, 0.9);
        break;
      case Kind::Heal:
        stamp("glow", 0, 0, 1, 0, color, 0.55);
        for (int sign = 0; sign < 5; ++sign) {
          const double rise = std::fmod(phase * 1.2 + sign * 0.2, 1);
          stamp("plus", (sign - 2) * 16, -34 + rise * 74, 0.17, 0, sign % 2 ? white : color,
                std::sin(rise * pi));
        }
        break;
      case Kind::Coins:
        for (int coin = 0; coin < 5; ++coin) {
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
      case Kind::Missile:
        for (int tail = 5; tail >= 0; --tail)
          stamp("glow", -tail * 8.0, 0, 0.46 - tail * 0.055, 0, color, 0.75 - tail * 0.1);
        stamp("spark", 0, 0, 0.5, moment.time * 400, white, 1);
        break;
      case Kind::Circle: {
        const Transform flat = units * stretch(1, 0.42);
        EffectStamps::get("ring").draw(renderer, flat * stretch(1.3 * spread, 1.3 * spread),
                                       faded(color, strength));
        EffectStamps::get("ring").draw(renderer, flat * stretch(0.8 * spread, 0.8 * spread),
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
          const double angle = moment.time * 3 + sign * 2 * pi / 3;
          stamp(look.sign, std::sin(angle) * 32, 74 + std::cos(angle) * 9, 0.24 + 0.05 * -std::cos(angle), 0, white, 1);
        }
        break;
      case Kind::Chain:
        // From one to the next along the x axis; who uses it cuts it to the length.
        for (int link = 0; link < 12; ++link) {
          const double sway = int(moment.time * 12 + link) % 2 ? 7 : -7;
          stamp("bolt", 50 + link * 98.0, sway * 0.3, 1, 90 + sway * 0.4, link % 3 ? color : white, 1);
        }
        break;
      case Kind::Aura:
        stamp("glow", 0, 0, 1.2, 0, color, 0.5);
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
  enum class Kind { Burst, Slash, Fire, Ice, Storm, Heal, Coins, Cloud, Missile, Circle, Aura, Rays, Orbit, Chain };
  struct Look {
    Kind kind;
    Color3 color;
    const char* sign = "";  // the symbol that circles above somebody
  };
  static constexpr Color3 fire{255, 150, 50}, cold{150, 220, 255}, life{140, 240, 110}, gold{255, 214, 100},
      dark{190, 110, 255}, blood{255, 90, 70}, storm{160, 190, 255}, stone{220, 190, 150}, light{255, 240, 200};

  // What the words of a name say, the more telling ones first.
  static std::optional<Look> lookFor(std::string_view text) {
    static const std::pair<const char*, Look> clues[] = {
        {"money", {Kind::Coins, gold}},    {"chain", {Kind::Chain, storm}},
        {"stun", {Kind::Orbit, gold, "star"}}, {"charm", {Kind::Orbit, blood, "heart"}}, {"disarm", {Kind::Orbit, light, "sword"}},
        {"silence", {Kind::Orbit, light, "mute"}}, {"root", {Kind::Orbit, life, "leaf"}}, {"slow", {Kind::Orbit, cold, "hourglass"}},
        {"banish", {Kind::Cloud, dark}},   {"frozen", {Kind::Ice, cold}},        {"magic", {Kind::Burst, dark}},    {"heal", {Kind::Heal, life}},         {"slash", {Kind::Slash, light}},
        {"lightning", {Kind::Storm, storm}}, {"flame", {Kind::Fire, fire}},      {"fire", {Kind::Fire, fire}},
        {"burn", {Kind::Fire, fire}},      {"phoenix", {Kind::Fire, fire}},      {"ice", {Kind::Ice, cold}},
        {"frost", {Kind::Ice, cold}},      {"freeze", {Kind::Ice, cold}},        {"snow", {Kind::Ice, cold}},
        {"poison", {Kind::Cloud, life}},   {"night", {Kind::Cloud, dark}},       {"dark", {Kind::Cloud, dark}},
        {"smoke", {Kind::Cloud, stone}},   {"bubble", {Kind::Cloud, cold}},      {"burst", {Kind::Burst, light}},
        {"impact", {Kind::Burst, light}},  {"boss", {Kind::Aura, blood}},        {"buff", {Kind::Aura, gold}},
        {"launch", {Kind::Burst, fire}},   {"tile", {Kind::Missile, fire}},      {"missile", {Kind::Missile, fire}},
        {"projectile", {Kind::Missile, fire}}, {"arrow", {Kind::Missile, light}}, {"moon", {Kind::Rays, storm}},
        {"shield", {Kind::Aura, cold}},    {"light", {Kind::Rays, light}},       {"levelup", {Kind::Rays, gold}},
        {"shine", {Kind::Rays, gold}},     {"green", {Kind::Rays, life}},        {"blue", {Kind::Rays, storm}},
        {"_red", {Kind::Rays, blood}},     {"point", {Kind::Circle, dark}},      {"craft", {Kind::Burst, gold}},
        {"success", {Kind::Rays, gold}},   {"eatexp", {Kind::Heal, dark}},       {"can_switch", {Kind::Aura, gold}},
        {"will_ready", {Kind::Aura, gold}}, {"activate", {Kind::Circle, gold}},  {"cast", {Kind::Circle, gold}}};
    std::string name(text);
    for (char& letter : name) letter = char(std::tolower(uint8_t(letter)));
    for (const auto& [word, look] : clues) {
      if (name.find(word) != std::string::npos) return look;
    }
    return std::nullopt;
  }

  bool interface;
  double seed;
  Look own;
};

// A picture from the list that stands and moves a little: buildings sway, chests shake and open.
class StandingPicture : public MovingPicture {
 public:
  explicit StandingPicture(const std::string& resource, bool inPoints)
      : grid(inPoints ? 1 : gridSteps / 3.9) {
    closed = stampFor(resource);
    still = resource.find("main_bg") != std::string::npos;
    drifts = resource.find("Fog") != std::string::npos;
    if (resource.find("eff_UI_box") != std::string::npos) {
      opened = stampFor(resource + "_open");
      chest = true;
    }
    // Landscapes are anchored at their lower left corner, buildings at their middle.
    // They reach a little further to the left, for when the view is drawn beyond its end.
    if (still) closed.box = {-100, 0, closed.box.width, closed.box.height};
  }

  void draw(Renderer& renderer, const Transform& transform, Color4 color, const std::string& shader,
            const Moment& moment) override {
    Transform place = transform * stretch(grid, grid);
    const double low = closed.box.y * 0.7;
    if (still) {
      closed.draw(renderer, place, color, shader);
      return;
    }
    if (drifts) {
      closed.draw(renderer, place * shift(std::sin(moment.time * 0.35) * 60, std::sin(moment.time * 0.6) * 5),
                  faded(color, 0.5), shader);
      return;
    }
    const bool opens = moment.action == "Opening";
    const bool open = moment.action == "Opened" || (opens && moment.share > 0.45);
    if (moment.action == "Shake" || (opens && !open)) {
      place =
          place * shift(0, low) * turn(std::sin(moment.share * 40) * 5 * (1 - moment.share)) * shift(0, -low);
    } else if (moment.action == "Start") {
      // A light hop, as a greeting.
      const double hop = std::sin(std::min(1.0, moment.share * 1.6) * pi);
      place = place * shift(0, low) * stretch(1 - hop * 0.03, 1 + hop * 0.06) * shift(0, -low);
    } else if (!chest) {
      const double breath = std::sin(moment.time * 1.7);
      place = place * shift(0, low) * stretch(1 - breath * 0.006, 1 + breath * 0.012) * shift(0, -low);
    }
    if (open) {
      const double glow = opens ? std::sin(std::min(1.0, (moment.share - 0.45) * 1.8) * pi) * 0.6 + 0.4 : 0.4;
      EffectStamps::get("glow").draw(renderer, place * stretch(closed.box.width / 50, closed.box.height / 50),
                                     faded({255, 230, 140, color.a}, glow));
    }
    (open && opened.texture ? opened : closed).draw(renderer, place, color, shader);
  }

 private:
  static Stamp stampFor(const std::string& path) {
    const Size size = paintedSize(path + ".png");
    return {textureCache().load(path + ".png"), {-size.width / 2, -size.height / 2, size.width, size.height}};
  }

  double grid;
  Stamp closed;
  Stamp opened;
  bool still = false;
  bool drifts = false;
  bool chest = false;
};

std::shared_ptr<MovingPicture> create(const std::string& resource) {
  const size_t slash = resource.rfind('/');
  const std::string name = resource.substr(slash == std::string::npos ? 0 : slash + 1);
  if (resource.starts_with("spine/")) {
    // Skeletons without an entry in the list are figures.
    if (isListedPicture(resource + ".png")) return std::make_shared<StandingPicture>(resource, true);
    return std::make_shared<FigurePicture>(name);
  }
  if (isListedPicture("effect/" + name + ".png"))
    return std::make_shared<StandingPicture>("effect/" + name, false);
  if (name.starts_with("eff_")) return std::make_shared<EffectPicture>(name);
  return std::make_shared<FigurePicture>(name);
}

struct Kept {
  std::shared_ptr<MovingPicture> picture;
  double idle = 0;
};

std::map<std::string, Kept>& kept() {
  static std::map<std::string, Kept> pictures;
  return pictures;
}

}  // namespace

std::shared_ptr<MovingPicture> movingPicture(const std::string& resource) {
  Kept& entry = kept()[resource];
  if (!entry.picture) entry.picture = create(resource);
  entry.idle = 0;
  return entry.picture;
}

void collectMovingPictures(double elapsed, double lifetime) {
  for (auto entry = kept().begin(); entry != kept().end();) {
    Kept& one = entry->second;
    one.idle = one.picture.use_count() > 1 ? 0 : one.idle + elapsed;
    entry = one.idle > lifetime ? kept().erase(entry) : std::next(entry);
  }
}

}  // namespace engine
