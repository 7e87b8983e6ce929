/*
 * Builds the hub's landscape out of layers under one parent and moves them sideways together. A
 * caller names the wanted x of the top layer, and limits.at turns it into a position for each of
 * the four scrolling layers. A touch stops a running glide, dragging places the layers at once,
 * and letting go starts a new glide from where the top layer stands. The limits come from the
 * drawn width of the ground, so the ground must exist before the map is first placed.
 */
#include "screens/hub/hubmap.h"

#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

using namespace mainres;

namespace {

constexpr double startOffset = -300;
constexpr double besideMenu = -1152;  // from the right edge: the open menu covers neither mail nor merchant
constexpr double groundHeight = 480;

NodePtr addLayer(const NodePtr& parent, double z = 0) {
  auto layer = make<Node>();
  parent->addChild(layer, z);
  return layer;
}

NodePtr addPicture(const NodePtr& parent, const std::string& name, Point position, double z = 0) {
  auto sprite = createSprite(art + name);
  sprite->setPosition(position);
  parent->addChild(sprite, z);
  return sprite;
}

void playForever(const NodePtr& parent, const std::string& name, const std::string& action, Point position,
                 double z = 0) {
  auto animation = make<engine::SpineContainer>("spine/" + name, name);
  animation->playAnimation(action);
  animation->setAnchor(0, 0);
  animation->setPosition(position);
  parent->addChild(animation, z);
}

}  // namespace

// Members are made in the order the header declares them, so veryTopContainer exists by the time
// subContainer is hung into it.
HubMap::HubMap(const NodePtr& parent)
    : bottomContainer(addLayer(parent)),
      middleContainer(addLayer(parent)),
      topContainer(addLayer(parent)),
      veryTopContainer(addLayer(parent)),
      subContainer(addLayer(veryTopContainer)) {
  playForever(bottomContainer, "main_bg_mountain", "BG", {});
  createGround();
  createIsland();
  reset();
}

const NodePtr& HubMap::layer(MapLayer which) const {
  switch (which) {
    case MapLayer::bottom:
      return bottomContainer;
    case MapLayer::middle:
      return middleContainer;
    case MapLayer::sub:
      return subContainer;
    case MapLayer::top:
      break;
  }
  return topContainer;
}

void HubMap::createGround() {
  double width = 0;
  for (const auto& [name, x] :
       {std::pair{"main_bg_grass_left.png", -offset_x}, {"main_bg_grass_right.png", 716.0}}) {
    NodePtr half = addPicture(topContainer, name, {x, 0});
    half->setAnchor(0, 0);
    scaleNodeByHeight(half, groundHeight);
    width += half->contentSize().width * half->scaleX();
  }
  // With a screen 1136 wide and 1800 of ground, the top layer ranges from 1136 - 1800 + 212 = -452
  // to 212. At either end an edge of the ground meets an edge of the screen.
  limits = {visibleSize().width - width + offset_x, offset_x};
  for (const Cloud& cloud : clouds) {
    NodePtr node = addPicture(topContainer, cloud.picture, cloud.position, cloud.z);
    node->run(engine::repeatForever(
        engine::sequence({engine::moveBy(cloud.move_duration, cloud.move_distance),
                          engine::moveBy(cloud.move_duration, cloud.move_distance * -1)})));
  }
  addPicture(topContainer, "main_left_side.png", {-offset_x, 240}, 20);
  addPicture(topContainer, "main_right_side.png", {1646, 240}, 20);
  playForever(topContainer, "Particle_Waterfall", "Loop", waterFall);
  playForever(topContainer, "eff_UI_Main_Fog", "Loop", mainFog, 2);
}

// It bobs in the air.
void HubMap::createIsland() {
  constexpr double height = 10;
  constexpr double time = 4;
  addPicture(subContainer, "main_bg_Up.png", campaign)->setAnchor(0, 0);
  // moveTo aims at fixed heights, so the first rise covers 10 and every later swing the full 20
  // between -10 and 10.
  subContainer->run(
      engine::repeatForever(engine::sequence({engine::easeSineInOut(engine::moveTo(time, {0, height})),
                                              engine::easeSineInOut(engine::moveTo(time, {0, -height}))})));
}

void HubMap::reset() {
  setbgOffset(startOffset);
}

void HubMap::leaveRoomForMenu() {
  // With the right edge at 1136 this asks for x = -16.
  setbgOffset(getDisplayVertex().right + besideMenu);
}

// subContainer is left out on purpose: its endless bobbing is an action too and would end with the
// first touch.
void HubMap::stopScrollMap() {
  for (const NodePtr& layer : {topContainer, middleContainer, bottomContainer, veryTopContainer})
    layer->stopAllActions();
}

void HubMap::setbgOffset(double x) {
  stopScrollMap();
  const MapPositions to = limits.at(x);
  topContainer->setPosition(to.top, 0);
  middleContainer->setPosition(to.middle, 0);
  bottomContainer->setPosition(to.bottom, 0);
  veryTopContainer->setPosition(to.verytop, 0);
}

void HubMap::bgHorizontalScroll(double x, double gap) {
  const MapPositions to = limits.at(x);
  stopScrollMap();
  // All layers take the same time over different distances, so they arrive together.
  auto glide = [gap](const NodePtr& layer, double target) {
    layer->run(engine::easeSineOut(engine::moveTo(gap, {target, layer->position().y})));
  };
  glide(topContainer, to.top);
  glide(middleContainer, to.middle);
  glide(bottomContainer, to.bottom);
  glide(veryTopContainer, to.verytop);
}

void HubMap::touch(const engine::Touch& touch) {
  switch (touch.phase) {
    case engine::TouchPhase::Began:
      // A glide left running would pull the map away from under the finger.
      stopScrollMap();
      drag.began(touch.point, topContainer->position().x, mainCount);
      break;
    case engine::TouchPhase::Moved:
      if (auto x = drag.moved(touch.point, mainCount)) setbgOffset(*x);
      break;
    case engine::TouchPhase::Ended:
    case engine::TouchPhase::Cancelled:
      // The drag answers with a distance still to go: at -100 with 40 more, the map is asked to
      // glide to -60.
      bgHorizontalScroll(topContainer->position().x + drag.ended(mainCount), glideTime);
      break;
  }
}

}  // namespace qv::ui
