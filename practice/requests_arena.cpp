/*
 * Keeps the player's place on the ladder and his fights for it. The state is the stored `_arena`,
 * which `arenaOf` creates and brings up to date before a handler uses it. A fight spans two
 * requests: `startArenaFight` puts both teams and the seed away in `_fight`, and `endArenaFight`
 * fights it again from there before it books rank, rewards and record. Opponents are robots, kept
 * as ranks only and looked up with `holderOf`. Other players appear when someone looks at them or
 * at the rankings.
 */
#include <algorithm>
#include <map>

#include "core/datatable.h"
#include "core/message.h"
#include "player/account.h"
#include "player/arena.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "practice/fights.h"
#include "practice/ladder.h"
#include "practice/letters.h"
#include "practice/visit.h"

namespace practice {

namespace {

using qv::arena::coolDownPrice;
using qv::arena::fightsADay;

// Adds up the present power of the heroes, so the sum follows their growth while the lineup stays
// the same.
int powerOfTeam(Visit& visit, const std::vector<std::int64_t>& tids) {
  int sum = 0;
  for (std::int64_t tid : tids) sum += powerOf(visit.hero(tid));
  return sum;
}

// The best heroes defend until the player chooses others.
std::vector<std::int64_t> bestTeam(const qv::Player& player) {
  std::vector<qv::HeroPtr> heroes = player.ownHeroes();
  // The sort is stable, so heroes of equal power keep the order in which the player owns them, and
  // the same team comes out each time.
  std::stable_sort(heroes.begin(), heroes.end(),
                   [](const qv::HeroPtr& a, const qv::HeroPtr& b) { return powerOf(*a) > powerOf(*b); });
  std::vector<std::int64_t> team;
  for (const qv::HeroPtr& hero : heroes) {
    // A player with fewer than five heroes gets a smaller team.
    if (team.size() < 5) team.push_back(hero->tid());
  }
  return team;
}

// Replaces the opponents on offer. The choice depends on the heroes of the lineup, so `_lineup`
// must be set before. The dice are passed in as a function, which makes the choice use the visit's
// own rolls.
void chooseOpponents(Visit& visit, Message arena) {
  std::vector<Message> team;
  for (std::int64_t tid : arena["_lineup"].integers()) team.push_back(visit.hero(tid).data);
  arena["_opponents"] =
      opponentRanks(arena, team, [&](int first, int last) { return visit.roll(first, last); });
}

// The player's arena, with the counts of today.
Message arenaOf(Visit& visit) {
  visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "PVP"));
  Message arena = visit.account.stored["_arena"].makeRecord();
  // Without a rank this is the first visit. The player begins at the bottom, and rank and lineup
  // are filled in before `chooseOpponents` reads them.
  if (!arena.has("_rank")) {
    arena["_rank"] = lowestRank();
    arena["_best_rank"] = lowestRank();
    arena["_lineup"] = bestTeam(visit.player);
    chooseOpponents(visit, arena);
  }
  payArenaPrizes(visit);
  // A new day sets the fights back to the full number instead of adding to it, so unused ones are
  // lost. Purchases start again at 0, and with them their price.
  if (visit.player.dayTurned(arena["_day"].integer())) {
    arena["_day"] = visit.now();
    arena["_fights"] = fightsADay;
    arena["_purchases"] = 0;
  }
  return arena;
}

void describeOpponent(const Message& arena, int rank, Message opponent) {
  const Robot robot = holderOf(arena, rank);
  opponent["_user_id"] = robot.uid;
  opponent["_rank"] = rank;
  opponent["_gs"] = robot.power();
  // A robot has no history, so its victories are made up from its rank: one for every ten places
  // above the lowest, 25 for 250 places.
  opponent["_win_cnt"] = (lowestRank() - rank) / 10;
  opponent["_is_robot"] = 1;
  opponent["_summary"] = robot.summary();
  for (const Message& hero : robot.heroes) summarize(hero, opponent["_heros"].add());
}

void listOpponents(const Message& arena, Field list) {
  for (std::int64_t rank : arena["_opponents"].integers())
    describeOpponent(arena, static_cast<int>(rank), list.add());
}

void openArena(Visit& visit, const Request&) {
  Message arena = arenaOf(visit);
  Message panel = visit.reply["_ladder_reply"]["_open_panel"].makeRecord();
  panel["_rank"] = arena["_rank"].integer();
  // Worked out anew for each opening, because the heroes may have changed since the lineup was
  // set.
  panel["_gs"] = powerOfTeam(visit, arena["_lineup"].integers());
  panel["_left_count"] = arena["_fights"].integer();
  panel["_buy_times"] = arena["_purchases"].integer();
  panel["_last_bt_time"] = arena["_last_fight"].integer();
  panel["_lineup"] = arena["_lineup"].integers();
  listOpponents(arena, panel["_oppos"]);
}

void otherOpponents(Visit& visit, const Request&) {
  Message arena = arenaOf(visit);
  // The new choice takes the place of the old one, so an opponent from the former list can no
  // longer be attacked unless he is drawn again.
  chooseOpponents(visit, arena);
  listOpponents(arena, visit.reply["_ladder_reply"]["_apply_oppo"].makeRecord()["_oppos"]);
}

bool isResting(Visit& visit, const Message& arena) {
  return qv::arena::restOf({.lastFight = arena["_last_fight"].integer()}, visit.now()) > 0;
}

void clearCoolDown(Visit& visit, const Request&) {
  Message arena = arenaOf(visit);
  visit.needPrivilege("PVP CD Reset");
  // Rest is worth nothing to those who have no fight left.
  visit.need(arena["_fights"].integer() > 0 && isResting(visit, arena));
  visit.payDiamonds(coolDownPrice);
  // A last fight at time 0 lies so far back that `isResting` finds no rest left.
  arena["_last_fight"] = 0;
  visit.reply["_ladder_reply"]["_clear_battle_cd"]["_result"] = "success";
}

void buyFights(Visit& visit, const Request&) {
  Message arena = arenaOf(visit);
  int purchases = arena["_purchases"].int32() + 1;
  // More fights are sold only when none is left, and no more often than the VIP level allows.
  // `purchases` already includes this one, so it is also the step of the price.
  visit.need(purchases <= visit.vipLimit("PVP Buy") && arena["_fights"].integer() == 0);
  visit.payDiamonds(qv::gradientPrice("PVP Buy", purchases));
  arena["_purchases"] = purchases;
  // Nothing can be lost by setting the number instead of adding to it, since it was 0.
  arena["_fights"] = fightsADay;
  visit.reply["_ladder_reply"]["_buy_battle_chance"]["_result"] = "success";
  visit.reply["_ladder_reply"]["_buy_battle_chance"]["_buy_times"] = purchases;
}

void setLineup(Visit& visit, const Request& request) {
  Message arena = arenaOf(visit);
  std::vector<std::int64_t> team = request.team("_lineup");
  // The power is worked out before the lineup is replaced, so each hero has been looked up by
  // then. The opponents on offer stay as they are.
  int power = powerOfTeam(visit, team);
  arena["_lineup"] = team;
  Message reply = visit.reply["_ladder_reply"]["_set_lineup"].makeRecord();
  reply["_result"] = "success";
  reply["_lineup"] = team;
  reply["_gs"] = power;
}

void startArenaFight(Visit& visit, const Request& request) {
  Message arena = arenaOf(visit);
  std::vector<std::int64_t> team = request.team("_attack_lineup");
  visit.need(arena["_fights"].integer() > 0 && !isResting(visit, arena));
  int rank = ladderRankOf(arena, request.id("_oppo_user_id"));
  std::vector<std::int64_t> ranks = arena["_opponents"].integers();
  // Only an opponent now on offer may be attacked. An id that belongs to another rank is refused
  // with the word for the client.
  visit.need(std::find(ranks.begin(), ranks.end(), rank) != ranks.end(), "oppo_rank_high");
  // The fight is spent and the rest begins at the start, not at the end, so a client that breaks
  // off gains nothing by it. `_fighting` marks the fight as open for `endArenaFight`.
  arena["_fights"] = arena["_fights"].integer() - 1;
  arena["_last_fight"] = visit.now();
  arena["_fighting"] = rank;

  // The fight as it begins, for its end and for those who watch it later.
  const Robot robot = holderOf(arena, rank);
  Message fight = ladderFight(visit, robot, false);
  for (std::int64_t tid : team) fight["_self_heroes"].add(visit.hero(tid).data);
  for (const Message& hero : robot.heroes) fight["_oppo_heroes"].add(hero);
  // Kept as text with the heroes as they are now, so what happens to them later does not change
  // the fight when it is repeated.
  arena["_fight"] = fight.serialize();

  Message reply = visit.reply["_ladder_reply"]["_start_battle"].makeRecord();
  reply["_heroes"] = fight["_oppo_heroes"];
  reply["_self_heroes"] = fight["_self_heroes"];
  reply["_rseed"] = fight["_rseed"].integer();
}

// Builds the battle from the record alone. Seed, heroes and their order must be those that the
// client received, or the repeated fight would take another course.
battle::BattleSetup arenaSetup(const Message& fight) {
  battle::BattleSetup setup;
  setup.mode = battle::BattleMode::Arena;
  setup.seed = fight["_rseed"].integer();
  for (const Message& hero : fight["_self_heroes"].records()) setup.heroes.push_back(qv::battleHero(hero));
  for (const Message& hero : fight["_oppo_heroes"].records()) setup.enemies.push_back(qv::battleHero(hero));
  return setup;
}

void endArenaFight(Visit& visit, const Request& request) {
  Message arena = arenaOf(visit);
  int rank = arena["_fighting"].int32();
  // Passes only between a start and its end. The rank is set back to 0 below, so the same fight
  // cannot be booked twice.
  visit.need(rank > 0);
  Message fight = Message::parse("down", "battle_record", arena["_fight"].text()).value();
  // Whoever leaves has lost.
  int result = request.number("_result", 0, 3);
  // A fight that was left is not repeated, since it is lost anyway. Any other result has to stand
  // up to the fight itself.
  if (result != battle::resultQuit) {
    fightAgain(arenaSetup(fight), request);
    checkLadderFight(visit, fight);
  }
  fight["_result"] = resultWord(result);
  // Read before places change, because afterwards someone else may hold that rank; the record
  // needs the opponent who was fought.
  const Robot opponent = holderOf(arena, rank);
  int before = arena["_rank"].int32();
  int best = arena["_best_rank"].int32();
  Message reply = visit.reply["_ladder_reply"]["_end_battle"].makeRecord();
  reply["_result"] = resultWord(result);
  reply["_best_rank"] = best;
  visit.record.chaosFarmStage(-1);
  int now = before;
  if (result == battle::resultVictory) {
    // Smaller numbers are better. From 1200, a victory over rank 900 leads to 900, while one over
    // rank 1300 leaves the player at 1200 and changes no places.
    now = std::min(rank, before);
    if (now < before) changePlaces(arena, now);
    arena["_wins"] = arena["_wins"].integer() + 1;
    // The reward goes to the heroes who fought, taken from the record and not from the lineup,
    // which is for defence.
    std::vector<qv::HeroPtr> team;
    for (const Message& hero : fight["_self_heroes"].records())
      team.push_back(visit.player.getHero(hero["_tid"].int32()));
    qv::takeStageReward(visit.player, -1, std::nullopt, team, {});
    visit.record.successFarmStage(-1);
  }
  if (now < best) {
    // One diamond for every full hundred places above the former best, but at least one: from 1200
    // to 900 brings 3, from 1200 to 1150 brings 1.
    int diamonds = std::max((best - now) / 100, 1);
    sendLetter(visit, Letter::bestRank, {number(now), number(best - now)}, {{"_diamonds", diamonds}});
    reply["_best_rank_reward"] = diamonds;
    arena["_best_rank"] = now;
  }
  reply["_cur_rank"] = now;
  // The last argument is the number of places gained, 0 after a defeat.
  keepRecord(visit, arena, fight, opponent, before - now);
  arena["_fighting"] = 0;
  arena.clear("_fight");
  // The rank may have moved, so the opponents are chosen again. This also happens after a defeat.
  chooseOpponents(visit, arena);
}

void records(Visit& visit, const Request&) {
  Message arena = arenaOf(visit);
  // Looking at the records settles the marks of attacks, so they are cleared even when the list is
  // empty.
  arena.clear({"_attacked", "_told"});
  Message reply = visit.reply["_ladder_reply"]["_query_records"].makeRecord();
  for (const std::string& record : arena["_records"].texts()) {
    reply["_records"].add(Message::parse("down", "ladder_record", record).value());
  }
}

void replayArenaFight(Visit& visit, const Request& request) {
  std::int64_t wanted = request.id("_record_index");
  for (const std::string& packed : arenaOf(visit)["_replays"].texts()) {
    Message record = Message::parse("down", "battle_record", packed).value();
    if (record["_checkid"].integer() == wanted)
      visit.reply["_ladder_reply"]["_query_replay"]["_record"] = record;
  }
  // The reply gets its ladder part only when a replay matches. If it is still missing here, there
  // was none with that number, and the request is refused.
  visit.need(visit.reply.has("_ladder_reply"));
}

// A player as others see him on the ladder, with those who defend his rank.
void describePlayer(const Account& account, Message described) {
  const Message arena = account.stored["_arena"].record();
  described["_user_id"] = account.userId();
  described["_rank"] = arena["_rank"].integer();
  described["_win_cnt"] = arena["_wins"].integer();
  described["_summary"] = summaryOf(account.player);
  int power = 0;
  // Goes through the heroes he owns and keeps those of the lineup. They appear in the order of
  // ownership, and a number in the lineup without a hero is passed over.
  for (const qv::HeroPtr& hero : account.player.ownHeroes()) {
    const std::vector<std::int64_t> team = arena["_lineup"].integers();
    if (std::find(team.begin(), team.end(), hero->tid()) == team.end()) continue;
    summarize(hero->data, described["_heros"].add());
    power += hero->gs();
  }
  described["_gs"] = power;
}

// The rankings show the ladder to those, too, who may not fight there yet.
void opponent(Visit& visit, const Request& request) {
  const std::int64_t uid = request.id("_oppo_user_id");
  const Message arena = visit.account.stored["_arena"].record();
  const Account* account = visit.accounts.find(uid);
  const int rank = ladderRankOf(arena, uid);
  // A real account goes before the robot of the same id. The request is refused only if the id
  // belongs to neither.
  visit.need(account || rank > 0);
  Message described = visit.reply["_ladder_reply"]["_query_oppo"]["_user"].makeRecord();
  account ? describePlayer(*account, described) : describeOpponent(arena, rank, described);
}

// The ranks as they are now, or with the player's own of an earlier day. Where two players hold the same
// rank, each sees himself there.
void rankBoard(Visit& visit, const Request& request) {
  constexpr int shown = 50;
  Message reply = visit.reply["_ladder_reply"]["_query_rankborad"].makeRecord();
  std::map<int, const Account*> players;
  const Message arena = visit.account.stored["_arena"].record();
  // `arenaOf` refuses players who have not unlocked the arena, so it is called only after this
  // check. The others see the board without a place of their own.
  if (qv::playerlimit::checkAreaUnlock(visit.player, "PVP")) {
    int own = arenaOf(visit)["_rank"].int32();
    const int former = visit.formerPlace("ladder", own);
    // The earlier rank is used only if one is known; otherwise the present one stays.
    if (request.text("_type") == "static_c" && former > 0) own = former;
    players[own] = &visit.account;
    reply["_pos"] = own;
    reply["_prev_pos"] = former;
  }
  for (const Account* account : visit.accounts.all()) {
    const int rank = account->stored["_arena"]["_rank"].int32();
    // `emplace` does not replace an entry, so the player, entered first, keeps his rank on his own
    // board. Of two others with the same rank, the first in the list of accounts is shown.
    // Accounts without a rank are left out.
    if (rank > 0 && account != &visit.account) players.emplace(rank, account);
  }
  for (int rank = 1; rank <= shown; ++rank) {
    Message row = reply["_rank_list"].add();
    const auto player = players.find(rank);
    // Ranks that no player holds are filled with robots, so the board has all fifty rows even when
    // hardly anybody plays.
    const Robot robot = holderOf(arena, rank);
    row["_user_id"] = player == players.end() ? robot.uid : player->second->userId();
    row["_summary"] = player == players.end() ? robot.summary() : summaryOf(player->second->player);
  }
  // Sent apart from the rows, so the player finds himself even when he is not among the first
  // fifty.
  reply["_self_rank"]["_user_id"] = visit.account.userId();
  reply["_self_rank"]["_summary"] = summaryOf(visit.player);
}

}  // namespace

std::span<const RequestKind> arenaRequests() {
  // Looking at an opponent and at the rankings is open everywhere; the other requests belong to
  // "PVP".
  static constexpr RequestKind requests[] = {
      {"ladder._open_panel", openArena, "PVP"},           {"ladder._apply_opponent", otherOpponents, "PVP"},
      {"ladder._clear_battle_cd", clearCoolDown, "PVP"},  {"ladder._buy_battle_chance", buyFights, "PVP"},
      {"ladder._set_lineup", setLineup, "PVP"},           {"ladder._start_battle", startArenaFight, "PVP"},
      {"ladder._end_battle", endArenaFight, "PVP"},       {"ladder._query_records", records, "PVP"},
      {"ladder._query_replay", replayArenaFight, "PVP"},  {"ladder._query_oppo", opponent, everywhere},
      {"ladder._query_rankboard", rankBoard, everywhere},
  };
  return requests;
}

}  // namespace practice
