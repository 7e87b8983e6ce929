/*
 * Picks the colours of a place and the light upon it from two fixed tables, and paints skies,
 * mountains, hills and trees. The words of an order choose a Land and a Light; lit tints the Land
 * with the Light's air, and the result can be handed to drawTree. Later shapes cover earlier ones,
 * so a picture is built from the sky forward. Chance comes from the Dice passed in, so one draw
 * more or less changes what the later shapes receive.
 */
#include "engine/art/land.h"

#include <algorithm>
#include <cmath>

namespace engine::art {
namespace {

const std::vector<Land>& lands() {
  // The order of rows matters: the first is the fallback, and an earlier row wins when two words
  // fit. A name such as "gate_road" gives the road, which stands above the gate.
  static const std::vector<Land> all{
      {"wood", rgb(0x8FB6C0), rgb(0x5E9660), rgb(0x8DBB50), rgb(0xB98F56), rgb(0x4C8A38)},
      {"quarry", rgb(0xD9B088), rgb(0xBE8654), rgb(0xD2AC78), rgb(0xA87A4C), rgb(0x8C9A4C)},
      {"graves", rgb(0x8490A8), rgb(0x66788A), rgb(0x7C9468), rgb(0x807064), rgb(0x486850), true},
      {"coast", rgb(0x8CC4D8), rgb(0x4C98BC), rgb(0xEFDCA8), rgb(0xCDB27C), rgb(0x5E9A58)},
      {"hills", rgb(0xC8B080), rgb(0xB0A050), rgb(0xCDBB5C), rgb(0xB88450), rgb(0x869436)},
      {"bastion", rgb(0xA4B0C4), rgb(0x9498A4), rgb(0xB4B2A8), rgb(0x96928A), rgb(0x5A7A50)},
      {"valley", rgb(0xCDBCAC), rgb(0xAC9A8C), rgb(0xCABE9E), rgb(0xA89478), rgb(0x8A9A60)},
      {"catacombs", rgb(0x4C404A), rgb(0x746262), rgb(0x94826E), rgb(0x5E4E4A), rgb(0x6A7A50)},
      {"grove", rgb(0x96CCB0), rgb(0x4E9A70), rgb(0x7CC060), rgb(0xB09A64), rgb(0x3C9A56)},
      {"steppe", rgb(0xA0BCB4), rgb(0xA8BC70), rgb(0xD0CC60), rgb(0xB4A254), rgb(0x90A23C)},
      {"temple", rgb(0x2C7478), rgb(0x58A094), rgb(0x94BCA4), rgb(0x5E9488), rgb(0x3E8A5A)},
      {"road", rgb(0xA0B8D0), rgb(0x78A868), rgb(0x9CC460), rgb(0xCDBA98), rgb(0x4E8A3C)},
      {"gate", rgb(0xA0B0CC), rgb(0x8494AC), rgb(0xE4ECF2), rgb(0xB4C2D0), rgb(0x5A8490), true},
      {"roost", rgb(0x8A4C48), rgb(0x583236), rgb(0x8C5A4A), rgb(0x4A2C2C), rgb(0x64362E), true},
      {"arena", rgb(0xDCBC94), rgb(0xC89C70), rgb(0xE8CA94), rgb(0xCDA66C), rgb(0x6E9A48)},
      {"desert", rgb(0xE0AC78), rgb(0xD08C54), rgb(0xEAC480), rgb(0xCC9654), rgb(0x90A050)},
      {"mine", rgb(0x54403A), rgb(0x7C5E48), rgb(0x98795C), rgb(0x5E483C), rgb(0x6A7A50)}};
  return all;
}

const std::vector<Light>& lights() {
  using Body = Light::Body;
  // Rows that leave out the body get the sun. A cloud colour with zero alpha, as in the shade,
  // makes drawSky skip the clouds.
  static const std::vector<Light> all{
      {"day", {rgb(0x5FA8DC), rgb(0xBFE4E8), rgb(0xFCEFC8)}, rgb(0xFFFFFF, 190), {}, 0, rgb(0xFFE08C)},
      {"morning",
       {rgb(0x82B4E4), rgb(0xF0D4CC), rgb(0xFFEEC0)},
       rgb(0xFFF0E8, 190),
       rgb(0xFFE6A0),
       0.1,
       rgb(0xFFE08C)},
      {"shade",
       {rgb(0x3C6C48), rgb(0x7CAA60), rgb(0xD0E098)},
       rgb(0xFFFFFF, 0),
       rgb(0x1C4A34),
       0.2,
       rgb(0xE8FFA0),
       Body::None},
      {"mist",
       {rgb(0x8E9CA6), rgb(0xBCC8CA), rgb(0xDCE2DC)},
       rgb(0xFFFFFF, 90),
       rgb(0xB4C0C4),
       0.3,
       rgb(0xFFE8B0),
       Body::None},
      {"dusk",
       {rgb(0x54508C), rgb(0xD87868), rgb(0xFFD088)},
       rgb(0xFFC0A8, 130),
       rgb(0xA84858),
       0.16,
       rgb(0xFFD070)},
      {"night",
       {rgb(0x0E1638), rgb(0x283C74), rgb(0x6078AC)},
       rgb(0x8898C8, 50),
       rgb(0x142054),
       0.42,
       rgb(0xFFC860),
       Body::Moon},
      {"storm",
       {rgb(0x262E3E), rgb(0x525E6E), rgb(0x9CA8A6)},
       rgb(0x39434F, 225),
       rgb(0x2C384C),
       0.28,
       rgb(0xFFD888),
       Body::Lightning},
      {"warm",
       {rgb(0x6A4A54), rgb(0xC88858), rgb(0xF0C080)},
       rgb(0xFFE0C0, 90),
       rgb(0xD88838),
       0.14,
       rgb(0xFFC45C),
       Body::None},
      {"green",
       {rgb(0x1E4A4A), rgb(0x4E8A70), rgb(0xA8D8A0)},
       rgb(0xE0FFE0, 70),
       rgb(0x4CA860),
       0.2,
       rgb(0xB0F48C),
       Body::None},
      {"cold",
       {rgb(0x1E3A64), rgb(0x4E80A8), rgb(0xA8D0E0)},
       rgb(0xE0F0FF, 70),
       rgb(0x4C88D0),
       0.24,
       rgb(0xA4E4FF),
       Body::None}};
  return all;
}

// Searches twice: first for a kind whose word the order has, and only then for one whose word lies
// within the name. With the word "night" and the name "desert_day", the light is night, but the
// land is the desert, since no word of the order names a land.
template <typename Kind>
const Kind& spokenOf(const std::vector<Kind>& kinds, const Order& order) {
  const auto named =
      std::find_if(kinds.begin(), kinds.end(), [&](const Kind& kind) { return order.has(kind.word); });
  if (named != kinds.end()) return *named;
  const std::string name = order.name();
  const auto found = std::find_if(kinds.begin(), kinds.end(), [&](const Kind& kind) {
    // This matches parts of words too, so a name with "swarm" in it can give the warm light.
    return name.find(kind.word) != std::string::npos;
  });
  // The front row is read without a check, so a table must hold at least one.
  return found == kinds.end() ? kinds.front() : *found;
}

}  // namespace

const Land& landOf(const Order& order) {
  return spokenOf(lands(), order);
}

const Light& lightOf(const Order& order) {
  return spokenOf(lights(), order);
}

// Takes the land by value, so the shared table keeps its colours by day. Tinting a land that is
// already lit would thicken the air a second time.
Land lit(Land land, const Light& light) {
  for (Color4* color : {&land.far, &land.near, &land.grass, &land.soil, &land.leaf})
    *color = mix(*color, light.air, light.thickness);
  return land;
}

void drawSky(Canvas& canvas, Dice& dice, const Light& light, double horizon) {
  const Rect area = canvas.area();
  // The colours reach their end at the horizon, but the fill runs 40 further, so that uneven
  // hilltops there show no bare strip.
  canvas.fill(Path::rect({0, 0, area.width, horizon + 40}), Ink::down({0, 0, 1, horizon}, light.sky));
  const Point body{area.width * dice.between(0.6, 0.85), horizon * 0.35};
  const bool moon = light.body == Light::Body::Moon;
  if (moon || light.body == Light::Body::Sun) {
    const double size = horizon * (moon ? 0.13 : 0.17);
    // The halo is clear at its own rim, so no edge shows. With the horizon at 400, the sun's
    // radius is 68 and its halo's 272; the moon's are 52 and 208.
    canvas.fill(Path::circle(body, size * 4),
                Ink::radial(body, size * 4, {rgb(0xFFF6D0, moon ? 110 : 170), rgb(0xFFF0C0, 0)}));
    canvas.fill(Path::circle(body, size), moon ? rgb(0xF4F0E0) : rgb(0xFFF8DC, 235));
  }
  if (moon) {
    for (int star = 0; star < 60; ++star) {
      canvas.fill(
          Path::circle({dice.between(0, area.width), dice.between(0, horizon * 0.6)}, dice.between(0.4, 1.3)),
          rgb(0xFFFFFF, 170));
    }
  }
  if (light.body == Light::Body::Lightning) {
    // Starts just above the picture, so the bolt seems to come from beyond it. Each step falls by
    // at least 12, which ends the loop: with the horizon at 400, it stops at 320 or a little
    // below.
    std::vector<Point> bolt{{body.x, -4}};
    while (bolt.back().y < horizon * 0.8)
      bolt.push_back(bolt.back() + Point{dice.between(-16, 16), dice.between(12, 26)});
    canvas.fill(Path::line(bolt, 9), rgb(0xE8F0FF, 60));
    canvas.fill(Path::line(bolt, 2.4), rgb(0xFDFDFF, 235));
  }
  if (light.cloud.a == 0) return;
  // One cloud for each full 140 of width: 1000 gives 7, and less than 140 gives none.
  for (int cloud = 0; cloud < int(area.width / 140); ++cloud) {
    drawCloud(canvas, {dice.between(0, area.width), horizon * dice.between(0.12, 0.62)},
              area.height * dice.between(0.13, 0.27), light.cloud);
  }
}

// Base is the height of the feet, and y grows downwards, so peaks lie at smaller y. High must be
// above zero, for it also sets the step: at 200, mountains stand 100 to 190 apart and rise 110 to
// 200.
void drawMountains(Canvas& canvas, Dice& dice, double base, double high, Color4 color, Color4 snow) {
  const Rect area = canvas.area();
  for (double x = -60; x < area.width + 60; x += high * dice.between(0.5, 0.95)) {
    const double top = base - high * dice.between(0.55, 1);
    const double half = (base - top) * dice.between(0.7, 0.95);
    const double lean = dice.between(-0.15, 0.15) * half;
    const Point peak{x + lean, top};
    canvas.fill(Path::polygon({{x - half, base}, peak, {x + half, base}}),
                Ink::down({0, top, 1, base - top}, {lighter(color, 0.12), mix(color, snow, 0.35)}));
    // The shaded right flank. Its inner edge bends halfway down, which makes a ridge, and at half
    // strength it lets the colours beneath show through.
    canvas.fill(
        Path::polygon(
            {peak, {x + half, base}, {x + half * 0.15, base}, {x + half * 0.2, top + (base - top) * 0.5}}),
        faded(darker(color, 0.35), 0.5));
    // The lower edge of the snow goes up and down by turns: on a mountain 200 high it lies between
    // 44 and 64 below the peak.
    canvas.fill(Path::polygon({peak,
                               {x + lean + half * 0.26, top + (base - top) * 0.28},
                               {x + lean + half * 0.08, top + (base - top) * 0.22},
                               {x + lean - half * 0.06, top + (base - top) * 0.32},
                               {x + lean - half * 0.24, top + (base - top) * 0.25}}),
                faded(snow, 0.85));
  }
}

void drawHills(Canvas& canvas, Dice& dice, double top, double high, double length, Color4 color,
               Color4 foot) {
  const Rect area = canvas.area();
  // The outline begins and ends below the picture, so only the ridge shows as an edge. Length must
  // be above zero, or the loop would not move on; at 200 the ridge points are 70 to 130 apart.
  std::vector<Point> points{{-40, area.height + 30}};
  for (double x = -40; x < area.width + length; x += length * dice.between(0.35, 0.65)) {
    points.push_back({x, top + high * dice.between(0, 1)});
  }
  points.push_back({area.width + 40, top + high * 0.5});
  points.push_back({area.width + 40, area.height + 30});
  canvas.fill(Path::blob(points), Ink::down({0, top, 1, high * 3.2}, {color, foot}));
}

// Draws upwards from the foot, in the land's colours as given, so the land must be lit beforehand.
// A pine takes one draw from the dice and a round tree eleven, so changing pines also changes what
// is drawn afterwards.
void drawTree(Canvas& canvas, Dice& dice, Point foot, double high, const Land& land) {
  canvas.fill(Path::ellipse({foot.x + high * 0.05, foot.y}, high * 0.3, high * 0.06), rgb(0x000000, 60));
  canvas.fill(Path::polygon({{foot.x - high * 0.05, foot.y},
                             {foot.x - high * 0.03, foot.y - high * 0.5},
                             {foot.x + high * 0.03, foot.y - high * 0.5},
                             {foot.x + high * 0.06, foot.y}}),
              darker(land.soil, 0.45));
  const Color4 leaf = mix(land.leaf, land.grass, dice.between(0, 0.4));
  if (land.pines) {
    // Each tier starts below the tip of the last and covers it: for a height of 100, the tiers
    // span 20 to 58, 44 to 82 and 68 to 106 above the foot.
    for (int tier = 0; tier < 3; ++tier) {
      const double y = foot.y - high * (0.2 + tier * 0.24);
      const double half = high * (0.27 - tier * 0.06);
      canvas.fill(
          Path::polygon({{foot.x - half, y}, {foot.x, y - high * 0.38}, {foot.x + half, y}}),
          Ink::linear({foot.x - half, 0}, {foot.x + half, 0}, {lighter(leaf, 0.25), darker(leaf, 0.3)}));
    }
    return;
  }
  Path crown;
  for (int bush = 0; bush < 5; ++bush) {
    // 1.257 is about a fifth of a full turn in radians, so the five bushes ring the crown, each a
    // little out of place.
    const double angle = bush * 1.257 + dice.between(-0.3, 0.3);
    crown.add(Path::circle(
        {foot.x + std::cos(angle) * high * 0.17, foot.y - high * 0.66 + std::sin(angle) * high * 0.14},
        high * dice.between(0.15, 0.21)));
  }
  // Closes the middle, which the ring may leave open: its centres lie up to 0.17 away, while a
  // radius can be 0.15. It also hides the top of the trunk.
  crown.add(Path::circle({foot.x, foot.y - high * 0.66}, high * 0.2));
  canvas.fill(crown.moved(high * 0.015, high * 0.03), darker(leaf, 0.35));
  canvas.fill(crown,
              Ink::linear({foot.x - high * 0.25, foot.y - high}, {foot.x + high * 0.25, foot.y - high * 0.4},
                          {lighter(leaf, 0.32), leaf, darker(leaf, 0.22)}));
}

}  // namespace engine::art
