#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/memory.h"
#include "core/message.h"
#include "core/value.h"
#include "player/hero.h"
#include "tables/vip.h"

namespace qv {

using HeroPtr = std::shared_ptr<Hero>;

// What a hero's last gain of experience did; the result screen fills its bars from it.
struct HeroExpNote {
  int preExp = 0;
  int preLevel = 0;
  int expIncrement = 0;
};

// What a raid boss drops as it loses health.
struct HpLoot {
  struct Entry {
    double perMille = 0;  // of its health that must be lost
    std::vector<int> items;
    bool given = false;
  };
  int wave = 0;
  int monster = 0;
  std::vector<Entry> entries;
};

// A player: the server's record of one, kept current between replies by booking what the server has agreed
// to.
//
// Here stands what nearly every screen reads or spends. The rest are functions over a Player, by theme: the
// other headers of this folder, such as `account.h`, `dailycounts.h` and `playerlimit.h`. The local server
// keeps its players in the same class, so both sides follow the same rules.
class Player {
 public:
  Player();

  // The record, message `user`; empty until the first set-up.
  Message& record();
  const Message& record() const { return const_cast<Player*>(this)->record(); }

  // Takes a whole record from the server. Hero objects stay the same ones and keep their wounds and hire.
  void setup(Message user);
  bool initialized = false;

  // Time and news. The local server hands in a clock of its own and hears no news.
  std::function<std::int64_t()> clock;  // server time
  std::function<void(std::string_view event, std::vector<Value> values)> announce;
  std::int64_t now() const { return clock(); }
  // True when the game day has turned since then, and always for 0.
  bool dayTurned(std::int64_t since) const;
  // Whether the server may have counted for another day what it was asked then and answers now.
  bool dayTurnedMeanwhile(std::int64_t asked) const;

  // Money. Gold never falls below 0; whoever spends diamonds looks at them first.
  std::int64_t money() const { return record()["_money"].integer(); }
  std::int64_t rmb() const { return record()["_rmb"].integer(); }
  // Fires "PlayerMoneyChange". While `addMoneySilent` holds, the status bar waits with its redraw.
  void addMoney(std::int64_t n, bool silent = false);
  bool addMoneySilent = false;
  // The same for diamonds, while a draw has yet to tell what it brought.
  bool addrmbSilent = false;
  void addrmb(std::int64_t n) { record()["_rmb"] = rmb() + n; }
  void subrmb(std::int64_t n) { addrmb(-n); }
  void setrmb(std::int64_t amount) { record()["_rmb"] = amount; }
  // "crusadepoint", "arenapoint", "guildpoint"; addPoint takes "gold" and "diamond" as well.
  std::int64_t getPoint(std::string_view type) const;
  void addPoint(std::string_view type, std::int64_t amount);

  // VIP.
  VipLevel getvip() const;
  int vipLevel() const { return getvip().level; }
  // Announces "vipLevelup" when the level rises.
  void setRechargeSum(std::int64_t sum);

  // Team level and its experience.
  int getLevel();
  int getLevel() const;
  int getExp();
  double getMaxExp() const;
  // At the cap. Keeps level and experience there.
  bool checkLevelMax();
  // The source is "battle", "sweep", "task" or "else".
  void addExp(int exp, std::string_view source = "else");
  void levelup(std::string_view source = "else");
  bool teamAlreadyMaxLevel = false;  // experience came at the cap

  // Vitality. It comes back point by point up to the cap; gifts and purchases may pass the cap.
  int getVitality() const { return record()["_vitality"]["_current"].int32(); }
  void addVitality(int n = 1, bool regen = false);
  bool checkVitalityLimit() const;
  // Adds the points due by now.
  void refreshVitality();
  std::int64_t getVitalityNextUpdate() const;

  // Counts what may have changed a player: answers of the server, vitality that has come back, and the turn
  // of the day. It goes on with the next player.
  static std::int64_t changes() { return changeCount; }
  static void markChanged() { ++changeCount; }

  // Items.
  int getEquipAmount(int id) const;
  void addEquip(int id, int n = 1);
  // Takes all n, or with too few nothing, and says whether it did.
  bool consumeEquip(int id, int n = 1);
  const std::map<int, int>& equip_qunty() const { return counts; }
  // The ids of what the player owns, the newest first.
  const std::vector<int>& equip_order() const { return order; }
  // Adds a hero for an id below 100, else the items.
  void addGood(int id, int amount = 1);
  // What an event gives: each has a `_type` ("money", "rmb", "item" or "hero"), an `_id` and an `_amount`.
  void addRewards(const std::vector<Message>& rewards);

  // Heroes, by their kind.
  std::map<int, HeroPtr> heroes;
  HeroPtr getHero(int tid) const;
  void addHero(int tid);
  // Takes the server's record of one hero, which joins when it is new.
  void resetHero(const Message& hero);
  // Those that the server's record holds, by kind.
  std::vector<HeroPtr> ownHeroes() const;
  std::map<int, HeroExpNote> heroCache;

  // What later replies and other modules keep here, see their headers.
  std::optional<std::vector<Message>> mail_list;
  int newMailAmount = 0;
  std::string preName;
  std::optional<Message> global_config;
  std::vector<std::int64_t> loots;
  std::vector<HpLoot> hpLoots;
  std::map<int, int> stage_stars;  // of the stages that were won
  int excavateHistoryAmount = 0;
  std::set<std::string> excavateHistoryTag;
  bool hasSplitableHero = false;
  std::optional<std::int64_t> dailyJobClock;
  std::string lastTriggerShopid;
  bool hasTriggerSpecialShop = false;

  // Gold that is spent already, though the server hears of it later. Its record comes without that.
  std::int64_t spentAhead = 0;

  // What a module remembers about this player beside the record, made when it is first asked for:
  // player.remembered<Offers>(). It goes with the player when somebody else signs in.
  template <typename Type>
  Type& remembered() {
    return memory.get<Type>();
  }

 private:
  void refreshVitalityTime(bool regen);
  void writeItem(int id);
  std::optional<Message> ownHero(int tid) const;

  std::optional<Message> user;
  static inline std::int64_t changeCount = 0;
  std::map<int, int> counts;
  std::vector<int> order;
  Memory memory;
};

// The player who uses this client, as long as his session lasts (see `session.h`). For screens and replies:
// what stands in this room takes any Player, since the local server follows the same rules.
extern Player& player;

}  // namespace qv
