#pragma once

#include <memory>
#include <vector>

#include "screens/campaign/campaignmap.h"
#include "view/resources.h"

namespace qv::ui {

// One chapter on the campaign map as this player sees it: ground, route and a marker for each stage. It is
// built anew whenever something on it has changed.
class ChapterPage {
 public:
  ChapterPage(Player& player, int chapter, MapMode mode);

  struct Marker {
    stageselectres::StageMark mark;
    MarkState type = MarkState::locked;
    std::shared_ptr<Sprite> icon;
  };
  // In the order of play.
  std::vector<Marker> stages;

  // The marker under a finger that takes a tap, also on the pin above it; nullptr when there is none. `point`
  // is in the page's space.
  const Marker* pressableAt(Point point) const;
  // The nearest marker there, whatever its state.
  const Marker* markerAt(Point point) const;

  // A circle and a finger that show where an item comes from.
  void addGetWay(int stage);
  void removeGetWay();

  const int chapter;
  const MapMode mode;
  const NodePtr node;
  NodePtr pointer;  // bobs over the next stage; nullptr when no stage is next

 private:
  void addMarker(Player& player, const stageselectres::StageMark& mark, int tag);
  void addStars(const Sprite& icon, Point place, int stars);
  void addPointer(const stageselectres::StageMark& mark);
  void addProgress(const stageselectres::StageMark& mark, double share);

  NodePtr getWay;
};

inline constexpr double stageRadius = 45;

}  // namespace qv::ui
