/*
 * Checks the merchants from both sides: what they sell, at what price, and when their goods
 * change. stock puts the same shelf into the client's and the server's player, buy and refresh
 * send a request and wait for its end, and shelf turns the goods into text, so that two states can
 * be compared as a whole. Random goods come from a seeded generator where the stocking code is
 * called directly.
 */
#include "player/shops.h"

#include <set>

#include "game.h"
#include "net/requestdata.h"
#include "player/digest.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "tables/items.h"

namespace qv {
namespace {

// The price is for one piece: two pieces at 100 cost 200.
struct Slot {
  int item, amount, price;
};

// Keeps client and server on one known shelf, since both work out a purchase for themselves and
// could not agree on different goods.
class Merchants : public GameTest {
 protected:
  // Both sides know the same shelf.
  void stock(const std::vector<Slot>& slots) {
    Message shop = downmsg("shop");
    shop["_id"] = commonShop;
    // Marked as refreshed just now, so that new goods are not due yet and the shelf stays put.
    shop["_last_auto_refresh_time"] = player.now();
    for (const Slot& slot : slots) {
      // The new entry is a handle into the shop, so the fields set below end up on the shelf.
      Message good = shop["_current_goods"].add();
      good["_id"] = slot.item;
      good["_type"] = "gold";
      good["_price"] = slot.price;
      good["_amount"] = slot.amount;
    }
    for (Player* who : {&player, &theirs()}) refreshShopData(*who, shop);
  }
  // data is what the client books after an answer; purchases that are expected to fail can leave
  // it out.
  void buy(int shop, int slot, int amount, ShopPurchase data = {}) {
    Message message = upmsg("shop_consume");
    message["_sid"] = shop;
    message["_slotid"] = slot;
    message["_amount"] = amount;
    send(std::move(message), "shop_consume", Request{.data = std::move(data)});
    // A failed ASSERT leaves only this helper, not the test that called it, and works only in
    // functions that return void.
    ASSERT_TRUE(settle());
  }
  void refresh(bool paid) {
    Message message = upmsg("shop_refresh");
    message["_type"] = paid ? 2 : 1;
    message["_shop_id"] = commonShop;
    send(std::move(message), "shop_refresh", Request{.data = ShopRefresh{paid}});
    ASSERT_TRUE(settle());
  }
  // The shop must exist for this player, as the result of the lookup is used unchecked.
  static std::string shelf(const Player& who) { return getShopData(who, commonShop)->serialize(); }
};

TEST_F(Merchants, SellNothingButWhatLiesThere) {
  signIn();
  // The bag is full of item 103, so that the cheap piece in slot 4 fails for lack of room and not
  // for its price.
  for (Player* who : {&player, &theirs()}) who->addEquip(103, 999);
  // Slots count from 1, in this order: two pieces, a sold-out one, one beyond the player's means
  // and one without room.
  stock({{101, 2, 100}, {102, 0, 100}, {102, 1, 100000}, {103, 1, 1}});
  const std::string before = tomd5(theirs()), wares = shelf(theirs());
  struct Wish {
    const char* why;
    int shop, slot, amount;
  };
  size_t refused = 0;
  for (const Wish& wish : {Wish{"a part of it", commonShop, 1, 1},
                           {"sold out", commonShop, 2, 0},
                           {"too dear", commonShop, 3, 1},
                           {"no room in the bag", commonShop, 4, 1},
                           {"no such slot", commonShop, 5, 1},
                           {"a merchant who is not there", 2, 1, 1},
                           {"the star trader wants stones", starShop, 1, 1}}) {
    buy(wish.shop, wish.slot, wish.amount);
    // Errors add up over the loop, so each wish must bring exactly one more.
    EXPECT_EQ(errors.size(), ++refused) << wish.why;
    EXPECT_EQ(tomd5(theirs()), before) << wish.why;
    EXPECT_EQ(shelf(theirs()), wares) << wish.why;
  }
  // The lot of two goes through: 2 * 100 = 200 is what the client books, and equal digests show
  // that the server took the same.
  buy(commonShop, 1, 2, {commonShop, 1, 101, 2, "gold", 200});
  EXPECT_EQ(errors.size(), refused);
  EXPECT_EQ(player.getEquipAmount(101), 2);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  EXPECT_EQ(shelf(player), shelf(theirs()));
}

// Or a clever player would carry goods from one merchant to the next, and never fight again.
TEST_F(Merchants, AskMoreThanTheyPayForWhatIsOfUse) {
  signIn();
  theirs().record()["_level"] = parameter::team_level_max;
  std::mt19937_64 dice(1);
  // Stocks the shops through the server's own code, without any request; the fixed seed keeps the
  // goods the same in each run.
  practice::Visit visit(*server->accounts.find("tester"), server->accounts, dice);
  for (int round = 0; round < 20; ++round) {
    for (int shop : {commonShop, 2, 3, crusadeShop, arenaShop, guildShop}) {
      std::set<std::int64_t> items;
      const std::vector<Message> goods = practice::stockShop(visit, shop)["_current_goods"].records();
      for (const Message& good : goods) {
        items.insert(good["_id"].integer());
        const auto item = itemProfile(good["_id"].int32());
        EXPECT_TRUE(item->isOfUse()) << item->id;
        const int worth = item->sellPrice;
        // Only prices in gold can be compared with the selling price, which is gold, too; goods
        // for other currencies pass.
        EXPECT_TRUE(!(good["_type"] == "gold") || good["_price"].integer() > worth) << good["_id"].integer();
      }
      // A set drops repeated ids, so its size falls short of the list if something is offered
      // twice.
      EXPECT_EQ(items.size(), goods.size()) << "the same thing twice in shop " << shop;
    }
  }
}

TEST_F(Merchants, BringNewGoodsWhenItIsTimeOrPaidFor) {
  signIn();
  stock({{101, 1, 100}});
  const std::string wares = shelf(player);
  refresh(false);
  EXPECT_EQ(shelf(player), wares) << "it is not time yet";
  player.setrmb(0);
  theirs().setrmb(0);
  refresh(true);
  EXPECT_EQ(errors.size(), 1u) << "nobody paid";
  EXPECT_EQ(shelf(theirs()), wares);

  for (Player* who : {&player, &theirs()}) who->setrmb(1000);
  // Read before the refresh, because it is the price of the coming one that is charged.
  const int price = getShopRefreshCost(player, commonShop);
  refresh(true);
  EXPECT_EQ(player.rmb(), 1000 - price);
  EXPECT_EQ(theirs().rmb(), player.rmb());
  EXPECT_NE(shelf(player), wares);

  const std::string bought = shelf(player);
  // Moves the clock to the very second in which new goods are due; from then on the free refresh
  // has to work.
  pass(static_cast<double>(*getShopCountDown(player, commonShop)));
  refresh(false);
  EXPECT_NE(shelf(player), bought);
  EXPECT_EQ(shelf(player), shelf(theirs()));
  EXPECT_EQ(player.rmb(), 1000 - price);
  // The free refresh neither costs anything nor counts as a paid one, so the count stays at 1.
  EXPECT_EQ(getRefreshShopTimes(player, commonShop), 1);

  // Whoever pays in the second in which new goods are due keeps what he paid for.
  pass(static_cast<double>(*getShopCountDown(player, commonShop)));
  refresh(true);
  const std::string paid = shelf(player);
  // The paid refresh has to settle the one that was due as well; otherwise this free request would
  // sweep away the goods just paid for.
  refresh(false);
  EXPECT_EQ(shelf(player), paid);
}

}  // namespace
}  // namespace qv
