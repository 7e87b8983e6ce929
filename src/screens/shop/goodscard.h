#pragma once

#include <optional>
#include <string>

#include "player/shops.h"
#include "ui/nodetable.h"

namespace qv::ui {

// What lies in one slot of a shop.
struct Ware {
  int slot = 0;
  int amount = 0;  // 0 once it is sold
  std::string pay;
  int price = 0;  // of one
  int item = 0;
  bool isSale = false;
  // Of the star trader: the kind of box, and the soul stone that pays for it.
  std::string box;
  int stone = 0;

  // Nobody can buy a part of it.
  std::int64_t cost() const;
};
// Nothing for an item that this client does not know.
std::optional<Ware> wareOf(const ShopGood& good, int shop);

// Its place on the shelf, with the price.
class GoodsCard {
 public:
  GoodsCard(const Ware& ware, int shop, const NodePtr& shelf, Point position);

  const Ware& ware() const { return good; }
  bool contains(Point point) const;
  void press(bool pressed);
  void sell();
  // Red when the player cannot pay it.
  void refreshCostLabel();

 private:
  void showItem();
  void showBox();

  Ware good;
  const int shop;
  NodeTable ui;
  NodePtr panel;
  std::shared_ptr<Label> cost;
};

}  // namespace qv::ui
