/*
 * Answers what the client asks about the account itself: signing in, settings, vitality, name and
 * avatar, the sign-in calendar, gift codes, payments and letters. A handler typically checks the
 * request with `visit.need`, changes the player's record or `visit.account.stored`, and fills its
 * own part of `visit.reply`. Signing in first settles whatever fell due while the player was away
 * and then sends his whole record. Two fields of the store tie login and letters together:
 * `_mail_count`, and `_mails_listed`, which says how many of them the client has been shown. The
 * table at the end joins the handlers to the request names.
 */
#include <algorithm>

#include "core/datatable.h"
#include "core/dirtyword.h"
#include "core/language.h"
#include "core/message.h"
#include "core/text.h"
#include "core/time.h"
#include "host/secrets.h"
#include "host/signin.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/shops.h"
#include "player/stages.h"
#include "practice/activities.h"
#include "practice/chat.h"
#include "practice/goods.h"
#include "practice/ladder.h"
#include "practice/letters.h"
#include "practice/names.h"
#include "practice/raids.h"
#include "practice/robberies.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

void login(Visit& visit, const Request&) {
  Message& stored = visit.account.stored;
  // An account that has no `_mail_count` yet is greeted with a letter and its gifts. A player
  // without a name is addressed by the text for guests.
  if (!stored.has("_mail_count")) {
    const std::string name = qv::getName(visit.player);
    sendLetter(visit, Letter::welcome, {name.empty() ? textOfKey("ACCOUNT.GUEST") : words(name)},
               {{"_diamonds", 300},
                {"_items", qv::Value::list({qv::packItem(qv::parameter::sweep_coin_id, 10),
                                            qv::packItem(qv::parameter::experience_potion_id, 5)})}});
  }
  // These steps settle what is still open, and they come before the record goes into the reply
  // below, so that the client starts from the settled state.
  payArenaPrizes(visit);
  passTimeInMines(visit);
  giveUpRaid(visit);
  payPackagePrize(visit);
  openCommonShop(visit);
  beginChat(visit);
  visit.player.record()["_last_login"] = visit.now();
  // The power of each hero is worked out afresh before the record is sent, since the client reads
  // it from there.
  for (const qv::HeroPtr& hero : visit.player.ownHeroes()) hero->resetgs(powerOf(*hero));
  // Whoever knows it plays as this player. The dice alone would betray it, since players see what else they
  // roll; they still take part, because tests with fixed dice count on this roll.
  visit.player.record()["_sessionid"] = host::randomNumber() + visit.seed();
  Message reply = visit.reply["_login_reply"].makeRecord();
  reply["_result"] = "success";
  reply["_time_zone"] = qv::serverClock().serverTimeZone;
  reply["_user"] = visit.player.record();
  // Unread letters count as not yet listed. With 12 letters counted and 3 of them unread, 9 are
  // noted as listed. `mailList` later raises this to the full count.
  stored["_mails_listed"] =
      stored["_mail_count"].integer() - std::ranges::count_if(tidyLetters(visit), qv::isUnread);
  // There is always an activity to tell of.
  visit.reply["_notify_msg"]["_activity_notify"].makeRecord();
}

void serverTime(Visit& visit, const Request&) {
  visit.reply["_svr_time"] = visit.now();
}

void systemSetting(Visit& visit, const Request& request) {
  const Request change = request.part("_change");
  const std::vector<std::string>& languages = qv::languageCodes();
  const std::string value = change.text("value");
  // Only a language from the list of codes is stored. Other keys and unknown languages change
  // nothing, yet the answer below is a success for them too.
  if (change.text("key") == "language" && std::ranges::count(languages, value) > 0)
    visit.account.stored["_language"] = value;
  visit.reply["_system_setting_reply"]["_change"]["_result"] = "success";
}

void tutorial(Visit& visit, const Request& request) {
  // The list from the client replaces the former one as a whole; nothing is merged.
  visit.player.record()["_tutorial"] = request.ids("_record");
  visit.reply["_tutorial_reply"]["_result"] = "success";
}

void syncVitality(Visit& visit, const Request&) {
  visit.reply["_sync_vitality_reply"]["_vitality"] = visit.player.record()["_vitality"].record();
}

void buyVitality(Visit& visit, const Request& request) {
  // The price and the number of this purchase both follow from the purchases made so far, so they
  // are read before `_todaybuy` and `_lastbuy` change. Payment comes before the vitality is added.
  visit.need(qv::canBuyVitality(visit.player));
  visit.payDiamonds(qv::getBuyVitalityCost(visit.player));
  int times = qv::getVitalityBuyTimes(visit.player) + 1;
  visit.player.addVitality(120);
  Field vitality = visit.player.record()["_vitality"];
  vitality["_todaybuy"] = times;
  vitality["_lastbuy"] = visit.now();
  // The reply is that of a plain sync, so the client gets the new vitality together with the
  // raised count.
  syncVitality(visit, request);
}

// Tries the reasons against a name in order: unfit, taken, too soon, not paid for. The first two
// are answered with a word in the reply, the others refuse the request. Nothing is paid or changed
// before all of them have passed.
void setName(Visit& visit, const Request& request) {
  std::string name = request.text("_name", 1000);
  Field result = visit.reply["_set_name_reply"]["_result"];
  std::vector<const Account*> others = visit.accounts.all();
  const std::string looks = looksOf(name);
  // Another player's name is taken as soon as it looks the same. The player's own name counts only
  // when it is exactly the same, so he may change its spelling to a look-alike but cannot pay for
  // the name he already has.
  auto taken = [&](const Account* other) {
    const std::string known = qv::getName(other->player);
    return known == name || (other != &visit.account && looksOf(known) == looks);
  };
  // A name of which `looksOf` leaves nothing is unfit as well. The limit of 64 counts bytes, not
  // letters.
  if (looks.empty() || name.size() > 64 || qv::dirtyword_check(name)) {
    result = "dirty_word";
  } else if (std::any_of(others.begin(), others.end(), taken)) {
    result = "exists";
  } else {
    visit.need(!qv::getNameCountdown(visit.player));
    // Only the first name is free, and nobody pays who has not said that he would.
    const bool isPaid = request.number("_type", 0, 1) == 1;
    // A request with `_type` 0 passes only while the player has no name. With 1 he pays, even for
    // his first.
    visit.need(isPaid || qv::getName(visit.player).empty());
    if (isPaid) visit.payDiamonds(qv::getSetNameCost());
    qv::setName(visit.player, name);
    qv::refreshSetNameTime(visit.player);
    result = "success";
  }
}

void setAvatar(Visit& visit, const Request& request) {
  int avatar = static_cast<int>(request.id("_avatar"));
  const qv::DataRow* row = qv::getDataTable("Avatar")->row(avatar);
  // An avatar that is not in the table is refused. The two kinds of requirement below are checked;
  // a row with another kind asks for nothing.
  visit.need(row);
  const std::string& condition = row->text("Requirement Type");
  int target = row->integer("Requirement Target");
  if (condition == "PlayerLevel") visit.need(visit.player.getLevel() >= target);
  if (condition == "HeroRank") visit.need(visit.hero(row->integer("Requirement ID")).rank() >= target);
  qv::setAvatar(visit.player, avatar);
  visit.reply["_set_avatar_reply"]["_result"] = "success";
}

// The rewards of the sign-in calendar: the ordinary part, and the same again for VIP players.
void dailyLogin(Visit& visit, const Request& request) {
  // The wanted part is 1 for everything at once, 2 for the ordinary part alone and 3 for the VIP
  // part that was left over. The status must fit: 3 needs "vip", the others "common", so no part
  // is paid twice.
  std::string_view status = qv::getLoginRewardStatus(visit.player);
  int wanted = request.number("_status", 1, 3);
  visit.need(wanted == 3 ? status == "vip" : status == "common");
  int day = qv::getLoginFrequency(visit.player);
  qv::CalendarTime today = qv::serverDate(qv::getGameTime(visit.now()));
  // The row is found by the calendar date of the game's own day and by how often the player has
  // signed in, not by the day of the month.
  const qv::DataRow* row = qv::getDataTable("DailyLoginReward")->row(today.year, today.month, day);
  visit.need(row);
  int vip = row->integer("Double Reward VIP Level");
  // Whoever takes the ordinary part alone needs no VIP level. A level of 0 in the row means that
  // the day has no VIP part.
  if (wanted != 2) visit.need(vip == 0 || visit.player.vipLevel() >= vip);
  // Both parts at once double the amount: a row with 50 diamonds and a VIP level gives 100 for 1,
  // but 50 for 2 or 3.
  int parts = wanted == 1 && vip > 0 ? 2 : 1;
  int amount = row->integer("Reward Amount") * parts;
  int id = row->integer("Reward ID");
  Message reply = visit.reply["_ask_daily_login_reply"].makeRecord();
  reply["_result"] = "success";
  const std::string& type = row->text("Reward Type");
  if (type == "Diamond") {
    visit.player.addrmb(amount);
    reply["_diamond"] = amount;
  } else if (type == "Item") {
    visit.player.addEquip(id, amount);
    reply["_items"].add(qv::packItem(id, amount));
  }
  // A hero cannot be multiplied like an amount, so he is welcomed once for each part. When
  // `welcomeHero` gives stones, the reply lists those instead of the hero.
  for (int part = 0; type == "Hero" && part < parts; ++part) {
    if (std::optional<ItemAmount> stones = welcomeHero(visit, id)) {
      reply["_items"].add(qv::packItem(stones->id, stones->amount));
    } else {
      reply["_hero"].add(visit.hero(id).data);
    }
  }
  // Without a VIP part nothing is left to take.
  bool partly = wanted == 2 && vip > 0;
  // "common" leaves the VIP part open for a later request with 3, while "all" closes the day.
  qv::recievedDailyLoginReward(visit.player, partly ? "common" : "all");
}

// Knows a single code, good once for an account. The used code is kept in the store, and a second
// try finds it there. The amounts in `_pack` only tell the client what was given, so they must
// match the two additions above them.
void giftCode(Visit& visit, const Request& request) {
  std::string code = request.text("_cdkey", 1000);
  std::vector<std::string> used = visit.account.stored["_gift_codes"].texts();
  Message reply = visit.reply["_cdkey_gift_reply"].makeRecord();
  if (code != "WELCOME") {
    reply["_result"] = "not_exists";
  } else if (std::find(used.begin(), used.end(), code) != used.end()) {
    reply["_result"] = "already_used";
  } else {
    visit.account.stored["_gift_codes"].add(code);
    visit.player.addMoney(20000);
    visit.player.addrmb(200);
    reply["_result"] = "success";
    reply["_pack"]["_money"] = 20000;
    reply["_pack"]["_diamond"] = 200;
  }
}

// Asked for after a payment, among others. A client that was away meanwhile no longer knows which card it
// was, so it gets all of them.
void queryData(Visit& visit, const Request& request) {
  Message reply = visit.reply["_query_data_reply"].makeRecord();
  std::vector<std::string> types = request.texts("_type");
  for (std::int64_t tid : request.ids("_query_heroes")) {
    qv::Hero& hero = visit.hero(tid);
    // The power is refreshed before the hero goes into the reply, as at login.
    hero.resetgs(powerOf(hero));
    reply["heroes"].add(hero.data);
  }
  auto asked = [&](const char* type) { return std::find(types.begin(), types.end(), type) != types.end(); };
  if (asked("rmb") || asked("recharge")) {
    reply["charge_sum"] = visit.player.record()["_recharge_sum"].integer();
    reply["rmb"] = visit.player.rmb();
    reply["recharge_limit"] = visit.player.record()["_recharge_limit"].integers();
  }
  // Cards are sent only when asked for; the other parts of the reply are complete by now.
  if (!asked("monthcard")) return;
  for (const Message& card : visit.player.record()["_month_card"].records()) reply["_month_card"].add(card);
}

void changeServer(Visit& visit, const Request& request) {
  Message reply = visit.reply["_change_server_reply"].makeRecord();
  // One program is behind every name of the list, so the player has the same team everywhere.
  const std::int64_t wanted = request.id("_server_id");
  bool known = false;
  std::vector<std::pair<std::int64_t, std::string>> servers;
  // The list has its entries parted by ":" and their fields by "_", so "1_North:2_South" gives the
  // servers 1 and 2. Entries with fewer than two fields are skipped.
  for (const std::string& entry : qv::SplitEx(host::SeverConsts::getServerString(), ":")) {
    const std::vector<std::string> fields = qv::SplitEx(entry, "_");
    if (fields.size() < 2) continue;
    servers.emplace_back(std::atoll(fields[0].c_str()), fields[1]);
    known = known || servers.back().first == wanted;
  }
  // Any `_op_type` but 0 asks to change. That stores nothing and merely tells whether the wanted
  // server is in the list.
  if (request.id("_op_type") != 0) {
    reply["_result"] = known ? "change_ok" : "fail";
    return;
  }
  reply["_result"] = "get_ok";
  for (const auto& [id, name] : servers) {
    Message server = reply["_server_info"].add();
    server["_server_id"] = id;
    server["_server_name"] = name;
    server["_player_name"] = qv::getName(visit.player);
    server["_player_level"] = visit.player.getLevel();
  }
}

void mailList(Visit& visit, const Request&) {
  // Prizes are paid first, so that any letter this adds counts as listed and appears in the list
  // below.
  payArenaPrizes(visit);
  payPackagePrize(visit);
  visit.account.stored["_mails_listed"] = visit.account.stored["_mail_count"].integer();
  Message reply = visit.reply["_get_maillist_reply"].makeRecord();
  for (const Message& letter : tidyLetters(visit)) reply["_sys_mail_list"].add(letter);
}

void readMail(Visit& visit, const Request& request) {
  std::vector<Message> mails = tidyLetters(visit);
  std::int64_t id = request.id("_id");
  visit.need(std::any_of(mails.begin(), mails.end(),
                         [&](const Message& mail) { return mail["_id"].integer() == id; }));
  // The letters live in the account's store, but reading works on the player's `mail_list`. They
  // are therefore handed over, read there and written back. After the move `mails` must not be
  // used any more.
  qv::refreshMailData(visit.player, std::move(mails));
  qv::readMail(visit.player, id);
  keepLetters(visit, *visit.player.mail_list);
  visit.reply["_read_mail_reply"]["_result"] = "success";
}

// Thanks come once, to whoever begins to follow the page of the game.
void attention(Visit& visit, const Request&) {
  Field follows = visit.player.record()["_facebook_follow"];
  if (!follows.flag()) {
    sendLetter(visit, Letter::newFollower, {},
               {{"_diamonds", 50},
                {"_money", 20000},
                {"_items", qv::Value::list({qv::packItem(qv::parameter::experience_creams_id, 20)})}});
  }
  // Setting the flag again does no harm: later requests skip the letter and get the same answer.
  follows = 1;
  visit.reply["_fb_attention_reply"]["_attention"] = 1;
}

// Reports that need no answer.
void noted(Visit&, const Request&) {}

}  // namespace

std::span<const RequestKind> accountRequests() {
  // The array is static because the span only points to it, and `findRequest` hands out pointers
  // to its entries.
  static constexpr RequestKind requests[] = {
      {"login", login, everywhere},
      {"get_svr_time", serverTime, everywhere},
      {"system_setting", systemSetting, everywhere},
      {"tutorial", tutorial, everywhere},
      {"sync_vitality", syncVitality, everywhere},
      {"buy_vitality", buyVitality, everywhere},
      {"set_name", setName, everywhere},
      {"set_avatar", setAvatar, everywhere},
      {"ask_daily_login", dailyLogin, everywhere},
      {"cdkey_gift", giftCode, "CDKey"},
      {"query_data", queryData, everywhere},
      {"change_server", changeServer, everywhere},
      {"get_maillist", mailList, everywhere},
      {"read_mail", readMail, everywhere},
      {"fb_attention", attention, everywhere},
      {"suspend_report", noted, everywhere},
      {"dot_info", noted, everywhere},
      {"report_battle", noted, everywhere},
  };
  return requests;
}

}  // namespace practice
