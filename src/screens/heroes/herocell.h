#pragma once

#include "player/player.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// A hero in a list: portrait, main attribute and name, with room for more below the name.
class BaseHeroCell {
 public:
  explicit BaseHeroCell(int tid);

  bool isMissing() const { return !player.getHero(tid); }
  void refreshHead();

  static constexpr Size size{272, 92};
  static constexpr Point headPlace{46, 46};
  const int tid;
  const std::shared_ptr<Sprite> node;

 protected:
  readhero::HeroIconPtr head;

 private:
  NodePtr name;
};

// One hero in the roster, with what he wears, or for one whom the player lacks with how many of his soul
// stones there are.
class HeroCell : public BaseHeroCell {
 public:
  explicit HeroCell(int tid);

  // Something could be put on him now, if need be after crafting it.
  bool canWearMore() const { return canWear; }

  void refreshEquips();
  // Answers whether there are enough stones to summon him.
  bool refreshStone();

 private:
  void restart();

  NodePtr lower;  // slots or stones
  NodePtr light;  // of a hero who can be summoned
  bool canWear = false;
};

// One hero with his four skills. Those that a later rank opens are grey.
class SkillHeroCell : public BaseHeroCell {
 public:
  explicit SkillHeroCell(int tid);
};

}  // namespace qv::ui
