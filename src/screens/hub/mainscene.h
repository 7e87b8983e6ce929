#pragma once

#include <memory>
#include <optional>

#include "screens/frame/framework.h"
#include "screens/hub/buildings.h"
#include "screens/hub/hubmap.h"

namespace qv::ui {

// How the player came to the hub.
struct MainAddition {
  bool from5v5 = false;  // out of the opening battle
};

// The hub: a land to pull sideways, with buildings that open the modes of the game. Once it is there it stays
// at the bottom of the screens, and every other one is opened above it.
class MainScene : public Framework {
 public:
  explicit MainScene(const MainAddition& addition = {});

  // Brings a place of the map to the middle, for lessons.
  void bgHorizontalScroll(double x, double gap = 0.2) { map.bgHorizontalScroll(x, gap); }
  NodePtr topContainer() const { return map.layer(mainres::MapLayer::top); }

 private:
  // Coming and going.
  void onEnterwork();
  void onExitwork();
  void onMainLayerEnter();
  void showRestartAlert(const char* textKey);

  // What buildings do; in `buildingactions.cpp`.
  friend struct BuildingActions;
  void clickBuilding(const std::string& key);
  void openMode(const std::string& screen, const Value& arguments = {});
  void askToSummon(const std::string& key);
  void summonShop(const std::string& key, int cost);

  // What the map shows of the player; in `hubnotices.cpp`.
  void refreshButtons();
  void refreshShop(const std::string& key);
  void refreshStarshop();
  void refreshTavernTag();
  void refreshMailbox();
  void commonRefresh(double dt);
  void pvpNotifyChange();

  // Lessons that begin here; in `hublessons.cpp`.
  void teachOpenModule();
  void createTavernTeach();
  void endTavernTeach();
  void doTeachTavernEnch();
  void teachCampaign();
  bool teachAt(const char* step, const char* building);
  bool pointAt(const char* step, const char* building);

  const bool from5v5;
  HubMap map;
  Buildings buildings;
  bool hasEntered = false;   // since the player signed in
  bool isPushScene = false;  // a screen is about to cover the hub
  bool isTavernTeaching = false;
  std::shared_ptr<Layer> teachLayer;  // lets only the tavern through
  Surface teachTouches;
  double tavernTagTime = 0;
  // Gone whenever another screen covers the hub. Closed alone, it would leave the listeners of events that
  // others had opened before.
  std::optional<EventScope> enteredScope;
};

// The hub for a player who has signed in.
std::shared_ptr<MainScene> createMainScene(const MainAddition& addition = {});

}  // namespace qv::ui
