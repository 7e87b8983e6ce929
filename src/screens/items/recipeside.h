#pragma once

#include <optional>
#include <vector>

#include "core/lifetime.h"
#include "player/crafting.h"
#include "screens/items/sourceboard.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

class CraftPanel;
class DragList;

// The right half of the crafting panel. It shows one item at a time: what it is made of, with the button that
// crafts it, or the stages where it drops. A tap on a part leads on to that part, and the trail above leads
// back.
class RecipeSide {
 public:
  explicit RecipeSide(CraftPanel& panel);

  // Behind the board, where it ends.
  void slideBack();

 private:
  struct Step {
    int item = 0;
    std::shared_ptr<Sprite> icon;
    NodePtr arrow;
  };

  void createTrail();
  void addStep(int item);
  void backTo(size_t step);
  void moveTrail();

  void showItem(int item, bool skipAnim = false);
  void showParts();
  void showWays();
  void addPart(const CraftPart& part, Point place);
  void addMainButton(const char* caption);

  void clickMainButton();
  void craftEquip();
  void upCraft();
  void onCraftReply(bool success);
  void playCraftEffect();
  void finishCraft();
  void createNeedCraftPrompt();
  void colorCost();

  CraftPanel& panel;
  std::shared_ptr<Sprite> board;
  std::shared_ptr<DragList> trailList;
  std::vector<Step> trail;
  NodePtr cursor;

  int shown = 0;
  std::optional<CraftPlan> plan;  // of the shown item
  NodePtr tree;                   // everything about it
  NodePtr product, prompt;
  std::vector<readequip::ItemIconPtr> parts;
  std::shared_ptr<Label> cost;
  std::vector<SourceBoard> ways;

  std::optional<CraftPlan> crafting;  // from the request to the end of its animation
  Lifetime lifetime;
};

}  // namespace qv::ui
