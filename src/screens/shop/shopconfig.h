#pragma once

#include <string>
#include <string_view>

#include "engine/label.h"

// What differs between the shops, by their numbers in `player/shops.h`.
namespace qv::ui {

struct ShopConfig {
  const char* name;  // picks the coins of the status bar
  // Pictures.
  const char* frame = "shop_bg";
  const char* titleBackground = "shop_title_bg_2";
  const char* title;
  const char* head;
  const char* bubble = "shop_talk_bg";
  engine::Color3 costColor = {255, 255, 255};

  // Leads to its building until the player has been there.
  const char* lesson = nullptr;
  // The merchants who trade for gold and diamonds also buy what serves for nothing else.
  bool needsFastSell = false;
  // The shop of a mode is opened by the server on the first visit.
  bool needsOpen = false;
};
const ShopConfig& shopConfig(int shop);

// Tells a player who cannot pay for goods, or for new goods, how to come by the money.
enum class Expense { goods, refresh };
void tellTooPoor(std::string_view payType, Expense expense);

// What the currency of a refresh is called beside its amount.
std::string coinsBeside(int amount, std::string_view payType);

}  // namespace qv::ui
