/*
 * Builds the hub's buildings and decorations and decides which building a touch belongs to. The
 * constructor makes an entry in all for each building, and the later calls that show, lock or
 * restyle one look it up by key, so a key must come from the buildings table. Touches are measured
 * by distanceTo, and buildingAt picks the nearest, so overlapping buildings do not both react. The
 * handlers keep references to the entries and the places, which therefore have to stay where they
 * are.
 */
#include "screens/hub/buildings.h"

#include <cmath>

#include "core/localstring.h"
#include "core/random.h"
#include "core/text.h"
#include "engine/shader.h"
#include "view/placement.h"

namespace qv::ui {

using namespace mainres;

namespace {

constexpr double titleWidth = 100;
constexpr double titleSize = 17;
constexpr Color3 openTitle = {244, 221, 90};
constexpr const char* openStyle = "ui_main_button_normal";
constexpr const char* absentLook = "GrayScalingShader";  // of a merchant who must be called
constexpr const char* lockedStyle = "ui_main_button_disable";

// The seconds until a figure stirs.
double newGap(const Place& place) {
  return drawGap(*place.replay, [](int low, int high) { return generalRandom().between(low, high); });
}

}  // namespace

Buildings::Buildings(BaseScene& scene, const HubMap& map, std::function<void(const std::string&)> clicked)
    : scene(scene), map(map), clicked(std::move(clicked)) {
  // The first ones stand in front.
  for (auto place = buildings().rbegin(); place != buildings().rend(); ++place) createMainButton(*place);
  for (const Place& place : decorations()) createMainFca(place, map.layer(place.layer));
}

void Buildings::createMainButton(const Place& place) {
  Building& building = all[place.key];
  building.place = &place;
  building.layer = map.layer(place.layer);
  double z = 10;
  // Button, sign and words get 10, 11 and 12 in the same layer, so the signs lie above the figures
  // of neighbouring buildings too, and the words above all signs.
  for (NodePtr* part : {&building.button, &building.sign, &building.words}) {
    *part = make<Node>();
    building.layer->addChild(*part, z++);
  }

  building.light = createSprite("UI/alpha/HVGA/main_button_press.png");
  building.light->setPosition(place.pos + place.lightPos);
  fixNodeSize(building.light, place.lightSize * place.scale);
  building.light->setVisible(false);
  building.button->addChild(building.light);
  building.figure = createMainFca(place, building.button);
  createTitle(building, titleres, titlePressres, place.title);

  // The configuration accepts any touch within reach of this building. Its check is replaced below
  // by the stricter one.
  Click click = getMainButtonTouchConfig(place.key);
  // Where two buildings meet, the nearer one is meant.
  click.checkClickHandler = [this, &building](Point point) { return buildingAt(point) == &building; };
  scene.btRegisterClick({.key = place.key, .force = true}, std::move(click));
}

// Runs at the start and again whenever a merchant's title changes, so it first empties both nodes.
// The lock, pressed and tag marks are new and hidden each time; what setLocked or setTag showed
// before has to be set again. They are children of the title, so their positions are relative to
// it.
void Buildings::createTitle(Building& building, const std::string& picture, const std::string& pressed,
                            const std::string& text) {
  building.sign->removeAllChildren();
  building.words->removeAllChildren();
  const Point place = building.place->pos + building.place->titlePos;
  building.title = createSprite(picture);
  building.title->setName(building.place->key);
  building.title->setPosition(place);
  building.sign->addChild(building.title);
  building.titleLocked = createSprite("UI/alpha/HVGA/main_title_locked.png");
  building.titleLocked->setPosition(getCenterPos(building.title));
  building.titleLocked->setVisible(false);
  building.title->addChild(building.titleLocked);
  building.titlePress = createSprite(pressed);
  building.titlePress->setPosition(getCenterPos(building.title));
  building.titlePress->setVisible(false);
  building.title->addChild(building.titlePress);
  building.label = createLabelWithFontInfo(T(LSTR(text)), openStyle, titleSize);
  building.label->setPosition(place);
  shrinkNodeToWidth(building.label, titleWidth);
  building.words->addChild(building.label);
  building.tag = createSprite("UI/alpha/HVGA/main_deal_tag.png");
  building.tag->setName(building.place->key + "_tag");
  building.tag->setPosition(113, 27);
  building.tag->setVisible(false);
  building.title->addChild(building.tag, 10);
}

std::shared_ptr<AnimationPlayer> Buildings::createMainFca(const Place& place, const NodePtr& parent) {
  auto figure = createFcaNode(place.res, place.aniType);
  figure->setScale(figure->scale() * place.scale);
  figure->setPosition(place.pos);
  parent->addChild(figure, place.fcaz);
  scene.addFca(figure);
  if (!place.replay) return figure;
  std::weak_ptr<AnimationPlayer> weak = figure;
  // The handler holds the figure weakly, so it does not keep it alive, and carries its own
  // countdown in gap. With a gap of 0.5 and steps of 0.2 it goes to 0.3, 0.1 and -0.1, and the
  // fourth call starts the figure.
  scene.registerUpdateHandler("replay_" + place.key, [weak, &place, gap = newGap(place)](double dt) mutable {
    auto figure = weak.lock();
    // The countdown stands still while the figure rests.
    if (!figure || figure->rests()) return;
    if (gap <= 0) {
      // Back to what it did before.
      const std::string resting = figure->action() == "Start" ? "Loop" : figure->action();
      // The resting action had to be read before this call replaces it. If Start was still
      // playing, Loop is taken instead, or the figure would go back to Start.
      figure->setAction("Start");
      if (place.aniType == AnimationKind::Spine) figure->setNextAction(resting);
      gap = newGap(place);
    }
    gap -= dt;
  });
  return figure;
}

// Taps.

Click Buildings::getMainButtonTouchConfig(const std::string& key) {
  Building& building = all[key];
  return {.clickHandler = [this, key](Point) { clicked(key); },
          .checkClickHandler = [this, &building](Point point) { return distanceTo(building, point) <= 1; },
          .pressHandler = [this, &building](Point) { showPressed(building, true); },
          .cancelPressHandler = [this, &building](Point) { showPressed(building, false); },
          .mcpMode = true};
}

void Buildings::showPressed(const Building& building, bool pressed) {
  building.light->setVisible(pressed);
  building.titlePress->setVisible(pressed);
}

// Distance in units of the touch radius: 0 on the title, up to 1 inside the circle, and 2 for
// anything out of reach. With a radius of 40 and a scale of 1.5 the circle measures 60, so a touch
// 30 from its centre gives 0.5.
double Buildings::distanceTo(const Building& building, Point point) const {
  constexpr double far = 2;
  // A hidden building cannot be hit, so it does not take touches from a neighbour.
  if (!building.button->visible()) return far;
  if (containsPoint(building.title, point)) return 0;
  const Place& place = *building.place;
  const Point way = point - building.layer->convertToWorld(place.pos + place.touchCenter);
  const double radius = place.touchRadius * place.scale;
  // With no radius only the title reacts, and the division by zero is avoided.
  return radius > 0 ? std::hypot(way.x, way.y) / radius : far;
}

const Buildings::Building* Buildings::buildingAt(Point point) const {
  const Building* nearest = nullptr;
  double least = 1;
  for (const Place& place : buildings()) {
    const Building& building = all.at(place.key);
    const double distance = distanceTo(building, point);
    // Starting from 1 keeps out whatever is beyond reach, while a touch exactly on the edge still
    // counts. Of distances 0.8 and 0.4 the second wins; on a tie the earlier place in the table
    // stays, which is also the one drawn in front. The result is null if nothing is in reach.
    if (distance > least || (nearest && distance == least)) continue;
    nearest = &building;
    least = distance;
  }
  return nearest;
}

// What the player can do there.

void Buildings::setVisible(const std::string& key, bool visible) {
  const Building& building = all[key];
  for (const NodePtr& part : {building.button, building.sign, building.words}) part->setVisible(visible);
}

void Buildings::setLocked(const std::string& key, bool locked) {
  const auto& label = all[key].label;
  setLabelFontInfo(label, locked ? lockedStyle : openStyle);
  all[key].titleLocked->setVisible(locked);
  // The colour is applied after the style, for open buildings only; a locked one keeps the colour
  // of its style.
  if (!locked) setLabelColor(label, openTitle);
}

void Buildings::setShopMode(const std::string& key, ShopMode mode) {
  Building& building = all[key];
  if (mode == ShopMode::summon) {
    engine::KorvaxLoadShader(absentLook);
    building.figure->useShader(absentLook);
  } else {
    building.figure->useDefaultShader();
  }
  // exchange stores the new mode and returns the old one. The shader is set on each call, but the
  // title is rebuilt only on a real change, which spares its lock and tag marks.
  if (std::exchange(building.titleMode, mode) == mode) return;
  const bool calls = mode == ShopMode::summon;
  createTitle(building, calls ? summonTitleres : titleres, calls ? summonTitlePressres : titlePressres,
              calls ? building.place->summonTitle : building.place->title);
}

void Buildings::play(const std::string& key, const std::string& action) {
  all[key].figure->setAction(action);
}

// The tag is part of the current title, so this holds until createTitle makes a new one.
void Buildings::setTag(const std::string& key, bool shown) {
  all[key].tag->setVisible(shown);
}

}  // namespace qv::ui
