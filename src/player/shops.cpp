/*
 * Stores the shop records that the server sends in the player's own record, and answers from them
 * what is on sale, when a shop refreshes or leaves and what a paid refresh costs. The lookups go
 * through getShopData, which hides that the star trader's record lies in a field of its own.
 * Without a record the goods are empty and the times are nothing.
 */
#include "player/shops.h"

#include <algorithm>
#include <numeric>
#include <random>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "tables/parameter.h"

namespace qv {

namespace {

void noteTrigger(Player& player, std::string shop, bool trigger) {
  player.lastTriggerShopid = std::move(shop);
  // Set but not cleared here, so an ordinary update that follows a trigger does not swallow the
  // notice.
  if (trigger) player.hasTriggerSpecialShop = true;
}

// In the order of their slots.
std::vector<Message> goodsOf(const Player& player, int shop) {
  std::optional<Message> record = getShopData(player, shop);
  if (!record) return {};
  return (*record)[shop == starShop ? FieldName("_star_goods") : "_current_goods"].records();
}

}  // namespace

std::optional<Message> getShopData(const Player& player, int shop) {
  if (shop == starShop) {
    if (!player.record().has("_sshop")) return std::nullopt;
    return player.record()["_sshop"].record();
  }
  for (const Message& record : player.record()["_shop"].records()) {
    if (record["_id"].integer() == shop) return record;
  }
  return std::nullopt;
}

void refreshShopData(Player& player, const Message& shop, bool trigger) {
  int id = shop["_id"].int32();
  std::optional<Message> known = getShopData(player, id);
  // A shop that is not yet listed gets a new entry. A known one is overwritten, so its number does
  // not appear twice.
  if (!known) known = player.record()["_shop"].add();
  known->assign(shop);
  noteTrigger(player, std::to_string(id), trigger);
}

void refreshStarShopData(Player& player, const Message& shop, bool trigger) {
  player.record()["_sshop"] = shop;
  noteTrigger(player, "starshop", trigger);
}

bool hasTriggerShop(Player& player) {
  // Reads and clears in one step, so a second call gives false until the next trigger.
  return std::exchange(player.hasTriggerSpecialShop, false);
}
const std::string& getLastTriggerShopid(const Player& player) {
  return player.lastTriggerShopid;
}

// Goods

std::vector<ShopGood> getShopGoods(const Player& player, int shop) {
  std::vector<ShopGood> goods;
  for (const Message& good : goodsOf(player, shop)) {
    // The slot is fixed before the shuffle below, because buyShopGoods finds the good by it.
    goods.push_back({good, static_cast<int>(goods.size()) + 1});
  }
  // Shops from number 4 on keep the order of their slots. With fewer than two goods there is
  // nothing to mix, and a remainder below would divide by zero.
  if (shop >= crusadeShop || goods.size() < 2) return goods;
  // The same goods always lie in the same order, but not in that of their slots.
  std::minstd_rand random(
      std::accumulate(goods.begin(), goods.end(), 0u, [](unsigned sum, const ShopGood& good) {
        // Goods 101 and 205 give the seed 306. The sum is unsigned, so a large one wraps round
        // instead of overflowing.
        return sum + static_cast<unsigned>(good.good["_id"].integer());
      }));
  for (int i = 0; i < 20; ++i) {
    size_t a = random() % goods.size();
    // Leaves out index 0: with 4 goods, a runs from 0 to 3 and b from 1 to 3. When both are equal
    // the swap changes nothing.
    size_t b = 1 + random() % (goods.size() - 1);
    std::swap(goods[a], goods[b]);
  }
  return goods;
}

void buyShopGoods(Player& player, int shop, int slot) {
  std::vector<Message> goods = goodsOf(player, shop);
  // A slot outside the list is ignored. A sold good stays in its place with the amount 0, so the
  // slots of the others do not shift.
  if (slot >= 1 && slot <= static_cast<int>(goods.size())) goods[slot - 1]["_amount"] = 0;
}

bool checkShopGoodsEmpty(const Player& player, int shop) {
  const std::vector<Message> goods = goodsOf(player, shop);
  // Also true when there are no goods at all.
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
  // The first time that fits is returned, so it is the nearest only if the table lists them in
  // ascending order. With 9:00 and 21:00, at 12:00 and a last refresh at 9:01, the first is done
  // and 21:00 is the answer.
  for (const std::string& time : row->texts("Refresh Times")) {
    std::int64_t point = getTimeByTodayHMS(time);
    // Still to come, or due and not made yet.
    if (player.now() < point || last < point) return RefreshPoint{time, point, true};
    if (!earliest || point < earliest->point) earliest = RefreshPoint{time, point, false};
  }
  // All of today's refreshes are made, so the earliest time comes again tomorrow: at 22:00, after
  // the one at 21:00, that is 9:00 of the next day.
  if (earliest) earliest->point += oneDay;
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
  std::optional<Message> record = getShopData(player, shop);
  const std::int64_t expires = record ? (*record)["_expire_time"].integer() : 0;
  // A time of 0 stands for a shop that has no end.
  if (expires == 0) return std::nullopt;
  return expires - player.now();
}

ShopTimeType checkShopTimeType(const Player& player, int shop) {
  // The expiry goes first, so a shop that has both times is judged by when it leaves.
  if (getShopExpireTime(player, shop)) return ShopTimeType::expire;
  return getShopCountDown(player, shop) ? ShopTimeType::refresh : ShopTimeType::unknown;
}

bool checkShopValid(const Player& player, int shop) {
  ShopTimeType type = checkShopTimeType(player, shop);
  if (type == ShopTimeType::expire) return *getShopExpireTime(player, shop) >= 0;
  return type == ShopTimeType::refresh;
}

// Paid refreshes

int getRefreshShopTimes(const Player& player, int shop) {
  std::optional<Message> record = getShopData(player, shop);
  // The stored number belongs to the day of the last paid refresh and counts as 0 once that day is
  // over.
  if (!record || player.dayTurned((*record)["_last_manual_refresh_time"].integer())) return 0;
  return (*record)["_today_times"].int32();
}

int getShopRefreshCost(const Player& player, int shop) {
  auto prices = getDataTable("GradientPrice");
  // The price is that of the next refresh, and past the end of the table the last row holds: with
  // 10 rows and 14 refreshes made, 15 steps down to 10.
  int n = getRefreshShopTimes(player, shop) + 1;
  while (n > 1 && !prices->row(n)) --n;
  // The star trader has no price, since he cannot be asked for other goods.
  const DataRow* row = prices->row(n);
  return row ? row->optional("Shop " + std::to_string(shop) + " Refresh").integer() : 0;
}

std::string_view getRefreshCoinType(int shop) {
  if (shop == crusadeShop) return "crusadepoint";
  if (shop == arenaShop) return "arenapoint";
  return shop == guildShop ? "guildpoint" : "diamond";
}

bool checkMoneyEnough(const Player& player, std::string_view payType, std::int64_t cost, int stone) {
  if (payType == "gold") return cost <= player.money();
  if (payType == "diamond") return cost <= player.rmb();
  if (payType == "stone") return cost <= player.getEquipAmount(stone);
  const bool isPoint = payType == "crusadepoint" || payType == "arenapoint" || payType == "guildpoint";
  // An unknown currency cannot pay, not even a cost of 0.
  return isPoint && cost <= player.getPoint(payType);
}

bool checkPackageFull(const Player& player, int item, int amount) {
  // Reaching the limit exactly still fits: were it 999, then 990 and 9 more would pass, but 10
  // more would not.
  return player.getEquipAmount(item) + amount > parameter::max_item_amount;
}

}  // namespace qv
