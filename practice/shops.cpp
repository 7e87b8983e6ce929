/*
 * Fills the shops and decides how long their visitors stay. stockShop() builds a record without
 * storing it; openCommonShop() and inviteMerchant() store what it gives for the player. The star
 * trader has goods of his own kind and a record of his own.
 */
#include "practice/shops.h"

#include <algorithm>

#include "player/playerlimit.h"
#include "player/shops.h"
#include "practice/goods.h"

namespace practice {

namespace {

using qv::ItemCategory;

constexpr int stay = 3600;

}  // namespace

std::optional<Message> openCommonShop(Visit& visit) {
  bool open = qv::playerlimit::checkAreaUnlock(visit.player, "shop");
  // A shop that the player already has gives nothing, so callers hear of the common shop just when
  // it opens.
  if (!open || qv::getShopData(visit.player, qv::commonShop)) return std::nullopt;
  qv::refreshShopData(visit.player, stockShop(visit, qv::commonShop));
  return qv::getShopData(visit.player, qv::commonShop);
}

Message inviteMerchant(Visit& visit, int id) {
  Message shop = stockShop(visit, id);
  shop["_expire_time"] = visit.now() + stay;
  shop["_last_auto_refresh_time"] = 0;
  qv::refreshShopData(visit.player, shop);
  return shop;
}

// He takes the stones of which the player has most.
Message inviteStarTrader(Visit& visit) {
  std::vector<int> stones = qv::itemsOf(ItemCategory::SOUL_STONE);
  // Stones of equal amount keep the order of the list, so a player without any still gets a
  // definite choice.
  std::stable_sort(stones.begin(), stones.end(), [&](int a, int b) {
    return visit.player.getEquipAmount(a) > visit.player.getEquipAmount(b);
  });
  visit.need(stones.size() >= 3);
  Message shop = qv::downmsg("star_shop");
  shop["_expire_time"] = visit.now() + stay;
  size_t place = 0;
  // The stone he has most of pays for the green box, the next for the blue and the third for the
  // purple one. That is why three kinds are needed above.
  for (auto [box, price] :
       {std::pair("stone_green", 5), std::pair("stone_blue", 10), std::pair("stone_purple", 20)}) {
    Message good = shop["_star_goods"].add();
    good["_type"] = box;
    good["_stone_id"] = stones[place++];
    good["_stone_amount"] = price;
    good["_amount"] = 1;
  }
  qv::refreshStarShopData(visit.player, shop);
  return shop;
}

Message stockShop(Visit& visit, int id) {
  Message shop = qv::downmsg("shop");
  shop["_id"] = id;
  shop["_last_auto_refresh_time"] = visit.now();
  shop["_last_manual_refresh_time"] = 0;
  shop["_today_times"] = 0;
  shop["_expire_time"] = 0;
  // The shops of the modes take their own coins, and have soul stones.
  const bool ofMode = id >= qv::crusadeShop;
  std::string_view points = ofMode ? qv::getRefreshCoinType(id) : "";
  std::vector<int> wares =
      findable(visit, id == qv::commonShop ? 3 : 5,
               {ItemCategory::PARTS, ItemCategory::REEL, ItemCategory::FRAGMENT, ItemCategory::CONSUMABLES});
  // Nobody sells what the next merchant would buy for as much.
  std::erase_if(wares, [](int id) {
    auto item = qv::itemProfile(id);
    // Goods that sell for 60 and cost 100 are left out, those that sell for 40 stay. Even at the
    // sale price of 70 they bring no gain.
    return 2 * item->sellPrice > item->buyPrice;
  });
  std::vector<int> stones = findable(visit, 6, {ItemCategory::SOUL_STONE});
  for (int slot = 0; slot < (id == qv::commonShop ? 6 : 8); ++slot) {
    Message good = shop["_current_goods"].add();
    bool stone = ofMode && slot < 4;
    // A reference, so that the chosen item leaves the list itself and does not turn up twice in
    // one shop.
    std::vector<int>& left = stone ? stones : wares;
    int item = pick(visit, left);
    std::erase(left, item);
    int price = std::max(qv::itemProfile(item)->buyPrice, 1);
    // Slots 2 and 5, and 8 if there were one, cost diamonds, unless the shop takes coins of its
    // own.
    bool diamonds = points.empty() && slot % 3 == 2;
    bool sale = visit.chance(20);
    if (!points.empty()) price = stone ? 20 : std::max(price / 100, 5);
    if (diamonds) price = std::max(price / 100, 2);
    good["_id"] = item;
    good["_type"] = !points.empty() ? std::string(points) : diamonds ? "diamond" : "gold";
    // The reduction comes after the change of currency: 5000 gold are 50 diamonds, and 35 in a
    // sale. A price of 1 would become 0 and is raised to 1 again.
    good["_price"] = sale ? std::max(price * 7 / 10, 1) : price;
    good["_amount"] = stone ? 5 : 1;
    good["_is_sale"] = sale ? 1 : 0;
  }
  return shop;
}

}  // namespace practice
