/*
 * Applies the changes a developer asks for in one console request to the stored player and
 * account. The command takes the optional fields in a fixed order: starting anew and restoring
 * come first, so that later edits land on the renewed account, and archiving comes after the
 * edits, so that a snapshot holds them.
 */
#include <algorithm>

#include "core/datatable.h"
#include "host/development.h"
#include "player/shops.h"
#include "player/stages.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "tables/parameter.h"
#include "tables/units.h"

// What developers do to their own player from the console. Builds for players refuse all of it.
namespace practice {

namespace {

// Turns a wanted total into a difference, since addPoint adds. With 300 held and 1000 wanted it
// adds 700; with 100 wanted it adds -200.
void setMoney(qv::Player& player, const Message& money) {
  const std::string type = money["_type"].text();
  const std::int64_t held = type == "gold"      ? player.money()
                            : type == "diamond" ? player.rmb()
                                                : player.getPoint(type);
  player.addPoint(type, money["_amount"].integer() - held);
}

void openStages(qv::Player& player, std::int64_t last) {
  for (const qv::DataRow* row : qv::getDataTable("Stage")->rows()) {
    const int stage = row->integer("Stage ID");
    // The number that elite2NormalStage returns is compared, not the row's own, so an elite stage
    // opens together with its normal one.
    if (qv::elite2NormalStage(stage) <= last) qv::setStageStars(player, stage, 3);
  }
}

void welcomeEveryHero(qv::Player& player) {
  for (int hero : qv::heroIds()) {
    if (!player.getHero(hero)) player.addHero(hero);
  }
}

// Levels beyond the tables would leave the hero without experience and attributes.
void setHero(qv::Player& player, const Message& wanted) {
  // The level is corrected in a copy, which leaves the request as it came. A wanted level of 0
  // becomes 1.
  const int tid = wanted["_tid"].int32();
  Visit::need(player.getHero(tid) != nullptr, "hero_not_found");
  Message record = wanted.copy();
  record["_level"] = std::clamp<std::int64_t>(record["_level"].integer(), 1, qv::parameter::team_level_max);
  player.resetHero(record);
  // Looked up after resetHero, so that the power is worked out from the new record.
  qv::Hero& hero = *player.getHero(tid);
  hero.resetgs(powerOf(hero));
}

// Empties the stock before filling it, so the amount is a new total. Zero or less leaves none.
void setSweeps(qv::Player& player, int amount) {
  const int coin = qv::parameter::sweep_coin_id;
  player.consumeEquip(coin, player.getEquipAmount(coin));
  if (amount > 0) player.addEquip(coin, amount);
}

void archive(Account& account, std::int64_t id) {
  // The snapshot leaves out the archives. Otherwise every new one would carry all the earlier ones
  // inside it.
  Message now = Message::parse("practice", "account", account.pack()).value();
  now.clear("_archives");
  account.stored["_archives"].removeIf([id](const Message& kept) { return kept["_id"].integer() == id; });
  Message kept = account.stored["_archives"].add();
  kept["_id"] = id;
  kept["_account"] = now.serialize();
}

void restore(Account& account, std::int64_t id) {
  for (const Message& kept : account.stored["_archives"].records()) {
    if (kept["_id"].integer() == id) return account.become(kept["_account"].text());
  }
  throw Refusal{"operation_not_permit"};
}

// The client gets the whole record back, since it knows nothing of what a command does.
void command(Visit& visit, const Request& asked) {
  visit.need(host::isDevelopment());
  const Message& request = asked.raw();
  // This reference stays in use after startAnew and restore, so both have to renew the player in
  // place.
  qv::Player& player = visit.player;
  if (request["_reset_device"].integer() == 1) visit.account.startAnew();
  if (request.has("_restore_id")) restore(visit.account, request["_restore_id"].integer());
  if (request.has("_set_money")) setMoney(player, request["_set_money"].record());
  if (request.has("_set_vitality"))
    player.record()["_vitality"]["_current"] = request["_set_vitality"].integer();
  if (request.has("_set_player_level")) {
    player.record()["_level"] =
        std::clamp<std::int64_t>(request["_set_player_level"].integer(), 1, qv::parameter::team_level_max);
    // Experience gathered at the former level must not count towards the next one.
    player.record()["_exp"] = 0;
  }
  if (request.has("_set_recharge_sum")) player.setRechargeSum(request["_set_recharge_sum"].integer());
  for (std::int64_t word : request["_set_items"].integers()) {
    const ItemAmount item = qv::analyzeItem(word);
    visit.need(qv::itemProfile(item.id) != nullptr);
    player.addEquip(item.id, item.amount);
  }
  // Runs before the hero records are applied, so one command can hand out a hero and set its
  // level.
  if (request["_get_all_heroes"].integer() > 0) welcomeEveryHero(player);
  for (const Message& hero : request["_set_hero_info"].records()) setHero(player, hero);
  if (const std::int64_t shop = request["_open_mystery_shop"].integer()) {
    shop == qv::starShop ? inviteStarTrader(visit) : inviteMerchant(visit, qv::specialShop);
  }
  if (request.has("_reset_sweep")) setSweeps(player, request["_reset_sweep"].int32());
  if (request.has("_set_dailylogin_days"))
    player.record()["_daily_login"]["_frequency"] = request["_set_dailylogin_days"].integer();
  if (request.has("_unlock_all_stages")) openStages(player, request["_unlock_all_stages"].integer());
  if (request.has("_archive_id")) archive(visit.account, request["_archive_id"].integer());
  visit.reply["_reset"]["_user"] = player.record();
}

}  // namespace

std::span<const RequestKind> developmentRequests() {
  static constexpr RequestKind requests[] = {{"gm_cmd", command, everywhere}};
  return requests;
}

}  // namespace practice
