/*
 * Keeps a fixed table of the kinds of ranking and turns the server's reply for one of them into a
 * Board. The isLadder flag of the table steers both ends: fetch picks the request by it, and
 * readBoard picks the way to read the answer, so the two have to agree. The kind travels with the
 * request, because the reply is read by the kind it was asked for.
 */
#include "screens/rankings/kinds.h"

#include <map>

namespace qv::ui::rankings {

// Throws for a kind that has no entry, so a new Kind needs a row here, and a place in groups() to
// get a button.
const KindInfo& infoOf(Kind kind) {
  static const std::map<Kind, KindInfo> kinds = {
      {Kind::dailyArena, {"RANKLIST.ARENADAY", "", "static_c", true}},
      {Kind::arena, {"RANKLIST.ARENAREALTIME", "RANKLIST.ARENARANKWITHTWODOT", "dynamic", true}},
      {Kind::allHeroes, {"RANKLIST.ALLMEMBERFIGHTVALUE", "RANKLIST.ALLHEROFIGHTVALUE", "full_hero_gs"}},
      {Kind::bestHeroes, {"RANKLIST.LITTLETEAMFIGHTVALUE", "RANKLIST.TOPFIVEFIGHTVALUE", "hero_team_gs"}},
      {Kind::stars, {"RANKLIST.HEROSTAR", "RANKLIST.HEROALLSTAR", "hero_evo_star"}},
      {Kind::guilds, {"RANKLIST.GUILDACTIVE", "ranklist.1.10.1.003", "guildliveness"}}};
  return kinds.at(kind);
}

const std::vector<Group>& groups() {
  static const std::vector<Group> all = {
      {"RANKLIST.ARENA", {Kind::dailyArena, Kind::arena}},
      {"RANKLIST.FIGHTVALUE", {Kind::allHeroes, Kind::bestHeroes, Kind::stars}},
      {"RANKLIST.GUILD", {Kind::guilds}}};
  return all;
}

namespace {

int placeOf(const Field& field) {
  return static_cast<int>(field.integer(-1));
}

Board readLadder(const Message& reply) {
  Board board;
  for (const Message& row : reply["_rank_list"].records())
    board.entries.push_back({row["_summary"].record(), row["_user_id"].integer(), std::nullopt});
  board.rank = placeOf(reply["_pos"]);
  board.former = placeOf(reply["_prev_pos"]);
  board.self = reply["_self_rank"]["_summary"].record();
  // Rows of a ladder carry no value, but the player's own line shows his place as one. Without a
  // place the value stays empty.
  if (board.rank >= 0) board.value = board.rank;
  return board;
}

}  // namespace

Board readBoard(Kind kind, const Message& reply) {
  if (infoOf(kind).isLadder) return readLadder(reply);
  FieldName summary = kind == Kind::guilds ? FieldName("_guild_summary") : "_user_summary";
  Board board;
  // These entries carry no user id, so 0 is stored; isOwn has to know the player by his name or
  // his guild instead.
  for (const Message& item : reply["_ranklist_item"].records())
    board.entries.push_back({item[summary].record(), 0, item["_param1"].integer()});
  board.rank = placeOf(reply["_self_ranking"]);
  board.former = placeOf(reply["_self_prev_pos"]);
  const Message own = reply["_self_item"].record();
  board.self = own["_user_summary"].record();
  // Stays empty without a guild, and then no guild row is added below the list.
  if (own.has("_guild_summary")) board.guild = own["_guild_summary"].record();
  if (own.has("_param1")) board.value = own["_param1"].integer();
  return board;
}

void fetch(Kind kind, const Owner& owner, std::function<void(const Board&)> handler,
           std::function<void(bool answered)> ended) {
  const KindInfo& info = infoOf(kind);
  const char* type = info.isLadder ? "ladder" : "query_ranklist";
  Message message = upmsg(type);
  if (info.isLadder) {
    message["_query_rankboard"]["_type"] = info.type;
  } else {
    message["_rank_type"] = info.type;
  }
  send(std::move(message), type,
       {.owner = owner,
        .handler = [kind, handler = std::move(handler)](
                       const Reply& reply) { handler(readBoard(kind, reply.record)); },
        .ended = std::move(ended)});
}

}  // namespace qv::ui::rankings
