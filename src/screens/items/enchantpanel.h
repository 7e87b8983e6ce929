#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "player/enchanting.h"
#include "screens/items/enchantbar.h"
#include "ui/basescene.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/talkbubble.h"

namespace qv::ui {

class DragList;

// The lower half of the enchanting screen, for the item that is chosen above: what the bag offers as
// material, the bar that shows where it would lead, and the two ways to pay.
class EnchantPanel {
 public:
  EnchantPanel(BaseScene& scene, const NodePtr& parent, TalkBubble& talk);

  // The item in a slot of a hero; nothing chosen without a hero.
  void show(const HeroPtr& hero, int slot);

 private:
  struct Icon {
    readequip::ItemIconPtr icon;
    std::shared_ptr<Label> amount;
    std::shared_ptr<Sprite> minus;
  };

  int item() const { return hero->getEquipid(slot); }
  int exp() const { return hero->getEquipExp(slot); }
  bool isMaxLevel() const { return readequip::checkMaxLevel(hero, slot); }

  void createArea();
  void createExpBar();
  void showExp(double exp);
  void createStrenButton();
  void refreshPrompt();
  void followItem();
  void showItem();
  // VIP levels open the quick way.
  void refreshFastStrenButton();
  void refreshStrenCost();
  void tellWhetherPayable();

  // The pack.
  void createMaterialLayer();
  void closePack();
  void createRow(size_t row);
  void createIcon(size_t entry);
  void refreshIcon(size_t entry);
  void rebuildPack();
  // The entry under a point, from 1; below 0 for the button that takes one of it back.
  int pressedAt(Point point) const;
  void showPress(int pressed, double scale);
  void clickEntry(int pressed);
  void flyToBar(size_t entry);

  void doClickStren();
  std::optional<int> strenPrice();
  void upStren(int price);
  void doClickFastStren();
  std::optional<int> fastPrice();
  void upFastStren(int price);
  void sendUpgrade(Message message, bool rmb, int cost, std::vector<ItemAmount> mts);
  void onReply(bool success, const std::vector<ItemAmount>& mts);

  BaseScene& scene;
  const NodePtr parent;
  TalkBubble& talk;

  HeroPtr hero;
  int slot = 0;
  int shownExp = 0;  // what the item held when it was last drawn
  EnchantBatch batch;
  EnchantBarMotion motion;

  NodePtr area, bar, payment, strenButton, fastGroup;
  std::shared_ptr<NineSlice> fill;
  std::shared_ptr<Label> prompt, levelName, nextName, progress, moneyLabel, rmbLabel;
  NodePtr moneyIcon, rmbIcon;
  std::shared_ptr<DragList> pack;
  std::vector<Icon> icons;
  Lifetime lifetime;
};

}  // namespace qv::ui
