#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "player/player.h"

// A player's account: name and head, mail, sign-in rewards, recharge offers, VIP gifts and guild.
namespace qv {

// Name and head. A player who never chose a name has none.
std::string getName(const Player& player);
// What others read of the name that the server sends; who has none yet is a guest.
std::string nameOfPlayer(std::string_view name);
void setName(Player& player, std::string_view name);
// Starts the time until the next rename. The first name of one's own does not count.
void refreshSetNameTime(Player& player);
// The time left as text; nothing when renaming is allowed.
std::optional<std::string> getNameCountdown(const Player& player);
int getSetNameCost();
int getAvatar(const Player& player);
void setAvatar(Player& player, int avatar);
std::string getHeadIconRes(const Player& player);

// Mail. `player.mail_list` is what was fetched last, `newMailAmount` what the server has announced since.
void setNewMailAmount(Player& player, int count);
bool checkNewMail(const Player& player);
bool checkSyncMailData(const Player& player);
int getMailAmount(const Player& player);  // unread ones
void refreshMailData(Player& player, std::vector<Message> mails);
bool checkunreadMail(const Player& player);
// Opens a mail and takes what is attached; a mail that brought something then leaves the list.
void readMail(Player& player, std::int64_t id);
void takeMail(Player& player, const Message& mail);
bool hasAttachments(const Message& mail);
bool isUnread(const Message& mail);

// Daily sign-in: how many days of the month were claimed, today's included once claimed.
int getLoginFrequency(const Player& player);
// "common" nothing taken yet, "vip" the VIP part is left, "received".
std::string_view getLoginRewardStatus(const Player& player);
// What was taken: "common", "vip" or "all".
void recievedDailyLoginReward(Player& player, std::string_view type);

// Recharge offers that are sold a limited number of times.
void syncRechargeLimit(Player& player, const std::vector<std::int64_t>& words);
int getRechargeLimit(const Player& player, int offer);
bool checkRechargeItemValid(const Player& player, int offer);

// The gift that comes once with each VIP level.
struct VipGiftItem {
  std::string type;  // "Item", "Hero" or "Gold"
  int id = 0;
  int amount = 1;
};
std::vector<VipGiftItem> getvipGift(int vip);
bool checkvipGiftValid(const Player& player, int vip);  // dormant
void addvipGift(Player& player, int vip);

// The guild; id 0 without one.
std::int64_t getGuildId(const Player& player);
std::string getGuildName(const Player& player);
void setGuild(Player& player, std::int64_t id, std::string_view name);
void leaveGuild(Player& player);

}  // namespace qv
