#pragma once

#include <functional>
#include <optional>
#include <string>

#include "ui/popwindow.h"

namespace qv::ui {

// A box of the star trader: the kind of it, and the soul stones that pay for it.
struct StarBox {
  int slot = 0;  // in his record, from 1
  std::string type;
  int stone = 0;
  int amount = 0;
};

// Asks whether the player gives the soul stones for the box, and shows what was in it.
class StarShopBuyWindow : public PopWindow {
 public:
  // `bought` runs when the player has seen it.
  StarShopBuyWindow(const StarBox& box, std::function<void()> bought);

 private:
  std::optional<int> price() const;
  void buy();

  const StarBox box;
  const std::function<void()> bought;
};

void openStarShopBuyWindow(const StarBox& box, std::function<void()> bought);

// The text key of what such a box is called.
const char* getStarGoodsName(const std::string& type);

}  // namespace qv::ui
