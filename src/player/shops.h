#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "player/player.h"

// The shops of a player, by their numbers. The star trader, whose boxes cost soul stones, is known to the
// server by a record and requests of his own.
namespace qv {

inline constexpr int commonShop = 1, specialShop = 2, soSpecialShop = 3, crusadeShop = 4, arenaShop = 5,
                     starShop = 6, guildShop = 7;

// The two merchants who come by after a fight. Some players may pay for it that they stay for good.
constexpr bool isSpecialMerchant(int shop) {
  return shop == specialShop || shop == soSpecialShop;
}

// The record that the server sent last; nothing when there is none.
std::optional<Message> getShopData(const Player& player, int shop);
// Stores a record. A merchant who was just met is a trigger: `hasTriggerShop` tells of him once.
void refreshShopData(Player& player, const Message& shop, bool trigger = false);
void refreshStarShopData(Player& player, const Message& shop, bool trigger = false);
bool hasTriggerShop(Player& player);
// The number of a shop, such as "2", or "starshop".
const std::string& getLastTriggerShopid(const Player& player);

// The goods in the order in which they are shown. Each keeps its slot, counted from 1, for the purchase.
struct ShopGood {
  Message good;
  int slot = 0;
};
std::vector<ShopGood> getShopGoods(const Player& player, int shop);
// The slot is sold.
void buyShopGoods(Player& player, int shop, int slot);
bool checkShopGoodsEmpty(const Player& player, int shop);

// When a shop refreshes by itself next.
struct RefreshPoint {
  std::string time;  // as the table writes it, "9:00"
  std::int64_t point = 0;
  bool today = true;
};
std::optional<RefreshPoint> getShopNextAutoRefreshPoint(const Player& player, int shop);
// "Today  9:00".
std::string getShopNextAutoRefreshPointDesc(const RefreshPoint& point);

// Seconds until the next refresh, or until the merchant leaves; below 0 when it is past.
std::optional<std::int64_t> getShopCountDown(const Player& player, int shop);
std::optional<std::int64_t> getShopExpireTime(const Player& player, int shop);
enum class ShopTimeType { expire, refresh, unknown };
ShopTimeType checkShopTimeType(const Player& player, int shop);
bool checkShopValid(const Player& player, int shop);

// Paid refreshes today, what the next one costs and in which currency.
int getRefreshShopTimes(const Player& player, int shop);
int getShopRefreshCost(const Player& player, int shop);
std::string_view getRefreshCoinType(int shop);

// The player can pay that much of a shop's currency. "stone" is paid in pieces of an item.
bool checkMoneyEnough(const Player& player, std::string_view payType, std::int64_t cost, int stone = 0);
// The bag has no room for so many more of an item.
bool checkPackageFull(const Player& player, int item, int amount);

}  // namespace qv
