#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "screens/hub/hubmap.h"
#include "ui/basescene.h"

namespace qv::ui {

// The buildings on the map of the hub: their figures, titles and lights, and the taps on them. A special
// merchant who is not there can be called; his building is grey then, and its title says so.
class Buildings {
 public:
  enum class ShopMode { into, summon };

  Buildings(BaseScene& scene, const HubMap& map, std::function<void(const std::string& key)> clicked);

  // A tap on one building, for whoever lets nothing else through.
  Click getMainButtonTouchConfig(const std::string& key);

  void setVisible(const std::string& key, bool visible);
  void setLocked(const std::string& key, bool locked);
  void setShopMode(const std::string& key, ShopMode mode);
  // Plays an action of the building's figure.
  void play(const std::string& key, const std::string& action);
  NodePtr nameOf(const std::string& key) const { return all.at(key).label; }
  // A red mark on the title.
  void setTag(const std::string& key, bool shown);

 private:
  struct Building {
    const mainres::Place* place;
    NodePtr layer;
    // Its parts, from below: the figure, the sign and the words on it. None hides the name of another
    // building.
    NodePtr button, sign, words;
    NodePtr light;
    NodePtr title, titlePress, titleLocked, tag;
    std::shared_ptr<Label> label;
    std::shared_ptr<AnimationPlayer> figure;
    ShopMode titleMode = ShopMode::into;
  };

  void createMainButton(const mainres::Place& place);
  void createTitle(Building& building, const std::string& picture, const std::string& pressed,
                   const std::string& text);
  std::shared_ptr<AnimationPlayer> createMainFca(const mainres::Place& place, const NodePtr& parent);
  void showPressed(const Building& building, bool pressed);
  // How near the middle a point is, below 1 for a hit.
  double distanceTo(const Building& building, Point point) const;
  const Building* buildingAt(Point point) const;

  BaseScene& scene;
  const HubMap& map;
  std::function<void(const std::string& key)> clicked;
  std::map<std::string, Building> all;
};

}  // namespace qv::ui
