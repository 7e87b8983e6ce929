#pragma once

#include "screens/hub/mainres.h"
#include "screens/hub/mapmotion.h"

namespace qv::ui {

// The land around the hub: mountains, sea, ground and a floating island in four layers, of which those
// further away move less. It is pulled sideways and glides on a little.
class HubMap {
 public:
  explicit HubMap(const NodePtr& parent);

  // The layer that holds a building.
  const NodePtr& layer(mainres::MapLayer which) const;

  // Lets all layers glide until the top one stands at x.
  void bgHorizontalScroll(double x, double gap = 0.2);
  // Puts them there at once.
  void setbgOffset(double x);
  // Where the map stands when the player comes, and where it does beside an open menu.
  void reset();
  void leaveRoomForMenu();

  // The clock of the hub counts the time between touches.
  void tick(double dt) { mainCount += dt; }
  void restartClock() { mainCount = 0; }
  void touch(const engine::Touch& touch);

 private:
  void createGround();
  void createIsland();
  void stopScrollMap();

  NodePtr bottomContainer, middleContainer, topContainer, veryTopContainer, subContainer;
  MapBounds limits;
  MapDrag drag;
  double mainCount = 0;
};

}  // namespace qv::ui
