#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "screens/tavern/lootrules.h"
#include "ui/popwindow.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

// What came out of a draw. The tavern, the star trader and events show it in this way:
//
//     popTavernLoot({.kind = {.type = "starshop", .boxType = "stone_blue"},
//                    .loots = loots,
//                    .destroyHandler = [] { ... }});
//
// Whoever received it has booked it before.
struct LootInfo {
  LootKind kind;
  std::vector<Loot> loots = {};
  std::optional<TavernCost> cost = std::nullopt;  // of the same draw once more
  std::function<void()> tavernHandler = {};       // draws once more
  std::function<void()> destroyHandler = {};      // the window has closed, after the next draw was asked for
};

// Into a scene; by default the running one.
void popTavernLoot(LootInfo info, const NodePtr& container = nullptr);

// The window: the loots fly out of the box one by one, or rise in the magic circle. Heroes introduce
// themselves first, and what is rare shines. When all is there, the player closes the window or draws again.
class PopTavernLoot : public PopWindow {
 public:
  explicit PopTavernLoot(LootInfo info);

  // Opens the box.
  void open();

 private:
  void playBoxAnim();
  void createMatrix();
  void playLootAnim(size_t index, bool cardShown = false);
  void createLootAnim(size_t index);
  void playMagicLootShadeAnim(Point place);
  void finishLoot(size_t index);
  void addBurst(const NodePtr& icon, int quality);
  void addName(const Loot& loot, Point place);
  void playButtonAnim();
  void addCost();

  void registerLootsTouch();
  void createLootCard(Point point);
  void destroyLootCard();
  void doClickClose();
  void doClickTavern();

  LootInfo info;
  NodePtr buttons;
  NodePtr box;  // marks where the loots come from
  std::vector<readequip::ItemIconPtr> lootIcons;
  NodePtr pressed, lootDetailCard;
  const char* teachKey = nullptr;  // the lesson at the button that closes
};

}  // namespace qv::ui
