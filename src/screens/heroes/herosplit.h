#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "core/lifetime.h"
#include "core/packing.h"
#include "player/player.h"
#include "screens/choosers/herochooser.h"

namespace qv::ui {

// Taking heroes back to their first day: whom the server lets the player split, and what each would return.
// One window holds it, and asks anew each time it opens.
class HeroSplit {
 public:
  struct Return {
    std::vector<ItemAmount> items;   // potions first, then materials, then gear
    std::vector<ItemAmount> stones;  // one of which may be chosen
    std::int64_t gold = 0;
    int skillPoint = 0;
  };

  // Asks which heroes there are.
  HeroSplit();

  const std::vector<OfferedHero>& getSplitableHeroes() const { return heroes; }
  bool canSplit(int hero) const;
  // At once when it was asked for before.
  void getSplitReturn(int hero, std::function<void(const Return&)> callback);
  // The stone is absent when none was offered.
  void doSplit(int hero, std::optional<int> stone, std::function<void(bool success)> callback);

  // A reply to `query_split_return` in the order in which it is shown.
  static Return sortSplitReturn(const Message& reply);

 private:
  std::vector<OfferedHero> heroes;
  std::map<int, Return> returns;
  Lifetime lifetime;
};

}  // namespace qv::ui
