#pragma once

#include <deque>
#include <memory>

#include "battle/unit.h"
#include "core/lifetime.h"
#include "screens/battle/battlemode.h"
#include "screens/battle/field.h"

namespace qv::ui {

class BattleScene;

// What the header of a battle counts: the wave, the gold and the chests.
class BattleMarkers {
 public:
  BattleMarkers(BattleScene& scene, const ScreenControls& offered);
  // Both count on in the engine, which keeps the sums of the earlier waves.
  void addGold(int amount);
  void addLootMarker(int amount);

 private:
  std::shared_ptr<NineSlice> addMarker(const std::string& icon, double width, double rightEdge,
                                       std::shared_ptr<Sprite>& text);

  BattleScene& scene;
  std::shared_ptr<NineSlice> goldmarker, lootmarker;
  std::shared_ptr<Sprite> goldmarker_text, lootmarker_text;
};

// Tells at the side who felled whom. Two lines stand at most; a third one pushes the oldest out. No battle
// reports to it yet.
class KillingBoard {
 public:
  explicit KillingBoard(const NodePtr& uiLayer);
  void showKillingInfo(const battle::Unit& killer, const battle::Unit& victim);

 private:
  static std::shared_ptr<Sprite> iconOf(const battle::Unit& unit);
  void dropOldest(bool pushed);
  static void strike(const NodePtr& tip, const std::shared_ptr<Sprite>& victim);

  NodePtr board;
  std::deque<std::shared_ptr<Sprite>> tips;  // the oldest first
  Lifetime lifetime;
};

}  // namespace qv::ui
