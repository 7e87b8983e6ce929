/*
 * Serves the numbered shops, the golden hand and the tavern, turning each request into payments,
 * goods and a reply. Most handlers check the request first, then take payment, then give the goods
 * and write down what was used. Shop stock lives in the player's data: a refresh builds a whole
 * new record and carries over the fields that must outlive it. All tavern draws end in drawOne,
 * drawPromised or drawHero, which add to the player and to the reply together.
 */
#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/message.h"
#include "core/time.h"
#include "player/dailycounts.h"
#include "player/readhero.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "practice/goods.h"
#include "practice/offers.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "tables/parameter.h"
#include "tables/units.h"

namespace practice {

namespace {

using qv::ItemCategory;
using qv::lookupDataTable;

// Shops

// The star trader has requests of his own.
int numberedShop(const Request& request, FieldName field) {
  int shop = request.number(field, qv::commonShop, qv::guildShop);
  Visit::need(shop != qv::starShop);
  return shop;
}

// There are three outcomes: a paid refresh restocks at once, an unpaid one restocks only if the
// goods are due, and otherwise the shop is stored and sent back as it was.
void refreshShop(Visit& visit, const Request& request) {
  qv::Player& player = visit.player;
  int id = numberedShop(request, "_shop_id");
  std::optional<Message> shop = qv::getShopData(player, id);
  bool paid = request.id("_type") == 2;
  visit.need(shop && qv::checkShopValid(player, id));
  // A shop without a countdown counts as 1, that is, as never due.
  const bool isDue = qv::getShopCountDown(player, id).value_or(1) <= 0;
  if (paid) {
    // The count is taken from the old record, since the new stock replaces that record. After two
    // paid refreshes this one is stored as the third.
    int times = qv::getRefreshShopTimes(player, id) + 1;
    visit.pay(qv::getRefreshCoinType(id), qv::getShopRefreshCost(player, id));
    Message fresh = stockShop(visit, id);
    // What was paid for at the last moment is not taken away again by the goods that were due.
    if (!isDue) fresh["_last_auto_refresh_time"] = (*shop)["_last_auto_refresh_time"].integer();
    // New goods do not change how long the shop itself stays.
    fresh["_expire_time"] = (*shop)["_expire_time"].integer();
    fresh["_last_manual_refresh_time"] = visit.now();
    fresh["_today_times"] = times;
    shop = fresh;
  } else if (isDue) {
    Message fresh = stockShop(visit, id);
    // Goods that come by themselves leave the count and time of paid refreshes alone, so waiting
    // for them does not reset the tally.
    fresh["_last_manual_refresh_time"] = (*shop)["_last_manual_refresh_time"].integer();
    fresh["_today_times"] = (*shop)["_today_times"].integer();
    shop = fresh;
  }
  qv::refreshShopData(player, *shop);
  visit.reply["_shop_refresh_reply"] = *shop;
}

void buy(Visit& visit, const Request& request) {
  int id = numberedShop(request, "_sid");
  visit.need(qv::checkShopValid(visit.player, id));
  std::vector<Message> goods = (*qv::getShopData(visit.player, id))["_current_goods"].records();
  // Slots count from 1, the vector from 0.
  int slot = request.number("_slotid", 1, static_cast<std::int64_t>(goods.size()));
  const Message& good = goods[slot - 1];
  const int item = good["_id"].int32();
  const int amount = good["_amount"].int32();
  // All of what lies there, or nothing.
  visit.need(amount > 0 && request.id("_amount") == amount);
  // Room is checked before paying, so that a full bag costs nothing.
  visit.need(!qv::checkPackageFull(visit.player, item, amount));
  // The price is for one piece: 5 pieces at 20 cost 100, in the currency named by the good.
  visit.pay(good["_type"].text(), good["_price"].integer() * amount);
  visit.player.addGood(item, amount);
  qv::buyShopGoods(visit.player, id, slot);
  visit.reply["_shop_consume_reply"]["_result"] = "success";
}

// Opens a shop that is there for good, or invites a merchant to stay.
void openShop(Visit& visit, const Request& request) {
  int id = numberedShop(request, "_shopid");
  visit.need(id != qv::commonShop);
  Message reply = visit.reply["_open_shop_reply"].makeRecord();
  reply["_result"] = "success";
  if (qv::checkShopValid(visit.player, id)) {
    // There is nothing to open, and nothing to pay for.
    visit.need(!qv::isSpecialMerchant(id));
    reply["_shop"] = *qv::getShopData(visit.player, id);
    return;
  }
  // Merchants ask for a privilege and diamonds, at the first step of the price however often they
  // were invited. The other shops are free but need their area to be open.
  if (qv::isSpecialMerchant(id)) {
    const qv::ColumnName privilege =
        id == qv::specialShop ? qv::ColumnName("Summon Special Shop") : "Summon So Special Shop";
    visit.needPrivilege(privilege);
    visit.payDiamonds(qv::gradientPrice(privilege, 1));
  } else {
    visit.needArea(id == qv::crusadeShop ? "Crusade" : id == qv::arenaShop ? "PVP" : "GuildShop");
  }
  Message shop = stockShop(visit, id);
  qv::refreshShopData(visit.player, shop);
  reply["_shop"] = shop;
}

// Golden hand

void midas(Visit& visit, const Request& request) {
  qv::Player& player = visit.player;
  // The upper limit is what remains of the allowed uses, so the loop below cannot run past it.
  int times = request.number("_times", 1, qv::getMidasMaxTimes(player) - qv::getMidasTimes(player));
  if (times > 1) visit.needArea("Multiple Midas");
  Message reply = visit.reply["_midas_reply"].makeRecord();
  for (int i = 0; i < times; ++i) {
    // Each use is priced, paid and counted singly, because price and yield depend on its number.
    // After 4 uses, a request for 3 pays the prices of the 5th, 6th and 7th. Counting must
    // therefore stay inside the loop.
    int use = qv::getMidasTimes(player) + 1;
    visit.payDiamonds(qv::gradientPrice("Midas", use));
    int luck = visit.roll(1, 100);
    // Of the rolls 1 to 100, 1 and 2 give type 4 (tenfold), 3 to 8 type 3 (threefold), 9 to 25
    // type 2 (double), and the other 75 the plain sum.
    int type = luck <= 2 ? 4 : luck <= 8 ? 3 : luck <= 25 ? 2 : 1;
    constexpr int factors[] = {1, 2, 3, 10};
    double money = lookupDataTable("PlayerLevel", "Midas Money", player.getLevel()).number() *
                   lookupDataTable("Midas", "Yield 1", use).number(1);
    // The fraction is dropped before multiplying: 1234.7 at threefold brings 3702, not 3704.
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
  // If welcomeHero answers with soul stones, these are reported in place of the hero. Otherwise he
  // is listed twice, as an item and as a new hero with his data, which can be read only after he
  // was welcomed.
  if (std::optional<ItemAmount> stones = welcomeHero(visit, tid)) {
    reply["_item_ids"].add(qv::packItem(stones->id, stones->amount));
    return;
  }
  reply["_item_ids"].add(qv::packItem(tid, 1));
  reply["_new_heroes"].add(visit.hero(tid).data);
}

int anyHero(Visit& visit) {
  std::vector<int> heroes = qv::heroIds();
  // Only enabled heroes with a soul stone of their own can be drawn.
  std::erase_if(heroes, [](int id) { return !lookupDataTable("Unit", "Enable", id).flag() || !stoneOf(id); });
  return pick(visit, heroes);
}

void drawItem(Visit& visit, Message reply, int id, int amount) {
  visit.player.addEquip(id, amount);
  reply["_item_ids"].add(qv::packItem(id, amount));
}

// The soul stones of the hero of the week and of three heroes of the day.
std::vector<int> magicStones(const Visit& visit) {
  const std::int64_t today = visit.now();
  // Goes back to the day with weekday 1: on weekday 3 that is two days.
  const std::int64_t monday = today - qv::oneDay * (qv::serverDate(qv::getGameTime(today)).weekday - 1);
  std::vector<int> stones = qv::itemsOf(ItemCategory::SOUL_STONE);
  std::vector<int> chosen;
  // The day of the week's start comes first, while the list is still whole. After one of the daily
  // draws, its place would point to a different stone each day.
  for (std::int64_t day : {monday, today, today, today}) {
    // The seed depends on the day and the position alone, so all players get the same stones and
    // asking again changes nothing. A day key of 123 gives the seeds 1231, 1232 and 1233 for the
    // three daily picks. Each pick is then erased, so the four differ; this needs at least four
    // kinds of stone.
    std::mt19937_64 lot(10 * std::stoul(qv::getGameDayKey(day)) + chosen.size());
    auto place = stones.begin() + static_cast<std::ptrdiff_t>(lot() % stones.size());
    chosen.push_back(*place);
    stones.erase(place);
  }
  return chosen;
}

// One thing out of a box.
void drawOne(Visit& visit, Message reply, std::string_view box) {
  int luck = visit.roll(1, 100);
  // A hero not yet owned who lacks exactly one stone is completed by the next bronze draw,
  // whatever the roll. This is asked anew for each draw of ten.
  const bool isAwaited = !visit.player.getHero(qv::awaitedHero) &&
                         qv::readhero::getStoneLack(visit.player, qv::awaitedHero) == 1;
  if (box == "magic") {
    drawItem(visit, reply, pick(visit, magicStones(visit)), visit.roll(3, 7));
  } else if (box == "bronze" && isAwaited) {
    drawItem(visit, reply, stoneOf(qv::awaitedHero), 1);
  } else if (box != "bronze" && luck <= 8) {
    // Rolls 1 to 8 bring a hero, except from bronze, where they fall through to the pills. Pills
    // thus take 40 of 100 rolls in bronze and 32 elsewhere; the remaining 60 are parts.
    drawHero(visit, reply, anyHero(visit));
  } else if (luck <= 40) {
    const bool isSmall = box == "bronze";
    const int pill = isSmall ? qv::parameter::experience_potion_id : qv::parameter::experience_creams_id;
    drawItem(visit, reply, pill, visit.roll(1, 5));
  } else {
    drawItem(visit, reply, pick(visit, findable(visit, box == "bronze" ? 2 : 4, {ItemCategory::PARTS})), 1);
  }
}

// What ten draws at once are sure to bring, and the first that is bought: a blue item, or a hero.
void drawPromised(Visit& visit, Message reply, std::string_view box) {
  constexpr int blue = 3;
  if (box != "bronze") return drawHero(visit, reply, anyHero(visit));
  std::vector<int> parts = qv::itemsOf(ItemCategory::PARTS);
  std::erase_if(parts, [](int id) {
    const auto item = qv::itemProfile(id);
    return item->quality != blue || !item->isOfUse();
  });
  drawItem(visit, reply, pick(visit, parts), 1);
}

// A box of the star trader, for soul stones.
void drawStarBox(Visit& visit, Message reply, int kind) {
  const char* names[] = {"stone_green", "stone_blue", "stone_purple"};
  visit.need(qv::checkShopValid(visit.player, qv::starShop));
  std::vector<Message> goods = (*qv::getShopData(visit.player, qv::starShop))["_star_goods"].records();
  // Only a box still in stock will do; its own entry names the stone and the number to pay.
  auto good = std::find_if(goods.begin(), goods.end(), [&](const Message& one) {
    return one["_type"] == names[kind] && one["_amount"].integer() > 0;
  });
  visit.need(good != goods.end());
  visit.payItem((*good)["_stone_id"].int32(), (*good)["_stone_amount"].int32());
  (*good)["_amount"] = (*good)["_amount"].integer() - 1;
  // Green gives one draw, blue two and purple three, all with the odds of the gold box and nothing
  // promised.
  for (int i = 0; i <= kind; ++i) drawOne(visit, reply, "gold");
}

// The first draws bring two heroes whom a new player lacks, and who are no reward of the first stages.
constexpr int firstBronzeHero = 3;
constexpr int firstGoldHero = 2;

// Silver draws count for no offer, and for magic it makes no difference whether ten were asked
// for.
void countDraw(Visit& visit, std::string_view box, bool ten) {
  if (box == "magic") countForOffers(visit, "magic_soul_tavern");
  if (box == "bronze") countForOffers(visit, ten ? "combo_br_tavern" : "single_br_tavern");
  if (box == "gold") countForOffers(visit, ten ? "combo_gd_tavern" : "single_gd_tavern");
}

void draw(Visit& visit, const Request& request) {
  Message reply = visit.reply["_tavern_draw_reply"].makeRecord();
  // 0 is a single draw, 1 is ten at once, and 2 a box of the star trader, whose numbers 5 to 7
  // become the kinds 0 to 2.
  int type = request.number("_draw_type", 0, 2);
  if (type == 2) return drawStarBox(visit, reply, request.number("_box_type", 5, 7) - 5);

  constexpr std::string_view boxes[] = {"bronze", "silver", "gold", "magic"};
  const std::string_view box = boxes[request.number("_box_type", 1, 4) - 1];
  const bool ten = type == 1, magic = box == "magic";
  if (magic) visit.needArea("Magic Soul Box");
  // Both flags are read before the draw is recorded below, which would change them. `firstBuy` is
  // about buying a single draw; `first` also asks that nothing was ever taken from the box.
  const bool firstBuy = !ten && qv::isFirstTavern(visit.player, box, false);
  const bool first = firstBuy && qv::getTavernRecord(visit.player, box)["_last_get_time"].integer() == 0;
  // Clocks differ by a second: nobody pays for a draw that his screen called free.
  const bool free = request.number("_free", 0, 1) == 1;
  if (free) {
    // Ten at once are never free, except for magic, where the type does not change the number of
    // draws.
    visit.need((!ten || magic) && qv::getTavernLeftTimes(visit.player, box) > 0);
    visit.need(qv::tavernCooldown(visit.player, box) <= 0);
    qv::useFreeTavern(visit.player, box);
  } else {
    const qv::TavernCost cost = qv::getTavernCost(box, ten);
    visit.pay(cost.gold ? "gold" : "diamond", cost.number);
    qv::refreshFirstTavern(visit.player, box, ten);
  }
  if (first && (box == "bronze" || box == "gold")) {
    // The fixed hero replaces the whole draw, free or paid.
    drawHero(visit, reply, box == "gold" ? firstGoldHero : firstBronzeHero);
  } else {
    // `promised` also serves as the loop's start, so the promised draw takes the place of an
    // ordinary one: ten are 9 + 1, a first bought single is 0 + 1, a free single is 1 + 0. Magic
    // makes 3 ordinary draws.
    const bool promised = !magic && (ten || (firstBuy && !free));
    for (int i = promised; i < (magic ? 3 : ten ? 10 : 1); ++i) drawOne(visit, reply, box);
    if (promised) drawPromised(visit, reply, box);
  }
  visit.record.refreshCommonRecord("tavernGroupUse", ten && !magic ? 10 : 1);
  countDraw(visit, box, ten);
}

void magicHeroes(Visit& visit, const Request&) {
  // Uses the same function as the draw itself, so the stones shown are those that can be won that
  // day.
  for (int stone : magicStones(visit)) visit.reply["_ask_magicsoul_reply"]["_id"].add(stone);
}

}  // namespace

std::span<const RequestKind> shopRequests() {
  static constexpr RequestKind requests[] = {
      {"shop_refresh", refreshShop, everywhere}, {"shop_consume", buy, everywhere},
      {"open_shop", openShop, everywhere},       {"midas", midas, "Midas"},
      {"tavern_draw", draw, everywhere},         {"ask_magicsoul", magicHeroes, everywhere},
  };
  return requests;
}

}  // namespace practice
