#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "player/player.h"

namespace qv {

// Counts what a player achieves, since the client started and since the game day turned, and passes every
// event on to the tasks and daily jobs that count it.
//
// Some counters count by monster, stage or chapter; their id stands behind the name. The others have the id
// 0.
class Record {
 public:
  enum class Scope { login, today };

  explicit Record(Player& player) : player(player) {}

  void increase(std::string_view counter, int id = 0, int n = 1);
  int get(std::string_view counter, int id = 0, Scope scope = Scope::login);
  void reset(Scope scope, std::string_view counter, int id = 0);
  void reset(std::string_view counter, int id = 0);

  // A stage was won, once or in a sweep of several runs. Kills count once, whatever the number of runs.
  void successFarmStage(int stage, int runs = 1);
  // A battle ended, won or lost.
  void chaosFarmStage(int stage, int runs = 1);
  // An activity: "enhanceLevelup", "skillUpgradeSuccess", "tavernGroupUse", "midasUse",
  // "completeCrusadeStage", "sendMercenary" or "enterRaid".
  void refreshCommonRecord(std::string_view counter, int n = 1);

 private:
  using Counters = std::map<std::pair<std::string, int>, int>;
  struct Counts {
    Counters login, today;
    std::optional<std::int64_t> lastResetTime;
  };

  void todayReset();
  void refreshKillMonster(int stage);
  Counts& counts() { return player.remembered<Counts>(); }
  Counters& counters(Scope scope) { return scope == Scope::login ? counts().login : counts().today; }

  Player& player;
};

// The counters of the player who uses this client.
extern Record record;

}  // namespace qv
