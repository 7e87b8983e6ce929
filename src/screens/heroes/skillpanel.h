#pragma once

#include <array>

#include "player/player.h"
#include "screens/heroes/sidepanel.h"
#include "tables/skillgroups.h"

namespace qv::ui {

class HeroDetail;

// The four skills of a hero. Each tap on a plus raises one by a level, for gold and a skill point; a finger
// that rests on a skill shows what it does. Points come back with time, and more are sold.
class SkillPanel : public SidePanel {
 public:
  // Asks the server how many points there are, unless the player only turned to the next hero.
  SkillPanel(HeroDetail& window, bool asks);

 private:
  struct Row {
    std::shared_ptr<const SkillSlot> skill;
    NodePtr node;
    std::shared_ptr<Sprite> icon, coin, button;
    std::shared_ptr<Label> name, level, bonus, price, unlock;
  };

  bool isUnlocked(const Row& row) const;
  bool isAtLimit(int slot) const;
  int priceOf(int slot) const;

  void createRow(int slot);
  void createLevelRow(int slot);
  void createUnlockLabel(int slot);
  void refreshRow(int slot);
  void refresh();
  void refreshSkillAdd();

  void clickUpgrade(int slot);
  void playUpgrade(int slot);
  void doLvup();

  void createBar();
  void tellWhenOpen();
  void refreshBar();
  void buyPoints();

  void showDescription(int slot);
  void removeDescription();

  HeroDetail& window;
  const HeroPtr hero;
  const bool isLvupOpen;
  bool isSyncSkillChance = false;
  int skillAdd = 0;  // levels that rank and equipment add
  std::array<Row, 4> rows;
  NodePtr bar;
  bool barCounts = false;  // down to the next point, for want of any
  std::shared_ptr<Label> barText;
  NodePtr description;
};

}  // namespace qv::ui
