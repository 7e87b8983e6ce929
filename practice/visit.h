#pragma once

#include <optional>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "core/message.h"
#include "core/packing.h"
#include "practice/accounts.h"
#include "tables/items.h"

namespace practice {

using qv::Field;
using qv::FieldName;
using qv::FieldNames;
using qv::ItemAmount;
using qv::Message;

// The server says no. What the request had changed is taken back, and the player reads the text that the code
// has in data/tables/errorinfo.csv.
struct Refusal {
  std::string code;
};

// What a client asks for. It may claim anything, so there is no way to read a field without saying what is
// accepted; the rest is refused. Fields that are absent read as 0 or "".
class Request {
 public:
  Request(qv::Player& player, const Message& message) : player(player), message(message) {}

  bool has(FieldName field) const { return message.has(field); }
  // A whole number within these limits.
  int number(FieldName field, std::int64_t first, std::int64_t last) const;
  // The number of something that is looked up next, and may not be there.
  std::int64_t id(FieldName field) const { return message[field].integer(); }
  std::vector<std::int64_t> ids(FieldName field, size_t most = 1000) const;
  // Words to compare with, and texts of at most so many bytes.
  std::string text(FieldName field, size_t longest = 64) const;
  std::vector<std::string> texts(FieldName field) const { return message[field].texts(); }
  // Amounts of items, from 1.
  std::vector<ItemAmount> items(FieldName field) const;
  // The player's own hero.
  qv::Hero& hero(FieldName field) const;
  // One to five of the player's heroes, each named once. One of them may be hired.
  std::vector<std::int64_t> team(FieldName field, std::int64_t hiredKind = 0) const;
  Request part(FieldName field) const { return {player, message[field].record()}; }
  // As it came: to be compared with what is true, and for developers' commands.
  const Message& raw() const { return message; }

 private:
  qv::Player& player;
  Message message;
};

// One request of a player, and the reply that it will get.
//
// A request is a function and its line in the list at the end of its file, which also names the area that
// must be open to the player:
//
//     void greet(Visit& visit, const Request& request) {
//       qv::Hero& hero = visit.hero(request.id("_heroid"));  // asks for what it needs
//       visit.useToday("greetings", 3);
//       visit.payMoney(10);                                  // pays
//       hero.addExp(visit.player, 10);                       // gives
//       visit.reply["_greet_reply"]["_result"] = "success";
//     }
//     ...
//     {"greet", greet, "Guild"},
//
// Prices, limits and waits come from the tables and the player's record, never from the request. What a fight
// yields follows from `practice/fights.h`. Whatever is refused on the way leaves everything as before. What
// has happened is on disk before the answer goes out.
class Visit {
 public:
  Visit(Account& account, Accounts& accounts, std::mt19937_64& dice);

  Account& account;
  qv::Player& player;
  qv::Record& record;
  Message reply{"down", "down_msg"};

  // Everybody, to look at, and what they have said. A request changes its own player.
  const Accounts& accounts;
  const Chat& chat;
  void say(const std::string& channel, Chat::Line line) { server.chat.add(channel, std::move(line)); }
  // Sends a message to a player who is there, once everything is on disk.
  void tell(const Account& listener, const Message& message) { news.emplace_back(listener.puid(), message); }

  std::int64_t now() const { return player.now(); }

  // What a player may do. Each of these refuses the request when he may not.
  static void need(bool condition, const char* code = "operation_not_permit") {
    if (!condition) throw Refusal{code};
  }
  // An area that opens with the team level, a stage or a VIP level.
  void needArea(std::string_view area) const;
  // A column of the VIP table that says yes.
  void needPrivilege(qv::ColumnName column) const;
  // A column of the VIP table that is a number.
  int vipLimit(qv::ColumnName column) const;
  void payMoney(std::int64_t amount);
  // Without a price, nothing is for sale.
  void payDiamonds(std::optional<std::int64_t> amount);
  // "gold", "diamond" or a kind of points.
  void pay(std::string_view currency, std::int64_t amount);
  void payItem(int id, int amount = 1);
  // What can be done so often between two turns of the game day.
  void useToday(std::string_view what, int most = 1000, int times = 1,
                const char* code = "operation_not_permit");
  int usedToday(std::string_view what) const;
  // Keeps the player's place in a ranking, and gives the one of an earlier day; 0 when there was none.
  int formerPlace(const std::string& kind, int place);
  // The player's own hero.
  qv::Hero& hero(std::int64_t tid);

  // A whole number from first to last.
  int roll(int first, int last) { return std::uniform_int_distribution<int>(first, last)(dice); }
  bool chance(int percent) { return roll(1, 100) <= percent; }
  // A battle seed, which is never 0.
  std::int64_t seed() { return roll(1, 2147483647); }

  // What the request has changed so far of the player stays, even if the rest is refused.
  void standByThis();

  // For the server: takes back everything, or keeps it together with the answer. When it cannot be kept, it
  // is taken back, and `keep` throws.
  void takeBack();
  void keep(const Account::Answer& answer);
  std::vector<std::pair<std::string, Message>> news;  // by the listener's name

 private:
  Accounts& server;
  std::mt19937_64& dice;
  const std::string first;  // the player as he was when the request came
  std::string before;       // as he will be again when the rest is refused
};

// One type of request, what the server does with it, and the area that it belongs to. A part of a mode, such
// as "guild._join", gets that part alone.
struct RequestKind {
  const char* type;
  void (*handle)(Visit& visit, const Request& request);
  const char* area;
};
inline constexpr const char* everywhere = "";

// The requests by theme, a file each. A new feature adds its own list to the one in requests.cpp.
std::span<const RequestKind> accountRequests();
std::span<const RequestKind> stageRequests();
std::span<const RequestKind> itemRequests();
std::span<const RequestKind> heroRequests();
std::span<const RequestKind> shopRequests();
std::span<const RequestKind> taskRequests();
std::span<const RequestKind> guildRequests();
std::span<const RequestKind> campRequests();
std::span<const RequestKind> raidRequests();
std::span<const RequestKind> spoilRequests();
std::span<const RequestKind> arenaRequests();
std::span<const RequestKind> crusadeRequests();
std::span<const RequestKind> chatRequests();
std::span<const RequestKind> activityRequests();
std::span<const RequestKind> excavationRequests();
std::span<const RequestKind> robberyRequests();
std::span<const RequestKind> paymentRequests();
std::span<const RequestKind> rankingRequests();
std::span<const RequestKind> developmentRequests();

// What the server does with a request of that type, or nullptr.
const RequestKind* findRequest(std::string_view type);

// Writes what waits for the player to look at it: letters, and attacks on his mines.
void addNews(const Account& account, Message notice);
// The player's own name card, and the `hero_summary` of a hero.
Message summaryOf(const qv::Player& player);
void summarize(const Message& hero, Message summary);

}  // namespace practice
