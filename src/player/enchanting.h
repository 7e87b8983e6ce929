#pragma once

#include <vector>

#include "core/packing.h"
#include "player/player.h"
#include "player/readequip.h"

// Enchanting a worn item. Owned items are fed to it and give it experience, each point for gold; or diamonds
// buy all the experience that it lacks. `readequip::enchantLevel` turns experience into levels.
namespace qv {

// Diamonds for all that is missing to the top level.
int getFastStrenCost(int item, int exp);

// Why an enchantment can't be paid, in the order in which the player is told.
enum class EnchantObstacle { none, topLevel, locked, noMaterial, money, rmb };
// With diamonds. The player is asked first whether he wants to spend them, and only then told that he has too
// few. `playerlimit::getAreaUnlockPrompt("Item One-Click-Upgrade")` says what opens a lock.
EnchantObstacle checkFastStren(const Player& player, int item, int exp);

// What the player is about to feed to an item, and what that would do.
//
//   batch.setItem(hero->getEquipid(slot), hero->getEquipExp(slot));   // a slot is selected
//   batch.openPack(player);                                           // the materials are shown
//   batch.addMaterial(0);                                             // taps on them
//   if (batch.check(player) == EnchantObstacle::none) ...             // asks with mts() and moneyCost()
//   batch.spend(mts);                                                 // the server has agreed
class EnchantBatch {
 public:
  // Begins a choice for that item, at the experience that it has now.
  void setItem(int item, int exp);
  // Empties the choice.
  void initMaterialData();

  // The materials in the bag. The pack keeps these amounts until something is spent.
  struct Entry {
    readequip::Material material;
    int add = 0;           // chosen of them
    bool touched = false;  // chosen since the choice began, perhaps taken back
  };
  void openPack(const Player& player);
  void closePack() { entries.clear(); }
  const std::vector<Entry>& pack() const { return entries; }

  // One more of an entry. The one that reaches the top level is the last; what it gives beyond is lost.
  enum class Added { yes, maxedOut, usedUp };
  Added addMaterial(size_t entry);
  // One less; false when none was chosen.
  bool deleteMaterial(size_t entry);
  // Takes what was used out of the pack, and entries with it of which nothing is left.
  void spend(const std::vector<ItemAmount>& used);

  // The experience with all that is chosen, at most that of the top level.
  int targetExp() const;
  bool hasMaterial() const;
  // Gold for the experience gained.
  int moneyCost() const;
  EnchantObstacle check(const Player& player) const;
  // The materials of the request; one that was taken back stands there with 0.
  std::vector<ItemAmount> mts() const;

 private:
  int item = 0;
  int exp = 0;
  std::vector<Entry> entries;
};

}  // namespace qv
