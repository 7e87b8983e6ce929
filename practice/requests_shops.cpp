#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/message.h"
#include "core/time.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "practice/visit.h"

namespace practice {

namespace {

using qv::ItemCategory;
using qv::lookupDataTable;

// Items that a player of that level may find, up to a quality.
std::vector<int> findable(const Visit& visit, int quality, std::initializer_list<ItemCategory> categories) {
  std::vector<int> ids;
  for (ItemCategory category : categories) {
    for (int id : qv::itemsOf(category)) {
      auto item = qv::itemProfile(id);
      bool known = item->buyPrice > 0 && !item->hide && !item->invisible;
      bool near = item->quality <= quality && item->levelRequirement <= visit.player.getLevel() + 10;
      if (known && near) ids.push_back(id);
    }
  }
  return ids;
}

int pick(Visit& visit, const std::vector<int>& ids) {
  visit.need(!ids.empty());
  return ids[static_cast<size_t>(visit.roll(0, static_cast<int>(ids.size()) - 1))];
}

int stoneOf(int hero) {
  auto composition = qv::compositionOf(hero);
  return composition ? composition->piece : 0;
}

// Shops

void refreshShop(Visit& visit, const Message& request) {
  qv::Player& player = visit.player;
  int id = static_cast<int>(request["_shop_id"].integer());
  std::optional<Message> shop = qv::getShopData(player, id);
  bool paid = request["_type"].integer() == 2;
  if (!shop) {
    visit.need(id == 1 && !paid && qv::playerlimit::checkAreaUnlock(player, "shop"));
    shop = stockShop(visit, id);
  } else if (paid) {
    int times = qv::getRefreshShopTimes(player, id) + 1;
    visit.pay(qv::getRefreshCoinType(id), qv::getShopRefreshCost(player, id));
    Message fresh = stockShop(visit, id);
    fresh["_last_auto_refresh_time"] = (*shop)["_last_auto_refresh_time"].integer();
    fresh["_expire_time"] = (*shop)["_expire_time"].integer();
    fresh["_last_manual_refresh_time"] = visit.now();
    fresh["_today_times"] = times;
    shop = fresh;
  } else if (qv::getShopCountDown(player, id).value_or(1) <= 0) {
    Message fresh = stockShop(visit, id);
    fresh["_last_manual_refresh_time"] = (*shop)["_last_manual_refresh_time"].integer();
    fresh["_today_times"] = (*shop)["_today_times"].integer();
    shop = fresh;
  }
  qv::refreshShopData(player, *shop);
  visit.reply["_shop_refresh_reply"] = *shop;
}

void buy(Visit& visit, const Message& request) {
  int id = static_cast<int>(request["_sid"].integer());
  int slot = static_cast<int>(request["_slotid"].integer());
  visit.need(qv::checkShopValid(visit.player, id));
  std::vector<Message> goods = (*qv::getShopData(visit.player, id))["_current_goods"].records();
  visit.need(slot >= 1 && slot <= static_cast<int>(goods.size()));
  const Message& good = goods[slot - 1];
  std::int64_t amount = good["_amount"].integer();
  visit.need(amount > 0);
  visit.pay(good["_type"].text(), good["_price"].integer() * amount);
  visit.player.addGood(static_cast<int>(good["_id"].integer()), static_cast<int>(amount));
  qv::buyShopGoods(visit.player, id, slot);
  visit.reply["_shop_consume_reply"]["_result"] = "success";
}

// Opens a shop that is there for good, or invites a merchant to stay.
void openShop(Visit& visit, const Message& request) {
  int id = static_cast<int>(request["_shopid"].integer());
  const qv::Player& player = visit.player;
  if (id == 2 || id == 3) {
    const char* privilege = id == 2 ? "Summon Special Shop" : "Summon So Special Shop";
    visit.need(lookupDataTable("VIP", privilege, player.vipLevel()).flag());
    visit.payDiamonds(qv::gradientPrice(privilege, 1).value_or(0));
  } else {
    const char* area = id == 4 ? "Crusade" : id == 5 ? "PVP" : "GuildShop";
    visit.need((id == 4 || id == 5 || id == 7) && qv::playerlimit::checkAreaUnlock(player, area));
  }
  Message shop = stockShop(visit, id);
  qv::refreshShopData(visit.player, shop);
  visit.reply["_open_shop_reply"]["_result"] = "success";
  visit.reply["_open_shop_reply"]["_shop"] = shop;
}

// Golden hand

void midas(Visit& visit, const Message& request) {
  qv::Player& player = visit.player;
  int times = static_cast<int>(request["_times"].integer(1));
  visit.need(times >= 1 && qv::getMidasTimes(player) + times <= qv::getMidasMaxTimes(player));
  visit.need(qv::playerlimit::checkAreaUnlock(player, "Midas"));
  Message reply = visit.reply["_midas_reply"].makeRecord();
  for (int i = 0; i < times; ++i) {
    int use = qv::getMidasTimes(player) + 1;
    visit.payDiamonds(qv::gradientPrice("Midas", use).value_or(0));
    int luck = visit.roll(1, 100);
    int type = luck <= 2 ? 4 : luck <= 8 ? 3 : luck <= 25 ? 2 : 1;
    constexpr int factors[] = {1, 2, 3, 10};
    double money = lookupDataTable("PlayerLevel", "Midas Money", player.getLevel()).number() *
                   lookupDataTable("Midas", "Yield 1", use).number(1);
    std::int64_t won = static_cast<std::int64_t>(std::floor(money)) * factors[type - 1];
    player.addMoney(won);
    qv::useMidasTimes(player);
    Message acquired = reply["_acquire"].add();
    acquired["_money"] = won;
    acquired["_type"] = type;
  }
  visit.record.refreshCommonRecord("midasUse");
}

// Tavern

void drawHero(Visit& visit, Message reply, int tid) {
  if (std::optional<ItemAmount> stones = welcomeHero(visit, tid)) {
    reply["_item_ids"].add(qv::packItem(stones->id, stones->amount));
    return;
  }
  reply["_item_ids"].add(qv::packItem(tid, 1));
  reply["_new_heroes"].add(visit.hero(tid).data);
}

int anyHero(Visit& visit) {
  std::vector<int> heroes;
  for (const qv::DataRow* unit : qv::getDataTable("Unit")->rows()) {
    int id = unit->integer("ID");
    if (id > 0 && id < 100 && unit->flag("Enable") && stoneOf(id) > 0) heroes.push_back(id);
  }
  return pick(visit, heroes);
}

void drawItem(Visit& visit, Message reply, int id, int amount) {
  visit.player.addEquip(id, amount);
  reply["_item_ids"].add(qv::packItem(id, amount));
}

// One thing out of a box.
void drawOne(Visit& visit, Message reply, std::string_view box, bool heroWanted) {
  int luck = visit.roll(1, 100);
  if (box == "magic") {
    drawItem(visit, reply, stoneOf(anyHero(visit)), visit.roll(3, 7));
  } else if (box != "bronze" && (heroWanted || luck <= 8)) {
    drawHero(visit, reply, anyHero(visit));
  } else if (luck <= 40) {
    drawItem(visit, reply, box == "bronze" ? 169 : 218, visit.roll(1, 5));
  } else {
    drawItem(visit, reply, pick(visit, findable(visit, box == "bronze" ? 2 : 4, {ItemCategory::PARTS})), 1);
  }
}

// A box of the star trader, for soul stones.
void drawStarBox(Visit& visit, Message reply, int kind) {
  const char* names[] = {"stone_green", "stone_blue", "stone_purple"};
  visit.need(kind >= 0 && kind < 3 && qv::checkStarShopValid(visit.player));
  std::vector<Message> goods = (*qv::getStarShopData(visit.player))["_star_goods"].records();
  auto good = std::find_if(goods.begin(), goods.end(), [&](const Message& one) {
    return one["_type"] == names[kind] && one["_amount"].integer() > 0;
  });
  visit.need(good != goods.end());
  visit.payItem(static_cast<int>((*good)["_stone_id"].integer()),
                static_cast<int>((*good)["_stone_amount"].integer()));
  (*good)["_amount"] = (*good)["_amount"].integer() - 1;
  for (int i = 0; i <= kind; ++i) drawOne(visit, reply, "gold", false);
}

// The first draws bring two heroes whom a new player lacks, and who are no reward of the first stages.
constexpr int firstBronzeHero = 3;
constexpr int firstGoldHero = 2;

void draw(Visit& visit, const Message& request) {
  Message reply = visit.reply["_tavern_draw_reply"].makeRecord();
  int kind = static_cast<int>(request["_box_type"].integer());
  if (request["_draw_type"].integer() == 2) return drawStarBox(visit, reply, kind - 5);

  struct Box {
    const char* name;
    const char* row;
  };
  constexpr Box boxes[] = {
      {"bronze", "Bronze"}, {"silver", "Silver"}, {"gold", "Gold"}, {"magic", "MagicSoul"}};
  visit.need(kind >= 1 && kind <= 4);
  const Box& box = boxes[kind - 1];
  bool ten = request["_draw_type"].integer() == 1;
  bool magic = box.name == std::string_view("magic");
  if (magic) visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "Magic Soul Box"));
  bool free = (!ten || magic) && qv::getTavernLeftTimes(visit.player, box.name) > 0 &&
              qv::tavernCooldown(visit.player, box.name) <= 0;
  bool first = qv::getTavernRecord(visit.player, box.name)["_last_get_time"].integer() == 0 &&
               qv::isFirstTavern(visit.player, box.name, false);
  if (free) {
    qv::useFreeTavern(visit.player, box.name);
  } else {
    const qv::DataRow* cost =
        qv::getDataTable("TavernType")->row(box.row, ten ? "true" : "false", "false", 0);
    visit.need(cost);
    visit.pay(cost->text("Cost Type") == "Gold" ? "gold" : "diamond", cost->integer("Cost"));
    qv::refreshFirstTavern(visit.player, box.name, ten);
  }
  if (first && !ten && box.name == std::string_view("bronze")) {
    drawHero(visit, reply, firstBronzeHero);
  } else if (first && !ten && box.name == std::string_view("gold")) {
    drawHero(visit, reply, firstGoldHero);
  } else {
    int things = ten && !magic ? 10 : magic ? 3 : 1;
    for (int i = 0; i < things; ++i) drawOne(visit, reply, box.name, things == 10 && i == 9);
  }
  visit.record.refreshCommonRecord("tavernGroupUse", ten && !magic ? 10 : 1);
}

// The same heroes all day long.
void magicHeroes(Visit& visit, const Message&) {
  std::mt19937_64 today(std::stoul(qv::getGameDayKey(qv::time2China(visit.now()))));
  std::vector<int> stones = qv::itemsOf(ItemCategory::SOUL_STONE);
  for (int i = 0; i < 4 && !stones.empty(); ++i) {
    size_t place = today() % stones.size();
    visit.reply["_ask_magicsoul_reply"]["_id"].add(stones[place]);
    stones.erase(stones.begin() + static_cast<std::ptrdiff_t>(place));
  }
}

constexpr RequestKind requests[] = {
    {"shop_refresh", refreshShop}, {"shop_consume", buy},          {"open_shop", openShop}, {"midas", midas},
    {"tavern_draw", draw},         {"ask_magicsoul", magicHeroes},
};

}  // namespace

std::optional<ItemAmount> welcomeHero(Visit& visit, int tid) {
  if (!visit.player.getHero(tid)) {
    visit.player.addHero(tid);
    return std::nullopt;
  }
  int stars = lookupDataTable("Unit", "Initial Stars", tid).integer();
  int amount = std::max(lookupDataTable("HeroStars", "Convert Fragments", stars).integer(), 1);
  visit.player.addEquip(stoneOf(tid), amount);
  return ItemAmount{stoneOf(tid), amount};
}

constexpr int stay = 3600;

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
  std::stable_sort(stones.begin(), stones.end(), [&](int a, int b) {
    return visit.player.getEquipAmount(a) > visit.player.getEquipAmount(b);
  });
  visit.need(stones.size() >= 3);
  Message shop = qv::downmsg("star_shop");
  shop["_expire_time"] = visit.now() + stay;
  size_t place = 0;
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
  std::string_view points = id >= 4 ? qv::getRefreshCoinType(id) : "";
  std::vector<int> wares =
      findable(visit, id == 1 ? 3 : 5,
               {ItemCategory::PARTS, ItemCategory::REEL, ItemCategory::FRAGMENT, ItemCategory::CONSUMABLES});
  std::vector<int> stones = findable(visit, 6, {ItemCategory::SOUL_STONE});
  for (int slot = 0; slot < (id == 1 ? 6 : 8); ++slot) {
    Message good = shop["_current_goods"].add();
    bool stone = id >= 4 && slot < 4;
    int item = pick(visit, stone ? stones : wares);
    int price = std::max(qv::itemProfile(item)->buyPrice, 1);
    bool diamonds = points.empty() && slot % 3 == 2;
    bool sale = visit.chance(20);
    if (!points.empty()) price = stone ? 20 : std::max(price / 100, 5);
    if (diamonds) price = std::max(price / 100, 2);
    good["_id"] = item;
    good["_type"] = !points.empty() ? std::string(points) : diamonds ? "diamond" : "gold";
    good["_price"] = sale ? std::max(price * 7 / 10, 1) : price;
    good["_amount"] = stone ? 5 : 1;
    good["_is_sale"] = sale ? 1 : 0;
  }
  return shop;
}

std::span<const RequestKind> shopRequests() {
  return requests;
}

}  // namespace practice
