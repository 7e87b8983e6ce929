#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "practice/robots.h"
#include "practice/visit.h"

namespace practice {

namespace {

constexpr int lowestRank = 3000;
constexpr int fightsADay = 5;
constexpr int coolDown = 600;
constexpr int coolDownPrice = 50;
constexpr size_t keptRecords = 10;

using qv::lookupDataTable;

// Whoever holds a rank: a robot, stronger the higher he stands.
Robot holder(const qv::Player& player, int rank) {
  int level = std::clamp(player.getLevel() + (lowestRank / 2 - rank) * 20 / lowestRank, 5, 80);
  return makeRobot(static_cast<std::uint64_t>(rank), level);
}

int powerOfTeam(Visit& visit, const std::vector<std::int64_t>& tids) {
  int sum = 0;
  for (std::int64_t tid : tids) sum += visit.hero(tid).gs();
  return sum;
}

// The best heroes defend until the player chooses others.
std::vector<std::int64_t> bestTeam(const qv::Player& player) {
  std::vector<qv::HeroPtr> heroes = player.ownHeroes();
  std::stable_sort(heroes.begin(), heroes.end(),
                   [](const qv::HeroPtr& a, const qv::HeroPtr& b) { return a->gs() > b->gs(); });
  std::vector<std::int64_t> team;
  for (const qv::HeroPtr& hero : heroes) {
    if (team.size() < 5) team.push_back(hero->tid());
  }
  return team;
}

void chooseOpponents(Visit& visit, Message arena) {
  int rank = static_cast<int>(arena["_rank"].integer());
  std::vector<std::int64_t> ranks;
  for (int share : {95, 80, 60}) {
    int other = std::max(rank * share / 100 - visit.roll(0, 3), 1);
    while (other == rank || std::find(ranks.begin(), ranks.end(), other) != ranks.end()) ++other;
    ranks.push_back(other);
  }
  arena["_opponents"] = ranks;
}

// What the player's rank has earned him since the last day.
void payRank(Visit& visit, int rank) {
  for (const qv::DataRow* row : qv::getDataTable("PVPRankReward")->rows()) {
    if (row->integer("Floor Rank") < rank) continue;
    std::vector<std::pair<std::string, qv::Value>> attached;
    for (int i = 1; i <= 4; ++i) {
      std::string number = std::to_string(i);
      const std::string& type = row->text("Reward Type " + number);
      int amount = row->integer("Reward Amount " + number);
      if (type == "Gold") attached.emplace_back("_money", amount);
      if (type == "Diamond") attached.emplace_back("_diamonds", amount);
      if (type == "ArenaPoint") {
        attached.emplace_back(
            "_points", qv::Value::list({qv::Value::record({{"_type", "arenapoint"}, {"_value", amount}})}));
      }
      if (type == "Item") {
        attached.emplace_back("_items",
                              qv::Value::list({qv::packItem(row->integer("Reward ID " + number), amount)}));
      }
    }
    return sendMail(visit, visit.account, "The Arena", "The prize of your rank",
                    "You stand at rank " + std::to_string(rank) + ".", attached);
  }
}

// The player's arena, with the counts of today.
Message arenaOf(Visit& visit) {
  visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "PVP"));
  Message arena = visit.account.stored["_arena"].makeRecord();
  if (!arena.has("_rank")) {
    arena["_rank"] = lowestRank;
    arena["_best_rank"] = lowestRank;
    arena["_lineup"] = bestTeam(visit.player);
    chooseOpponents(visit, arena);
  }
  if (visit.player.dayTurned(arena["_day"].integer())) {
    if (arena.has("_day")) payRank(visit, static_cast<int>(arena["_rank"].integer()));
    arena["_day"] = visit.now();
    arena["_fights"] = fightsADay;
    arena["_purchases"] = 0;
  }
  return arena;
}

void describeOpponent(const qv::Player& player, int rank, Message opponent) {
  Robot robot = holder(player, rank);
  opponent["_user_id"] = robot.uid;
  opponent["_rank"] = rank;
  opponent["_gs"] = robot.power();
  opponent["_win_cnt"] = (lowestRank - rank) / 10;
  opponent["_is_robot"] = 1;
  opponent["_summary"] = robot.summary();
  for (const Message& hero : robot.heroes) summarize(hero, opponent["_heros"].add());
}

void listOpponents(const qv::Player& player, const Message& arena, Field list) {
  for (std::int64_t rank : arena["_opponents"].integers())
    describeOpponent(player, static_cast<int>(rank), list.add());
}

// The rank of a robot that the player can see.
int rankOf(const qv::Player& player, const Message& arena, std::int64_t uid) {
  for (std::int64_t rank : arena["_opponents"].integers()) {
    if (holder(player, static_cast<int>(rank)).uid == uid) return static_cast<int>(rank);
  }
  return static_cast<int>(uid % 1000000);
}

void openPanel(Visit& visit, const Message&) {
  Message arena = arenaOf(visit);
  Message panel = visit.reply["_ladder_reply"]["_open_panel"].makeRecord();
  panel["_rank"] = arena["_rank"].integer();
  panel["_gs"] = powerOfTeam(visit, arena["_lineup"].integers());
  panel["_left_count"] = arena["_fights"].integer();
  panel["_buy_times"] = arena["_purchases"].integer();
  panel["_last_bt_time"] = arena["_last_fight"].integer();
  panel["_lineup"] = arena["_lineup"].integers();
  listOpponents(visit.player, arena, panel["_oppos"]);
}

void otherOpponents(Visit& visit, const Message&) {
  Message arena = arenaOf(visit);
  chooseOpponents(visit, arena);
  listOpponents(visit.player, arena, visit.reply["_ladder_reply"]["_apply_oppo"].makeRecord()["_oppos"]);
}

void clearCoolDown(Visit& visit, const Message&) {
  Message arena = arenaOf(visit);
  visit.need(lookupDataTable("VIP", "PVP CD Reset", visit.player.vipLevel()).flag());
  visit.payDiamonds(coolDownPrice);
  arena["_last_fight"] = 0;
  visit.reply["_ladder_reply"]["_clear_battle_cd"]["_result"] = "success";
}

void buyFights(Visit& visit, const Message&) {
  Message arena = arenaOf(visit);
  int purchases = static_cast<int>(arena["_purchases"].integer()) + 1;
  visit.need(purchases <= lookupDataTable("VIP", "PVP Buy", visit.player.vipLevel()).integer());
  visit.payDiamonds(qv::gradientPrice("PVP Buy", purchases).value_or(0));
  arena["_purchases"] = purchases;
  arena["_fights"] = fightsADay;
  visit.reply["_ladder_reply"]["_buy_battle_chance"]["_result"] = "success";
  visit.reply["_ladder_reply"]["_buy_battle_chance"]["_buy_times"] = purchases;
}

void setLineup(Visit& visit, const Message& request) {
  Message arena = arenaOf(visit);
  std::vector<std::int64_t> team = request["_set_lineup"]["_lineup"].integers();
  visit.need(!team.empty() && team.size() <= 5);
  int power = powerOfTeam(visit, team);
  arena["_lineup"] = team;
  Message reply = visit.reply["_ladder_reply"]["_set_lineup"].makeRecord();
  reply["_result"] = "success";
  reply["_lineup"] = team;
  reply["_gs"] = power;
}

void startFight(Visit& visit, const Message& request) {
  Message arena = arenaOf(visit);
  const Field wanted = request["_start_battle"];
  std::vector<std::int64_t> team = wanted["_attack_lineup"].integers();
  visit.need(!team.empty() && team.size() <= 5 && arena["_fights"].integer() > 0);
  visit.need(visit.now() - arena["_last_fight"].integer() >= coolDown);
  int rank = rankOf(visit.player, arena, wanted["_oppo_user_id"].integer());
  std::vector<std::int64_t> ranks = arena["_opponents"].integers();
  visit.need(std::find(ranks.begin(), ranks.end(), rank) != ranks.end(), "oppo_rank_high");
  std::int64_t seed = visit.seed();
  arena["_fights"] = arena["_fights"].integer() - 1;
  arena["_last_fight"] = visit.now();
  arena["_fighting"] = rank;
  arena["_attackers"] = team;
  arena["_seed"] = seed;
  Message reply = visit.reply["_ladder_reply"]["_start_battle"].makeRecord();
  for (const Message& hero : holder(visit.player, rank).heroes) reply["_heroes"].add(hero);
  for (std::int64_t tid : team) reply["_self_heroes"].add(visit.hero(tid).data);
  reply["_is_robot"] = 1;
  reply["_rseed"] = seed;
}

// Keeps the fight for the list of records, with what a replay needs.
void keepRecord(Visit& visit, Message arena, const Robot& robot, std::string_view result, int change) {
  std::int64_t id = visit.now() * 100 + visit.roll(0, 99);
  Message record = qv::downmsg("ladder_record");
  record["_summary"] = robot.summary();
  record["_bt_result"] = result;
  record["_deta_rank"] = change;
  record["_bt_time"] = visit.now();
  record["_replay_id"] = id;
  Message replay = qv::downmsg("battle_record");
  replay["_checkid"] = id;
  replay["_userid"] = visit.account.userId();
  replay["_username"] = qv::getName(visit.player);
  replay["_level"] = visit.player.getLevel();
  replay["_avatar"] = qv::getAvatar(visit.player);
  replay["_vip"] = visit.player.vipLevel();
  replay["_oppo_userid"] = robot.uid;
  replay["_oppo_name"] = robot.name;
  replay["_oppo_level"] = robot.level;
  replay["_oppo_avatar"] = robot.avatar;
  replay["_oppo_robot"] = 1;
  replay["_result"] = result;
  for (std::int64_t tid : arena["_attackers"].integers()) replay["_self_heroes"].add(visit.hero(tid).data);
  for (const Message& hero : robot.heroes) replay["_oppo_heroes"].add(hero);
  replay["_rseed"] = arena["_seed"].integer();
  replay["_param1"] = -1;
  for (auto [field, newest] : {std::pair{"_records", record.serialize()}, {"_replays", replay.serialize()}}) {
    std::vector<std::string> kept = arena[field].texts();
    kept.insert(kept.begin(), newest);
    kept.resize(std::min(kept.size(), keptRecords));
    arena.clear(field);
    for (const std::string& one : kept) arena[field].add(one);
  }
}

void endFight(Visit& visit, const Message& request) {
  Message arena = arenaOf(visit);
  int rank = static_cast<int>(arena["_fighting"].integer());
  visit.need(rank > 0);
  constexpr const char* results[] = {"victory", "defeat", "canceled", "timeout"};
  std::int64_t result = std::clamp<std::int64_t>(request["_end_battle"]["_result"].integer(), 0, 3);
  int before = static_cast<int>(arena["_rank"].integer());
  int best = static_cast<int>(arena["_best_rank"].integer());
  Message reply = visit.reply["_ladder_reply"]["_end_battle"].makeRecord();
  reply["_result"] = results[result];
  reply["_best_rank"] = best;
  visit.record.chaosFarmStage(-1);
  int now = before;
  if (result == 0) {
    now = std::min(rank, before);
    arena["_wins"] = arena["_wins"].integer() + 1;
    std::vector<qv::HeroPtr> team;
    for (std::int64_t tid : arena["_attackers"].integers())
      team.push_back(visit.player.getHero(static_cast<int>(tid)));
    qv::takeStageReward(visit.player, -1, std::nullopt, team, {});
    visit.record.successFarmStage(-1);
  }
  if (now < best) {
    int diamonds = std::max((best - now) / 20, 1);
    sendMail(visit, visit.account, "The Arena", "A new best rank",
             "You have fought your way up to rank " + std::to_string(now) + ".", {{"_diamonds", diamonds}});
    reply["_best_rank_reward"] = diamonds;
    arena["_best_rank"] = now;
  }
  reply["_cur_rank"] = now;
  keepRecord(visit, arena, holder(visit.player, rank), results[result], before - now);
  arena["_rank"] = now;
  arena["_fighting"] = 0;
  if (now != before) chooseOpponents(visit, arena);
}

void records(Visit& visit, const Message&) {
  Message reply = visit.reply["_ladder_reply"]["_query_records"].makeRecord();
  for (const std::string& record : arenaOf(visit)["_records"].texts()) {
    reply["_records"].add(Message::parse("down", "ladder_record", record).value());
  }
}

void replay(Visit& visit, const Message& request) {
  std::int64_t wanted = request["_query_replay"]["_record_index"].integer();
  for (const std::string& packed : arenaOf(visit)["_replays"].texts()) {
    Message record = Message::parse("down", "battle_record", packed).value();
    if (record["_checkid"].integer() == wanted)
      visit.reply["_ladder_reply"]["_query_replay"]["_record"] = record;
  }
  visit.need(visit.reply.has("_ladder_reply"));
}

void opponent(Visit& visit, const Message& request) {
  int rank = rankOf(visit.player, arenaOf(visit), request["_query_oppo"]["_oppo_user_id"].integer());
  visit.need(rank >= 1 && rank <= lowestRank);
  describeOpponent(visit.player, rank, visit.reply["_ladder_reply"]["_query_oppo"]["_user"].makeRecord());
}

void rankBoard(Visit& visit, const Message&) {
  Message arena = arenaOf(visit);
  int own = static_cast<int>(arena["_rank"].integer());
  Message self = qv::downmsg("ladder_rank");
  self["_user_id"] = visit.account.userId();
  self["_summary"] = summaryOf(visit.player);
  Message reply = visit.reply["_ladder_reply"]["_query_rankborad"].makeRecord();
  for (int rank = 1; rank <= 50; ++rank) {
    if (rank == own) {
      reply["_rank_list"].add(self);
      continue;
    }
    Robot robot = holder(visit.player, rank);
    Message row = reply["_rank_list"].add();
    row["_user_id"] = robot.uid;
    row["_summary"] = robot.summary();
  }
  reply["_pos"] = own;
  reply["_prev_pos"] = own;
  reply["_self_rank"] = self;
}

constexpr RequestKind requests[] = {
    {"ladder._open_panel", openPanel},          {"ladder._apply_opponent", otherOpponents},
    {"ladder._clear_battle_cd", clearCoolDown}, {"ladder._buy_battle_chance", buyFights},
    {"ladder._set_lineup", setLineup},          {"ladder._start_battle", startFight},
    {"ladder._end_battle", endFight},           {"ladder._query_records", records},
    {"ladder._query_replay", replay},           {"ladder._query_oppo", opponent},
    {"ladder._query_rankboard", rankBoard},
};

}  // namespace

std::span<const RequestKind> arenaRequests() {
  return requests;
}

}  // namespace practice
