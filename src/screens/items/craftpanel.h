#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "player/player.h"
#include "screens/items/itemboard.h"
#include "ui/popwindow.h"

namespace qv::ui {

class RecipeSide;

// The slot of a hero from which the panel was opened, and into which it puts the item.
struct CraftSlot {
  HeroPtr hero;
  int slot = 0;
  bool isEquiped = false;
  std::optional<int> level = std::nullopt;  // the enchantment of the item that is worn
};

struct CraftPanelInfo {
  int item = 0;
  std::optional<CraftSlot> slot = std::nullopt;  // absent when the item is only looked up
  // The panel has closed, or the server has answered about a wear after it had. Tells whether the hero wears
  // the item now.
  std::function<void(bool worn)> callback = {};
};

// One item: what it does, what it is made of or where it drops, and from a hero's slot also the button that
// puts it on. Beside the item's board opens the recipe side.
class CraftPanel : public PopWindow {
 public:
  explicit CraftPanel(CraftPanelInfo info);
  ~CraftPanel() override;

  const CraftPanelInfo info;

  // For the recipe side.
  void closeCraftPanel();
  // The panel's own item has been crafted.
  void refreshReplyData();
  void showWearHint();

 private:
  // What the button under the board does.
  enum class Action { confirm, wear, openRecipe, none };
  struct Button {
    const char* caption;
    Action action;
  };
  Button chooseButton() const;
  bool isLevelEnough() const;
  int requiredLevel() const;

  void createInfoButton();
  void addRemark();
  void clickInfoButton();
  void wear();
  void openCraftPanel();
  void close();

  ItemBoard board;
  NodePtr actions;  // button and remark
  NodePtr hint;
  std::unique_ptr<RecipeSide> recipe;
  bool worn = false;
};

std::shared_ptr<CraftPanel> openCraftPanel(CraftPanelInfo info);

}  // namespace qv::ui
