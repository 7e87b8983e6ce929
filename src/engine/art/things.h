#pragma once

#include "engine/art/land.h"

// What stands in landscapes, on the grounds of battle as on maps.
namespace engine::art {

struct Scene {
  Canvas& canvas;
  Dice dice;
  const Light& light;
  const Land land;  // in this light

  Scene(Canvas& canvas, const Order& order);

  // A colour as it looks from afar.
  Color4 hazy(Color4 color, double share) const { return mix(color, light.sky.back(), share); }
  // The colour of something that is painted, in this light.
  Color4 lit(uint32_t hex, double haze = 0.15) const {
    return hazy(mix(rgb(hex), light.air, light.thickness), haze);
  }
  bool lampsBurn() const { return light.body != Light::Body::Sun; }
};

// --- What things are made of

Path arch(double middle, double foot, double wide, double high);
// Something upright that is lit from the left.
void block(Scene& scene, const Path& shape, Color4 color);
void block(Scene& scene, const Rect& box, Color4 color);
// A wall in which single stones show.
void masonry(Scene& scene, const Rect& box, Color4 color);
void battlements(Scene& scene, const Rect& wall, double tooth, Color4 color);
void boulder(Scene& scene, Point foot, double wide, double high, Color4 color);
void shadowOf(Scene& scene, Point foot, double wide);
void glow(Scene& scene, Point at, double radius, double strength = 0.6);
void flame(Scene& scene, Point foot, double high);
void banner(Scene& scene, Point top, double wide, double high, Color4 color);

// --- Things, each with its foot at the origin and as large as in a battle

using Thing = void (*)(Scene& scene);
void place(Scene& scene, Thing thing, Point foot, double scale = 1);

void bareTree(Scene& scene);
void cactus(Scene& scene);
void candles(Scene& scene);
void castle(Scene& scene);
void chapel(Scene& scene);
void column(Scene& scene);
void copperPole(Scene& scene);
void crag(Scene& scene);
void crane(Scene& scene);
void crystal(Scene& scene);
void drum(Scene& scene);
void kite(Scene& scene);
void lantern(Scene& scene);
void lavaFall(Scene& scene);
void lighthouse(Scene& scene);
void nest(Scene& scene);
void poplar(Scene& scene);
void pyramid(Scene& scene);
void ribs(Scene& scene);
void rock(Scene& scene);
void runeStone(Scene& scene);
void sleepingStone(Scene& scene);
void stonePillar(Scene& scene);
void temple(Scene& scene);
void tent(Scene& scene);
void titansGate(Scene& scene);
void tombstone(Scene& scene);
void torch(Scene& scene);
void tower(Scene& scene);
void vault(Scene& scene);
void weed(Scene& scene);
void windmill(Scene& scene);
void wreck(Scene& scene);

}  // namespace engine::art
