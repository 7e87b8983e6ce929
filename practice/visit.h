#pragma once

#include <optional>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "core/message.h"
#include "core/packing.h"
#include "practice/accounts.h"
#include "practice/robots.h"
#include "tables/items.h"

namespace practice {

using qv::Field;
using qv::ItemAmount;
using qv::Message;

// The server says no. What the request had changed is taken back, and the player reads the text of the code.
struct Refusal {
  std::string code;
};

// One request of a player, and the reply that it will get.
//
// A request is a function and its line in the list at the end of its file:
//
//     void greet(Visit& visit, const Message& request) {
//       Account& other = visit.other(request["_uid"].integer());  // asks for what it needs
//       visit.payMoney(10);                                       // pays
//       other.player.addMoney(10);                                // gives
//       visit.reply["_greet_reply"]["_result"] = "success";
//     }
//
// Whatever is refused on the way leaves everybody as before. What has happened is on disk before the answer
// goes out, for all players whom the request has changed, or for none.
class Visit {
 public:
  Visit(Account& account, Accounts& accounts, std::mt19937_64& dice);

  Account& account;
  qv::Player& player;
  qv::Record& record;
  Message reply{"down", "down_msg"};

  // Everybody, to look at. Whom a request changes it gets from `other`.
  const Accounts& accounts;
  Account& other(std::int64_t userId);
  Chat& chat;
  // Sends a message to a player who is there, once everything is on disk.
  void tell(const Account& listener, const Message& message) { news.emplace_back(listener.puid(), message); }

  std::int64_t now() const { return player.now(); }

  static void need(bool condition, const char* code = "operation_not_permit") {
    if (!condition) throw Refusal{code};
  }
  void payMoney(std::int64_t amount);
  void payDiamonds(std::int64_t amount);
  // "gold", "diamond" or a kind of points.
  void pay(std::string_view currency, std::int64_t amount);
  void payItem(int id, int amount = 1);
  // The player's own hero.
  qv::Hero& hero(std::int64_t tid);

  // A whole number from first to last.
  int roll(int first, int last) { return std::uniform_int_distribution<int>(first, last)(dice); }
  bool chance(int percent) { return roll(1, 100) <= percent; }
  // A battle seed, which is never 0.
  std::int64_t seed() { return roll(1, 2147483647); }

  // For the server: takes back everything, or keeps it together with the answer. When it cannot be kept, it
  // is taken back, and `keep` throws.
  void takeBack();
  void keep(const Account::Answer& answer);
  std::vector<std::pair<std::string, Message>> news;  // by the listener's name

 private:
  Accounts& server;
  std::mt19937_64& dice;
  std::vector<std::pair<Account*, std::string>> before;  // whom the request may change, as he was
};

// One type of request and what the server does with it.
struct RequestKind {
  const char* type;
  void (*handle)(Visit& visit, const Message& request);
};

// The requests by theme, a file each. A new feature adds its own list to the one in requests.cpp.
std::span<const RequestKind> accountRequests();
std::span<const RequestKind> stageRequests();
std::span<const RequestKind> itemRequests();
std::span<const RequestKind> heroRequests();
std::span<const RequestKind> shopRequests();
std::span<const RequestKind> taskRequests();
std::span<const RequestKind> guildRequests();
std::span<const RequestKind> raidRequests();
std::span<const RequestKind> arenaRequests();
std::span<const RequestKind> crusadeRequests();
std::span<const RequestKind> chatRequests();
std::span<const RequestKind> activityRequests();
std::span<const RequestKind> excavationRequests();

// What the server does with a request of that type, or nullptr.
const RequestKind* findRequest(std::string_view type);

// New goods for a numbered shop.
Message stockShop(Visit& visit, int shop);
// Lets a merchant, or the star trader, stay for an hour, and gives his record.
Message inviteMerchant(Visit& visit, int shop);
Message inviteStarTrader(Visit& visit);

// Lets a hero join. Where he is already, soul stones come in his place, and are what is answered.
std::optional<ItemAmount> welcomeHero(Visit& visit, int tid);

// Puts a letter into the mailbox of the player or of another one, with what is attached: {{"_money", 100}}.
void sendMail(Visit& visit, Account& receiver, std::string_view from, std::string_view title,
              std::string_view text, const std::vector<std::pair<std::string, qv::Value>>& attached = {});

// Letters that came since the client last asked for them.
std::int64_t unreadMails(const Account& account);

// The heroes who fought. One whom the player lacks is hired, and so is the one of that kind, if any.
std::vector<qv::HeroPtr> fighters(Visit& visit, const Field& tids, std::int64_t hiredKind = 0);

// Carried states of heroes, as the player's file keeps them and as messages hold them.
void writeState(const Message& carried, Message dyna);
// Puts how the heroes left a fight over how they were before. The state of a hired one, if there was one,
// goes into `hired`, his `hired_hero`.
void carryStates(Field carried, const Field& ends, std::optional<Field> hired = {});
// The kind of a hired hero, or 0.
std::int64_t kindOfHired(const Field& hired);

// Experience pills or enchanting materials that are worth so much experience together, in few pieces.
std::vector<ItemAmount> itemsWorth(int value, qv::ConsumeType type);

// The player's guild, as the player's file keeps it.
Message guildOf(Visit& visit);
// The other members, and the vitality that the guild has left today.
std::vector<Robot> membersOf(Visit& visit);
int guildVitality(Visit& visit);

// Claims a tier of the recharge activity; false when the job is none.
bool claimActivityTier(Visit& visit, int job);

// The player's own name card, and the `hero_summary` of a hero.
Message summaryOf(const qv::Player& player);
void summarize(const Message& hero, Message summary);

// The power score of a hero, as the server reckons it.
int powerOf(const qv::Hero& hero);

}  // namespace practice
