/*
 * Reads a client's claims within limits, charges the player, and settles whether the changes of a
 * request stay. A failed check leaves through the exception of Visit::need, so the code behind it
 * can rely on the condition. Changes go straight into the account; two packed copies of it, first
 * and before, make it possible to undo them. A request ends with keep, or with takeBack when it is
 * refused.
 */
#include "practice/visit.h"

#include <algorithm>
#include <utility>

#include "core/datatable.h"
#include "player/account.h"
#include "player/playerlimit.h"
#include "practice/offers.h"

namespace practice {

// What the client asks for

int Request::number(FieldName field, std::int64_t first, std::int64_t last) const {
  std::int64_t number = message[field].integer();
  Visit::need(number >= first && number <= last);
  // The check is made in 64 bits. The cast loses nothing as long as the caller's limits themselves
  // fit an int.
  return static_cast<int>(number);
}

std::vector<std::int64_t> Request::ids(FieldName field, size_t most) const {
  std::vector<std::int64_t> ids = message[field].integers();
  Visit::need(ids.size() <= most);
  return ids;
}

std::string Request::text(FieldName field, size_t longest) const {
  std::string text = message[field].text();
  Visit::need(text.size() <= longest);
  return text;
}

std::vector<ItemAmount> Request::items(FieldName field) const {
  std::vector<ItemAmount> items;
  for (std::int64_t word : ids(field)) {
    ItemAmount item = qv::analyzeItem(word);
    // What was chosen and put back again is still named.
    if (item.amount > 0) items.push_back(item);
  }
  return items;
}

qv::Hero& Request::hero(FieldName field) const {
  qv::HeroPtr hero = player.getHero(static_cast<int>(id(field)));
  Visit::need(hero != nullptr, "hero_not_found");
  return *hero;
}

std::vector<std::int64_t> Request::team(FieldName field, std::int64_t hiredKind) const {
  std::vector<std::int64_t> team = ids(field, 5);
  Visit::need(!team.empty());
  for (auto hero = team.begin(); hero != team.end(); ++hero) {
    // The search finds the first hero with this number, so a repeated one fails: in 7, 9, 7 the
    // third finds the first.
    Visit::need(std::find(team.begin(), hero, *hero) == hero);
    // Without a hired hero hiredKind is 0, and the test for 0 keeps an empty slot from passing as
    // one.
    Visit::need((*hero != 0 && *hero == hiredKind) || player.getHero(static_cast<int>(*hero)),
                "hero_not_found");
  }
  return team;
}

// What a player may do

void Visit::needArea(std::string_view area) const {
  need(qv::playerlimit::checkAreaUnlock(player, area));
}

void Visit::needPrivilege(qv::ColumnName column) const {
  need(qv::lookupDataTable("VIP", column, player.vipLevel()).flag());
}

int Visit::vipLimit(qv::ColumnName column) const {
  return qv::lookupDataTable("VIP", column, player.vipLevel()).integer();
}

int Visit::usedToday(std::string_view what) const {
  for (const Message& use : account.stored["_uses"].records()) {
    // A record from before the turn of the day counts as no use, though it stays stored until the
    // next useToday.
    if (use["_what"] == what && !player.dayTurned(use["_time"].integer())) return use["_times"].int32();
  }
  return 0;
}

void Visit::useToday(std::string_view what, int most, int times, const char* code) {
  const int before = usedToday(what);
  // Subtracting keeps a huge number of times from overflowing a sum. With most 3 and 2 already
  // used, 1 passes and 2 is refused.
  need(times > 0 && times <= most - before, code);
  Field uses = account.stored["_uses"];
  // Drops the old count of this use, which is why it was read above, and whatever is left of
  // earlier days. So one record for each use remains.
  uses.removeIf(
      [&](const Message& use) { return use["_what"] == what || player.dayTurned(use["_time"].integer()); });
  Message use = uses.add();
  use["_what"] = what;
  use["_times"] = before + times;
  use["_time"] = now();
}

void Visit::payMoney(std::int64_t amount) {
  // A negative amount would pass the next check and then add money.
  need(amount >= 0);
  need(player.money() >= amount, "not_enough_money");
  player.addMoney(-amount);
}

void Visit::payDiamonds(std::optional<std::int64_t> amount) {
  need(amount && *amount >= 0);
  need(player.rmb() >= *amount, "not_enough_diamonds");
  player.subrmb(*amount);
  // Diamonds spent through pay come by here too, so they count for the offers as well.
  countForOffers(*this, "diamond_consume", static_cast<int>(*amount));
}

void Visit::pay(std::string_view currency, std::int64_t amount) {
  if (currency == "gold") return payMoney(amount);
  if (currency == "diamond") return payDiamonds(amount);
  need(amount >= 0 && player.getPoint(currency) >= amount);
  player.addPoint(currency, -amount);
}

void Visit::payItem(int id, int amount) {
  // Taking the items is itself the check. The amount is tested first, so nothing is taken for zero
  // or less.
  need(amount > 0 && player.consumeEquip(id, amount));
}

qv::Hero& Visit::hero(std::int64_t tid) {
  qv::HeroPtr hero = player.getHero(static_cast<int>(tid));
  need(hero != nullptr, "hero_not_found");
  return *hero;
}

// Place 12 yesterday and 8 today: the first call today moves 12 to _former and returns it, and a
// later call today with 5 still returns 12. After days without a call, it is the place last kept
// before today.
int Visit::formerPlace(const std::string& kind, int place) {
  const std::vector<Message> standings = account.stored["_standings"].records();
  const auto known = std::find_if(standings.begin(), standings.end(),
                                  [&](const Message& one) { return one["_kind"] == kind; });
  Message standing = known == standings.end() ? account.stored["_standings"].add() : *known;
  // Must come before the new place and time are written, or the former place would be lost.
  if (known != standings.end() && player.dayTurned(standing["_time"].integer()))
    standing["_former"] = standing["_place"].integer();
  standing["_kind"] = kind;
  standing["_place"] = place;
  standing["_time"] = now();
  return standing["_former"].int32();
}

// Keeping it, or not

Visit::Visit(Account& account, Accounts& accounts, std::mt19937_64& dice)
    : account(account),
      player(account.player),
      record(account.record),
      accounts(accounts),
      chat(accounts.chat),
      server(accounts),
      dice(dice),
      first(account.pack()),
      before(first) {}

// Moves the point to which takeBack returns, but not first, so keep still sees these changes and
// saves them.
void Visit::standByThis() {
  before = account.pack();
}

void Visit::takeBack() {
  account.restore(before);
  server.chat.takeBack();
  news.clear();
}

void Visit::keep(const Account::Answer& answer) {
  const std::string now = account.pack();
  // The answer is remembered even when nothing has to be saved. The former one is held back in
  // case saving fails.
  Account::Answer last = std::exchange(account.answered, answer);
  // What changed nothing may happen again, so it need not reach the disk.
  if (now == first && chat.changes().said.empty()) return;
  try {
    server.save(account, now);
  } catch (...) {
    account.answered = last;
    // Nothing reached the disk, so even what standByThis had settled must go.
    before = first;
    takeBack();
    throw;
  }
}

// What others learn

void addNews(const Account& account, Message notice) {
  const Message& stored = account.stored;
  // With 12 letters in all and 9 listed, 3 are new.
  notice["_new_mail"] = stored["_mail_count"].integer() - stored["_mails_listed"].integer();
  notice["_excav_record"] = stored["_excavation"]["_unread"].integer();
}

Message summaryOf(const qv::Player& player) {
  Message card = qv::downmsg("user_summary");
  card["_name"] = qv::getName(player);
  card["_level"] = player.getLevel();
  card["_avatar"] = qv::getAvatar(player);
  card["_vip"] = player.vipLevel();
  card["_guild_name"] = qv::getGuildName(player);
  return card;
}

void summarize(const Message& hero, Message summary) {
  for (const FieldName field : FieldNames{"_tid", "_level", "_rank", "_stars", "_gs"})
    summary[field] = hero[field].integer();
}

}  // namespace practice
