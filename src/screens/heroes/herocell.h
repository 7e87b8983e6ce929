#pragma once

#include <array>
#include <string>

#include "player/heroslots.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

// A hero in a list: portrait, main attribute and name, with room for more below the name.
class BaseHeroCell {
 public:
  explicit BaseHeroCell(int tid);

  bool isMissing() const { return !player.getHero(tid); }
  void refreshHead();
  void refreshName();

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

  // Draws what has changed about him.
  void refresh();

 private:
  struct Look {
    bool missing = false;
    int level = 0, rank = 0, stars = 0;
    std::array<HeroSlot, equipSlots> slots;
    int stones = 0, need = 0;  // of a missing one

    bool operator==(const Look&) const = default;
  };
  Look look() const;
  void drawLower();
  void drawSlots();
  void drawStones();

  NodePtr lower;  // slots or stones
  NodePtr light;  // of a hero who can be summoned
  bool canWear = false;
  Look shown;
};

// One hero with his four skills. Those that a later rank opens are grey.
class SkillHeroCell : public BaseHeroCell {
 public:
  explicit SkillHeroCell(int tid);
};

}  // namespace qv::ui
