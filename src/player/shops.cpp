#include "player/shops.h"

#include <algorithm>
#include <numeric>
#include <random>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"

namespace qv {

namespace {

void noteTrigger(Player& player, std::string shop, bool trigger) {
  player.lastTriggerShopid = std::move(shop);
  if (trigger) player.hasTriggerSpecialShop = true;
}

std::optional<std::int64_t> timeLeft(const Player& player, const std::optional<Message>& shop) {
  std::int64_t expires = shop ? (*shop)["_expire_time"].integer() : 0;
  if (expires == 0) return std::nullopt;
  return expires - player.now();
}

void sellSlot(const Field& goods, int slot) {
  std::vector<Message> entries = goods.records();
  if (slot >= 1 && slot <= static_cast<int>(entries.size())) entries[slot - 1]["_amount"] = 0;
}

}  // namespace

std::optional<Message> getShopData(const Player& player, int shop) {
  for (const Message& record : player.record()["_shop"].records()) {
    if (record["_id"].integer() == shop) return record;
  }
  return std::nullopt;
}

std::optional<Message> getStarShopData(const Player& player) {
  if (!player.record().has("_sshop")) return std::nullopt;
  return player.record()["_sshop"].record();
}

void refreshShopData(Player& player, const Message& shop, bool trigger) {
  int id = static_cast<int>(shop["_id"].integer());
  std::optional<Message> known = getShopData(player, id);
  if (!known) known = player.record()["_shop"].add();
  known->assign(shop);
  noteTrigger(player, std::to_string(id), trigger);
}

void refreshStarShopData(Player& player, const Message& shop, bool trigger) {
  player.record()["_sshop"] = shop;
  noteTrigger(player, "starshop", trigger);
}

bool hasTriggerShop(Player& player) {
  return std::exchange(player.hasTriggerSpecialShop, false);
}
const std::string& getLastTriggerShopid(const Player& player) {
  return player.lastTriggerShopid;
}

// Goods

std::vector<ShopGood> getShopGoods(const Player& player, int shop) {
  std::vector<ShopGood> goods;
  std::optional<Message> record = getShopData(player, shop);
  if (!record) return goods;
  for (const Message& good : (*record)["_current_goods"].records()) {
    goods.push_back({good, static_cast<int>(goods.size()) + 1});
  }
  if (shop >= 4 || goods.size() < 2) return goods;
  // The same goods always lie in the same order, but not in that of their slots.
  std::minstd_rand random(
      std::accumulate(goods.begin(), goods.end(), 0u, [](unsigned sum, const ShopGood& good) {
        return sum + static_cast<unsigned>(good.good["_id"].integer());
      }));
  for (int i = 0; i < 20; ++i) {
    size_t a = random() % goods.size();
    size_t b = 1 + random() % (goods.size() - 1);
    std::swap(goods[a], goods[b]);
  }
  return goods;
}

void buyShopGoods(Player& player, int shop, int slot) {
  if (std::optional<Message> record = getShopData(player, shop)) sellSlot((*record)["_current_goods"], slot);
}

void buyStarShopGoods(Player& player, int slot) {
  if (std::optional<Message> record = getStarShopData(player)) sellSlot((*record)["_star_goods"], slot);
}

bool checkShopGoodsEmpty(const Message& shop) {
  std::vector<Message> goods = shop[shop.knows("_star_goods") ? "_star_goods" : "_current_goods"].records();
  return std::none_of(goods.begin(), goods.end(),
                      [](const Message& good) { return good["_amount"].integer() > 0; });
}

// Times

std::optional<RefreshPoint> getShopNextAutoRefreshPoint(const Player& player, int shop) {
  std::optional<Message> record = getShopData(player, shop);
  std::int64_t last = record ? (*record)["_last_auto_refresh_time"].integer() : 0;
  const DataRow* row = getDataTable("Shop")->row(shop);
  if (last == 0 || !row) return std::nullopt;
  std::optional<RefreshPoint> earliest;
  for (const std::string& time : row->texts("Refresh Times")) {
    std::int64_t point = getTimeByTodayHMS(time);
    // Still to come, or due and not made yet.
    if (player.now() < point || last < point) return RefreshPoint{time, point, true};
    if (!earliest || point < earliest->point) earliest = RefreshPoint{time, point, false};
  }
  if (earliest) earliest->point += 86400;
  return earliest;
}

std::string getShopNextAutoRefreshPointDesc(const RefreshPoint& point) {
  ClockTime time = hmsNString2HMS(point.time);
  return LSTR(point.today ? "PLAYERTOOLS.TODAY" : "PLAYERTOOLS.TOMORROW") + T("  %d:%02d", time.h, time.m);
}

std::optional<std::int64_t> getShopCountDown(const Player& player, int shop) {
  std::optional<RefreshPoint> next = getShopNextAutoRefreshPoint(player, shop);
  if (!next) return std::nullopt;
  return next->point - player.now();
}

std::optional<std::int64_t> getShopExpireTime(const Player& player, int shop) {
  return timeLeft(player, getShopData(player, shop));
}
std::optional<std::int64_t> getStarShopExpireTime(const Player& player) {
  return timeLeft(player, getStarShopData(player));
}

ShopTimeType checkShopTimeType(const Player& player, int shop) {
  if (getShopExpireTime(player, shop)) return ShopTimeType::expire;
  return getShopCountDown(player, shop) ? ShopTimeType::refresh : ShopTimeType::unknown;
}

bool checkShopValid(const Player& player, int shop) {
  ShopTimeType type = checkShopTimeType(player, shop);
  if (type == ShopTimeType::expire) return *getShopExpireTime(player, shop) >= 0;
  return type == ShopTimeType::refresh;
}

bool checkStarShopValid(const Player& player) {
  return getStarShopExpireTime(player).value_or(-1) >= 0;
}

// Paid refreshes

int getRefreshShopTimes(const Player& player, int shop) {
  std::optional<Message> record = getShopData(player, shop);
  if (!record || player.dayTurned((*record)["_last_manual_refresh_time"].integer())) return 0;
  return static_cast<int>((*record)["_today_times"].integer());
}

int getShopRefreshCost(const Player& player, int shop) {
  auto prices = getDataTable("GradientPrice");
  int n = getRefreshShopTimes(player, shop) + 1;
  while (n > 1 && !prices->row(n)) --n;
  return lookupDataTable("GradientPrice", "Shop " + std::to_string(shop) + " Refresh", n).integer();
}

std::string_view getRefreshCoinType(int shop) {
  if (shop == 4) return "crusadepoint";
  if (shop == 5) return "arenapoint";
  return shop == 7 ? "guildpoint" : "diamond";
}

bool checkMoneyEnough(const Player& player, std::string_view payType, std::int64_t cost, int stone) {
  if (payType == "gold") return cost <= player.money();
  if (payType == "diamond") return cost <= player.rmb();
  if (payType == "stone") return cost <= player.getEquipAmount(stone);
  const bool isPoint = payType == "crusadepoint" || payType == "arenapoint" || payType == "guildpoint";
  return isPoint && cost <= player.getPoint(payType);
}

}  // namespace qv
