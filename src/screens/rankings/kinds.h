#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/message.h"
#include "net/request.h"

// What can be ranked, and how the server tells it.
namespace qv::ui::rankings {

enum class Kind { dailyArena, arena, allHeroes, bestHeroes, stars, guilds };

struct KindInfo {
  const char* name;   // text keys
  const char* value;  // before the value that decides the rank; for the daily arena there is none
  const char* type;   // as the server calls it
  bool isLadder = false;
};
const KindInfo& infoOf(Kind kind);

// Kinds that belong together.
struct Group {
  const char* name;  // a text key
  std::vector<Kind> kinds;
};
const std::vector<Group>& groups();

// A player or a guild.
struct Ranked {
  Message summary;                    // a `user_summary` or a `guild_summary`
  std::int64_t userId = 0;            // the arena alone tells it
  std::optional<std::int64_t> value;  // that decides the rank
};

// A ranking, the first one first, and the player's own place in it, or that of his guild.
struct Board {
  std::vector<Ranked> entries;
  int rank = -1;    // none
  int former = -1;  // the rank of an earlier day
  Message self = downmsg("user_summary");
  std::optional<Message> guild;
  std::optional<std::int64_t> value;
};
// From the server's `ladder_rankboard` or `query_ranklist_reply`.
Board readBoard(Kind kind, const Message& reply);

// Asks for a ranking. `ended` comes last, also when there is no answer.
void fetch(Kind kind, const Owner& owner, std::function<void(const Board&)> handler,
           std::function<void(bool answered)> ended);

}  // namespace qv::ui::rankings
