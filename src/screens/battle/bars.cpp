/*
 * Draws the bars of a battle: those under the portraits, those floating over units and the large
 * one of a boss. On each update a bar reads its unit, turns the value into a share from 0 to 1,
 * lets the motion code chase it and applies the two lengths to a trailing and a front picture. The
 * small bars do this by scaling, while the boss bar moves a clip. Floating bars only report how
 * long they want to be seen, and their group decides on that together.
 */
#include "screens/battle/bars.h"

#include <algorithm>

#include "tables/battletables.h"

namespace qv::ui {

namespace {

// A maximum of 0 gives an empty bar instead of a division by zero.
double shareOf(double value, double maximum) {
  return maximum > 0 ? std::clamp(value / maximum, 0.0, 1.0) : 0;
}

// A layer of a bar, which stretches from its left end.
std::shared_ptr<Sprite> addLayer(const NodePtr& parent, const std::string& picture, Point place, double z) {
  auto layer = createSprite(art + picture);
  layer->setAnchor(0, 0);
  layer->setPosition(place);
  parent->addChild(layer, z);
  return layer;
}

constexpr double deadBarTime = 0.5;
constexpr Color3 charging = {150, 140, 150};

}  // namespace

// --- under the portrait ---

HpBar::HpBar(const battle::Unit& unit, Kind kind, const std::string& colour)
    : node(createSprite(art + "hp_gray.png")), unit(unit), kind(kind) {
  const std::string picture = kind == Kind::Health ? "hp_" + colour
                              : kind == Kind::Mana ? "mp_mana"
                                                   : "mp_rage";
  constexpr Point inside{6, 1};
  // The mask blinks endlessly from the start, and `update` only switches its visibility.
  mask = addLayer(node, kind == Kind::Health ? "hp_red_mask.png" : "mp_mana_mask.png", inside, 0);
  mask->setVisible(false);
  mask->run(engine::repeatForever(engine::sequence({engine::fadeOut(0.5), engine::fadeIn(0.5)})));
  trail = addLayer(node, "hp_yellow.png", inside, 1);
  fill = addLayer(node, picture + ".png", inside, 2);
  // Both layers start at the current share, so a new bar doesn't animate into place.
  motion = {.speed = kind == Kind::Health ? 0.5 : 2.0, .fore = share(), .trail = share()};
  // Scaling shortens the picture towards its left end only because `addLayer` anchors it there.
  trail->setScale(motion.trail, 1);
  fill->setScale(motion.fore, 1);
  // Only the rage bar gets a marker, so the other kinds must check for null before using it.
  if (kind == Kind::Rage) {
    marker = createFcaNode("eff_UI_battle_skill_cost");
    marker->setAction("Loop");
    marker->setLoop(true);
    marker->setVisible(false);
    marker->setScale(0.25);
    node->addChild(marker, 3);
  }
}

// A dead unit counts as empty in every kind, whatever values it still holds.
double HpBar::share() const {
  if (!unit.isAlive()) return 0;
  return kind == Kind::Health ? shareOf(unit.hp, unit.attribs[Attribute::HP])
                              : shareOf(unit.mp, unit.attribs[Attribute::MP]);
}

bool HpBar::low() const {
  return kind == Kind::Health && unit.isAlive() && unit.hp_low;
}

void HpBar::update(double dt) {
  mask->setVisible(low());
  motion.chase(share(), dt);
  trail->setScale(motion.trail, 1);
  fill->setScale(motion.fore, 1);
  // A bar that lacks its last hundredth looks full; only the full one shines.
  if (kind != Kind::Health) fill->setColor(motion.fore < 1 ? charging : Color3{});
  if (marker && marker->visible()) {
    // Keeps the marker at the end of the filled part: half a bar puts it at 3 + 42 = 45.
    marker->setPosition(3 + 84 * motion.fore, 6);
    marker->update(dt);
  }
}

// The name is used as it stands, without the `art` prefix that the constructor adds. The length is
// untouched, as it is a scale.
void HpBar::setFill(std::string_view picture) {
  initSpriteWithFrame(fill, std::string(picture));
}

void HpBar::showCostMarker(bool visible) {
  if (marker) marker->setVisible(visible);
}

// --- over the unit ---

namespace {

struct FloatingLook {
  const char* background;
  const char* trail;
  const char* fill;
  double speed;
};

// The camp matters only for health, where the player's side is green and any other is red.
FloatingLook lookOf(FloatingBar::Kind kind, int camp) {
  switch (kind) {
    case FloatingBar::Kind::Health:
      return {"hp_black_small.png", "hp_yellow_small.png",
              camp == battle::emCampPlayer ? "hp_green_small.png" : "hp_red_small.png", 0.8};
    case FloatingBar::Kind::Shield:
      return {"hp_shield_bg.png", "hp_yellow_shield.png", "hp_shield.png", 1};
    default:
      return {"guild/guildraid_hpbar_boss_shield_bg.png", "guild/guildraid_hpbar_transition_shield.png",
              "guild/guildraid_hpbar_boss_shield.png", 0.5};
  }
}

}  // namespace

// Starts hidden; `FloatingBarGroup::update` brings it up once there is something to show.
FloatingBar::FloatingBar(const battle::Unit& unit, Kind kind)
    : node(createSprite(art + lookOf(kind, unit.camp).background)), unit(unit), kind(kind) {
  const FloatingLook look = lookOf(kind, unit.camp);
  trail = addLayer(node, look.trail, {}, 0);
  fill = addLayer(node, look.fill, {}, 1);
  // A shield is always news; health stands where it stands.
  if (kind == Kind::Health) target = shareOf(unit.hp, unit.attribs[Attribute::HP]);
  motion = {.speed = look.speed, .fore = target, .trail = target};
  trail->setScale(motion.trail, 1);
  fill->setScale(motion.fore, 1);
  node->setVisible(false);
}

// Not const, because the plain shield bar remembers its maximum: a shield that falls from 300 to
// 150 shows one half. The remaining kind measures against the unit's `maxShield`, or against its
// full health when that is not set.
double FloatingBar::share() {
  if (kind == Kind::Health) return shareOf(unit.hp, unit.attribs[Attribute::HP]);
  const double value = shieldOf(unit);
  if (kind == Kind::Shield) return shareOf(value, shieldMaximum.after(value));
  return shareOf(value, unit.maxShield > 0 ? unit.maxShield : unit.attribs[Attribute::HP]);
}

// Answers how many seconds the bar still wants to be seen, as of before this frame; 0 or less
// means not at all. The timer goes on falling below zero until a movement restarts it.
double FloatingBar::update(double dt) {
  target = unit.isAlive() ? share() : 0;
  motion.chase(target, dt);
  trail->setScale(motion.trail, 1);
  fill->setScale(motion.fore, 1);
  // Must come after `chase`, which restarts the timer while the trail drains. An empty bar
  // vanishes at once instead of lingering.
  if (target == 0) {
    motion.hideTimer = 0;
    node->setVisible(false);
  }
  if (!unit.isAlive()) motion.hideTimer = std::min(motion.hideTimer, deadBarTime);
  const double wanted = motion.hideTimer;
  motion.hideTimer -= dt;
  return wanted;
}

// Takes two passes, because a bar's visibility depends on the longest wish in the group. If health
// wants 0.2 more seconds and a shield 1.1, both stay until the shield is done. Bars that are
// `empty()` are skipped in the second pass and keep the state their own update gave them.
void FloatingBarGroup::update(double dt) {
  double longest = 0;
  for (const auto& bar : bars) longest = std::max(longest, bar->update(dt));
  for (const auto& bar : bars) {
    if (!bar->empty()) bar->node->setVisible(!bar->hidesItself() || longest > 0);
  }
}

// --- of a boss ---

BigHpBar::BigHpBar(const battle::Unit& unit, double length)
    : node(make<Node>()), unit(unit), layers(unit.info.hpLayers, health()) {
  auto background = createSprite(art + "guild/guildraid_hpbar_boss_bg.png");
  auto frame = createSprite(art + "guild/boss_frame.png");
  trail = createSprite(art + "guild/guildraid_hpbar_transition.png");
  fill = createSprite(art + "guild/guildraid_hpbar_boss_red.png");
  next = createSprite(art + "guild/guildraid_hpbar_boss_blue.png");

  const Size whole = background->contentSize();
  // The bar takes 90% of the room that the frame leaves and is not stretched beyond its natural
  // width. With a length of 500, a frame of 80 and a background of 420, that is 0.9 * 420 / 420 =
  // 0.9.
  barScale = std::min(0.9 * (length - frame->contentSize().width) / whole.width, 1.0);
  background->setScale(barScale, 1);
  node->addChild(background);

  // The layers lie in the middle of the background.
  const Size inner = trail->contentSize();
  const Point corner{-inner.width * barScale / 2, -inner.height / 2};
  next->setAnchor(0, 0);
  next->setScale(barScale, 1);
  next->setPosition(corner);
  node->addChild(next);
  // Each picture sits at the origin of its own clip, so clip coordinates match the scaled picture.
  // The trail is added before the fill, which puts the fill on top at the same depth.
  const auto addClipped = [&](const std::shared_ptr<Sprite>& picture) {
    auto clip = make<engine::ClipLayer>();
    clip->setPosition(corner);
    picture->setAnchor(0, 0);
    picture->setScale(barScale, 1);
    clip->addChild(picture);
    node->addChild(clip, 1);
    return clip;
  };
  trailClip = addClipped(trail);
  fillClip = addClipped(fill);

  frame->setAnchor(0, 0.5);
  frame->setPosition(inner.width * barScale / 2 - 10, 0);
  node->addChild(frame, 2);
  if (!unit.info.bossPortrait.empty()) {
    auto portrait = createSprite(unit.info.bossPortrait);
    const Size room = frame->contentSize();
    const double longest = std::max(portrait->contentSize().width, portrait->contentSize().height);
    // Fitted by the longer side and only ever shrunk: 200 points in a frame 100 wide give 86 / 200
    // = 0.43.
    if (longest > 0) portrait->setScale(std::min(1.0, room.width * 0.86 / longest));
    portrait->setPosition(room.width / 2, room.height / 2);
    frame->addChild(portrait, -1);
  }
  // Pictures come first, since `setBarPercent` measures the one currently set.
  showColors();
  setBarPercent(*fillClip, *fill, layers.fore());
  setBarPercent(*trailClip, *trail, layers.trail());
}

double BigHpBar::health() const {
  return shareOf(unit.hp, unit.attribs[Attribute::HP]);
}

// Gives the front bar the colour of the shown layer and puts the next layer's colour beneath it,
// where it appears as the front one empties. The last layer has nothing beneath it. `shownLayer`
// lets `update` call this only when the layer changes.
void BigHpBar::showColors() {
  shownLayer = layers.shown();
  const auto picture = [&](int layer) {
    return art + "guild/guildraid_hpbar_boss_" + std::string(BossLayers::colorOf(layer, layers.count())) +
           ".png";
  };
  initSpriteWithFrame(fill, picture(shownLayer));
  next->setVisible(shownLayer < layers.count());
  if (next->visible()) initSpriteWithFrame(next, picture(shownLayer + 1));
}

// A layer empties from its left end towards the portrait.
void BigHpBar::setBarPercent(engine::ClipLayer& clip, const Sprite& picture, double percent) const {
  // Only the clip's left edge moves. A picture 400 wide at scale 0.5 covers 200, so at 0.25 the
  // clip starts at 150 and shows the last 50. Its width stays whole and reaches past the picture,
  // where there is nothing to draw.
  const Size size = picture.contentSize();
  clip.setClipRect({size.width * barScale * (1 - percent), 0, size.width * barScale, size.height});
}

void BigHpBar::update(double dt) {
  // At zero health the bar leaves the scene at once, without draining its last layer.
  if (health() <= 0) {
    node->removeFromParent();
    terminated = true;
    return;
  }
  layers.update(health(), dt);
  // The colours must change in the same frame as the layer, or the new lengths would be drawn in
  // the old colour.
  if (layers.shown() != shownLayer) showColors();
  setBarPercent(*fillClip, *fill, layers.fore());
  setBarPercent(*trailClip, *trail, layers.trail());
}

}  // namespace qv::ui
