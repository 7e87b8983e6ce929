#pragma once

#include "battle/unit.h"
#include "core/lifetime.h"
#include "engine/menu.h"
#include "screens/battle/field.h"

namespace qv::ui {

class BattleScene;

// A treasure chest that a monster drops. It arcs to the ground and waits there, glowing; a tap opens it and
// shows what is inside, and whoever does not tap gets it all the same. Either way it ends at the counter.
class LootChest : public BattleWidget {
 public:
  // The index is its place among the things that the monster drops now, from 1.
  LootChest(int itemId, battle::Point from, int index, BattleScene& scene);

  void update(double dt) override;
  void onTapped();
  void onAutoCollect();
  // Collects it after so many seconds, unless it is gone by then.
  void collectLater(double seconds);

  const int id;
  const NodePtr node;

 private:
  void glow();
  void flyToMarker(const NodePtr& sprite, const ActionPtr& before = nullptr);
  void leave();

  BattleScene& scene;
  std::shared_ptr<engine::MenuItem> button;
  battle::Point position;
  double height = 0;
  battle::Point velocity;
  double zSpeed = 300;
  double fallen = 0.6;  // seconds until it appears: first whoever drops it is seen to fall
  double life = 0.6;    // of the drop
  Lifetime lifetime;
};

}  // namespace qv::ui
