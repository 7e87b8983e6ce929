#pragma once

#include <array>
#include <memory>
#include <optional>

#include "player/heroslots.h"
#include "player/readhero.h"
#include "ui/basescene.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

class HeroDetail;

// The controls of the hero window that raise the hero: the six slots of his rank, the advance to the next
// one, and the star that soul stones and gold buy. They belong to the window and are built anew with each of
// its pages.
class HeroRaise {
 public:
  explicit HeroRaise(HeroDetail& window);

  // On the new page. Of somebody else's hero there are the slots alone.
  void createPage();
  // The hero has put something on.
  void showWorn(int slot);

 private:
  struct Slot {
    HeroSlot content;
    readequip::ItemIconPtr icon;
  };
  // What the six slots show.
  struct Worn {
    int rank = 0;
    std::array<HeroSlot, equipSlots> slots;
    std::array<int, equipSlots> enchantments{};

    bool operator==(const Worn&) const = default;
  };

  Worn wornNow() const;
  void showSlots(const Worn& now);
  void refreshControls();
  void createEquipIcons();
  void createEquipIcon(int slot);
  void createEquipTag(int slot);
  void teachFirstItem();
  void doClickEquip(int slot);

  void refreshUpgradeButton();
  void addUpgradeGlow();
  void removeUpgradeGlow();
  void doClickUpgrade();
  void upgrade();
  void playUpgrade(const HeroPtr& hero);

  void refreshStone();
  void doClickEvolve();
  void sendEvolve(const HeroPtr& hero, int cost);
  void playEvolve();

  // Plays the pair of effects on the hero, and calls back when the one behind him has ended, or is gone with
  // its page.
  void playEffects(const char* behind, const char* before, std::function<void()> after);

  HeroDetail& window;
  // Replies and effects may come after the window has gone.
  const std::weak_ptr<BaseScene> screen;
  NodePtr slotBoard, glow;
  std::array<Slot, equipSlots> slots;
  Worn worn;          // as shown
  int teachSlot = 0;  // where the first item is to be put on
};

}  // namespace qv::ui
