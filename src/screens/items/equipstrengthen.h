#pragma once

#include <array>
#include <map>
#include <memory>

#include "screens/items/enchantpanel.h"
#include "ui/basescene.h"

namespace qv::ui {

// The enchanter: the player chooses a hero, then one of the items that he wears, and feeds it what he can
// spare.
class EquipStrengthen : public BaseScene {
 public:
  EquipStrengthen();

 private:
  struct Slot {
    int item = 0;
    readequip::ItemIconPtr icon;
    int level = 0;  // the stars that it shows
  };
  struct Row {
    std::shared_ptr<Label> value, bonus, suffix;
    double gain = 0;
  };

  void doChangeHero();
  void setHero(int tid);
  void followHero();
  void showHero();
  const char* greeting() const;
  void createEquip();
  void clickEquip(int number);
  void selectEquip(int number);

  void createEquipAtt();
  void initEquipAtt();
  void initHeroEquip(int number);

  HeroPtr hero;
  int shownRank = 0;
  int slot = 0;
  int teachSlot = 0;
  std::array<Slot, 6> equips;
  NodePtr content, portrait, heroName, grid, itemPanel;
  std::shared_ptr<Label> levelText;
  std::map<Attribute, Row> rows;
  std::unique_ptr<TalkBubble> talk;
  std::unique_ptr<EnchantPanel> panel;
};

}  // namespace qv::ui
