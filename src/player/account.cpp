/*
 * Reads and changes the account's share of the player's record, and works out from it what may be
 * renamed, claimed or bought now. The state lives in `player.record()`, save for the mail list,
 * the count of announced mail and the previous name, which sit on the player itself. Mail and VIP
 * gifts pay out through the player's own add methods. Renaming and sign-in go by stored times, so
 * it matters whether a value is read before or after its time is overwritten.
 */
#include "player/account.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/packing.h"
#include "core/stringutil.h"
#include "core/time.h"
#include "player/dailycounts.h"
#include "player/gamerules.h"
#include "player/stages.h"

namespace qv {

namespace {

constexpr std::int64_t renamePause = 7 * oneDay;

// The month of the sign-in calendar, which turns at the daily reset of its first day.
std::string signInMonth(const Player& player, std::int64_t time) {
  // A time of 0 stands for now. The first six characters of the day key name the month.
  return getGameDayKey(time == 0 ? player.now() : time).substr(0, 6);
}

}  // namespace

// Name and head

std::string getName(const Player& player) {
  std::string name = player.record()["_name_card"]["_name"].text();
  // The placeholders count as no name, so the name chosen after one of them is treated as the
  // first.
  return name == "NickName" || name == "gm_modified" ? "" : name;
}

std::string nameOfPlayer(std::string_view name) {
  return name.empty() || name == "NickName" ? LSTR("ACCOUNT.GUEST") : stringutil::foreignName(name);
}

void setName(Player& player, std::string_view name) {
  // Has to be kept before the name is overwritten: `refreshSetNameTime` tells a first name from a
  // rename by it, and so must be called after this.
  player.preName = getName(player);
  player.record()["_name_card"]["_name"] = name;
}

void refreshSetNameTime(Player& player) {
  // After a first name the stamp lies a whole pause back, so that no new wait of seven days
  // begins.
  player.record()["_name_card"]["_last_set_name_time"] =
      player.now() - (player.preName.empty() ? renamePause : 0);
}

std::optional<std::string> getNameCountdown(const Player& player) {
  std::int64_t elapsed = player.now() - player.record()["_name_card"]["_last_set_name_time"].integer();
  if (elapsed > renamePause) return std::nullopt;
  // Two days after a rename this is the text for the five days left.
  return getdhmsCString(renamePause - elapsed);
}

int getSetNameCost() {
  return 100;
}

int getAvatar(const Player& player) {
  return player.record()["_name_card"]["_avatar"].int32();
}
void setAvatar(Player& player, int avatar) {
  player.record()["_name_card"]["_avatar"] = avatar;
}

std::string getHeadIconRes(const Player& player) {
  // An avatar below 1 shows the picture of row 1.
  return lookupDataTable("Avatar", "Picture", std::max(getAvatar(player), 1)).text();
}

// Mail

void setNewMailAmount(Player& player, int count) {
  // The count replaces the earlier one, it is not added to it.
  player.newMailAmount = count;
  if (player.announce) player.announce("receiveMail", {});
}

bool checkNewMail(const Player& player) {
  return player.newMailAmount > 0;
}
bool checkSyncMailData(const Player& player) {
  // A list that was never fetched differs from an empty one: the first calls for a fetch, the
  // second does not until new mail is announced.
  return !player.mail_list || checkNewMail(player);
}

bool isUnread(const Message& mail) {
  return mail["_status"] == "unread" || mail["_status"] == "0";
}

int getMailAmount(const Player& player) {
  if (!player.mail_list) return 0;
  return static_cast<int>(std::count_if(player.mail_list->begin(), player.mail_list->end(), isUnread));
}

void refreshMailData(Player& player, std::vector<Message> mails) {
  player.mail_list = std::move(mails);
  // The fetched list is taken to hold what was announced so far. Were the count kept,
  // `checkSyncMailData` would go on asking for a fetch.
  player.newMailAmount = 0;
}

bool checkunreadMail(const Player& player) {
  return getMailAmount(player) > 0 || checkNewMail(player);
}

bool hasAttachments(const Message& mail) {
  if (mail["_money"].integer() > 0 || mail["_diamonds"].integer() > 0 || mail["_skill_point"].integer() > 0)
    return true;
  for (const Message& point : mail["_points"].records()) {
    if (point["_value"].integer() > 0) return true;
  }
  // Items count by their presence alone, while the amounts above must exceed zero.
  return mail.has("_items");
}

void takeMail(Player& player, const Message& mail) {
  player.addMoney(mail["_money"].integer());
  player.addrmb(mail["_diamonds"].integer());
  for (const char* type : {"crusadepoint", "arenapoint", "guildpoint"}) {
    player.addPoint(type, getMailPoint(mail, type));
  }
  addSkillPoint(player, mail["_skill_point"].int32());
  // Each word packs the id of an item together with its amount.
  for (std::int64_t word : mail["_items"].integers()) {
    ItemAmount item = analyzeItem(word);
    player.addGood(item.id, item.amount);
  }
}

void readMail(Player& player, std::int64_t id) {
  if (!player.mail_list) return;
  auto mail = std::find_if(player.mail_list->begin(), player.mail_list->end(),
                           [&](const Message& mail) { return mail["_id"].integer() == id; });
  if (mail == player.mail_list->end()) return;
  (*mail)["_status"] = "read";
  if (!hasAttachments(*mail)) return;
  // Erasing invalidates the iterator, so the mail is held here first. As it leaves the list before
  // the payout, reading the same id again finds nothing to pay.
  Message taken = *mail;
  player.mail_list->erase(mail);
  takeMail(player, taken);
}

// Daily sign-in

int getLoginFrequency(const Player& player) {
  const Field login = player.record()["_daily_login"];
  std::int64_t last = login["_last_login_date"].integer();
  int days = login["_frequency"].int32();
  // While the day of the last claim still runs, the stored count includes it already.
  if (!player.dayTurned(last)) return days;
  // Before today's claim the result is the count which that claim will store: 4 days and a last
  // claim earlier this month give 5, a last claim in another month gives 1. Days missed in between
  // cost nothing.
  bool sameMonth = last != 0 && signInMonth(player, last) == signInMonth(player, player.now());
  return sameMonth ? days + 1 : 1;
}

std::string_view getLoginRewardStatus(const Player& player) {
  const Field login = player.record()["_daily_login"];
  // This comes before the stored status, which belongs to the day of the last claim and says
  // nothing about a new one.
  if (player.dayTurned(login["_last_login_date"].integer())) return "common";
  std::string status = login["_status"].text();
  if (status == "nothing" || status == "3") return "common";
  if (status.empty() || status == "all" || status == "1") return "received";
  // The "part" that `recievedDailyLoginReward` stores after the common reward ends up here.
  return "vip";
}

void recievedDailyLoginReward(Player& player, std::string_view type) {
  if (type != "common" && type != "vip" && type != "all") return;
  // Must be read before the date below is written: with today's date in place `getLoginFrequency`
  // returns the old count, and the day would not be added. Taking the VIP part later on the same
  // day leaves the count as it is.
  int days = getLoginFrequency(player);
  Field login = player.record()["_daily_login"];
  login["_frequency"] = days;
  login["_last_login_date"] = player.now();
  login["_status"] = type == "common" ? "part" : "all";
}

// Recharge

void syncRechargeLimit(Player& player, const std::vector<std::int64_t>& words) {
  player.record()["_recharge_limit"] = words;
}

int getRechargeLimit(const Player& player, int offer) {
  // A word carries the offer in its first 16 bits and the times it was bought in the next 16. An
  // offer that is not listed counts as bought 0 times.
  for (std::int64_t word : player.record()["_recharge_limit"].integers()) {
    if (bits(word, 0, 16) == offer) return bits(word, 16, 16);
  }
  return 0;
}

bool checkRechargeItemValid(const Player& player, int offer) {
  auto table = getDataTable("Recharge");
  const DataRow* row = table->row(offer);
  if (!row) return false;
  int limit = row->integer("Limit");
  // A limit of 0 means that the offer can be bought without end.
  if (limit > 0 && getRechargeLimit(player, offer) >= limit) return false;
  const DataRow* replaced = table->row(row->integer("Replace ID"));
  // An offer that replaces another opens up once that one is used up: if the replaced offer has a
  // limit of 3, it must have been bought 3 times. Without such a row nothing holds the offer back.
  return !replaced || getRechargeLimit(player, row->integer("Replace ID")) >= replaced->integer("Limit");
}

// VIP gifts

std::vector<VipGiftItem> getvipGift(int vip) {
  std::vector<VipGiftItem> gifts;
  auto table = getDataTable("VIPGift");
  const DataRow* row = table->row(vip);
  // A level without a row gives an empty list. The first empty type ends the gifts, so the table
  // must fill its columns without gaps.
  for (int i = 1; row && i <= 4; ++i) {
    std::string number = std::to_string(i);
    const std::string& type = row->text("Gift Type " + number);
    if (type.empty()) break;
    gifts.push_back(
        {type, row->integer("Gift ID " + number), std::max(row->integer("Gift Amount " + number), 1)});
  }
  return gifts;
}

bool checkvipGiftValid(const Player& player, int vip) {
  std::vector<std::int64_t> taken = player.record()["_vip_gifts_draw"].integers();
  return vip <= player.vipLevel() && std::find(taken.begin(), taken.end(), vip) == taken.end();
}

void addvipGift(Player& player, int vip) {
  for (const VipGiftItem& gift : getvipGift(vip)) {
    // Gold goes by its amount alone; other types are handed over by id.
    if (gift.type == "Gold") {
      player.addMoney(gift.amount);
    } else {
      player.addGood(gift.id, gift.amount);
    }
  }
  std::vector<std::int64_t> taken = player.record()["_vip_gifts_draw"].integers();
  // `checkvipGiftValid` looks in this list; a level enters it once, even if this runs again.
  if (std::find(taken.begin(), taken.end(), vip) == taken.end()) player.record()["_vip_gifts_draw"].add(vip);
}

// Guild

std::int64_t getGuildId(const Player& player) {
  return player.record()["_user_guild"]["_id"].integer();
}
std::string getGuildName(const Player& player) {
  return player.record()["_user_guild"]["_name"].text();
}

void setGuild(Player& player, std::int64_t id, std::string_view name) {
  player.record()["_user_guild"]["_id"] = id;
  player.record()["_user_guild"]["_name"] = name;
}

void leaveGuild(Player& player) {
  player.record().clear("_user_guild");
}

}  // namespace qv
