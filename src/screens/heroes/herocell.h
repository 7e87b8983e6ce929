#pragma once

#include "player/player.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// One hero in the roster: portrait and name, and below them what he wears, or for one whom the player lacks
// how many of his soul stones there are.
class HeroCell {
 public:
  explicit HeroCell(int tid);

  bool isMissing() const { return !player.getHero(tid); }
  // An empty slot waits for an item that could be crafted now.
  bool equipCraftable() const { return craftable; }

  void refreshHead();
  void refreshEquips();
  // Answers whether there are enough stones to summon him.
  bool refreshStone();

  static constexpr Size size{272, 92};
  const int tid;
  const std::shared_ptr<Sprite> node;

 private:
  void restart();

  readhero::HeroIconPtr head;
  NodePtr name;
  NodePtr lower;  // slots or stones, with their light
  bool craftable = false;
};

}  // namespace qv::ui
