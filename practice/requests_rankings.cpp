#include <algorithm>
#include <functional>
#include <numeric>

#include "core/message.h"
#include "player/account.h"
#include "practice/guilds.h"
#include "practice/robots.h"
#include "practice/visit.h"

// The rankings of players and guilds; the ladder of the arena has its own.
namespace practice {

namespace {

constexpr size_t rankedPlayers = 50;
constexpr const char* kinds[] = {
    "guildliveness", "excavate_rob", "excavate_gold", "excavate_exp", "top_gs",
    "full_hero_gs",  "hero_team_gs", "hero_evo_star", "hero_arousal",
};

// What a kind of ranking counts: the stars of all heroes, or the power of all or of the best five.
std::int64_t scoreOf(const qv::Player& player, std::string_view kind) {
  const bool ofStars = kind == "hero_evo_star", ofTeam = kind == "hero_team_gs" || kind == "top_gs";
  if (!ofStars && !ofTeam && kind != "full_hero_gs") return 0;
  std::vector<std::int64_t> scores;
  for (const Message& hero : player.record()["_heroes"].records())
    scores.push_back((ofStars ? hero["_stars"] : hero["_gs"]).integer());
  std::sort(scores.rbegin(), scores.rend());
  if (ofTeam) scores.resize(std::min<size_t>(scores.size(), 5));
  return std::accumulate(scores.begin(), scores.end(), std::int64_t{0});
}

// Of a robot only the best five heroes are known. The others are together as strong, and all of them have
// won two stars in three levels.
std::int64_t scoreOf(const Robot& robot, std::string_view kind) {
  if (kind == "hero_evo_star") return robot.level * 2 / 3;
  return kind == "full_hero_gs" ? 2 * robot.power() : robot.power();
}

// Somebody's score. There may be many thousands of players, so whoever is shown gets his card only then.
struct Row {
  std::int64_t score = 0;
  bool own = false;
  std::function<void(Message item)> describe;  // in a `ranklist_item`

  Message item() const {
    Message item = qv::downmsg("ranklist_item");
    item["_param1"] = score;
    describe(item);
    return item;
  }
};

// Robots hold the places that no player has won.
std::vector<Row> rankPlayers(const Visit& visit, std::string_view kind) {
  std::vector<Row> rows;
  for (const Account* account : visit.accounts.all()) {
    if (!account->hasBegun() && account != &visit.account) continue;
    rows.push_back({scoreOf(account->player, kind), account == &visit.account,
                    [account](Message item) { item["_user_summary"] = summaryOf(account->player); }});
  }
  for (int place = 0; place < static_cast<int>(rankedPlayers); ++place) {
    Robot robot = makeRobot(static_cast<std::uint64_t>(5000 + place), std::max(70 - place, 5));
    train(robot);
    rows.push_back(
        {scoreOf(robot, kind), false, [robot](Message item) { item["_user_summary"] = robot.summary(); }});
  }
  return rows;
}

std::vector<Row> rankGuilds(const Visit& visit) {
  std::vector<Row> rows;
  for (const Message& guild : allGuilds(visit)) {
    rows.push_back({guild["_liveness"].integer(), guild["_id"].integer() == qv::getGuildId(visit.player),
                    [guild](Message item) { item["_guild_summary"] = guild; }});
  }
  return rows;
}

void rankList(Visit& visit, const Request& request) {
  const std::string kind = request.text("_rank_type");
  visit.need(std::find(std::begin(kinds), std::end(kinds), kind) != std::end(kinds));
  std::vector<Row> rows = kind == "guildliveness" ? rankGuilds(visit) : rankPlayers(visit, kind);
  std::ranges::stable_sort(rows, std::greater(), &Row::score);
  Message reply = visit.reply["_query_ranklist_reply"].makeRecord();
  reply["_rank_type"] = kind;
  for (size_t place = 0; place < rows.size(); ++place) {
    if (place < rankedPlayers) reply["_ranklist_item"].add(rows[place].item());
    if (!rows[place].own) continue;
    reply["_self_item"] = rows[place].item();
    reply["_self_ranking"] = place + 1;
    reply["_self_prev_pos"] = visit.formerPlace(kind, static_cast<int>(place) + 1);
  }
  reply["_self_item"]["_user_summary"] = summaryOf(visit.player);
}

}  // namespace

std::span<const RequestKind> rankingRequests() {
  static constexpr RequestKind requests[] = {
      {"query_ranklist", rankList, everywhere},
  };
  return requests;
}

}  // namespace practice
