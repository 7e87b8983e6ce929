#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "screens/frame/framework.h"
#include "screens/shop/goodscard.h"
#include "screens/shop/shopclock.h"

namespace qv::ui {

class DragList;
class PurchaseBoard;
struct ShopConfig;

// The screen of every merchant: his goods on a shelf, the time at which they change or he leaves, and what he
// has to say about it all.
class Shop : public Framework {
 public:
  explicit Shop(int shop);

 private:
  void createBoard();
  void createListLayer();
  void onEnterShop();
  void showGoods();
  void openShop();
  void tellClosed();

  // The goods as the player's record has them. New ones come while the old ones fade.
  void refreshList(bool fade = false);
  void createList(bool fade);
  std::vector<Ware> stock() const;
  void followStock();
  int cardAt(Point point) const;
  void clickGoods(Point point, int place);

  void openBuyPanel(const Ware& ware);
  void closeBuyPanel();
  void doBuy(const Ware& ware);
  void sendPurchase(const Ware& ware);
  void askForBox(const Ware& ware);
  // What came of a purchase.
  void refreshGoods(bool success, int slot);
  void refreshCostLabel();

  void doClickRefresh();
  enum class Refresh { enter, automatic, paid };
  void sendRefresh(Refresh kind);

  void refreshTime();
  void showTime(const std::string& time);
  void timeRefresh(double dt);
  // The merchant says something about it; the function runs when his words have faded.
  void showTalk(const std::string& event, std::function<void()> followUp = {});
  void showTutorial();
  void leave();

  const int shop;
  const ShopConfig& config;
  NodePtr container;
  std::shared_ptr<DragList> draglist;
  NodePtr shelf;
  std::vector<GoodsCard> goods;
  std::weak_ptr<PurchaseBoard> buyLayer;
  NodePtr talkBg;
  std::optional<ShopClock> clock;
  int openRefreshes = 0;  // that the server has not answered; until then nobody knows what lies where
};

}  // namespace qv::ui
