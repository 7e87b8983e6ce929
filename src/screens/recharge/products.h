#pragma once

#include <string>
#include <vector>

#include "player/player.h"

// What the store sells for money: diamonds, and cards that bring some every day.
namespace qv::ui::recharge {

struct Product {
  int id = 0;
  std::string type;  // "MonthlyCard" or "Instant"
  int order = 0;
  std::string title;
  double cost = 0;
  int get = 0;       // diamonds at once, the bonus included
  bool tag = false;  // hot
  std::string des;
  std::string icon;

  bool isCard() const { return type == "MonthlyCard"; }
};

// What this player is offered now, in the order in which it is shown.
std::vector<Product> getItems(Player& player);

// What a purchase brings.
struct Amounts {
  int basic = 0;
  int bonus = 0;  // of a card: each day
  int total = 0;
  int vippoint = 0;
};
Amounts amountsOf(int product);

// Whether a tap on it leads to a purchase. Packs that are sold once are not offered again.
enum class Offer { open, gone, cardRunsOn };
Offer offerOf(Player& player, const Product& product);

// The numbers of all products, as the store wants them: "10300:10500".
std::string getAllItemsID();

}  // namespace qv::ui::recharge
